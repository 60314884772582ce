import { callOpened, currentCall } from "@/chat/manager/current_call";
import { hasPartner, VideoChatState } from "@/chat/model/video_chat_state";
import {
  type AcceptedInvitation,
  acceptInvite,
  callSomeoneToChat,
  reportPopupWindowEvent,
  sendMessage,
} from "@/chat/util/call_api";
import { ChatDialogEventUtils } from "@/chat/util/chat_dialog_event_utils";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { defaultAvatarUrl } from "@/common/model/user";
import { onQZEvent } from "@/common/util/applog";
import { currentSceneName } from "@/common/util/common_page_observer";
import { homeKey } from "@/common/util/home_key";
import { checkLoginAndProfile, checkVideoChatIsBlocked } from "@/common/util/login_guards";
import { executeWithPermissions, permissionQuestion } from "@/common/util/permission_guards";
import { openPage } from "@/common/util/push_page_route";
import { liveChallenges } from "@/course/util/live_challenges";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { TargetUser } from "@/im/model/call_records_match";
import type { FriendInfo } from "@/im/model/friend_info";
import { MessageType } from "@/im/model/message_type";
import { messageExtValue } from "@/im/utils/im_utils";
import { targetUserOf } from "@/im/utils/target_user";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { asInt } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { Timer, wait } from "@/toolkit/timer";

const log = (text: string) => void Alog.info("video chat", text);
const logError = (text: string) => void Alog.error("video chat", text);
const toast = (text: string) => void QZToast.showToast(text);

/** Opens the call page, or comes back to it, and starts a search or a practice where asked. */
export function openVideoChatPage(
  options: {
    enterFrom?: string | undefined;
    /** Looks for a partner at once. */
    autoMatch?: boolean;
    practiceWithMachine?: boolean;
    /** Of the topic. */
    tid?: string | undefined;
    star?: number | undefined;
  } = {},
): void {
  const { enterFrom, autoMatch = false, practiceWithMachine = false, tid, star } = options;
  const open = () => {
    if (!haveOpenVideoChatPage()) {
      const start = { startLookingFor: autoMatch, practiceWithMachine };
      void openPage(pages.VideoChatPage({ enterFrom, ...start, topicId: tid, star }));
      return;
    }
    popUntilVideoChatPage();
    const call = currentCall.value;
    if (!call || hasMatched()) return;
    if (autoMatch) void call.startLookingForChatPartner(enterFrom, { tid, star });
    else if (practiceWithMachine) call.startPracticeWithMachine({ enterFrom, tid, star });
  };
  if (autoMatch || practiceWithMachine) void callWithCameraAndMicrophonePermission(open);
  else open();
}

export function startMatchWithTopic(tid: string | undefined, enterFrom: string): void {
  openVideoChatPage({ enterFrom, autoMatch: true, tid });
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
    if (!(await mayChat(calling.enterFrom))) return;
    let placed: Promise<void> | undefined;
    await callWithCameraAndMicrophonePermission(() => (placed = placeCall(calling)));
    await placed;
  } finally {
    isPlacingCall = false;
  }
}

/** Whether the learner is signed in as far as a call needs it, and not shut out of calls. */
async function mayChat(enterFrom = "", afterPage = () => Promise.resolve()): Promise<boolean> {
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
  const partner = calling.targetUser ?? (friendInfo && targetOf(friendInfo));
  if (!partner) {
    logError("targetUser 为 null，无法连线");
    return toast("网络出错了");
  }
  onQZEvent("call_someone", { extMap: { target_id: partner.uid } });
  const answer = new Completer<boolean | undefined>();
  callSomeoneToChat(partner, topicId, {
    onSuccess: (isChatting) => answer.complete(isChatting),
    onFailure: () => answer.complete(undefined),
  });
  const isChatting = await answer.promise;
  if (isChatting === undefined) return toast("网络出错");
  log(`连线:${partner.id}, chatting:${isChatting}`);
  showCalling(partner, isChatting, calling);
}

function targetOf({ userId, targetUserId, avatar }: FriendInfo): TargetUser {
  const user = targetUserOf(userId, avatar);
  if (targetUserId !== undefined) user.parseTargetUserId(targetUserId);
  return user;
}

