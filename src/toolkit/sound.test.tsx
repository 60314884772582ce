import { expect, onTestFinished, test, vi } from "vitest";
import { SoundPlayer } from "@/toolkit/sound";

test("before the first touch a short sound is dropped, and a loop waits", async () => {
  vi.spyOn(AudioContext.prototype, "resume").mockReturnValue(new Promise(() => {}));
  vi.spyOn(BaseAudioContext.prototype, "state", "get").mockReturnValue("suspended");
  const started = vi.spyOn(AudioBufferSourceNode.prototype, "start");
  onTestFinished(() => void vi.restoreAllMocks());
  const tick = new SoundPlayer("hero_count_down.mp3", { loop: false, volume: 1 });
  await expect(tick.play()).rejects.toThrow("may not sound");
  expect(started).not.toHaveBeenCalled();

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
  await playing;
  expect(started).not.toHaveBeenCalled();
  expect(onComplete).not.toHaveBeenCalled();
});
