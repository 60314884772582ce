/*
 * Checks how Retries spaces its tries, on fake timers. Both tests first use up the pauses of 1000,
 * 3000 and 10000 ms, after which only a connection or a reset brings another try, and then show
 * that each of these starts the row again at 1000 ms.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { Retries } from "@/common/util/retries";
import { startPhone } from "../../../demo/phone/phone";

test("after a success the next failure is soon tried again, though the last one waits for a network", async () => {
  await startPhone({ frame: false });
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const retries = new Retries();
  let tries = 0;
  const tryLater = () => void retries.next().then(() => tries++);
  for (const pause of [1000, 3000, 10_000, 100_000]) {
    tryLater();
    await vi.advanceTimersByTimeAsync(pause);
  }
  // The fourth wait has no pause left and falls back to Infinity, so 100 seconds do not end it.
  expect(tries).toBe(3);
  retries.reset();
  tryLater();
  await vi.advanceTimersByTimeAsync(1000);
  expect(tries).toBe(4);
});

test("a connection that comes while a try is under way is not missed", async () => {
  const phone = await startPhone({ frame: false });
  await ReachabilityPlugin.instance.listenNetStatusChange();
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const retries = new Retries();
  for (const pause of [1000, 3000, 10_000]) {
    const next = retries.next();
    await vi.advanceTimersByTimeAsync(pause);
    await next;
  }
  phone.network("mobile");
  await vi.advanceTimersByTimeAsync(30_000);
  let isTime = false;
  // The connection came while nobody waited; `next` notices the changed count and waits 1000 ms,
  // not for yet another network.
  void retries.next().then(() => (isTime = true));
  await vi.advanceTimersByTimeAsync(1000);
  expect(isTime).toBe(true);
});
