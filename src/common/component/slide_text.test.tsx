import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { SlideText } from "@/common/component/slide_text";
import { Column } from "@/toolkit/layout";
import { ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";

beforeEach(() => void vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] }));
afterEach(() => void vi.useRealTimers());

async function show(data: string[]) {
  const key = new ViewKey<SlideText>();
  const { screen } = await showApp(
    <Column>
      <SlideText viewKey={key} data={data} />
    </Column>,
  );
  const shownAfter = async (seconds: number) => {
    vi.advanceTimersByTime(seconds * 1000);
    await nextFrame();
    return lines().at(-1)?.textContent;
  };
  const lines = () => [...screen.querySelectorAll<HTMLElement>("[style*=translate]")];
  return { key, shownAfter, lines };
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

test("the only line slides out and in again, as wide as its text", async () => {
  const { shownAfter, lines } = await show(["A line of its own"]);
  const shift = () => lines().at(-1)?.style.transform;
  expect(lines().at(-1)?.offsetWidth).toBeGreaterThan(50);
  await shownAfter(2.9);
  expect(shift()).toBe("translate(0%, 0%)");
  expect(await shownAfter(0.1)).toBe("A line of its own");
  expect(shift()).not.toBe("translate(0%, 0%)");
  expect(lines().at(-2)?.textContent).toBe("A line of its own");
});

test("the only line can be replaced", async () => {
  const { key, shownAfter } = await show(["A"]);
  key.state?.replaceSlideWidget("new", 0);
  expect(await shownAfter(0)).toBe("new");
});
