import { expect, test, vi } from "vitest";
import { FollowButtonPanelScheduler } from "@/chat/manager/follow_button_panel_scheduler";
import { getWordScore, saveWordScore } from "@/chat/util/dialogue_follow_audio_cache";
import { FollowMode } from "@/chat/util/follow_panel_event_util";
import { nobody, setLearner } from "@/common/util/learner";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { WordSentence } from "@/word/model/review_item";
import { startPhone } from "../../../demo/phone/phone";

test("a word keeps its score when a later reading cannot be scored", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  setLearner(nobody);
  const record = vi.spyOn(RecorderPlugin.instance, "startVideoChatRecording").mockReturnValue();
  const item = Object.assign(new WordSentence(), { eng: "cat", duration: 3000 });
  const panel = new FollowButtonPanelScheduler(FollowMode.word, item);
  panel.attach(() => {});
  await saveWordScore("cat", 80);
  panel.startRecord();
  await expect.poll(() => record.mock.calls.length).toBe(1);
  const scored = new Promise((resolve) => (panel.onScore = resolve));
  record.mock.lastCall?.[0].onFailure?.(new Error("no answer"));
  await scored;
  expect(await getWordScore("cat")).toBe(80);

  record.mock.lastCall?.[0].onResult?.({
    score: 90,
    level: RecordSentenceLevel.excellent,
    badWords: [],
    audioId: "1",
  });
  await expect.poll(() => getWordScore("cat")).toBe(90);
  panel.dispose();
  record.mockRestore();
});
