/*
 * Drives FollowButtonPanelScheduler with a recorder that is replaced by a spy, so that the tests
 * hand in results and failures themselves, whenever they like. `readWord` brings a word panel to
 * the point where it records and returns the callbacks the recorder was given. The tests then
 * check where a late, failed or good score ends up: in the word scores kept for the learner, or in
 * the marked words of a sentence.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { FollowButtonPanelScheduler } from "@/chat/manager/follow_button_panel_scheduler";
import { getWordScore, saveWordScore } from "@/chat/util/dialogue_follow_audio_cache";
import { FollowMode } from "@/chat/util/follow_panel_event_util";
import { setLearner } from "@/common/util/learner";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { wait } from "@/toolkit/timer";
import { WordSentence } from "@/word/model/review_item";
import { startPhone } from "../../../demo/phone/phone";

const good = { score: 90, level: RecordSentenceLevel.excellent, badWords: [], audioId: "1" };

/** A learner reads "cat", and has 80 from before. */
async function readWord() {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  setLearner("anna");
  const record = vi.spyOn(RecorderPlugin.instance, "startVideoChatRecording").mockReturnValue();
  onTestFinished(() => record.mockRestore());
  const item = Object.assign(new WordSentence(), { eng: "cat", duration: 3000 });
  const panel = new FollowButtonPanelScheduler(FollowMode.word, item);
  // Without an attached panel `startRecord` would stop before the recording, as its `isHere` asks
  // for `updatePanel`.
  panel.attach(() => {});
  onTestFinished(() => panel.dispose());
  await saveWordScore("cat", 80);
  panel.startRecord();
  // Permission, path and signal sound come first, so the recorder is called some time after
  // `startRecord`.
  await expect.poll(() => record.mock.calls.length).toBe(1);
  const scored = new Promise((resolve) => (panel.onScore = resolve));
  return { scored, ...record.mock.lastCall![0] };
}

test("a word keeps its score when a later reading cannot be scored", async () => {
  const { scored, onFailure, onResult } = await readWord();
  onFailure?.(new Error("no answer"));
  // `onScore` is told before the choice whether to save, in the same run, so a wrong save would
  // have begun by now.
  await scored;
  expect(await getWordScore("cat")).toBe(80);
  onResult?.(good);
  await expect.poll(() => getWordScore("cat")).toBe(90);
});

test("a score that comes after its learner has gone is not the next one's", async () => {
  const { onResult } = await readWord();
  setLearner("bella");
  onResult?.(good);
  // Nothing is expected to happen, so there is nothing to poll for; the wait gives a wrong save
  // time to land.
  await wait(50);
  expect(await getWordScore("cat")).toBeUndefined();
});

test("a sentence that was read well loses its red words, also when she goes on at once", async () => {
  await startPhone({ frame: false });
  const record = vi.spyOn(RecorderPlugin.instance, "startVideoChatRecording").mockReturnValue();
  onTestFinished(() => record.mockRestore());
  const json = { English: "A cat sleeps", UnfamiliarWordIndexes: [1] };
  const [item, next] = [WordSentence.fromJson(json), WordSentence.fromJson(json)];
  const panel = new FollowButtonPanelScheduler(FollowMode.sentenceBoard, item);
  panel.attach(() => {});
  onTestFinished(() => panel.dispose());
  panel.startRecord();
  await expect.poll(() => record.mock.calls.length).toBe(1);
  // The service did not say how long it takes.
  expect(panel.curSecond).toBeGreaterThan(5);
  record.mock.lastCall?.[0].onResult?.(good);
  // No score animation has ended yet, so `switchSentence` itself has to hand the empty list of
  // missed words to the former item before it takes the next, which keeps its [1].
  panel.switchSentence(next);
  expect([item?.wordIndex, next?.wordIndex]).toEqual([[], [1]]);
});