function showCalling(partner: TargetUser, isChatting: boolean, { enterFrom, star }: Calling): void {
  const call = currentCall.value;
  if (!call) {
    const initialChatState = isChatting ? VideoChatState.notConnected : VideoChatState.connecting;
    const page = pages.VideoChatPage({ targetUser: partner, enterFrom, star, initialChatState });
    void openPage(page);
    return;
  }
  if (hasMatched()) return;
  if (star !== undefined) call.challengeStar = star;
  const onStop = () => call.stopCalling({ popConnectingPage: true });
  void openPage(pages.CallingPage({ avatar: partner.avatar, onStop }));
  call.directionalCall(partner);
}

interface Invitation {
  enterFrom: string;
  /** Without one the inviter is known by `encryptUserId`. */
  targetUser?: TargetUser | undefined;
  encryptUserId?: string | undefined;
  roomId: string | undefined;
  scene?: number | undefined;
  topicId?: string | undefined;
  /** The invitation itself; of a notification only its id is known. */
  message?: Message | undefined;
  msgId?: string | undefined;
  /** Whether it was accepted in a popup, which a learner may do who is not signed in. */
  fromDialog?: boolean;
}

/** What popups must know of invitations that were accepted elsewhere. */
export const acceptedInvitation: { isUnderWay: boolean; msgIdOfPush: string | undefined } = {
  isUnderWay: false,
  msgIdOfPush: undefined,
};

const repeatGuard = 800;
let lastAcceptTime = 0;

/** Accepts an invitation and goes to the one who has sent it, or calls her if she has gone. */
export async function acceptVideoChatInvite(invitation: Invitation): Promise<void> {
  const now = Date.now();
  if (now - lastAcceptTime < repeatGuard) return;
  lastAcceptTime = now;
  markAsRead(invitation);
  if (!(await canAccept(invitation))) return;
  goToVideoChatPage(invitation.enterFrom);
  log(`和 ${invitation.targetUser?.id} 立刻闪聊`);
  acceptedInvitation.isUnderWay = true;
  Timer.once(3000, () => (acceptedInvitation.isUnderWay = false));
  await callWithCameraAndMicrophonePermission(() => void accept(invitation));
}

function markAsRead({ message, msgId }: Invitation): void {
  if (message) {
    log(`闪聊邀请: 标记消息已读, ${message.msgId}, ${message.conversationId}`);
    ConversationListManager.instance.markMessageAsRead(message);
  }
  if (msgId !== undefined) {
    acceptedInvitation.msgIdOfPush = msgId;
    log(`闪聊推送: ${msgId}`);
  }
}

async function canAccept(invitation: Invitation): Promise<boolean> {
  if (hasMatched()) return false;
  if (!invitation.fromDialog && !(await UserAccountManager.instance.isLoginAsync())) {
    await showChatInviteDialog(invitation);
    return false;
  }
  // The page that was shown must have gone before another one opens.
  return mayChat(invitation.enterFrom, () => wait(platform.isIOS ? 600 : 300));
}

/** Who is not signed in goes on from there. */
async function showChatInviteDialog(invitation: Invitation): Promise<void> {
  const [inviter, { showChatPopup }] = await Promise.all([
    fetchUserInfo(invitation),
    import("@/chat/component/common_chat_dialog"),
  ]);
  ChatDialogEventUtils.onShow(MessageType.chatInvitation);
  reportPopupWindowEvent(true);
  void showChatPopup({
    avatar: inviter?.avatar,
    name: inviter?.nickName,
    info: "邀请你聊英文",
    buttonsText: ["立刻闪聊"],
    onButtonsClick: [() => void acceptVideoChatInvite({ ...invitation, fromDialog: true })],
    msgType: MessageType.chatInvitation,
  });
}

async function fetchUserInfo({
  targetUser,
  encryptUserId,
}: Invitation): Promise<FriendInfo | undefined> {
  const encodeUserIds = encryptUserId === undefined ? [] : [encryptUserId];
  const userIds = targetUser ? [targetUser.userId] : [];
  const users = UserInfoManager.instance;
  const found = await users.fetchHybridUserInfoList(userIds, { encodeUserIds });
  return found.get((targetUser ? targetUser.userId : encryptUserId) ?? "");
}

