/*
 * Checks that recordings and scores of words are kept apart by learner, and that old recordings of
 * sentences are cleared once per run. Files live on the demo phone.
 */
import { expect, test } from "vitest";
import {
  getWordScore,
  saveWordScore,
  sentenceAudioPath,
  wordAudioPath,
} from "@/chat/util/dialogue_follow_audio_cache";
import { setLearner } from "@/common/util/learner";
import { files } from "@/toolkit/files";
import { startPhone } from "../../../demo/phone/phone";

test("a learner hears and is told how she has read a word, not how others have", async () => {
  await (await startPhone({ frame: false })).reset();
  setLearner("anna");
  const path = await wordAudioPath("cat");
  await saveWordScore("cat", 80);
  setLearner("bella");
  expect(await wordAudioPath("cat")).not.toBe(path);
  expect(await getWordScore("cat")).toBeUndefined();
  setLearner("anna");
  expect([await wordAudioPath("cat"), await getWordScore("cat")]).toEqual([path, 80]);
});

test("the sentences that the last run has recorded are deleted, those of this run stay", async () => {
  await (await startPhone({ frame: false })).reset();
  const { temporary } = await files.directories();
  const old = `${temporary}/sentence_audio_cache/1_0_1.wav`;
  await files.writeText(old, "sound");
  // The first path asked for in a run triggers the deletion, so the old file has to exist before.
  // The call for index 1 reuses the stored folder promise and must leave the new file alone.
  const first = await sentenceAudioPath("1", 0);
  await files.writeText(first, "sound");
  await sentenceAudioPath("1", 1);
  expect([await files.exists(old), await files.exists(first)]).toEqual([false, true]);
});
