import { expect, test, vi } from "vitest";
import { ChatButtonType } from "@/chat/model/call_records";
import { ChatTopic } from "@/chat/model/chat_topic";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { startTestCall } from "@/chat/testing_engine";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Gender, User, UserType } from "@/common/model/user";
import { LiveCoreParams } from "@/common/plugin/rtc_plugin";
import { FriendManager } from "@/im/manager/friend_manager";
import { TargetUser } from "@/im/model/call_records_match";
import { MessageType } from "@/im/model/message_type";

const { init, lookingFor, noMatch, left, freeChatLeft, joiningRoom } = VideoChatState;
const { match, chatting, freeChat, success } = VideoChatState;

const room = (id: string) => JSON.stringify({ ChannelId: id, Token: "key", UserId: "1" });

const found = {
  live_core_params: room("room1"),
  tid: "7",
  uuid: "u1",
  user_info: { user_role: "A" },
  target_user_info: {
    user_key: "12:9",
    nickname: "小鹿",
    user_type: "0",
    update_version_code: "22201",
    user_role: "B",
  },
};

/** A search by somebody who is signed in, and for whom nobody is there yet. */
async function search() {
  const account = UserAccountManager.instance;
  const searching = startTestCall();
  account.isLogin = true;
  void account.updateUser(new User({ userId: "1", gender: Gender.girl, underage: false }));
  await searching.pass(0);
  void searching.call.startLookingForChatPartner("video_chat");
  await searching.pass(0);
  return searching;
}

/** A partner is found, and her picture appears. */
async function meet() {
  const meeting = await search();
  const { replies, pass, tiles, call } = meeting;
  replies["/qz_rtc/v1/match/query"] = () => found;
  await pass(6000);
  expect(call.chatState).toBe(joiningRoom);
  tiles.remoteVideoViewInited = true;
  await pass(500);
  expect(call.chatState).toBe(match);
  return meeting;
}

/** Up to the learner's first line, which is the first of the dialogue. */
async function talk() {
  const talking = await meet();
  await talking.pass(4000);
  expect(talking.call.chatState).toBe(chatting);
  expect(talking.read).toEqual(["Line 0."]);
  return talking;
}

/** Reads the whole dialogue with the partner. */
async function finish() {
  const talking = await talk();
  const { pass, score, hear } = talking;
  for (const line of [0, 2]) {
    await score(80);
    await pass(1600);
    await hear(MessageType.score, {
      score: "90",
      index: String(line + 1),
      msg_id: `7_${line + 1}_0`,
    });
    await pass(3200);
  }
  return talking;
}

test("a search finds a partner, meets her in her room and tells her the topic", async () => {
  const { call, told, pass } = await meet();
  expect(call.partner?.nickname).toBe("小鹿");
  await pass(1000);
  expect(told(MessageType.ready)).toMatchObject([{ tid: "7" }]);
  expect(told(MessageType.topicOfDialogue)).toMatchObject([{ tid: "7" }]);
});

test("a search that finds nobody asks five more times, then gives up", async () => {
  const { call, hear, pass, requests } = await search();
  await hear(MessageType.matchFailed, {}, { sender: "1" });
  await hear(MessageType.matchFailed, {}, { sender: "1" });
  await pass(44_000);
  expect(call.chatState).toBe(lookingFor);
  await pass(1000);
  expect(call.chatState).toBe(noMatch);
  const scenes = requests("/qz_rtc/v1/random_match").map(({ params }) => params.scene);
  expect(scenes).toEqual(["0", "1", "1", "1", "1", "1", "1"]);
});

test("a search that the service has not heard of is begun again", async () => {
  const { call, pass, requests, replies } = await search();
  call.cancelMatching();
  replies["/qz_rtc/v1/random_match"] = () => {
    throw new Error("no network");
  };
  void call.startLookingForChatPartner("video_chat");
  await pass(1000);
  delete replies["/qz_rtc/v1/random_match"];
  await pass(10_000);
  expect(requests("/qz_rtc/v1/random_match")).toHaveLength(3);
});

test("a partner who is found after the search was cancelled is not met", async () => {
  const { call, replies, pass, requests } = await search();
  replies["/qz_rtc/v1/match/query"] = () => found;
  await pass(5200);
  call.cancelMatching();
  await pass(10_000);
  expect(call.chatState).toBe(noMatch);
  expect(requests("/qz_rtc/v1/cancel_match")).toHaveLength(1);
});

test("a partner whose picture never appears is given up after 15 seconds", async () => {
  const { call, replies, pass, events } = await search();
  replies["/qz_rtc/v1/match/query"] = () => found;
  await pass(5500 + 14_900);
  expect(call.chatState).toBe(joiningRoom);
  await pass(200);
  expect(call.chatState).toBe(left);
  expect(events).toContainEqual(expect.objectContaining({ result: "fail_join_room" }));
});

