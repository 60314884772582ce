/*
 * Plays out lost answers and refusals of `moveMoney` on fake timers, so that waits of many seconds
 * pass at once and can be checked exactly. `send` and `look` are stand-alone functions here: one
 * gives a fixed reply, the other tells whether the service has done it by then.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { Reply } from "@/channels/service/route";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { setLearner } from "@/common/util/learner";
import { moveMoney } from "@/common/util/move_money";
import { startPhone } from "../../../demo/phone/phone";

const failure = "网络请求错误";
const refusal = { code: 1003, msg: "已经用过了" };

beforeEach(async () => {
  await startPhone({ frame: false });
  setLearner("anna");
  vi.useFakeTimers();
  // Vitest runs a function returned from `beforeEach` after the test, which brings the real timers
  // back.
  return () => vi.useRealTimers();
});

/** Answers the result with the time it took, where the service has done it `doneAfter` so long. */
async function move(name: string, reply: Reply<{ sum: number }> | string, doneAfter: number) {
  const start = performance.now();
  const elapsed = () => performance.now() - start;
  const moved = moveMoney({
    name,
    send: async () => reply,
    read: ({ sum }) => sum as number,
    look: async () => (elapsed() >= doneAfter ? 7 : undefined),
  }).then(({ result }) => [result, elapsed()]);
  // Far more than the 15 seconds that all pauses add up to, so the move has settled by then.
  await vi.advanceTimersByTimeAsync(60_000);
  return moved;
}

// Looks follow at 0, 1000, 3000, 7000 and 15,000 ms. What is done after 6000 is therefore found at
// 7000, and what is never done is given up at 15,000. The first refusal is believed without a
// look, although a look would find 7.
test.each([
  ["an answer", { code: 0, data: { sum: 5 } }, Infinity, 5, 0],
  ["a refusal", refusal, 0, refusal.msg, 0],
  ["a lost answer to what is done", failure, 0, 7, 0],
  ["a lost answer to what is done late", { code: 5004, msg: failure }, 6000, 7, 7000],
  ["a lost answer to what is never done", failure, Infinity, failure, 15_000],
])("%s counts for what has become of it", async (name, reply, doneAfter, result, time) => {
  expect(await move(name, reply, doneAfter)).toEqual([result, time]);
});

test("a refusal after a lost answer may mean that it is done", async () => {
  expect(await move("code", failure, 20_000)).toEqual([failure, 15_000]);
  // The look kept from the first try is asked, once and without a pause. Its own clock has passed
  // 20,000 by now, so it finds 7.
  expect(await move("code", refusal, 0)).toEqual([7, 0]);
  expect(await move("another code", refusal, 0)).toEqual([refusal.msg, 0]);
});

test("what was there before the first try tells what a refusal of the second one means", async () => {
  let sum = 0;
  const exchange = async (reply: Reply<{ sum: number }> | string, sumAfter = sum) => {
    const before = sum;
    const moved = moveMoney({
      name: "points",
      send: async () => reply,
      read: (data) => data.sum as number,
      look: async () => (sum > before ? sum - before : undefined),
    });
    await vi.advanceTimersByTimeAsync(60_000);
    sum = sumAfter;
    return (await moved).result;
  };
  // The sum rises to 7 only after the looks are over. The kept look still compares with 0.
  expect(await exchange(failure, 7)).toBe(failure);
  // This try starts from 7 and sees no gain, but the look of the first try stays in place; that is
  // how the refusal below can be answered with 7 - 0 = 7.
  expect(await exchange(failure)).toBe(failure);
  expect(await exchange(refusal)).toBe(7);
  expect(await exchange(refusal)).toBe(refusal.msg);
  expect(await exchange(failure, 9)).toBe(failure);
  // A clear answer forgets the kept look. Otherwise the refusal that follows would be answered
  // with 9 - 7 = 2.
  expect(await exchange({ code: 0, data: { sum: 5 } })).toBe(5);
  expect(await exchange(refusal)).toBe(refusal.msg);
});

test("a look whose answer is lost does not hold up the next one", async () => {
  // The first look never settles and is given up after 6000 ms; the second follows a pause of 1000
  // and finds 7 at 7000, within the 10,000 that pass below.
  const looks = [new Promise<never>(() => {}), Promise.resolve(7)];
  const moved = moveMoney({
    name: "code",
    send: async () => failure,
    read: () => undefined,
    look: async () => looks.shift(),
  });
  await vi.advanceTimersByTimeAsync(10_000);
  expect(await moved).toMatchObject({ result: 7 });
});

test("nobody waits for what has not left the phone, or for somebody who has gone", async () => {
  const network = ReachabilityPlugin.instance;
  network.networkStatus = NetworkStatus.notReachable;
  expect(await move("code", failure, 0)).toEqual([failure, 0]);
  network.networkStatus = NetworkStatus.reachableViaWiFi;
  // The learner changes between the looks at 1000 and 3000, so the wait ends at 3000, before the
  // look at 7000 that would have found it.
  setTimeout(() => setLearner("bella"), 1500);
  expect(await move("code", failure, 5000)).toEqual([failure, 3000]);
});
