import { beforeEach, expect, test, vi } from "vitest";
import { topicStarChanges } from "@/chat/manager/game_progress_manager";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { startTestCall } from "@/chat/testing_engine";
import { QZToast } from "@/common/component/toast";
import { playAudioByIdStr } from "@/common/util/audio_player";
import { setLearner } from "@/common/util/learner";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { Completer } from "@/toolkit/completer";
import { wait } from "@/toolkit/timer";

const { init, countingDown, chatting, helping, success, failed } = VideoChatState;

const stars: unknown[] = [];
topicStarChanges.listen((change) => stars.push(change));
beforeEach(() => void stars.splice(0));

/** From the start to the learner's first line, which is the second one. */
async function startReading(star = 1) {
  const practice = startTestCall();
  practice.call.startPracticeWithMachine({ tid: "7", star });
  await practice.pass(3000);
  await practice.finishVoice();
  await practice.pass(3000);
  expect(practice.read).toEqual(["Line 1."]);
  return practice;
}

/** From there to the end of the dialogue. */
async function readToEnd({ pass, score, finishVoice }: ReturnType<typeof startTestCall>) {
  await score(80);
  await pass(2000);
  await finishVoice();
  await pass(3000);
  await score(90);
}

test("a dialogue with the machine is read line by line, to its star", async () => {
  const { call, pass, score, finishVoice, played, requests, read } = await startReading();
  await score(80);
  await pass(2000);
  await finishVoice();
  await pass(3000);
  expect(played).toEqual(["vid-0", "vid-2"]);
  expect(read).toEqual(["Line 1.", "Line 3."]);
  await score(90);
  await pass(1500);
  expect(call.chatState).toBe(chatting);
  await pass(1000);
  expect(call.chatState).toBe(success);
  expect(stars).toEqual([{ topicId: "7", star: 1 }]);
  expect(call.endGameDialogCompleter?.isCompleted).toBe(true);
  expect(requests("/api/v1/game/end")).toHaveLength(1);
  const [end] = requests("/qz_rtc/v1/end_chat");
  expect(end?.params).toMatchObject({ category: "1", tid: "7", score: "85", total_sentence: "2" });
});

test.for([
  { star: 1, toHelp: 2, toEnd: 4 },
  { star: 3, toHelp: 3, toEnd: 5 },
])(
  "read for star $star, a line gets help after $toHelp misses and ends the dialogue after $toEnd",
  async (limits) => {
    const { call, pass, score } = await startReading(limits.star);
    for (let misses = 1; misses <= limits.toEnd; misses++) {
      await score(30);
      expect(call.chatState).toBe(misses === limits.toHelp ? helping : chatting);
      if (misses === limits.toHelp) call.finishHelp();
      await pass(3000);
    }
    expect(call.chatState).toBe(failed);
  },
);

test("help ends by itself, but not in the middle of the sentence that is played", async () => {
  const { call, pass, score } = await startReading();
  await score(30);
  await pass(3000);
  await score(30);
  call.onSentenceAudioPlay(true);
  await pass(1000 * call.helpTime);
  expect(call.chatState).toBe(helping);
  call.onSentenceAudioPlay(false);
  expect(call.chatState).toBe(chatting);
});

test("help goes on after a phone call in the middle of the sentence", async () => {
  const { call, pass, score, played, finishVoice } = await startReading();
  await score(30);
  await pass(3000);
  await score(30);
  playAudioByIdStr("vid-1", { onComplete: () => call.onSentenceAudioPlay(false) });
  call.onSentenceAudioPlay(true);
  const { length } = played;
  call.onInactive();
  call.onResumed();
  expect(played.slice(length)).toEqual(["vid-1"]);
  await finishVoice();
  call.onInactive();
  call.onResumed();
  expect(played).toHaveLength(length + 1);
});

test("help that was skipped does not shorten the next one", async () => {
  const { call, pass, score, finishVoice } = await startReading();
  await score(30);
  await pass(3000);
  await score(30);
  call.finishHelp();
  await pass(1600);
  await score(80);
  await pass(1600);
  await finishVoice();
  await pass(2100);
  await score(30);
  await pass(3000);
  await score(30);
  expect(call.chatState).toBe(helping);
  await pass(1000 * call.helpTime - 500);
  expect(call.chatState).toBe(helping);
});

