/*
 * Checks that LocalSemaphore hands its permits on in order of arrival and keeps count of them.
 */
import { expect, test } from "vitest";
import { LocalSemaphore } from "@/common/util/semaphore";
import { wait } from "@/toolkit/timer";

test("sections run one at a time, in the order in which they came", async () => {
  const semaphore = new LocalSemaphore(1);
  const log: string[] = [];
  const section = async (name: string) => {
    await semaphore.wait();
    log.push(`${name} begins`);
    // Gives B and C a chance to cut in while A holds the permit.
    await wait(0);
    log.push(`${name} ends`);
    semaphore.signal();
  };
  await Promise.all(["A", "B", "C"].map(section));
  expect(log).toEqual(["A begins", "A ends", "B begins", "B ends", "C begins", "C ends"]);
});

test("a newcomer does not overtake one that waits", async () => {
  const semaphore = new LocalSemaphore(1);
  const log: string[] = [];
  await semaphore.wait();
  void semaphore.wait().then(() => log.push("waiter"));
  // The permit passes to the waiter without becoming free, so the newcomer is queued although the
  // waiter's callback has not run yet.
  semaphore.signal();
  void semaphore.wait().then(() => log.push("newcomer"));
  await wait(0);
  expect(log).toEqual(["waiter"]);
});

test("a permit that nobody holds cannot be given back", () => {
  expect(() => new LocalSemaphore(1).signal()).toThrow("Unable to release semaphore");
  expect(() => new LocalSemaphore(0)).toThrow(RangeError);
});
