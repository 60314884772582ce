import { expect, test } from "vitest";
import { buttonsOf, titleOf } from "@/chat/manager/call/end_of_dialogue";
import { SceneStatus } from "@/chat/model/call_records";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { standInCall } from "@/chat/testing_call";

const { not_pass: open, pass, grasp } = SceneStatus;

test.each([
  [undefined, false, "person", open, "未完成对话...", ["再来一次", "查看句子"]],
  [undefined, true, "person", open, "未完成对话...", ["打开字幕聊", "再来一次", "查看句子"]],
  [1, false, "machine", open, "恭喜获得1星", ["挑战2星", "再来一次"]],
  [2, true, "person", open, "恭喜过关", ["下一关", "挑战3星"]],
  [4, true, "person", pass, "恭喜获得4星", ["下一关", "挑战5星", "下个场景"]],
  [5, true, "person", open, "恭喜掌握对话", ["下一关", "挑战6星", "下个场景"]],
  [5, true, "machine", open, "恭喜掌握对话", ["下一关", "挑战6星", "匹配真人聊"]],
  [6, true, "person", grasp, "恭喜精通对话", ["下个场景", "下一关", "再来一次"]],
  [6, true, "machine", open, "恭喜精通对话", ["下一关", "匹配真人聊"]],
])("%s stars, challenge %s, with a %s", (star, isChallenge, partner, sceneStatus, title, texts) => {
  const isMachine = partner === "machine";
  // The chat state does not affect the texts, because buttonsOf looks for the partner only inside
  // a tap.
  const call = standInCall(VideoChatState.success, { isMachine });
  const end = { star, isChallenge, isMachine, sceneStatus, tips: undefined, eventParams: {} };
  expect(titleOf(end)).toBe(title);
  expect(buttonsOf(call, end).map(({ text }) => text)).toEqual(texts);
  // The service's title must win over the star's in each row.
  expect(titleOf({ ...end, tips: "太棒了" })).toBe("太棒了");
});
