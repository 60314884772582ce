import { expect, onTestFinished, test, vi } from "vitest";
import { MessageType } from "@/channels/service/messages";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { finish, talk } from "@/chat/testing_person";
import { QZToast } from "@/common/component/toast";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";

const { chatting, freeChat } = VideoChatState;
const { exchangeRoles, exchangeRolesAccepted, retry, retryAccepted } = MessageType;
const { challenge, challengeAccepted, challengeOnTopic, topicSwitchAccepted } = MessageType;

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

/** The partner hears nothing of the learner until the returned function is called. */
function cutOff(
  replies: Awaited<ReturnType<typeof finish>>["replies"],
  reply: () => unknown = failing,
): () => void {
  const path = "/qz_rtc/v1/send_message";
  replies[path] = reply;
  return () => void delete replies[path];
}

function failing(): never {
  throw new Error("no network");
}

test.for([
  ["fails", failing, 1000],
  ["gets lost", () => new Promise(() => {}), 4000],
] as const)(
  "who agrees takes her partner with her, also when her word %s at first",
  async ([, reply, patience]) => {
    const { call, pass, replies, told } = await finish();
    const mend = cutOff(replies, reply);
    call.agree(retry);
    await pass(2500);
    expect(call.chatState).toBe(freeChat);
    mend();
    await pass(patience);
    expect(told(retryAccepted).length).toBeGreaterThan(1);
    expect(call.chatState).toBe(chatting);
  },
);

test("who agrees begins with her partner, though nobody says that he knows of it", async () => {
  const { call, hear, replies } = await finish();
  replies["/qz_rtc/v1/send_message"] = () => new Promise(() => {});
  call.agree(retry);
  await hear(MessageType.topicOfDialogue, { tid: "7", time: String(Date.now()) });
  expect(call.chatState).toBe(chatting);
});

test("who agrees, and asks for something else before that is known, begins what she agreed to", async () => {
  const { call, hear, pass, replies } = await finish();
  const roles = [...call.topicRoles];
  replies["/qz_rtc/v1/send_message"] = () => new Promise(() => {});
  call.agree(retry);
  call.sendMessageToPartnerByService(exchangeRoles);
  await hear(MessageType.topicOfDialogue, { tid: "7", time: String(Date.now()) });
  await pass(4000);
  expect([call.chatState, call.topicRoles]).toEqual([chatting, roles]);
});

test("an agreement that the service refuses leaves the partner's in force", async () => {
  const { call, hear, pass, replies } = await finish();
  const roles = [...call.topicRoles];
  call.sendMessageToPartnerByService(exchangeRoles);
  await pass(0);
  replies["/qz_rtc/v1/send_message"] = () => new Error("not now");
  call.agree(retry);
  await pass(1000);
  await hear(exchangeRolesAccepted, { request_time: String(Date.now()) });
  await pass(4000);
  expect([call.chatState, call.topicRoles]).toEqual([chatting, roles.reverse()]);
});

test("who agrees as a dialogue ends begins with her partner, too", async () => {
  const { call, hear, pass, replies } = await talk();
  replies["/api/v1/game/end"] = replies["/qz_rtc/v1/send_message"] = () => new Promise(() => {});
  call.progress.sentenceIndex = 3;
  call.turns.turnToPartner();
  await hear(MessageType.score, { score: "90", index: "3", msg_id: "7_3_0" });
  await pass(1600);
  expect(call.isFinishing).toBe(true);
  call.agree(retry);
  await hear(MessageType.topicOfDialogue, { tid: "7", time: String(Date.now()) });
  expect(call.isFinishing).toBe(false);
  expect(call.progress.sentenceIndex).toBeLessThan(1);
});

interface Lost {
  wish: MessageType;
  agreement: MessageType;
  ext?: Record<string, string>;
  roles?: string[];
  tid?: string;
}

