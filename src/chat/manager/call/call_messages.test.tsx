import { expect, test } from "vitest";
import { MessageType } from "@/channels/service/messages";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { startTestCall } from "@/chat/testing_engine";
import { TargetUser } from "@/im/model/call_records_match";
import { Message } from "@/packages/zr_im/model/im_message";

const { score, scoreReceived } = MessageType;

/** In the second line of a dialogue with somebody. */
function talk(versionCode = 22_201) {
  const talking = startTestCall();
  const { call, requests } = talking;
  call.partner = Object.assign(new TargetUser(), { updateVersionCode: versionCode });
  call.partner.parseTargetUserId("12:9");
  call.chatState = VideoChatState.chatting;
  call.progress.sentenceIndex = 1;
  call.turns.turnToPartner();
  const told = (type: number) =>
    requests("/qz_rtc/v1/send_message").flatMap(({ params }) =>
      params.message_type === type ? (params.ext as Record<string, string>).msg_id : [],
    );
  const hear = (index: number, id: string) => {
    const ext = { score: "80", index: String(index), msg_id: id };
    call.messages.onPartnerScore(new Message({ ext }));
  };
  return { ...talking, told, hear };
}

test("a score is sent until it has arrived", async () => {
  const { call, pass, told } = talk();
  call.messages.sendScore("7_1", 0, { score: "90" });
  await pass(7000);
  expect(told(score)).toHaveLength(3);
  call.messages.onScoreReceived("7_1_0");
  await pass(60_000);
  expect(told(score)).toHaveLength(3);
});

test("a partner whose app does not answer gets a score once", async () => {
  const { call, pass, told } = talk(22_200);
  call.messages.sendScore("7_1", 0, { score: "90" });
  await pass(60_000);
  expect(told(score)).toHaveLength(1);
});

test("a partner's score counts once, for its own line", async () => {
  const { call, pass, told, hear } = talk();
  hear(2, "7_2_0");
  hear(0, "7_0_0");
  await pass(0);
  expect(told(scoreReceived)).toEqual(["7_0_0"]);
  expect(call.progress.partnerScores).toEqual([]);
  hear(1, "7_1_0");
  hear(1, "7_1_0");
  await pass(0);
  expect(call.progress.partnerScores).toEqual([80]);
  expect(told(scoreReceived)).toEqual(["7_0_0", "7_1_0"]);
});

test("a lost score is found by its line, and only by that", async () => {
  const { call, pass, told } = talk(22_200);
  call.messages.sendScore("7_1", 0, { score: "90" });
  call.messages.sendScore("7_10", 2, { score: "40" });
  await pass(0);
  call.messages.onScoreAsked("7_1");
  call.messages.onScoreAsked("7_0");
  await pass(0);
  expect(told(score)).toEqual(["7_1_0", "7_10_2", "7_1_0"]);
});
