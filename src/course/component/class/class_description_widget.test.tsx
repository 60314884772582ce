/*
 * Checks with a fake clock how long the description stays, and that a hold stops the wait and its
 * end starts a full new one.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { ClassDescriptionWidget } from "@/course/component/class/class_description_widget";
import { State, ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";

// Just these are faked. Things such as requestAnimationFrame stay real, so the page can still draw
// while the clock stands still.
beforeEach(() => void vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] }));
afterEach(() => void vi.useRealTimers());

/**
 * A parent whose redraw hands a changed isHeld down, as this is what the widget reacts to.
 */
class Lesson extends State {
  isHeld = false;

  protected build() {
    const names = { courseName: "Travel", lessonName: "On the plane" };
    return <ClassDescriptionWidget {...names} bottomPadding={0} isHeld={this.isHeld} />;
  }
}

test("what is on can be read for five seconds, which begin anew after a question", async () => {
  const lesson = new ViewKey<Lesson>();
  const { screen } = await showApp(<Lesson viewKey={lesson} />);
  const isShownAfter = async (time: number) => {
    vi.advanceTimersByTime(time);
    await nextFrame();
    return !screen.querySelector(".class-description")?.classList.contains("gone");
  };
  const hold = async (isHeld: boolean) => {
    lesson.state?.setState(() => (lesson.state!.isHeld = isHeld));
    await nextFrame();
  };
  expect(await isShownAfter(4000)).toBe(true);
  await hold(true);
  expect(await isShownAfter(60_000)).toBe(true);
  await hold(false);
  // Only 1000 was left of the first wait, so being visible here shows that the wait began anew.
  // Together with the next 100 it makes up the full 5000.
  expect(await isShownAfter(4900)).toBe(true);
  expect(await isShownAfter(100)).toBe(false);
});
