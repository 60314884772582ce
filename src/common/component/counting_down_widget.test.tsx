import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CountingDownWidget } from "@/common/component/counting_down_widget";
import { nextFrame, showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

beforeEach(async () => {
  await startPhone({ frame: false });
  vi.useFakeTimers({
    toFake: ["setTimeout", "clearTimeout", "Date", "performance"],
  });
});
afterEach(() => void vi.useRealTimers());

test("a countdown shows 0 for its last second and then calls back once", async () => {
  const onComplete = vi.fn<() => void>();
  const { screen } = await showApp(<CountingDownWidget countDownComplete={onComplete} />);
  const textAfter = async (seconds: number) => {
    vi.advanceTimersByTime(seconds * 1000);
    await nextFrame();
    return screen.textContent;
  };
  vi.advanceTimersByTime(10);
  await expect.poll(() => screen.textContent).toBe("59s");
  expect(await textAfter(1)).toBe("58s");
  // Somebody sets the clock back.
  vi.setSystemTime(Date.now() - 600_000);
  expect(await textAfter(58)).toBe("0s");
  expect(onComplete).not.toHaveBeenCalled();
  await textAfter(5);
  expect(onComplete).toHaveBeenCalledOnce();
});