test("a recording ends with its time, whatever lies over the page", async () => {
  const { end, pass } = await startReading();
  end.mockClear();
  await pass(5000);
  expect(end).toHaveBeenCalledOnce();
});

test("a line during which the app was left is read again and is no miss", async () => {
  const { call, pass, score, read } = await startReading();
  call.onInactive();
  await score(0);
  await pass(20_000);
  expect(call.failTimes).toBe(0);
  expect(read).toHaveLength(1);
  call.onResumed();
  await pass(2000);
  expect(read).toEqual(["Line 1.", "Line 1."]);
});

test("a line that cannot be scored is read again and is no miss, though not for ever", async () => {
  const { call, failScore, read } = await startReading();
  await failScore();
  await failScore();
  expect(read).toEqual(["Line 1.", "Line 1.", "Line 1."]);
  expect(call.failTimes).toBe(0);
  await failScore();
  expect(call.failTimes).toBe(1);
});

test("the machine goes on with its line when the phone has stopped it meanwhile", async () => {
  const { call, pass, played, finishVoice, read } = startTestCall();
  call.startPracticeWithMachine({ tid: "7" });
  await pass(4000);
  call.onInactive();
  call.onResumed();
  expect(played).toEqual(["vid-0", "vid-0"]);
  await finishVoice();
  await pass(3000);
  expect(read).toEqual(["Line 1."]);
  call.onInactive();
  call.onResumed();
  expect(played).toHaveLength(2);
});

test("a line whose recording was taken by another page is read again and is no miss", async () => {
  const { call, pass, read } = await startReading();
  await pass(5000 + 15_000);
  expect(read).toEqual(["Line 1.", "Line 1."]);
  expect(call.failTimes).toBe(0);
});

test("a dialogue counts although the network was away at its start and at its end", async () => {
  const { call, pass, score, finishVoice, requests, replies } = startTestCall();
  const answers = { ...replies };
  const cut = (path: string) => {
    replies[path] = () => {
      throw new Error("no network");
    };
  };
  cut("/api/v1/game/start");
  call.startPracticeWithMachine({ tid: "7" });
  await pass(4000);
  Object.assign(replies, answers);
  await pass(4000);
  await finishVoice();
  await pass(3000);
  await score(80);
  await pass(2000);
  await finishVoice();
  await pass(3000);
  cut("/api/v1/game/end");
  const toast = vi.spyOn(QZToast, "showToast");
  await score(90);
  await pass(5000);
  expect(call.chatState).toBe(success);
  expect(call.topicStar).toBeUndefined();
  expect(toast.mock.calls).toEqual([["网络不给力"]]);
  Object.assign(replies, answers);
  await pass(10_000);
  expect(call.topicStar).toBe(1);
  expect(requests("/api/v1/game/end").at(-1)?.params).toEqual({ game_id: "g1" });
});

test("a line of a practice counts although the reply to its start got lost", async () => {
  const { call, pass, finishVoice, replies } = startTestCall();
  const start = replies["/api/v1/game/start"]!;
  replies["/api/v1/game/start"] = () => {
    replies["/api/v1/game/start"] = start;
    return new Promise(() => {});
  };
  call.startPracticeWithMachine({ tid: "7" });
  for (let seconds = 0; seconds < 10; seconds++) {
    await pass(1000);
    await finishVoice();
  }
  const { calls } = vi.mocked(RecorderPlugin.instance.startVideoChatRecording).mock;
  expect(calls.map(([{ gameId }]) => gameId)).toEqual(["g1"]);
});

test.for([
  { told: "the star", info: { 7: { star: 2 } }, star: 2, toasts: [] },
  { told: "why there is none", info: new Error("稍后再试"), toasts: [["对话已结束"]] },
])("a star whose answer got lost: $told is told", async ({ info, star, toasts }) => {
  const practice = await startReading();
  const { call, pass, replies } = practice;
  const answers = [new Error("对话已结束"), undefined];
  replies["/api/v1/game/end"] = () => {
    const answer = answers.pop();
    if (!answer) throw new Error("no network");
    return answer;
  };
  replies["/api/v1/game/topic/mget"] = () => info;
  const toast = vi.spyOn(QZToast, "showToast");
  await readToEnd(practice);
  await pass(5000);
  expect(call.topicStar).toBe(star);
  expect(toast.mock.calls).toEqual(toasts);
});

