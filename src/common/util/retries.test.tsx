import { expect, onTestFinished, test, vi } from "vitest";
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
  expect(tries).toBe(3);
  retries.reset();
  tryLater();
  await vi.advanceTimersByTimeAsync(1000);
  expect(tries).toBe(4);
});