function goToVideoChatPage(enterFrom: string): void {
  const call = currentCall.value;
  if (call) {
    popUntilVideoChatPage();
    call.enterFrom = enterFrom;
    return;
  }
  // That page has the camera, and gives it back when it goes.
  const replace = liveChallenges.count > 0;
  const page = { enterFrom, fromAcceptInvite: true, delayInitVideoView: replace };
  void openPage(pages.VideoChatPage(page), { replace });
}

async function accept(invitation: Invitation): Promise<void> {
  const { targetUser, encryptUserId, roomId, scene, topicId } = invitation;
  if (!(await callOpened())) return logError("闪聊页没有打开");
  Timer.once(400, () => currentCall.value?.initRtcLocalViewIfNeed());
  const inviterId = targetUser ? targetUser.id : encryptUserId;
  onQZEvent("accept_invite", { extMap: { inviter_id: inviterId } });
  acceptInvite(
    { roomId, inviterId, scene, topicId },
    {
      onSuccess: (answer) => void meet(invitation, answer),
      onFailure: (reason) => {
        logError("立刻闪聊出错");
        if (!reason.includes("不能邀请自己")) toast("网络出错");
        acceptedInvitation.isUnderWay = false;
      },
    },
  );
}

async function meet(invitation: Invitation, answer: AcceptedInvitation): Promise<void> {
  const { message, scene, topicId, enterFrom } = invitation;
  const { room, inChat, tid, inviter } = answer;
  onQZEvent("accept_invite_result", { extMap: { chatting: inChat, tid } });
  const partner = invitation.targetUser ?? new TargetUser();
  if (!invitation.targetUser) partner.parseTargetUserId(inviter);
  if (!room) {
    log("对方不在，尝试连线");
    await wait(400);
    await introduce(partner, invitation);
    if (inChat) currentCall.value?.changeToNotConnectedState({ targetUser: partner });
    else await startVideoChatByCalling({ targetUser: partner, topicId, enterFrom });
    return;
  }
  const searching = currentCall.value;
  if (searching?.chatState === VideoChatState.lookingFor) {
    searching.cancelMatching({ playSound: false });
  }
  await wait(1000);
  if (hasMatched()) return log("已匹配，不再接受邀请");
  const versionCode = asInt(messageExtValue(message, "target_update_version_code"));
  log(`match mode: invite, scene:${scene}`);
  currentCall.value?.acceptInvite({
    partner,
    room,
    scene,
    msgId: message?.msgId,
    tid,
    versionCode,
  });
}

/** Nobody knows more of an inviter who is not signed in. */
async function introduce(partner: TargetUser, invitation: Invitation): Promise<void> {
  if (isUnLoginUser(invitation.targetUser)) {
    partner.avatar = defaultAvatarUrl;
    partner.nickname = "Mirelo同学";
    return;
  }
  const info = await fetchUserInfo(invitation);
  partner.avatar = info?.avatar;
  partner.nickname = info?.nickName;
}

/** Tells the partner of a call something through the service; tries twice. */
export function sendMessageToUser(
  targetUserId: string | undefined,
  type: number,
  ext: Record<string, string> = {},
): void {
  const message = { target_user: targetUserId, message_type: type, ext };
  sendMessage(message, {
    onFailure: (reason) => {
      logError(`${type} send fail, ${reason}`);
      onQZEvent("send_message", { extMap: { result: "fail", msgType: type } });
      sendMessage(message);
    },
  });
}

/** Runs `action` once both may be used. A question that is open already is waited for. */
export async function callWithCameraAndMicrophonePermission(action: () => void): Promise<void> {
  while (permissionQuestion) await permissionQuestion.promise;
  await executeWithPermissions({ permissions: ["camera", "microphone"], executeCallback: action });
}

/** Closes the pages that lie over the call. */
export function popUntilVideoChatPage(): void {
  const isOnTop = () => currentSceneName() === "VideoChatPage";
  homeKey.context?.navigator.popUntil((route) => route.isFirst || isOnTop());
}

export const haveOpenVideoChatPage = (): boolean => currentCall.value !== undefined;

/** Whether there is a partner in the open call. */
export const hasMatched = (): boolean =>
  currentCall.value !== undefined && hasPartner(currentCall.value.chatState);

/** Whether somebody is not signed in; so is nobody. */
export const isUnLoginUser = (user: TargetUser | undefined): boolean =>
  !user?.id || user.id.startsWith("22");