test("a star that is told late is not taken for the next learner's", async () => {
  setLearner("1");
  const practice = await startReading();
  const { pass, replies } = practice;
  const told = new Completer();
  const end = replies["/api/v1/game/end"];
  replies["/api/v1/game/end"] = async (params) => {
    await told.promise;
    return end?.(params);
  };
  await readToEnd(practice);
  await pass(2000);
  setLearner("2");
  told.complete();
  await pass(1000);
  expect(stars).toEqual([]);
});

test("the result comes although nobody tells what the dialogue has earned", async () => {
  const practice = await startReading();
  const { call, pass, replies } = practice;
  const show = vi.spyOn(call.dialogManager, "showEndChatDialog").mockResolvedValue();
  replies["/qz_rtc/v1/end_chat"] = () => new Promise(() => {});
  await readToEnd(practice);
  await pass(5000);
  expect(show).toHaveBeenCalledOnce();
});

test("a line that nobody can read is passed over, one without a voice can be read in silence", async () => {
  const { call, pass, replies, read } = startTestCall();
  const line = { English: "Hi!", Role: "A", Duration: 5000 };
  const dialogue = [null, line, { ...line, Role: "B", Duration: 0 }];
  const answer = { Role: "B", TargetUserRole: "A", Topics: [{ TId: "7", Dialogue: dialogue }] };
  replies["/qz_rtc/v1/dialogue"] = () => answer;
  call.startPracticeWithMachine({ tid: "7" });
  await pass(3000);
  expect(call.progress.sentenceIndex).toBe(1);
  await pass(8000);
  expect(read).toEqual(["Hi!"]);
});

test("nothing of a call goes on after its end", async () => {
  const { call, pass, score, finishVoice, read } = await startReading();
  call.resetChatState();
  await score(90);
  await pass(20_000);
  expect(call.chatState).toBe(init);

  call.startPracticeWithMachine({ tid: "7" });
  await pass(2500);
  call.resetChatState();
  await finishVoice();
  await pass(20_000);
  expect(call.chatState).toBe(init);
  expect(read).toHaveLength(1);
});

test("a line whose voice fails can be read in silence, and the practice goes on", async () => {
  const { call, pass, failVoice, finishVoice, read } = startTestCall();
  call.startPracticeWithMachine({ tid: "7" });
  await pass(3000);
  await failVoice();
  await finishVoice();
  await pass(4900);
  expect(call.progress.sentenceIndex).toBe(0);
  await pass(3000);
  expect(read).toEqual(["Line 1."]);
});

test("the dialogue waits for a topic that comes late", async () => {
  const { call, pass, replies } = startTestCall();
  const dialogue = replies["/qz_rtc/v1/dialogue"];
  replies["/qz_rtc/v1/dialogue"] = async (params) => {
    await wait(5000);
    return dialogue?.(params);
  };
  call.startPracticeWithMachine({ tid: "7" });
  await pass(4900);
  expect(call.chatState).toBe(countingDown);
  await pass(200);
  expect(call.chatState).toBe(chatting);
});

test("a topic is had although the network was away for a moment, each time", async () => {
  const { call, pass, replies } = startTestCall();
  const dialogue = replies["/qz_rtc/v1/dialogue"];
  for (const [tid, absence] of [
    ["8", 10_000],
    ["9", 2000],
  ] as const) {
    replies["/qz_rtc/v1/dialogue"] = () => {
      throw new Error("no network");
    };
    call.switchTopic(tid);
    await pass(absence);
    replies["/qz_rtc/v1/dialogue"] = dialogue!;
    await pass(2000);
  }
  expect(call.topic?.id).toBe("9");
});

test("a dialogue does not wait long for a topic whose reply got lost", async () => {
  const { call, pass, replies } = startTestCall();
  const dialogue = replies["/qz_rtc/v1/dialogue"]!;
  replies["/qz_rtc/v1/dialogue"] = () => new Promise(() => {});
  call.startPracticeWithMachine({ tid: "7" });
  await pass(1000);
  replies["/qz_rtc/v1/dialogue"] = dialogue;
  await pass(6000);
  expect(call.chatState).toBe(chatting);
});

test("a call without any topic ends", async () => {
  const { call, pass, replies } = startTestCall();
  replies["/qz_rtc/v1/dialogue"] = () => ({ Topics: [] });
  call.startPracticeWithMachine({ tid: "7" });
  await pass(5000);
  expect(call.chatState).toBe(init);
});
