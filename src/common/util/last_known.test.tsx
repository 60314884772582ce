/*
 * Checks which figure LastKnown shows when answers come late, fail or belong to somebody else. The
 * requests stay open in a list, so each test settles them in the order it needs and can ask
 * whether they may still go on.
 */
import { beforeEach, expect, test } from "vitest";
import { LastKnown } from "@/common/util/last_known";
import { learnerStore, setLearner } from "@/common/util/learner";
import { Completer } from "@/toolkit/completer";
import { asInt } from "@/toolkit/json";

let requests: { mayGoOn: () => boolean; answer: Completer<number | string> }[];

/**
 * Another call gives a new object on the same key, which stands for the next start of the app.
 */
const open = () =>
  new LastKnown({
    key: "count",
    ask: (mayGoOn) => {
      const answer = new Completer<number | string>();
      requests.push({ mayGoOn, answer });
      return answer.promise;
    },
    read: asInt,
  });

beforeEach(async () => {
  requests = [];
  setLearner("anna");
  (await learnerStore()).clear();
});

test("a figure is known to its own learner at the next start", async () => {
  const count = open();
  const refresh = count.refresh();
  // The answer to anna's request arrives while bella is signed in: bella sees nothing, and anna
  // finds the 7 later.
  setLearner("bella");
  expect(requests[0]?.mayGoOn()).toBe(false);
  requests[0]?.answer.complete(7);
  await refresh;
  const next = open();
  expect([count.value, next.value]).toEqual([undefined, undefined]);
  setLearner("anna");
  await expect.poll(() => next.value).toBe(7);
  const failing = next.refresh();
  requests[1]?.answer.complete("网络请求错误");
  await failing;
  expect(next.value).toBe(7);
});

// Just the newest refresh may go on. The second answers 8, so the first one's 7 is too old. The
// change then makes 7 of 8, and the third answer, asked for before it, must not bring back the 8.
test("no late answer undoes a newer one, or what was changed here", async () => {
  const count = open();
  const refreshes = [count.refresh(), count.refresh(), count.refresh()];
  expect(requests.map(({ mayGoOn }) => mayGoOn())).toEqual([false, false, true]);
  requests[1]?.answer.complete(8);
  await refreshes[1];
  requests[0]?.answer.complete(7);
  await refreshes[0];
  expect(count.value).toBe(8);
  count.change((value) => value - 1);
  requests[2]?.answer.complete(8);
  await refreshes[2];
  expect(count.value).toBe(7);
});

test("what cannot be read is not known", async () => {
  // Broken JSON in the store reads as no value, and the next answer replaces it.
  void (await learnerStore()).setString("count", "{");
  const count = open();
  expect(count.value).toBeUndefined();
  const refresh = count.refresh();
  requests[0]?.answer.complete(3);
  await refresh;
  expect(count.value).toBe(3);
});
