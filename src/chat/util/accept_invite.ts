import { MessageType } from "@/channels/service/messages";
import { callOpened } from "@/chat/manager/current_call";
import {
  type AcceptedInvitation,
  acceptInvite,
  reportPopupWindowEvent,
} from "@/chat/util/call_api";
import { ChatDialogEventUtils } from "@/chat/util/chat_dialog_event_utils";
import type { Callbacks } from "@/chat/util/chat_request";
import {
  answerInTime,
  hasCallPage,
  hasMatched,
  isUnLoginUser,
  mayChat,
  mayFilm,
  openCallPage,
  popUntilVideoChatPage,
  startVideoChatByCalling,
} from "@/chat/util/chat_tools";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { defaultAvatarUrl, defaultNickname } from "@/common/model/user";
import { isNetworkNotAvailable } from "@/common/plugin/reachability_plugin";
import { onQZEvent } from "@/common/util/applog";
import { liveChallenges } from "@/course/util/live_challenges";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { IMManager } from "@/im/manager/im_manager";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { TargetUser } from "@/im/model/call_records_match";
import type { FriendInfo } from "@/im/model/friend_info";
import { messageExtValue } from "@/im/util/im_utils";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";
import { asInt } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { wait } from "@/toolkit/timer";

const tag = "video chat";
const log = (text: string) => void Alog.info(tag, text);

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
  /** Whether it was accepted in a popup: then nobody asks again. */
  fromDialog?: boolean;
}

/** What popups must know of invitations that were accepted elsewhere. */
export const acceptedInvitation: { isUnderWay: boolean; msgIdOfPush: string | undefined } = {
  isUnderWay: false,
  msgIdOfPush: undefined,
};

const repeatGuard = 800;
let lastAcceptTime = -Infinity;

/** Accepts an invitation and goes to the one who has sent it, or calls her if she has gone. */
export async function acceptVideoChatInvite(invitation: Invitation): Promise<void> {
  const now = performance.now();
  if (!invitation.fromDialog && now - lastAcceptTime < repeatGuard) return;
  lastAcceptTime = now;
  markAsRead(invitation);
  if (!(await canAccept(invitation)) || !(await mayFilm())) return;
  // A search may have found somebody meanwhile.
  if (hasMatched()) return;
  log(`和 ${invitation.targetUser?.id} 立刻闪聊`);
  acceptedInvitation.isUnderWay = true;
  await accept(invitation).finally(() => (acceptedInvitation.isUnderWay = false));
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
  // A link, or a text that any page has put on the clipboard, is no wish of the learner's.
  const isFromLink = invitation.encryptUserId !== undefined;
  const isAsked = invitation.fromDialog ?? false;
  if (!isAsked && (isFromLink || !(await UserAccountManager.instance.isLoginAsync()))) {
    await showChatInviteDialog(invitation);
    return false;
  }
  // The page that was shown must have gone before another one opens.
  return mayChat(invitation.enterFrom, () => wait(platform.isIOS ? 600 : 300));
}

/** The learner goes on from there, if she wants to. */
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
  if (hasCallPage()) return popUntilVideoChatPage();
  // That page has the camera, and gives it back when it goes.
  const replace = liveChallenges.count > 0;
  const props = { enterFrom, fromAcceptInvite: true, delayInitVideoView: replace };
  void openCallPage(props, { replace });
}

async function accept(invitation: Invitation): Promise<void> {
  const { targetUser, encryptUserId, roomId, scene, topicId, enterFrom } = invitation;
  goToVideoChatPage(enterFrom);
  const call = await callOpened();
  if (!call) return void Alog.error(tag, "闪聊页没有打开");
  call.enterFrom = enterFrom;
  const isAwaited = call.awaitInviter();
  const inviterId = targetUser ? targetUser.id : encryptUserId;
  onQZEvent("accept_invite", { extMap: { inviter_id: inviterId } });
  const hasMessenger = await IMManager.instance.waitForLogin();
  if (!isAwaited()) return;
  const ask = (callbacks: Callbacks<AcceptedInvitation>) =>
    acceptInvite({ roomId, inviterId, scene, topicId }, callbacks);
  const mayAsk = hasMessenger && !isNetworkNotAvailable();
  const answer = mayAsk ? await answerInTime(ask, isAwaited) : "";
  // The learner may have left, or begun something else.
  if (!isAwaited()) return;
  if (typeof answer === "string") {
    void Alog.error(tag, "立刻闪聊出错");
    if (!answer.includes("不能邀请自己")) QZToast.showToast("网络出错");
    return call.resetChatState();
  }
  const { room, inChat, tid, inviter } = answer;
  onQZEvent("accept_invite_result", { extMap: { chatting: inChat, tid } });
  const partner = targetUser ?? new TargetUser();
  if (!targetUser) partner.parseTargetUserId(inviter);
  if (room) {
    const { message } = invitation;
    const versionCode = asInt(messageExtValue(message, "target_update_version_code"));
    return call.acceptInvite({ partner, room, scene, msgId: message?.msgId, tid, versionCode });
  }
  log("对方不在，尝试连线");
  await introduce(partner, invitation);
  if (!isAwaited()) return;
  call.resetChatState();
  if (inChat) call.changeToNotConnectedState({ targetUser: partner });
  else await startVideoChatByCalling({ targetUser: partner, topicId, enterFrom });
}

/** Nobody knows more of an inviter who is not signed in. */
async function introduce(partner: TargetUser, invitation: Invitation): Promise<void> {
  if (isUnLoginUser(invitation.targetUser)) {
    partner.avatar = defaultAvatarUrl;
    partner.nickname = defaultNickname;
    return;
  }
  const info = await fetchUserInfo(invitation);
  partner.avatar = info?.avatar;
  partner.nickname = info?.nickName;
}
