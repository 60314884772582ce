import { expect, test } from "vitest";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { finish } from "@/chat/testing_person";
import { MessageType } from "@/im/model/message_type";

const { chatting } = VideoChatState;
const { exchangeRoles, exchangeRolesAccepted, retry, retryAccepted } = MessageType;
const { challenge, challengeOnTopic, topicSwitchAccepted } = MessageType;

test("roles are swapped once for each time that the partner was asked, however she agrees", async () => {
  const { call, hear, pass } = await finish();
  const roles = [...call.topicRoles];
  await hear(exchangeRolesAccepted, {}, { msgId: "1" });
  expect(call.topicRoles).toEqual(roles);
  call.sendMessageToPartnerByService(exchangeRoles);
  await hear(exchangeRolesAccepted, {}, { msgId: "2" });
  await hear(exchangeRolesAccepted, {}, { msgId: "2" });
  await pass(5000);
  // The partner's phone may have sent it twice.
  await hear(exchangeRolesAccepted, {}, { msgId: "3" });
  expect(call.chatState).toBe(chatting);
  expect(call.topicRoles).toEqual(roles.reverse());
});

const crossing = [
  { wish: exchangeRoles, agreement: exchangeRolesAccepted, roles: ["B", "A"], tid: "7" },
  { wish: retry, agreement: retryAccepted, roles: ["A", "B"], tid: "7" },
  { wish: challengeOnTopic, agreement: topicSwitchAccepted, roles: ["A", "B"], tid: "8" },
];

test.for(
  crossing.flatMap((row) => [
    { ...row, delay: -1 },
    { ...row, delay: 1, roles: ["B", "A"], tid: "7" },
  ]),
)("when both agree at once, the earlier agreement holds: $wish, $delay", async (row) => {
  const { wish, agreement, delay, roles, tid } = row;
  const ext = { tid: "8" };
  const { call, hear, pass } = await finish();
  call.sendMessageToPartnerByService(wish, { ext });
  // The partner has asked for a challenge in the learner's role.
  call.agree(challenge, { star: 2, role: "B" }, { star: "2", role: "A" });
  await hear(agreement, { ...ext, request_time: String(Date.now() + delay) });
  await pass(5000);
  expect(call.chatState).toBe(chatting);
  expect([call.topicRoles, call.tid]).toEqual([roles, tid]);
});
