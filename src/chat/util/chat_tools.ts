import type { HttpHeaders } from "@/channels/network";
import type { CallEngine } from "@/chat/manager/call_engine";
import { callOpened, currentCall } from "@/chat/manager/current_call";
import { hasPartner, VideoChatState } from "@/chat/model/video_chat_state";
import { callSomeoneToChat, sendMessage } from "@/chat/util/call_api";
import { askUntilAnswered, type Callbacks } from "@/chat/util/chat_request";
import { QZToast } from "@/common/component/toast";
import { isNetworkNotAvailable } from "@/common/plugin/reachability_plugin";
import { onQZEvent } from "@/common/util/applog";
import type { SceneRoute } from "@/common/util/common_page_observer";
import { homeKey } from "@/common/util/home_key";
import { watchLearner } from "@/common/util/learner";
import { checkLoginAndProfile, checkVideoChatIsBlocked } from "@/common/util/login_guards";
import { askPermissions, permissionQuestion } from "@/common/util/permission_guards";
import { openPage, type OpenPageOptions } from "@/common/util/push_page_route";
import { IMManager } from "@/im/manager/im_manager";
import type { TargetUser } from "@/im/model/call_records_match";
import type { FriendInfo } from "@/im/model/friend_info";
import { targetUserOf } from "@/im/util/target_user";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import type { Route } from "@/toolkit/route";
import { textOf } from "@/toolkit/text_of";
import { elapsedSince, within } from "@/toolkit/timer";

const log = (text: string) => void Alog.info("video chat", text);
const logError = (text: string) => void Alog.error("video chat", text);
const toast = (text: string) => void QZToast.showToast(text);

/** Whether the call page has been asked for and not closed since: its file may take a while. */
let isPageWanted = false;

/** `isPageWanted` keeps it the only one. */
export async function openCallPage(
  props: Parameters<typeof pages.VideoChatPage>[0],
  options?: OpenPageOptions,
): Promise<void> {
  isPageWanted = true;
  await openPage(pages.VideoChatPage(props), options);
  isPageWanted = false;
}

export const hasCallPage = (): boolean => isPageWanted || currentCall.value !== undefined;

interface Start {
  enterFrom?: string | undefined;
  /** Looks for a partner at once. */
  autoMatch?: boolean;
  practiceWithMachine?: boolean;
  /** Of the topic. */
  tid?: string | undefined;
  star?: number | undefined;
}

/** Opens the call page, or comes back to it, and starts a search or a practice where asked. */
export async function openVideoChatPage(start: Start = {}): Promise<void> {
  const { enterFrom, autoMatch = false, practiceWithMachine = false, tid, star } = start;
  if ((autoMatch || practiceWithMachine) && !(await mayFilm())) return;
  if (!hasCallPage()) {
    const props = {
      enterFrom,
      startLookingFor: autoMatch,
      practiceWithMachine,
      topicId: tid,
      star,
    };
    return void openCallPage(props);
  }
  popUntilVideoChatPage();
  const call = await callOpened();
  if (!call || hasMatched()) return;
  if (autoMatch) void call.startLookingForChatPartner(enterFrom, { tid, star });
  else if (practiceWithMachine) call.startPracticeWithMachine({ enterFrom, tid, star });
}

export function startMatchWithTopic(tid: string | undefined, enterFrom: string): void {
  void openVideoChatPage({ enterFrom, autoMatch: true, tid });
}

interface Calling {
  targetUser?: TargetUser | undefined;
  friendInfo?: FriendInfo | undefined;
  enterFrom?: string | undefined;
  topicId?: string | undefined;
  star?: number | undefined;
}

let isPlacingCall = false;

/** Calls somebody, if the learner may, and shows how it goes. One of the two says whom. */
export async function startVideoChatByCalling(calling: Calling): Promise<void> {
  if (isPlacingCall) return;
  isPlacingCall = true;
  try {
    if (hasMatched()) return log("hasMatched");
    if ((await mayChat(calling.enterFrom)) && (await mayFilm())) await placeCall(calling);
  } finally {
    isPlacingCall = false;
  }
}

/** Whether the learner is signed in as far as a call needs it, and not shut out of calls. */
export async function mayChat(
  enterFrom = "",
  afterPage = () => Promise.resolve(),
): Promise<boolean> {
  const gate = await checkLoginAndProfile({ enterFrom, fromVideoChat: true });
  if (!gate.loginPassed || !gate.profilePassed) {
    toast(gate.loginPassed ? "请补全资料" : "请先登录");
    return false;
  }
  if (gate.pageShown) await afterPage();
  return !checkVideoChatIsBlocked();
}

async function placeCall(calling: Calling): Promise<void> {
  const { friendInfo, topicId } = calling;
  const partner = calling.targetUser ?? (friendInfo && targetUserOf(friendInfo.userId, friendInfo));
  if (!partner) {
    logError("targetUser 为 null，无法连线");
    return toast("网络出错了");
  }
  if (isNetworkNotAvailable()) return toast("网络出错");
  onQZEvent("call_someone", { extMap: { target_id: partner.uid } });
  const call = await showCalling(partner, calling);
  if (call) void ring(call, partner, topicId);
}

