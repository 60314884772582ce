import { expect, test, vi } from "vitest";
import { MessageType } from "@/channels/service/messages";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { found, talk } from "@/chat/testing_person";
import { Completer } from "@/toolkit/completer";

const { left } = VideoChatState;

test.for([
  ["opens when the partner has left", false],
  ["stays away when the next one has left, too", true],
] as const)("the late result of a dialogue %s", async ([, hasNext]) => {
  const { call, hear, pass, read, replies, showPartner } = await talk();
  const show = vi.spyOn(call.dialogManager, "showEndChatDialog").mockResolvedValue();
  const answer = new Completer();
  replies["/api/v1/game/end"] = async () => {
    await answer.promise;
    return { star: 1, topic_star: 1 };
  };
  call.progress.sentenceIndex = 3;
  call.turns.turnToPartner();
  await hear(MessageType.score, { score: "90", index: "3", msg_id: "7_3_0" });
  await pass(1600);
  call.partnerLeave();
  expect(call.chatState).toBe(left);
  if (hasNext) {
    await call.startLookingForChatPartner("video_chat");
    replies["/qz_rtc/v1/match/query"] = () => found;
    await pass(6000);
    showPartner();
    await pass(6000);
    call.partnerLeave();
  }
  expect(read).toHaveLength(hasNext ? 2 : 1);
  answer.complete();
  await pass(5000);
  expect(show).toHaveBeenCalledTimes(hasNext ? 0 : 1);
});