test("a partner who is busy elsewhere is not waited for", async () => {
  const { call, replies, pass, hear } = await search();
  replies["/qz_rtc/v1/match/query"] = () => found;
  await pass(6000);
  await hear(MessageType.partnerElsewhere);
  expect(call.chatState).toBe(left);
});

test("a partner who leaves ends the dialogue, and nothing of it goes on", async () => {
  const { call, score, pass, read, requests } = await talk();
  await score(80);
  call.partnerLeave();
  await pass(30_000);
  expect(call.chatState).toBe(left);
  expect(read).toHaveLength(1);
  const ends = requests("/qz_rtc/v1/end_chat").map(({ params }) => params.category);
  expect(ends).toEqual(["1", "0"]);

  call.startPracticeWithMachine({ tid: "7" });
  call.partnerLeave();
  expect(call.chatState).toBe(match);
});

test("a partner's score that does not come is asked for until it does", async () => {
  const { score, pass, told, hear, call } = await talk();
  await score(80);
  await pass(1500 + 7000);
  expect(told(MessageType.scoreOverdue)).toMatchObject([{ msg_id: "7_1" }]);
  await pass(10_000);
  expect(told(MessageType.scoreOverdue)).toHaveLength(2);
  await hear(MessageType.score, { score: "90", index: "1", msg_id: "7_1_0" });
  await pass(20_000);
  expect(told(MessageType.scoreOverdue)).toHaveLength(2);
  expect(call.progress.sentenceIndex).toBe(2);
});

test("a score that is lost after a miss is asked for as well", async () => {
  const { score, pass, told, hear } = await talk();
  await score(80);
  await pass(1500);
  await hear(MessageType.score, { score: "30", index: "1", msg_id: "7_1_1" });
  await pass(1500 + 7000);
  expect(told(MessageType.scoreOverdue)).toMatchObject([{ msg_id: "7_1" }]);
});

test("a partner who tells her score twice has read one line", async () => {
  const { call, score, pass, hear } = await talk();
  await score(80);
  await pass(1500);
  await hear(MessageType.score, { score: "90" });
  await hear(MessageType.score, { score: "90" });
  await pass(3200);
  expect(call.progress.sentenceIndex).toBe(2);
  expect(call.progress.partnerScores).toEqual([90]);
});

test("who has helped lets the partner read again, also when a miss of hers was lost", async () => {
  const { call, score, pass, hear, read, told } = await talk();
  await score(80);
  await pass(1500);
  await hear(MessageType.score, { score: "30", index: "1", need_help: "true", msg_id: "7_1_2" });
  expect(call.chatState).toBe(VideoChatState.helping);
  await hear(MessageType.helpFinished);
  await pass(2000);
  expect(read).toHaveLength(1);
  expect(told(MessageType.helpFinished)).toEqual([]);
});

test("after the dialogue the two talk freely until the time is over", async () => {
  const { call, pass, requests } = await finish();
  expect(call.chatState).toBe(freeChat);
  await pass(120_000);
  expect(call.chatState).toBe(success);
  const ends = requests("/qz_rtc/v1/end_chat").map(({ params }) => params.category);
  expect(ends).toEqual(["1", "2"]);
  call.partnerLeave();
  expect(call.chatState).toBe(freeChatLeft);
});

test("right after a dialogue one can look for somebody else", async () => {
  const { call, pass, score, hear } = await talk();
  call.progress.sentenceIndex = 3;
  call.turns.turnToPartner();
  await hear(MessageType.score, { score: "90", index: "3", msg_id: "7_3_0" });
  await pass(1600);
  expect(call.chatState).toBe(chatting);
  await call.chatWithOther();
  await score(80);
  await pass(3000);
  expect(call.chatState).toBe(lookingFor);
  expect(call.partner).toBeUndefined();
});

test("who accepts an invitation is not taken for the one she called before", async () => {
  const { call, pass, tiles } = startTestCall();
  const [called, inviter] = ["12:8", "12:9"].map((id) => {
    const user = new TargetUser();
    user.parseTargetUserId(id);
    return user;
  });
  call.changeToNotConnectedState({ targetUser: called });
  const invitation = { scene: 1, msgId: "5", tid: "7", versionCode: 22_201 };
  const params = LiveCoreParams.fromJsonString(room("room2"));
  call.acceptInvite({ partner: inviter as TargetUser, room: params, ...invitation });
  tiles.remoteVideoViewInited = true;
  await pass(2000);
  expect(call.partner?.userId).toBe("9");
  expect(call.chatState).toBe(chatting);
});

test("who is invited to the topic of her last call gets a role again", async () => {
  const { call, pass, tiles } = await talk();
  call.partnerLeave();
  const partner = new TargetUser();
  partner.parseTargetUserId("12:8");
  const invitation = { scene: 1, msgId: "5", tid: "7", versionCode: 22_201 };
  const params = LiveCoreParams.fromJsonString(room("room2"));
  call.acceptInvite({ partner, room: params, ...invitation });
  tiles.remoteVideoViewInited = true;
  await pass(3000);
  expect(call.chatState).toBe(chatting);
  expect(call.topicRoles).toEqual(["B", "A"]);
});