/** Rings somebody up for as long as the learner sees that she calls. */
async function ring(
  call: CallEngine,
  partner: TargetUser,
  topicId: string | undefined,
): Promise<void> {
  const isWanted = call.watchCalling();
  const hasMessenger = await IMManager.instance.waitForLogin();
  if (!isWanted()) return;
  const ask = (callbacks: Callbacks<boolean>) => callSomeoneToChat(partner, topicId, callbacks);
  const isChatting = hasMessenger ? await answerInTime(ask, isWanted) : "";
  if (!isWanted()) return;
  if (typeof isChatting === "string") {
    toast("网络出错");
    return call.stopCalling({ popConnectingPage: true });
  }
  log(`连线:${partner.id}, chatting:${isChatting}`);
  if (!isChatting || call.chatState !== VideoChatState.connecting) return;
  call.changeToNotConnectedState({ targetUser: partner });
}

async function showCalling(
  partner: TargetUser,
  { enterFrom, star }: Calling,
): Promise<CallEngine | undefined> {
  if (!hasCallPage()) {
    const props = { targetUser: partner, enterFrom, star };
    void openCallPage(
      { ...props, initialChatState: VideoChatState.connecting },
      { mayRepeat: true },
    );
    return callOpened();
  }
  const call = await callOpened();
  if (!call || hasMatched()) return undefined;
  if (star !== undefined) call.challengeStar = star;
  const ended = call.directionalCall(partner);
  const isCalling = call.watchCalling();
  const onStop = () => call.stopCalling({ popConnectingPage: true });
  const page = pages.CallingPage({ avatar: partner.avatar, ended, onStop });
  // A link may close the page, and nobody calls unseen.
  void openPage(page, { mayRepeat: true }).then(() => isCalling() && onStop());
  return call;
}

/** Within this time a partner is there, or is given up. */
const partnerPatience = 15_000;

/** What the service answers while the learner waits for a partner, or a text when it does not. */
export const answerInTime = <T>(
  ask: (callbacks: Callbacks<T>) => void,
  mayGoOn: () => boolean,
): Promise<T | string> => {
  const answer = new Promise<T | string>((resolve) => {
    ask({ onSuccess: resolve, onFailure: resolve, mayGoOn });
  });
  return within(partnerPatience, answer).catch(textOf);
};

/**
 * Tells the partner of a call something through the service. Answers whether that has taken it;
 * nothing when it has not answered for as long as `mayGoOn` says that the message means something.
 */
export async function sendMessageToUser(
  targetUserId: string | undefined,
  type: number,
  ext: Record<string, string> = {},
  mayGoOn = trueFor(partnerPatience),
): Promise<boolean | undefined> {
  const isHere = watchLearner();
  const send = async (headers: HttpHeaders) => {
    const reply = await sendMessage(
      { target_user: targetUserId, message_type: type, ext },
      headers,
    );
    if (typeof reply === "string" || reply.code !== 0) {
      logError(`${type} send fail, ${textOf(reply)}`);
      onQZEvent("send_message", { extMap: { result: "fail", msgType: type } });
    }
    return reply;
  };
  const reply = await askUntilAnswered(send, () => isHere() && mayGoOn());
  return reply && reply.code === 0;
}

function trueFor(time: number): () => boolean {
  const start = performance.now();
  return () => elapsedSince(start) < time;
}

/** Asks for the camera and the microphone where needed. A question that is open is waited for. */
export async function mayFilm(): Promise<boolean> {
  while (permissionQuestion) await permissionQuestion.promise;
  return askPermissions(["camera", "microphone"]);
}

const sceneOf = (route: Route) => (route as Partial<SceneRoute>).scene?.name;

/** Closes the pages that lie over the call, which may still be on its way. */
export function popUntilVideoChatPage(): void {
  const { navigator } = homeKey.context ?? {};
  const isThere = () => {
    const top = navigator?.routes.findLast((route) => route.isFirst || sceneOf(route));
    return !top || top.isFirst || sceneOf(top) === "VideoChatPage";
  };
  navigator?.popUntil(isThere);
}

/** Whether there is a partner in the open call. */
export const hasMatched = (): boolean =>
  currentCall.value !== undefined && hasPartner(currentCall.value.chatState);

/** Whether the learner is calling somebody. */
export function isCalled(userId: string | undefined): boolean {
  const { isCalling = false, connectingPartner } = currentCall.value ?? {};
  return isCalling && userId !== undefined && connectingPartner?.userId === userId;
}

/** Whether somebody is not signed in; so is nobody. */
export const isUnLoginUser = (user: TargetUser | undefined): boolean =>
  !user?.id || user.id.startsWith("22");
