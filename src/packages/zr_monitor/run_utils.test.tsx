/*
 * Starts the monitored app once, lets errors go uncaught in several ways and reads from the
 * phone's calls what was reported.
 */
import { beforeAll, beforeEach, expect, test, vi } from "vitest";
import { runMonitoredApp } from "@/packages/zr_monitor/run_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;

// The runner prints what it leaves to the app.
vi.spyOn(console, "error").mockImplementation(() => {});

// Once for the whole file: each call adds its own listeners and filter, so a second one would
// report each error twice.
beforeAll(() => {
  runMonitoredApp(() => {}, { maskSecrets: (text) => text.replace("1234", "***") });
});

beforeEach(async () => {
  phone = await startPhone({ frame: false });
});

const reported = (): string[] =>
  phone.calls
    .filter(({ method }) => method === "reportUncaughtError")
    .map(({ args }) => (args as { errorString: string }).errorString);

/**
 * A report that should not come cannot be polled for, so this gives it time to show up.
 */
const laterErrors = () => new Promise((resolve) => setTimeout(resolve, 50));

test("errors of events, promises and views are reported with their stack", async () => {
  setTimeout(() => {
    throw new Error("thrown");
  });
  void Promise.reject(new TypeError("rejected"));
  reportError(new Error("shown"));
  await expect.poll(() => reported()).toHaveLength(3);
  const [first, ...others] = reported().map((text) => text.split("\n"));
  expect([first?.[0], ...others.map(([line]) => line)].sort()).toEqual([
    "Error: shown",
    "Error: thrown",
    "TypeError: rejected",
  ]);
  expect(first?.[1]).toContain("run_utils.test.tsx");
});

test("a burst of the same error is reported once, without its secrets", async () => {
  for (let index = 0; index < 20; index++) void Promise.reject("code 1234");
  await laterErrors();
  // A rejected string has no stack, so nothing follows the line break.
  expect(reported()).toEqual(["code ***\n"]);
});

test("a size that changes while it is observed is no error", async () => {
  const box = document.createElement("div");
  document.body.append(box);
  const heard = new Promise((resolve) => addEventListener("error", resolve, { once: true }));
  const observer = new ResizeObserver(() => (box.style.height = `${box.clientHeight + 1}px`));
  observer.observe(box);
  // This listener was added after the app's own, so that one has already handled the event when
  // the wait ends.
  await heard;
  observer.disconnect();
  box.remove();
  expect(reported()).toEqual([]);
});

test("a report that fails is not reported in turn", async () => {
  // The runner catches the rejection of its own report, so it does not come back as an unhandled
  // one.
  phone.answer("monitor", "reportUncaughtError", () => {
    throw { code: "broken" };
  });
  void Promise.reject("lost");
  await laterErrors();
  expect(reported()).toEqual(["lost\n"]);
});
