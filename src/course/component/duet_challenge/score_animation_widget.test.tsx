import { expect, test, vi } from "vitest";
import { ScoreAnimationWidget } from "@/course/component/duet_challenge/score_animation_widget";
import { showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";

test.for([
  [100, "99分"],
  [85, "85分"],
  [7, "07分"],
  [0, "0分"],
] as const)("a score of %i reads %s", async ([score, text]) => {
  const { screen } = await showApp(<ScoreAnimationWidget score={score} />);
  expect(screen.textContent).toBe(text);
});

test("the score stays for its time, fades away and says so once", async () => {
  const onAnimationDone = vi.fn<() => void>();
  const start = performance.now();
  await showApp(<ScoreAnimationWidget score={85} onAnimationDone={onAnimationDone} />);
  await expect.poll(() => onAnimationDone).toHaveBeenCalled();
  expect(performance.now() - start).toBeGreaterThan(1400);
  await wait(300);
  expect(onAnimationDone).toHaveBeenCalledOnce();
});

test("a score that is taken away before its end says nothing", async () => {
  const onAnimationDone = vi.fn<() => void>();
  const app = await showApp(<ScoreAnimationWidget score={85} onAnimationDone={onAnimationDone} />);
  await wait(1000);
  app.close();
  await wait(900);
  expect(onAnimationDone).not.toHaveBeenCalled();
});
