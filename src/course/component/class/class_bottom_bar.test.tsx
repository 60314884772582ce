/*
 * Drags the real range input of the bar in a rendered page and checks which moments reach onSeek.
 * The first drag ends at a free place, the second near the start mark, and the last part sends
 * bare events to check that the bar follows playback again after a release.
 */
import { expect, test, vi } from "vitest";
import { ClassBottomBar } from "@/course/component/class/class_bottom_bar";
import { recogniseDrags } from "@/toolkit/drag";
import { Live } from "@/toolkit/live";
import { showApp } from "@/toolkit/testing";
import { drag } from "@/toolkit/testing_touch";

test("the thumb follows the finger, which can also mean the mark below it", async () => {
  const progress = new Live({ time: 0, total: 0 });
  const onSeek = vi.fn<(moment: number) => void>();
  const nothing = () => {};
  const { screen } = await showApp(
    <ClassBottomBar
      progress={progress}
      landscape={false}
      isPaused={false}
      classStartTime={3000}
      currentSentence={0}
      onPause={nothing}
      onSeek={onSeek}
      onSentence={nothing}
      onMore={nothing}
    />,
  );
  // As on every page from which one can swipe back.
  recogniseDrags(screen, { axis: "x", takes: () => false, onUpdate: nothing, onEnd: nothing });
  progress.value = { time: 1000, total: 10_000 };
  const slider = screen.querySelector("input")!;
  const { left, top, width, height } = slider.getBoundingClientRect();
  const thumb = 16;
  // The middle of the thumb travels the width less one thumb. In a slider 216 wide, half way is 8
  // + 100 = 108 from the left.
  const at = (share: number) =>
    [left + thumb / 2 + (width - thumb) * share, top + height / 2] as const;

  await drag(at(0.1), at(0.6));
  await expect.poll(() => onSeek.mock.lastCall?.[0]).toBeGreaterThan(5500);
  expect(onSeek.mock.lastCall?.[0]).toBeLessThan(6500);
  // 0.31 of the bar is about 3100. The mark at 3000 is nearer than 0.02 * 10 000 = 200, so exactly
  // 3000 is expected.
  await drag(at(0.6), at(0.31));
  await expect.poll(() => onSeek.mock.lastCall).toEqual([3000]);

  // The browser tells of no change when the finger comes back.
  progress.value = { time: 5000, total: 10_000 };
  slider.dispatchEvent(new InputEvent("input", { bubbles: true }));
  slider.dispatchEvent(new PointerEvent("pointerup", { bubbles: true }));
  progress.value = { time: 9000, total: 10_000 };
  // Had the release not ended the drag, the bar would ignore the new progress and the slider would
  // still say 50.
  expect(slider.value).toBe("90");
});
