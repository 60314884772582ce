import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { SlideText } from "@/common/component/slide_text";
import { ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";

beforeEach(() => void vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] }));
afterEach(() => void vi.useRealTimers());

async function show(data: string[]) {
  const key = new ViewKey<SlideText>();
  const { screen } = await showApp(<SlideText viewKey={key} data={data} />);
  const shownAfter = async (seconds: number) => {
    vi.advanceTimersByTime(seconds * 1000);
    await nextFrame();
    return [...screen.querySelectorAll(".fill[style*=translate]")].at(-1)?.textContent;
  };
  return { key, shownAfter };
}

test("the lines take turns, and an inserted one comes next", async () => {
  const { key, shownAfter } = await show(["A", "B"]);
  expect(await shownAfter(2.9)).toBe("A");
  expect(await shownAfter(0.1)).toBe("B");
  expect(await shownAfter(3)).toBe("A");
  key.state?.insertSlideWidget("new");
  expect(await shownAfter(3)).toBe("new");
  expect(await shownAfter(3)).toBe("B");
});

test("a replaced line is shown at once and for its whole time", async () => {
  const { key, shownAfter } = await show(["A", "B", "C"]);
  expect(await shownAfter(5)).toBe("B");
  key.state?.replaceSlideWidget("new", 0);
  expect(await shownAfter(2.9)).toBe("new");
  expect(await shownAfter(0.1)).toBe("B");
});

test("the only line can be replaced", async () => {
  const { key, shownAfter } = await show(["A"]);
  key.state?.replaceSlideWidget("new", 0);
  expect(await shownAfter(0)).toBe("new");
});
