import { expect, onTestFinished, test, vi } from "vitest";
import { MessageType } from "@/channels/service/messages";
import { ChatButtonType, MatchCondition } from "@/chat/model/call_records";
import { ChatTopic } from "@/chat/model/chat_topic";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { startTestCall } from "@/chat/testing_engine";
import { finish, found, meet, room, search, talk } from "@/chat/testing_person";
import { turnAway } from "@/chat/util/turned_away";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { LiveCoreParams } from "@/common/plugin/rtc_plugin";
import { serviceClock } from "@/common/util/service_clock";
import { FriendManager } from "@/im/manager/friend_manager";
import { TargetUser } from "@/im/model/call_records_match";
import { Message } from "@/packages/zr_im/model/im_message";
import { Completer } from "@/toolkit/completer";
import { wait } from "@/toolkit/timer";

const { init, lookingFor, noMatch, left, freeChatLeft, joiningRoom } = VideoChatState;
const { match, chatting, freeChat, success } = VideoChatState;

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

test("a search hears that nobody was found also when a friend writes just then", async () => {
  const { hearTogether, requests } = await search();
  const old = { msgType: MessageType.text, sender: "8", createdAt: Date.now() - 121_000 };
  await hearTogether(
    old,
    { msgType: MessageType.text, sender: "8" },
    { msgType: MessageType.matchFailed, sender: "1" },
  );
  const scenes = requests("/qz_rtc/v1/random_match").map(({ params }) => params.scene);
  expect(scenes).toEqual(["0", "1"]);
});

test("what the service has not heard of a search is said again", async () => {
  const { call, pass, requests, replies } = await search();
  call.cancelMatching();
  const path = "/qz_rtc/v1/random_match";
  const nearby = Object.assign(new MatchCondition(), { name: "附近", field: "near_by" });
  for (const [ask, heard] of [
    [() => void call.startLookingForChatPartner("video_chat"), { relay: "0" }],
    [() => call.confirmMatchWithTopic(true), { relay: "1" }],
    [() => call.selectMatchCondition(nearby), { near_by: "1" }],
  ] as const) {
    replies[path] = () => new Promise(() => {});
    ask();
    await pass(1000);
    const { length } = requests(path);
    delete replies[path];
    await pass(20_000);
    const later = requests(path).slice(length);
    expect(later.map(({ params }) => params)).toMatchObject([heard]);
  }
  replies["/qz_rtc/v1/match/query"] = () => found;
  await pass(6000);
  expect(call.chatState).toBe(joiningRoom);
});

