import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CountdownText } from "@/common/component/countdown_text";
import { SoundPlayer } from "@/toolkit/sound";
import { nextFrame, showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

const play = vi.spyOn(SoundPlayer.prototype, "play").mockResolvedValue();

beforeEach(async () => {
  await startPhone({ frame: false });
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
});
afterEach(() => {
  vi.useRealTimers();
  vi.clearAllMocks();
});

async function show(second: number) {
  const left: number[] = [];
  const onTimeout = vi.fn<() => void>();
  const { screen } = await showApp(
    <CountdownText
      second={second}
      startPlayCountdownMusicSecond={4}
      textStyle={{}}
      onTimeout={onTimeout}
      leftTimeCallback={(seconds) => left.push(seconds)}
    />,
  );
  const textAfter = async (seconds: number) => {
    vi.advanceTimersByTime(seconds * 1000);
    await nextFrame();
    return screen.textContent;
  };
  return { left, onTimeout, textAfter };
}

test("the last seconds tick, and the time is over one second after 00:00", async () => {
  const { left, onTimeout, textAfter } = await show(5);
  expect(await textAfter(0)).toBe("00:05");
  expect(await textAfter(5)).toBe("00:00");
  expect(play).toHaveBeenCalledTimes(5);
  expect(onTimeout).not.toHaveBeenCalled();
  await textAfter(3);
  expect(onTimeout).toHaveBeenCalledOnce();
  expect(left).toEqual([4, 3, 2, 1, 0, 0]);
});

test("whole minutes go over into seconds", async () => {
  const { textAfter } = await show(65);
  expect(await textAfter(5)).toBe("01:00");
  expect(await textAfter(1)).toBe("00:59");
  expect(play).not.toHaveBeenCalled();
});
