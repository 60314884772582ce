import { type ExtField, MessageType } from "@/channels/service/messages";
import { showChatPopup } from "@/chat/component/common_chat_dialog";
import type { CallEngine } from "@/chat/manager/call_engine";
import { currentCall } from "@/chat/manager/current_call";
import { acceptVideoChatInvite } from "@/chat/util/accept_invite";
import { reportPopupWindowEvent } from "@/chat/util/call_api";
import { ChatDialogEventUtils } from "@/chat/util/chat_dialog_event_utils";
import { isCalled, startVideoChatByCalling } from "@/chat/util/chat_tools";
import { captionsOf, type Sender, wordsOf } from "@/chat/util/popup_text";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { CommonDialog } from "@/common/component/common_dialog";
import { QZToast } from "@/common/component/toast";
import { dialogCompleter, showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import type { ShowOwner } from "@/common/util/show_owner";
import { openPageByUrl } from "@/common/util/upper_services";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { FriendManager } from "@/im/manager/friend_manager";
import { TargetUser } from "@/im/model/call_records_match";
import { IMEventUtils } from "@/im/util/im_event_utils";
import {
  authorOf,
  invitationOf,
  isFromService,
  messageExtSchemaValue,
  messageExtStar,
  messageExtTid,
  messageExtValue,
} from "@/im/util/im_utils";
import { openIMChatPageByConversationId } from "@/im/util/open_chat";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Message } from "@/packages/zr_im/model/im_message";
import { wait } from "@/toolkit/timer";

type Action = (() => void) | undefined;

const maxStar = 6;
const crossingTime = 5000;
const log = (text: string) => void Alog.info("chat dialog manager", text);

interface ShowOptions {
  owner: ShowOwner | undefined;
  /** Shows it over a dialog of the call. */
  forceShow: boolean;
}

/** Shows what a message wants of the learner. Settled once it has closed. */
export async function showChatDialog(
  message: Message,
  sender: Sender,
  owner: ShowOwner | undefined,
): Promise<void> {
  const { msgType } = message;
  const options = { owner, forceShow: dialogCompleter !== undefined };
  if (msgType === MessageType.challenge) return showChallengeDialog(message, sender, options);
  if (agreeIfWished(message, sender)) return;
  log(`弹窗：${msgType}`);
  ChatDialogEventUtils.onShow(msgType);
  ConversationListManager.instance.markMessageAsRead(message);
  const isNotice =
    msgType === MessageType.systemPopup ||
    (msgType === MessageType.linkNotice && messageExtValue(message, "avatar") === undefined);
  if (isNotice) return showNotice(message, options);
  if (msgType === MessageType.chatInvitation) reportPopupWindowEvent(true);
  const popup = {
    ...sender,
    ...wordsOf(message),
    onButtonsClick: actionsOf(message, sender),
    onCloseButtonClick: msgType === MessageType.friendAccepted ? meetNewFriend : undefined,
    message,
    closeButtonVisible: !askWithoutSubtitle.has(msgType),
  };
  await showChatPopup(popup, options);
}

/** Answers whether the learner has asked the same of the sender: then nobody asks her. */
function agreeIfWished(message: Message, sender: Sender): boolean {
  const { value: call } = currentCall;
  const author = authorOf(message);
  if (message.msgType === MessageType.chatInvitation && call && isCalled(author)) {
    void meetHalfway(call, author, () => actionsOf(message, sender)[0]?.());
    return true;
  }
  const isWished = author !== undefined && author === call?.askedFriend;
  if (message.msgType !== MessageType.friendRequest || !isWished) return false;
  ConversationListManager.instance.markMessageAsRead(message);
  void acceptFriendRequest(author);
  return true;
}

/** Of two who call each other one accepts, the other only if that fails. */
async function meetHalfway(
  call: CallEngine,
  caller: string | undefined,
  accept: () => void,
): Promise<void> {
  const isCalling = call.watchCalling();
  if (!(Number(IMClient.userId) < Number(caller))) await wait(crossingTime);
  if (isCalling()) accept();
}

const askWithoutSubtitle = new Set<number | undefined>([
  MessageType.retryWithoutSubtitle,
  MessageType.exchangeRolesWithoutSubtitle,
]);

/** Only a button closes it. */
async function showNotice(message: Message, options: ShowOptions): Promise<void> {
  const captions = captionsOf(message).slice(0, 2);
  const child = (
    <CommonDialog
      title={messageExtValue(message, "pop_window_title")}
      description={message.contentStr}
      buttonsText={captions.length > 0 ? captions : ["知道了"]}
      onButtonsClick={captions.length > 0 ? linksOf(message) : []}
      barrierDismissible={false}
    />
  );
  const dialog = { context: homeKey.context, child, barrierDismissible: false };
  await showCommonDialog({ ...dialog, ...options });
}

