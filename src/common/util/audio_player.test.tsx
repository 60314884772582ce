/*
 * Plays real sounds in one demo phone that all the tests share, and watches the callbacks, the
 * calls to the host and the players that sound. The module under test keeps its current player,
 * its pending completion and a volume flag between calls, so most tests stop the audio at their
 * end to leave nothing for the next one.
 */
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { videoPlayerChannel } from "@/channels/video_player";
import * as audio from "@/common/util/audio_player";
import { assetAddress } from "@/toolkit/assets";
import { files } from "@/toolkit/files";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeAll(async () => {
  phone = await startPhone({ frame: false });
});
// Empties the list in place, so that callsOf sees only the calls of the current test while the
// phone lives on.
beforeEach(() => void (phone.calls.length = 0));

const callsOf = (method: string) => phone.calls.filter((call) => call.method === method);
const listeners = () => ({
  onStart: vi.fn<() => void>(),
  onComplete: vi.fn<() => void>(),
  onError: vi.fn<() => void>(),
});

/** How many players sound. */
const sounding = () =>
  [...phone.surfaces.textures.values()].filter(
    (element) => element instanceof HTMLVideoElement && !element.paused && !element.muted,
  ).length;

test("a word is heard and its end told once", async () => {
  const word = listeners();
  audio.playAudioByIdStr("word-dream", word);
  await expect.poll(() => word.onStart).toHaveBeenCalledTimes(1);
  expect(sounding()).toBe(1);
  await expect.poll(() => word.onComplete).toHaveBeenCalledTimes(1);
  // The end has already cleared the pending completion, so stopping afterwards must not tell it
  // again. It does dispose of the player, which the empty texture list confirms.
  audio.stopPlayAudio();
  expect(word.onComplete).toHaveBeenCalledTimes(1);
  expect(word.onError).not.toHaveBeenCalled();
  await expect.poll(() => phone.surfaces.textures.size).toBe(0);
});

test("the next word ends the one before it", async () => {
  const first = listeners();
  const second = listeners();
  audio.playAudioByIdStr("word-dream", first);
  await expect.poll(() => first.onStart).toHaveBeenCalled();
  audio.playAudioById({ audioId: "word-early" }, second);
  // No polling needed: starting the second word stops the first, and stopping calls its onComplete
  // synchronously.
  expect(first.onComplete).toHaveBeenCalledTimes(1);
  await expect.poll(() => second.onStart).toHaveBeenCalled();
  expect(sounding()).toBe(1);
  audio.stopPlayAudio();
});

test("a word without sound is an error, and one that the service lacks too", async () => {
  const empty = listeners();
  audio.playAudioByIdStr("", empty);
  // An empty id is answered at once with the error and then the completion, before a player is
  // created.
  expect(empty.onError).toHaveBeenCalledExactlyOnceWith(-1, "aid is empty");
  expect(empty.onComplete).toHaveBeenCalledTimes(1);
  expect(callsOf("create")).toEqual([]);

  const missing = listeners();
  audio.playAudioByIdStr("word-none", missing);
  await expect.poll(() => missing.onError).toHaveBeenCalledTimes(1);
  audio.stopPlayAudio();
});

test("a phone that cannot make a player says so, but not over the next word", async () => {
  // Both players fail to be created. When the first failure arrives, the second word is already
  // the current player, so the first word's onError stays silent and only the second is told.
  const undo = phone.answer(videoPlayerChannel.name, "create", () => Promise.reject(new Error()));
  const late = listeners();
  const word = listeners();
  audio.playAudioByIdStr("word-dream", late);
  audio.playAudioByIdStr("word-early", word);
  await expect.poll(() => word.onError).toHaveBeenCalledTimes(1);
  expect(late.onError).not.toHaveBeenCalled();
  audio.stopPlayAudio();
  // The phone is shared, so the failing answer has to be taken back for the tests that follow.
  undo();
});

/**
 * Stores one of the app's own sounds as if the learner had recorded it, and deletes the folder
 * when the calling test finishes.
 */
async function recording(): Promise<string> {
  const path = "/recordings/line.mp3";
  const sound = await fetch(assetAddress("learn_qa_correct.mp3"));
  await files.writeBytes(path, new Uint8Array(await sound.arrayBuffer()));
  onTestFinished(() => files.delete("/recordings"));
  return path;
}

test("a recording is heard, unless something else was asked for while it was looked for", async () => {
  const path = await recording();
  const heard = listeners();
  await audio.playLocalAudio(path, heard);
  await expect.poll(() => heard.onStart).toHaveBeenCalled();

  const late = listeners();
  // Not awaited on purpose of the race: the file is still being looked for when the word below is
  // asked for. The word raises the play count, so the recording finds its own number outdated and
  // does not start.
  const looking = audio.playLocalAudio(path, late);
  const word = listeners();
  audio.playAudioByIdStr("word-dream", word);
  await looking;
  await expect.poll(() => word.onStart).toHaveBeenCalled();
  expect(late.onStart).not.toHaveBeenCalled();
  expect(sounding()).toBe(1);
  audio.stopPlayAudio();
});

test("after a loud playback the next one brings the normal volume back", async () => {
  const volumes: unknown[] = [];
  // The first 0.5 sends no volume. The 1 is sent and sets the flag, the next 0.5 is therefore sent
  // and clears it, and the last one is silent again. This needs the flag to be clear at the start,
  // so no earlier test may play at full volume through playAudioByIdStr or playLocalAudio.
  for (const volume of [0.5, 1, 0.5, 0.5]) {
    const word = listeners();
    // Cleared for each round, so that the first setVolume found belongs to this playback;
    // undefined means that none was sent.
    phone.calls.length = 0;
    audio.playAudioByIdStr("word-dream", { ...word, volume });
    await expect.poll(() => word.onStart).toHaveBeenCalled();
    volumes.push((callsOf("setVolume")[0]?.args as { volume?: number } | undefined)?.volume);
  }
  audio.stopPlayAudio();
  expect(volumes).toEqual([undefined, 1, 0.5, undefined]);
});

test("a sound that nobody waits for frees its player at the end", async () => {
  // Without an onComplete nobody else would free the player, so its end disposes of it. The volume
  // is sent whenever it is given, whatever the flag says.
  const player = await audio.playAssetsSound("sound.wav", { volume: 0.3 });
  await expect.poll(() => player.value.playbackState).toBe("playing");
  expect(callsOf("setVolume")[0]?.args).toMatchObject({ volume: 0.3 });
  await expect.poll(() => callsOf("dispose")).toHaveLength(1);
});

test("an effect of the app's own ends by itself or is stopped without an error", async () => {
  const effect = listeners();
  audio.playSoundEffect(true, effect);
  await expect.poll(() => effect.onComplete).toHaveBeenCalledTimes(1);

  const music = listeners();
  const player = audio.playSpecificSoundEffectLoop("looking_for_bgm.mp3", music);
  // Stopped right after the start, when play may still be pending; that must not surface as an
  // error.
  player?.stop();
  const missing = listeners();
  audio.playSpecificSoundEffect("none.mp3", missing);
  // Waiting for this expected failure also gives a wrong error from the stopped music time to show
  // up before the checks below.
  await expect.poll(() => missing.onError).toHaveBeenCalledTimes(1);
  expect(music.onError).not.toHaveBeenCalled();
  expect(effect.onError).not.toHaveBeenCalled();
});