test("who begins to practise with the machine no longer waits for her inviter", async () => {
  const { call, pass, tiles } = startTestCall();
  const partner = new TargetUser();
  partner.parseTargetUserId("12:9");
  const invitation = { scene: 1, msgId: "5", tid: "7", versionCode: 22_201 };
  call.acceptInvite({
    partner,
    room: LiveCoreParams.fromJsonString(room("room2")),
    ...invitation,
  });
  await pass(1000);
  call.startPracticeWithMachine({ tid: "7" });
  await pass(20_000);
  expect(call.isMachine).toBe(true);
  expect(call.chatState).toBe(chatting);
  expect(tiles.remoteVideoViewInited).toBe(false);
});

test("only the partner is listened to, and only to what is new", async () => {
  const { call, hear, pass } = await talk();
  const ext = { tid: "8" };
  await hear(MessageType.topicSwitched, ext, { sender: "10" });
  await hear(MessageType.topicSwitched, ext, { createdAt: Date.now() - 121_000 });
  await pass(1000);
  expect(call.tid).toBe("7");
  await hear(MessageType.topicSwitched, ext);
  expect(call.tid).toBe("8");
});

test("roles that are swapped are not swapped back by the same message", async () => {
  const { call, hear, pass } = await talk();
  const roles = [...call.topicRoles];
  await hear(MessageType.exchangeRolesAccepted, {}, { msgId: "1" });
  await hear(MessageType.exchangeRolesAccepted, {}, { msgId: "1" });
  await pass(5000);
  expect(call.topicRoles).toEqual(roles.reverse());
});

test("roles are swapped once when the partner's phone has sent its answer again", async () => {
  const { call, hear, pass } = await finish();
  const roles = [...call.topicRoles];
  await hear(MessageType.exchangeRolesAccepted, {}, { msgId: "1" });
  await pass(2000);
  await hear(MessageType.exchangeRolesAccepted, {}, { msgId: "2" });
  expect(call.topicRoles).toEqual(roles.reverse());
});

test("of two topics the one holds whose side has begun to count first", async () => {
  const { call, hear, pass } = await meet();
  await pass(1000);
  const time = call.opening.countdownTime ?? 0;
  await hear(MessageType.topicOfDialogue, { tid: "8", time: String(time) });
  expect(call.tid).toBe("7");
  await hear(MessageType.topicOfDialogue, { tid: "8", time: String(time - 1) });
  expect(call.tid).toBe("8");
});

test("a ban ends the call and keeps others from beginning", async () => {
  const { call, hear } = await talk();
  await hear(MessageType.chatForbidden, {}, { content: "不文明", sender: "99" });
  expect(call.chatState).toBe(init);
  await call.startLookingForChatPartner("video_chat");
  expect(call.chatState).toBe(init);
});

test("friends go on talking when one of them wants to", async () => {
  const { call, hear, pass } = await finish();
  vi.spyOn(FriendManager.instance, "isFriend").mockReturnValue(true);
  await hear(MessageType.continueFreeChat, { nick_name: "小鹿" });
  expect(call.chatState).toBe(success);
  await pass(300);
  expect(call.chatState).toBe(freeChat);
  // The one who has begun as well hears of it late.
  await hear(MessageType.continueFreeChat, { nick_name: "小鹿" });
  await pass(299_000);
  expect(call.chatState).toBe(freeChat);
  await pass(1000);
  expect(call.chatState).toBe(success);
});

test("two who become friends get the time of friends", async () => {
  const { call, hear, pass } = await finish();
  await pass(100_000);
  vi.spyOn(FriendManager.instance, "isFriend").mockReturnValue(true);
  await hear(MessageType.friendAccepted);
  await pass(299_000);
  expect(call.chatState).toBe(freeChat);
  await pass(2000);
  expect(call.chatState).toBe(success);
});

const { addFriend, retry, exchangeRole, switchTheme, practiceWithAI } = ChatButtonType;
const every = [addFriend, retry, exchangeRole, switchTheme, ChatButtonType.match, practiceWithAI];

test.for([
  { partner: UserType.normal, state: success, buttons: every },
  { partner: UserType.normal, state: init, buttons: [switchTheme, ChatButtonType.match] },
  {
    partner: UserType.fake,
    state: success,
    buttons: [ChatButtonType.match, retry, exchangeRole, switchTheme],
  },
])("offers what makes sense: %o", ({ partner, state, buttons }) => {
  const { call } = startTestCall();
  UserAccountManager.instance.isLogin = true;
  call.partner = Object.assign(new TargetUser(), { userType: partner });
  call.topic = Object.assign(new ChatTopic(), { lessonId: "5", needPurchased: state !== success });
  call.chatState = state;
  expect(call.getChatButtons().map(({ type }) => type)).toEqual(buttons);
});