function linksOf(message: Message): Action[] {
  const source = { enterFrom: "message_system", isFromService: isFromService(message) };
  const links = messageExtSchemaValue(message).split(",");
  return links.map((link) => () => void openPageByUrl(link, source));
}

/** What the buttons of a popup do, from the first to the last. */
function actionsOf(message: Message, { avatar }: Sender): Action[] {
  const partner = Object.assign(TargetUser.fromMessage(message), { avatar });
  const ext = (key: ExtField) => messageExtValue(message, key);
  const withCall = (action: (call: CallEngine) => void) => () => {
    if (currentCall.value) action(currentCall.value);
  };
  switch (message.msgType) {
    case MessageType.chatInvitation: {
      const invitation = {
        targetUser: partner,
        enterFrom: "dialog_video_chat",
        ...invitationOf(message),
        topicId: ext("tid"),
        fromDialog: true,
      };
      return [() => void acceptVideoChatInvite(invitation)];
    }
    case MessageType.friendRequest:
      return [() => log("拒绝加好友"), () => void acceptFriendRequest(authorOf(message))];
    case MessageType.mutualLike:
      return [
        () => void openIMChatPageByConversationId(message.conversationId, "notification"),
        () => void startVideoChatByCalling({ targetUser: partner, enterFrom: "dialog_match" }),
      ];
    case MessageType.friendAccepted:
      return [meetNewFriend];
    case MessageType.retryWithoutSubtitle:
    case MessageType.exchangeRolesWithoutSubtitle:
      return [
        withCall((call) => agreeWithoutSubtitle(call, message, true)),
        withCall((call) => agreeWithoutSubtitle(call, message, false)),
        () => VideoChatEventUtil.onWithoutSubtitleDialog("no_tips_invite", "close"),
      ];
    case MessageType.challengeOnTopic:
    case MessageType.exchangeRoles:
    case MessageType.retry:
      return [
        () => log(`回复聊天请求：${message.msgType}, false, ${partner.id}`),
        withCall((call) => agree(call, message, partner.id)),
      ];
    case MessageType.linkNotice:
      return linksOf(message);
    default:
      return [];
  }
}

function agree(call: CallEngine, message: Message, partnerId: string | undefined): void {
  const { msgType = MessageType.retry } = message;
  log(`回复聊天请求：${msgType}, true, ${partnerId}`);
  if (msgType !== MessageType.challengeOnTopic) return call.agree(msgType);
  const tid = messageExtTid(message);
  call.agree(msgType, { tid }, { tid: tid ?? "", star: messageExtValue(message, "star") ?? "" });
}

function agreeWithoutSubtitle(
  call: CallEngine,
  { msgType = MessageType.retryWithoutSubtitle }: Message,
  withoutSubtitle: boolean,
): void {
  // The third star of each role is read without them.
  const isHidden = !withoutSubtitle && call.challengeStar % 3 === 0;
  const star = isHidden ? call.challengeStar - 2 : undefined;
  call.agree(msgType, { withoutSubtitle, star });
  const answer = withoutSubtitle ? "no_tips" : "tips";
  VideoChatEventUtil.onWithoutSubtitleDialog("no_tips_invite", answer);
}

async function acceptFriendRequest(userId: string | undefined): Promise<void> {
  log("同意加好友");
  if (!userId) return;
  const failure = await FriendManager.instance.acceptFriendRequest(userId);
  if (failure) {
    void QZToast.showToast(failure);
    return;
  }
  const call = currentCall.value;
  call?.startFreeChatAfterAddingFriend(userId);
  call?.refreshFriendStatus();
  const source = "end_chat_add_friend";
  IMEventUtils.onNewFriendEvent({ source, isAcceptor: true, userId });
}

function meetNewFriend(): void {
  log("对方同意加好友");
  currentCall.value?.refreshFriendStatus();
}

/** The partner wants the next star. */
async function showChallengeDialog(
  message: Message,
  sender: Sender,
  options: ShowOptions,
): Promise<void> {
  const call = currentCall.value;
  if (!call) return;
  const role = messageExtValue(message, "role");
  const star = call.topicStar ?? 0;
  const nextStar = Math.min(star + 1, maxStar);
  const rolesLeft = call.needChallengeRole(nextStar).filter((each) => each !== role);
  log(`challenge dialog, roles:${rolesLeft.join()}, roleOf3Star:${call.topic?.roleOf3star}`);
  const canChallenge = rolesLeft.length > 0 && star < maxStar;
  const otherRole = call.topicRoles.find((each) => each !== role);
  const accept = () => {
    const round = { star: canChallenge ? nextStar : star, role: otherRole };
    const ext = { star: String(messageExtStar(message)), role: role ?? "" };
    call.agree(MessageType.challenge, round, ext);
  };
  const popup = {
    ...sender,
    info: "想继续挑战",
    buttonsText: ["不了", canChallenge ? `挑战${nextStar}星` : "再来一次"],
    onButtonsClick: [undefined, accept],
    message,
  };
  await showChatPopup(popup, options);
}
