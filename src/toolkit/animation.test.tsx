import { expect, test } from "vitest";
import { Activity } from "@/toolkit/activity";
import { AnimationController, type AnimationStatus } from "@/toolkit/animation";
import { nextFrame } from "@/toolkit/testing";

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
  await new Promise((resolve) => setTimeout(resolve, 80));
  expect(ended).toBe(false);
  expect(controller.value).toBeLessThan(1);
  expect(controller.status).toBe("forward");
});

test("a part of the way takes its part of the time", async () => {
  const controller = new AnimationController({ duration: 1000, value: 0.9 });
  const start = performance.now();
  await controller.forward();
  expect(performance.now() - start).toBeLessThan(400);
});

test("a fling ends at the side that its velocity points to", async () => {
  const controller = new AnimationController({ duration: 200, value: 0.6 });
  await controller.fling(-2);
  expect([controller.value, controller.status]).toEqual([0, "dismissed"]);
  await controller.fling(2);
  expect([controller.value, controller.status]).toEqual([1, "completed"]);
});

test("rests while its view is covered, and is where it should be afterwards", async () => {
  const activity = new Activity();
  const controller = new AnimationController({ duration: 60, owner: { context: { activity } } });
  const run = controller.forward();
  await nextFrame();
  activity.setRunning(false);
  const value = controller.value;
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(controller.value).toBe(value);
  activity.setRunning(true);
  await run;
  expect(controller.value).toBe(1);
});