test.for<Lost>([
  { wish: exchangeRoles, agreement: exchangeRolesAccepted, roles: ["B", "A"] },
  {
    wish: challenge,
    agreement: challengeAccepted,
    ext: { star: "4", role: "B" },
    roles: ["B", "A"],
  },
  {
    wish: challengeOnTopic,
    agreement: topicSwitchAccepted,
    ext: { tid: "8", star: "4" },
    tid: "8",
  },
])("an agreement that is late or lost is known by the partner's count: $wish", async (row) => {
  const { wish, agreement, ext, roles = ["A", "B"], tid = "7" } = row;
  const { call, hear, pass } = await finish();
  call.sendMessageToPartnerByService(wish, { ext });
  await hear(MessageType.topicOfDialogue, { tid, time: String(Date.now()) });
  await pass(4000);
  expect(call.chatState).toBe(chatting);
  const { countdownTime } = call.opening;
  await hear(agreement, ext);
  expect(call.opening.countdownTime).toBe(countdownTime);
  expect([call.topicRoles, call.tid]).toEqual([roles, tid]);
  expect(call.challengeStar).toBe(ext ? 4 : 1);
});

test.for([
  { news: "late", roles: ["B", "A"] },
  { news: "lost", roles: ["A", "B"] },
])("who has asked for one star and then for another reads, the agreement is $news", async (row) => {
  const { call, hear, pass } = await finish();
  call.sendMessageToPartnerByService(challenge, { ext: { star: "4", role: "B" } });
  call.sendMessageToPartnerByService(challenge, { ext: { star: "3", role: "A" } });
  await hear(MessageType.topicOfDialogue, { tid: "7", time: String(Date.now()) });
  await pass(1000);
  if (row.news === "late") await hear(challengeAccepted, { star: "4", role: "B" });
  await pass(7000);
  expect([call.chatState, call.topicRoles]).toEqual([chatting, row.roles]);
});

test("who has no network as another topic begins reads it, too, once she has one again", async () => {
  const { call, hear, pass, replies } = await finish();
  const phone = ReachabilityPlugin.instance;
  const { networkStatus } = phone;
  onTestFinished(() => void (phone.networkStatus = networkStatus));
  const toast = vi.spyOn(QZToast, "showToast");
  call.sendMessageToPartnerByService(challengeOnTopic, { ext: { tid: "8" } });
  const path = "/qz_rtc/v1/dialogue";
  const dialogue = replies[path]!;
  replies[path] = failing;
  phone.networkStatus = NetworkStatus.notReachable;
  await hear(topicSwitchAccepted, { tid: "8" });
  await pass(20_000);
  expect(call.chatState).toBe(VideoChatState.countingDown);
  expect(toast).toHaveBeenLastCalledWith("网络不给力");
  replies[path] = dialogue;
  phone.networkStatus = NetworkStatus.reachableViaWiFi;
  phone.onReachabilityChanged.add(NetworkStatus.reachableViaWiFi);
  await pass(1000);
  expect([call.chatState, call.topic?.id]).toEqual([chatting, "8"]);
});

test("a request is said to be sent once it is, and only then", async () => {
  const { call, pass, replies } = await finish();
  const toast = vi.spyOn(QZToast, "showToast");
  const mend = cutOff(replies);
  call.sendMessageToPartnerByService(retry, { showToast: true });
  await pass(5000);
  expect(toast.mock.calls).toEqual([["网络不太稳定"]]);
  mend();
  await pass(4000);
  expect(toast.mock.calls.slice(1)).toEqual([["请求已发送"]]);
});

test("what was asked for lapses with the next round", async () => {
  const { call, hear, pass } = await finish();
  call.sendMessageToPartnerByService(retry);
  call.agree(exchangeRoles);
  await pass(5000);
  expect(call.chatState).toBe(chatting);
  const { countdownTime } = call.opening;
  await hear(retryAccepted);
  expect(call.opening.countdownTime).toBe(countdownTime);
});

test("with an older app both agreements hold, hers first", async () => {
  const { call, hear } = await finish();
  const roles = [...call.topicRoles];
  call.sendMessageToPartnerByService(retry);
  call.agree(exchangeRoles);
  await hear(retryAccepted);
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
    // Of the same moment the one with the lower number.
    { ...row, delay: 0 },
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
