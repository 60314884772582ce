/*
 * Tests how `AnimationController` moves its value, reports its status and ends its runs. The first
 * four tests let frames come by themselves and wait for a run or a timer; the last holds the
 * frames and passes time by hand, to compare values around a rest.
 */
import { expect, test } from "vitest";
import { AnimationController, type AnimationStatus } from "@/toolkit/animation";
import { holdFrames, nextFrame } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";

/**
 * Returns the live array, which fills as the run goes on. The status held before listening is not
 * in it.
 */
function logged(controller: AnimationController): AnimationStatus[] {
  const log: AnimationStatus[] = [];
  controller.addStatusListener((status) => log.push(status));
  return log;
}

test("runs there and back and reports each status once", async () => {
  const controller = new AnimationController({ duration: 50 });
  const log = logged(controller);
  await controller.forward();
  expect(controller.value).toBe(1);
  await controller.reverse();
  expect(controller.value).toBe(0);
  expect(log).toEqual(["forward", "completed", "reverse", "dismissed"]);
});

test("a run that was cut short never ends", async () => {
  const controller = new AnimationController({ duration: 40 });
  let ended = false;
  void controller.forward().then(() => (ended = true));
  await nextFrame();
  controller.stop();
  // Twice the run's duration, so an uncut run would have ended by now.
  await wait(80);
  expect(ended).toBe(false);
  expect(controller.value).toBeLessThan(1);
  expect(controller.status).toBe("forward");
});

test("a part of the way takes its part of the time", async () => {
  // A tenth of the way is left, so the run should take about 100 of the 1000 ms; 400 leaves room
  // for slow frames.
  const controller = new AnimationController({ duration: 1000, value: 0.9 });
  const start = performance.now();
  await controller.forward();
  expect(performance.now() - start).toBeLessThan(400);
});

test("a fling ends at the side that its velocity points to", async () => {
  // 0.6 lies nearer to the upper bound, so reaching 0 shows that the velocity decides, not the
  // distance.
  const controller = new AnimationController({ duration: 200, value: 0.6 });
  await controller.fling(-2);
  expect([controller.value, controller.status]).toEqual([0, "dismissed"]);
  await controller.fling(2);
  expect([controller.value, controller.status]).toEqual([1, "completed"]);
});

test("goes on from where it was put to rest", async () => {
  const controller = new AnimationController({ duration: 100 });
  const pass = holdFrames();
  void controller.forward();
  await pass(48);
  const { value } = controller;
  controller.rest();
  await pass(200);
  expect(controller.value).toBe(value);
  controller.goOn();
  await pass(32);
  expect(controller.value).toBeGreaterThan(value);
  // 32 of 100 ms add at most 0.32. Had the 200 ms of rest counted, the value would already be 1.
  expect(controller.value).toBeLessThan(value + 0.4);
  await pass(100);
  expect(controller.value).toBe(1);
});