test("a search that the service refuses ends, and says why", async () => {
  const { call, pass, replies } = startTestCall();
  const toast = vi.spyOn(QZToast, "showToast");
  replies["/qz_rtc/v1/random_match"] = () => new Error("今天的次数用完了");
  await call.startLookingForChatPartner("video_chat");
  await pass(1000);
  expect(call.chatState).toBe(noMatch);
  expect(toast).toHaveBeenCalledWith("今天的次数用完了");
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

test("the machine reads no dialogue alone when its topic cannot be had after a call", async () => {
  const { call, pass, replies } = await talk();
  call.partnerLeave();
  replies["/qz_rtc/v1/dialogue"] = () => {
    throw new Error("no network");
  };
  call.startPracticeWithMachine({ tid: "7" });
  await pass(8000);
  expect(call.chatState).toBe(init);
});

test("a dialogue whose start was lost is scored from its first line, and earns points", async () => {
  const { call, pass, read, replies } = await meet();
  let isLost = true;
  for (const [path, reply] of [
    ["/qz_rtc/v1/start_conversation", { can_acquire_bonus_point: true }],
    ["/api/v1/game/start", { id: "g1" }],
  ] as const) {
    replies[path] = () => (isLost ? new Promise(() => {}) : reply);
  }
  await pass(5000);
  expect(read).toEqual([]);
  isLost = false;
  await pass(4000);
  expect(read).toEqual(["Line 0."]);
  expect(call.progress).toMatchObject({ gameId: "g1", canAcquireBonusPoint: true });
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
  await pass(121_000);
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

const userOf = (id: string) => {
  const user = new TargetUser();
  user.parseTargetUserId(id);
  return user;
};

/** Somebody has invited the learner, and the service has opened her room. */
function invitationOf(id: string) {
  const params = LiveCoreParams.fromJsonString(room("room2"));
  return { partner: userOf(id), room: params, scene: 1, msgId: "5", tid: "7", versionCode: 22_201 };
}

test("who accepts an invitation meets her inviter, not those whom she called before", async () => {
  const { call, pass, showPartner } = startTestCall();
  call.changeToNotConnectedState({ targetUser: userOf("12:7") });
  void call.directionalCall(userOf("12:8"));
  call.awaitInviter();
  expect(call.isCalling).toBe(false);
  call.acceptInvite(invitationOf("12:9"));
  showPartner();
  await pass(6000);
  expect(call.partner?.userId).toBe("9");
  expect(call.chatState).toBe(chatting);
});

test("who is invited to the topic of her last call gets a role again", async () => {
  const { call, pass, showPartner } = await talk();
  call.partnerLeave();
  call.awaitInviter();
  call.acceptInvite(invitationOf("12:8"));
  showPartner();
  await pass(6000);
  expect(call.chatState).toBe(chatting);
  expect(call.topicRoles).toEqual(["B", "A"]);
});

test("while an inviter is awaited nothing else begins", async () => {
  const { call, pass, requests } = startTestCall();
  const isAwaited = call.awaitInviter();
  expect(call.chatState).toBe(joiningRoom);
  await call.startLookingForChatPartner("video_chat");
  call.startPracticeWithMachine({ tid: "7" });
  await pass(1000);
  expect(requests("/qz_rtc/v1/random_match")).toEqual([]);
  expect(call.chatState).toBe(joiningRoom);
  expect(isAwaited()).toBe(true);
  call.resetChatState();
  expect(isAwaited()).toBe(false);
});

test("a match leads nobody into a call who has not looked for one", async () => {
  const { call, pass, hear, hostCalls } = startTestCall();
  const ask = vi.spyOn(call.dialogManager, "showMatchDialog").mockReturnValue();
  const ext = { target_user: "12:9", live_core_params: room("room1"), tid: "7" };
  await hear(MessageType.matchSuccess, ext, { sender: "9" });
  await pass(1000);
  expect(call.chatState).toBe(init);
  expect(hostCalls.some(({ method }) => method === "joinChannel")).toBe(false);
  ask.mock.lastCall?.[1]();
  await pass(1000);
  expect(call.chatState).toBe(joiningRoom);

  call.resetChatState();
  turnAway(new Message({ msgType: MessageType.matchSuccess, sender: "9" }));
  await hear(MessageType.matchSuccess, ext, { sender: "9" });
  expect(ask).toHaveBeenCalledOnce();
});

test("a search meets whom the service names, and asks before it meets anybody else", async () => {
  const { call, hear, pass, requests } = await search();
  const ask = vi.spyOn(call.dialogManager, "showMatchDialog").mockReturnValue();
  const ext = { target_user: "12:9", live_core_params: room("room1"), tid: "7" };
  await hear(MessageType.matchSuccess, ext, { sender: "8" });
  await pass(6900);
  expect([call.chatState, ask.mock.calls]).toEqual([lookingFor, []]);
  await pass(200);
  ask.mock.lastCall?.[1]();
  await pass(0);
  expect([call.chatState, call.partner?.uid]).toEqual([joiningRoom, "8"]);
  expect(requests("/qz_rtc/v1/cancel_match")).toEqual([]);

  call.resetChatState();
  await call.startLookingForChatPartner("video_chat");
  await hear(MessageType.matchSuccess, ext, { sender: "111055423425" });
  expect([call.chatState, call.partner?.uid]).toEqual([joiningRoom, "9"]);
});

test("who accepts a call that she has given up is met, though she looks for others by now", async () => {
  const { call, hear, pass } = await search();
  vi.spyOn(call.dialogManager, "showMatchDialog").mockReturnValue();
  const answer = async (sender: string) => {
    const ext = { target_user: "12:9", live_core_params: room("room1"), tid: "7" };
    await hear(MessageType.matchSuccess, ext, { sender });
    return [call.chatState, call.partner?.uid];
  };
  const callInVain = async () => {
    call.cancelMatching();
    void call.directionalCall(userOf("12:9"));
    call.stopCalling({ popConnectingPage: true });
    await call.startLookingForChatPartner("video_chat");
  };
  await callInVain();
  expect(await answer("8")).toEqual([lookingFor, undefined]);
  expect(await answer("9")).toEqual([joiningRoom, "9"]);

  // Whom she has left, turned away or called long ago does not get her back.
  call.resetChatState();
  await call.startLookingForChatPartner("video_chat");
  expect(await answer("9")).toEqual([lookingFor, undefined]);
  await callInVain();
  turnAway(new Message({ msgType: MessageType.chatInvitation, sender: "9" }));
  expect(await answer("9")).toEqual([lookingFor, undefined]);
  await callInVain();
  await pass(300_000);
  expect(await answer("9")).toEqual([lookingFor, undefined]);
});

test("who says that he is a machine is left like anybody else", async () => {
  const { call, replies, pass, showPartner, hostCalls } = await search();
  const target_user_info = { ...found.target_user_info, user_type: "2" };
  replies["/qz_rtc/v1/match/query"] = () => ({ ...found, target_user_info });
  await pass(6000);
  showPartner();
  await pass(0);
  expect(call.chatState).toBe(match);
  call.resetChatState();
  expect(hostCalls.some(({ method }) => method === "leaveChannel")).toBe(true);
});

test.for([
  ["a stranger", "8", init],
  ["her friend", "9", joiningRoom],
  ["the service", "111055423425", joiningRoom],
] as const)("while she calls a friend, %s answers: state %s, %s", async ([, sender, state]) => {
  const { call, hear } = startTestCall();
  const ask = vi.spyOn(call.dialogManager, "showMatchDialog").mockReturnValue();
  void call.directionalCall(userOf("12:9"));
  const ext = { target_user: "12:9", live_core_params: room("room1"), tid: "7" };
  await hear(MessageType.matchSuccess, ext, { sender });
  expect(call.chatState).toBe(state);
  expect(ask).toHaveBeenCalledTimes(state === init ? 1 : 0);
});

test("a minor who practises with the machine is asked into no call", async () => {
  const { call, hear, pass } = startTestCall();
  vi.spyOn(UserAccountManager.instance, "isCurUserUnderage", "get").mockReturnValue(true);
  const askToMeet = vi.spyOn(call.dialogManager, "showMatchDialog").mockReturnValue();
  const askForTopic = vi.spyOn(call.dialogManager, "showConfirmMatchWithTopicDialog");
  await hear(MessageType.confirmTopic, {}, { sender: "8", content: "?" });
  call.startPracticeWithMachine({ tid: "7" });
  await pass(5000);
  const ext = { target_user: "12:8", live_core_params: room("room1"), tid: "7" };
  await hear(MessageType.matchSuccess, ext, { sender: "8" });
  expect(call.isMachine).toBe(true);
  expect(askToMeet).not.toHaveBeenCalled();
  expect(askForTopic).not.toHaveBeenCalled();
});

test("a search begins only with the messenger, by which the partner will speak", async () => {
  const { call, pass, requests, messenger } = startTestCall();
  const signedIn = new Completer<boolean>();
  messenger.waitForLogin = () => signedIn.promise;
  await call.startLookingForChatPartner("video_chat");
  await pass(1000);
  expect(call.chatState).toBe(lookingFor);
  signedIn.complete(false);
  await pass(0);
  expect(call.chatState).toBe(noMatch);
  expect(requests("/qz_rtc/v1/random_match")).toEqual([]);
});

test("a search whose match got lost on its way begins again", async () => {
  const { call, replies, pass, requests } = await search();
  replies["/qz_rtc/v1/match/query"] = () => new Promise(() => {});
  await pass(5000);
  delete replies["/qz_rtc/v1/match/query"];
  await pass(19_000);
  expect(requests("/qz_rtc/v1/random_match")).toHaveLength(1);
  await pass(20_000);
  expect(call.chatState).toBe(lookingFor);
  const scenes = requests("/qz_rtc/v1/random_match").map(({ params }) => params.scene);
  expect(scenes).toEqual(["0", "0"]);
});

test("a search without a network says so, and is none", async () => {
  const { call, pass, requests } = startTestCall();
  const phone = ReachabilityPlugin.instance;
  phone.networkStatus = NetworkStatus.notReachable;
  onTestFinished(() => void (phone.networkStatus = undefined));
  const toast = vi.spyOn(QZToast, "showToast");
  await call.startLookingForChatPartner("video_chat");
  await pass(1000);
  expect(toast.mock.calls).toEqual([["网络不给力"]]);
  expect(requests("/qz_rtc/v1/random_match")).toEqual([]);
});

test("who was called in vain is told nothing of what the learner does next", async () => {
  const { call, pass, told, requests } = startTestCall();
  call.changeToNotConnectedState({ targetUser: userOf("12:8") });
  call.startPracticeWithMachine({ tid: "7" });
  await pass(1000);
  expect(told(MessageType.topicSwitched)).toEqual([]);
  const [wanted] = requests("/qz_rtc/v1/dialogue");
  expect(wanted?.params.target_user).toBeUndefined();
});

test("a call that is cancelled after its answer is left, and its page closes with it", async () => {
  const { call, pass, hear } = startTestCall();
  const onEnd = vi.fn<() => void>();
  void call.directionalCall(userOf("12:9")).then(onEnd);
  const ext = { target_user: "12:9", live_core_params: room("room1"), tid: "7" };
  await hear(MessageType.matchSuccess, ext, { sender: "9" });
  expect(call.chatState).toBe(joiningRoom);
  expect(onEnd).not.toHaveBeenCalled();
  call.stopCalling({ popConnectingPage: true });
  await pass(0);
  expect(call.chatState).toBe(init);
  expect(onEnd).toHaveBeenCalledOnce();
});

test("a notice ends a call that is being placed", async () => {
  const { call, hear } = startTestCall();
  void call.directionalCall(userOf("12:9"));
  expect(call.isCalling).toBe(true);
  await hear(MessageType.notice, {}, { content: "维护通知", sender: "1" });
  expect(call.isCalling).toBe(false);
});

test("only the partner is listened to, and only to what is new", async () => {
  const { call, hear, pass } = await finish();
  const ext = { tid: "8" };
  await hear(MessageType.topicSwitched, ext, { sender: "10" });
  await hear(MessageType.topicSwitched, ext, { createdAt: Date.now() - 121_000 });
  await pass(1000);
  expect(call.tid).toBe("7");
  await hear(MessageType.topicSwitched, ext);
  expect(call.tid).toBe("8");
});

test("nobody changes the topic in the middle of a dialogue", async () => {
  const { call, hear, pass } = await talk();
  await hear(MessageType.topicSwitched, { tid: "8" });
  await pass(1000);
  expect([call.tid, call.topic?.id]).toEqual(["7", "7"]);
});

test("a partner is heard on a phone whose clock is set ahead", async () => {
  const { call, hear, pass } = await finish();
  const setAhead = (time: number) =>
    serviceClock.learn(Date.now() - time, { sentAt: performance.now(), precision: 1 });
  onTestFinished(() => setAhead(0));
  setAhead(300_000);
  for (const [tid, age, heard] of [
    ["8", 1000, "8"],
    ["9", 121_000, "8"],
  ] as const) {
    await hear(MessageType.topicSwitched, { tid }, { createdAt: Date.now() - 300_000 - age });
    await pass(1000);
    expect(call.tid).toBe(heard);
  }
});

test("of two topics the one holds whose side has begun to count first", async () => {
  const { call, hear, pass } = await meet();
  await pass(1000);
  const time = call.opening.countdownTime ?? 0;
  call.chatState = VideoChatState.countingDown;
  await hear(MessageType.topicOfDialogue, { tid: "8", time: String(time) });
  expect(call.tid).toBe("7");
  await hear(MessageType.topicOfDialogue, { tid: "8", time: String(time - 1) });
  expect(call.tid).toBe("8");
  // Both read by now.
  call.chatState = chatting;
  await hear(MessageType.topicOfDialogue, { tid: "9", time: "0" });
  expect(call.tid).toBe("8");
});

test.for([MessageType.chatForbidden, MessageType.accountForbidden])(
  "a ban (%i) ends the call and keeps others from beginning, also before the profile knows of it",
  async (ban) => {
    const { call, hear, replies } = await talk();
    const earlier = new Completer<object>();
    replies["/qz_user/v1/profile"] = () => earlier.promise;
    const profile = UserAccountManager.instance.getUserProfile();
    await hear(ban, {}, { content: "不文明", sender: "111055423425" });
    expect(call.chatState).toBe(init);
    earlier.complete({ profile: { user_id: 1, nick_name: "小米", gender: 2, underage: 0 } });
    expect(await profile).toMatchObject({ nickname: "小米" });
    await call.startLookingForChatPartner("video_chat");
    expect(call.chatState).toBe(init);
  },
);

test("of two bans that come at once both hold", async () => {
  const { hearTogether, pass, replies } = await talk();
  replies["/qz_user/v1/profile"] = () => new Promise(() => {});
  const sender = "111055423425";
  const { chatForbidden, accountForbidden } = MessageType;
  await hearTogether({ msgType: accountForbidden, sender }, { msgType: chatForbidden, sender });
  await pass(0);
  const { user } = UserAccountManager.instance;
  expect([user?.accountBlocked, user?.videoChatFeatureBlocked]).toEqual([true, true]);
});

type HostCalls = ReturnType<typeof startTestCall>["hostCalls"];

function isMicrophoneClosed(hostCalls: HostCalls): boolean | undefined {
  const mute = hostCalls.findLast(({ method }) => method === "muteLocalAudio");
  return (mute?.args as { isMute: boolean } | undefined)?.isMute;
}

test("from the free chat to her line in the next dialogue nobody hears the learner", async () => {
  const { call, pass, hostCalls, replies } = await finish();
  expect(isMicrophoneClosed(hostCalls)).toBe(false);
  // The service takes its time for the topic.
  const dialogue = replies["/qz_rtc/v1/dialogue"];
  replies["/qz_rtc/v1/dialogue"] = async (params) => {
    await wait(2000);
    return dialogue?.(params);
  };
  call.agree(MessageType.challengeOnTopic, { tid: "8" });
  await pass(0);
  expect(call.chatState).toBe(VideoChatState.countingDown);
  expect(isMicrophoneClosed(hostCalls)).toBe(true);
  await pass(2400);
  expect([call.chatState, isMicrophoneClosed(hostCalls)]).toEqual([chatting, true]);
  await pass(2000);
  expect(isMicrophoneClosed(hostCalls)).toBe(false);
});

test("who leaves the app is heard by nobody until she is back, whatever begins meanwhile", async () => {
  const { call, hear, pass, hostCalls } = await finish();
  const isMuted = () => isMicrophoneClosed(hostCalls);
  expect([call.chatState, isMuted()]).toEqual([freeChat, false]);
  call.onPaused();
  expect(isMuted()).toBe(true);
  vi.spyOn(FriendManager.instance, "isFriend").mockReturnValue(true);
  await hear(MessageType.continueFreeChat);
  await pass(300);
  expect([call.chatState, isMuted()]).toEqual([freeChat, true]);
  call.onResumed();
  expect(isMuted()).toBe(false);
  call.partnerLeave();
  call.onPaused();
  call.onResumed();
  expect(isMuted()).toBe(true);
});

test("a stranger cannot begin another free chat", async () => {
  const { call, hear, pass } = await finish();
  await pass(121_000);
  await hear(MessageType.continueFreeChat);
  await pass(1000);
  expect(call.chatState).toBe(success);
});

test.for([
  ["9", "请注意文明聊天"],
  ["111055423425", "别打广告"],
] as const)("a warning that %s sends says: %s", async ([sender, text]) => {
  const { hear } = await talk();
  const toast = vi.spyOn(QZToast, "showToast");
  await hear(MessageType.civilityWarning, {}, { sender, content: "别打广告" });
  expect(toast.mock.calls).toEqual([[text]]);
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
  await pass(300_000);
  expect(call.chatState).toBe(freeChat);
  await pass(1000);
  expect(call.chatState).toBe(success);
});

test("two who become friends get the time of friends", async () => {
  const { call, hear, pass } = await finish();
  await pass(100_000);
  vi.spyOn(FriendManager.instance, "isFriend").mockReturnValue(true);
  vi.spyOn(FriendManager.instance, "hasBecomeFriend").mockResolvedValue(true);
  await hear(MessageType.friendAccepted);
  await pass(299_000);
  expect(call.chatState).toBe(freeChat);
  await pass(3000);
  expect(call.chatState).toBe(success);
});

const { addFriend, retry, exchangeRole, switchTheme, practiceWithAI } = ChatButtonType;
const every = [addFriend, retry, exchangeRole, switchTheme, ChatButtonType.match, practiceWithAI];

test.for([
  { isMachine: false, state: success, buttons: every },
  { isMachine: false, state: init, buttons: [switchTheme, ChatButtonType.match] },
  {
    isMachine: true,
    state: success,
    buttons: [ChatButtonType.match, retry, exchangeRole, switchTheme],
  },
])("offers what makes sense: %o", ({ isMachine, state, buttons }) => {
  const { call } = startTestCall();
  UserAccountManager.instance.isLogin = true;
  call.partner = Object.assign(new TargetUser(), { isMachine });
  call.topic = Object.assign(new ChatTopic(), { lessonId: "5", needPurchased: state !== success });
  call.chatState = state;
  expect(call.getChatButtons().map(({ type }) => type)).toEqual(buttons);
});
