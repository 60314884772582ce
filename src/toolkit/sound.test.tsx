/*
 * Drives the player through the browser's own audio classes, with spies on their prototypes
 * because the player makes its context and sources itself. The tests share that one context, so
 * each takes back its spies and leaves nothing sounding.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { SoundPlayer } from "@/toolkit/sound";

test("where a sound needs a touch a short one is dropped, and a loop waits", async () => {
  const resume = vi.spyOn(AudioContext.prototype, "resume").mockReturnValue(new Promise(() => {}));
  vi.spyOn(BaseAudioContext.prototype, "state", "get").mockReturnValue("suspended");
  const started = vi.spyOn(AudioBufferSourceNode.prototype, "start");
  onTestFinished(() => void vi.restoreAllMocks());
  const tick = new SoundPlayer("hero_count_down.mp3", { loop: false, volume: 1 });
  // `resume` never settles here, so only the 500 ms wait ends the race in `play`, which then finds
  // the context suspended.
  await expect(tick.play()).rejects.toThrow("may not sound");
  expect(started).not.toHaveBeenCalled();
  resume.mockClear();
  // Nothing is sounding by now, so this touch wakes the audio only because the failure has set
  // `needsTouch`.
  dispatchEvent(new PointerEvent("pointerup"));
  expect(resume).toHaveBeenCalledOnce();

  const music = new SoundPlayer("hero_bgm.mp3", { loop: true, volume: 1 });
  await music.play();
  expect(started).toHaveBeenCalledOnce();
  music.stop();
});

test("a sound that is stopped while it loads is never heard", async () => {
  const started = vi.spyOn(AudioBufferSourceNode.prototype, "start");
  onTestFinished(() => started.mockRestore());
  const onComplete = vi.fn<() => void>();
  const sound = new SoundPlayer("learn_qa_error.mp3", { loop: false, volume: 1, onComplete });
  const playing = sound.play();
  sound.stop();
  // Once the file is decoded, `play` finds its sound no longer in `sounding` and returns without
  // an error.
  await playing;
  expect(started).not.toHaveBeenCalled();
  expect(onComplete).not.toHaveBeenCalled();
});

test("the audio goes on between sounds, and rests after a silence", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  const suspend = vi.spyOn(AudioContext.prototype, "suspend");
  onTestFinished(() => {
    vi.useRealTimers();
    suspend.mockRestore();
  });
  for (let count = 0; count < 2; count++) {
    vi.advanceTimersByTime(3000);
    const tick = new SoundPlayer("hero_count_down.mp3", { loop: false, volume: 1 });
    await tick.play();
    tick.stop();
  }
  // Each `stop` starts the 5000 ms anew: 3000 after the last one is too early, 6000 is past it.
  vi.advanceTimersByTime(3000);
  expect(suspend).not.toHaveBeenCalled();
  vi.advanceTimersByTime(3000);
  expect(suspend).toHaveBeenCalledOnce();
});
