import { showChatPopup } from "@/chat/component/common_chat_dialog";
import type { CallEngine } from "@/chat/manager/call_engine";
import { currentCall } from "@/chat/manager/current_call";
import { reportPopupWindowEvent } from "@/chat/util/call_api";
import { ChatDialogEventUtils } from "@/chat/util/chat_dialog_event_utils";
import { acceptVideoChatInvite, startVideoChatByCalling } from "@/chat/util/chat_tools";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { CommonDialog } from "@/common/component/common_dialog";
import { QZToast } from "@/common/component/toast";
import { homeKey } from "@/common/util/home_key";
import { dialogCompleter, showCommonDialog } from "@/common/util/ui_utils";
import { openPageByUrl } from "@/common/util/upper_services";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { FriendManager } from "@/im/manager/friend_manager";
import { TargetUser } from "@/im/model/call_records_match";
import { MessageType } from "@/im/model/message_type";
import { IMEventUtils } from "@/im/utils/im_event_utils";
import {
  messageExtButtonsValue,
  messageExtSchemaValue,
  messageExtStar,
  messageExtValue,
} from "@/im/utils/im_utils";
import { openIMChatPageByConversationId } from "@/im/utils/open_chat";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";
import { asInt } from "@/toolkit/json";

type Action = (() => void) | undefined;

const maxStar = 6;
const log = (text: string) => void Alog.info("chat dialog manager", text);

/** Shows what a message wants of the learner. Settled once it has closed. */
export async function showChatDialog(message: Message): Promise<void> {
  const { msgType } = message;
  // A dialog of the call may be up.
  const forceShow = dialogCompleter !== undefined;
  if (msgType === MessageType.challenge) return showChallengeDialog(message, forceShow);
  log(`弹窗：${msgType}`);
  ChatDialogEventUtils.onShow(msgType);
  ConversationListManager.instance.markMessageAsRead(message);
  const isPlain =
    msgType === MessageType.systemPopup ||
    (msgType === MessageType.linkNotice && messageExtValue(message, "avatar") === undefined);
  if (isPlain) return showNotice(message, forceShow);
  if (msgType === MessageType.chatInvitation) reportPopupWindowEvent(true);
  const captions = captionsOf(message);
  const hasWayOut = askWithoutSubtitle.has(msgType) && captions.length === 3;
  const popup = {
    ...senderOf(message),
    info: messageExtValue(message, "pop_window_title"),
    buttonsText: captions,
    onButtonsClick: actionsOf(message),
    onCloseButtonClick: msgType === MessageType.friendAccepted ? meetNewFriend : undefined,
    message,
    closeButtonVisible: !hasWayOut,
  };
  await showChatPopup(popup, { forceShow });
}

const askWithoutSubtitle = new Set<number | undefined>([
  MessageType.retryWithoutSubtitle,
  MessageType.exchangeRolesWithoutSubtitle,
]);

const senderOf = (message: Message) => ({
  avatar: messageExtValue(message, "avatar") || undefined,
  name: messageExtValue(message, "nick_name"),
});

const captionsOf = (message: Message) =>
  (messageExtButtonsValue(message) ?? []).filter((caption) => caption !== "");

/** Only a button closes it. */
async function showNotice(message: Message, forceShow: boolean): Promise<void> {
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
  await showCommonDialog({
    context: homeKey.context,
    child,
    barrierDismissible: false,
    forceShow,
  });
}

const linksOf = (message: Message): Action[] =>
  messageExtSchemaValue(message)
    .split(",")
    .map((link) => () => void openPageByUrl(link, { enterFrom: "message_system" }));

/** What the buttons of a popup do, from the first to the last. */
function actionsOf(message: Message): Action[] {
  const partner = TargetUser.fromMessage(message);
  const ext = (key: string) => messageExtValue(message, key);
  const withCall = (action: (call: CallEngine) => void) => () => {
    if (currentCall.value) action(currentCall.value);
  };
  switch (message.msgType) {
    case MessageType.chatInvitation: {
      const invitation = {
        targetUser: partner,
        enterFrom: "dialog_video_chat",
        roomId: ext("room_id"),
        scene: asInt(ext("scene")) ?? 1,
        topicId: ext("tid"),
        message,
        fromDialog: true,
      };
      return [() => void acceptVideoChatInvite(invitation)];
    }
    case MessageType.friendRequest:
      return [() => log("拒绝加好友"), () => void acceptFriendRequest(ext("from_user"))];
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
        withCall((call) => replyWithoutSubtitle(call, message, true)),
        withCall((call) => replyWithoutSubtitle(call, message, false)),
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
  log(`回复聊天请求：${message.msgType}, true, ${partnerId}`);
  if (message.msgType === MessageType.challengeOnTopic) {
    const topicId = messageExtValue(message, "tid");
    const partnerStar = messageExtValue(message, "star");
    call.agreeSwitchChatTopic({ topicId, partnerStar, notifyPartner: true });
  } else if (message.msgType === MessageType.exchangeRoles) {
    call.sendMessageToPartnerByService(MessageType.exchangeRolesAccepted);
    call.exchangeRoles();
  } else {
    call.sendMessageToPartnerByService(MessageType.retryAccepted);
    call.retry();
  }
}

function replyWithoutSubtitle(
  call: CallEngine,
  { msgType }: Message,
  withoutSubtitle: boolean,
): void {
  if (msgType === MessageType.exchangeRolesWithoutSubtitle) {
    call.sendMessageToPartnerByService(MessageType.exchangeRolesWithoutSubtitleAccepted);
    call.exchangeRoles({ withoutSubtitle });
  } else {
    call.sendMessageToPartnerByService(MessageType.retryWithoutSubtitleAccepted);
    call.retry({ withoutSubtitle });
  }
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
async function showChallengeDialog(message: Message, forceShow: boolean): Promise<void> {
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
    call.agreeChallenge(canChallenge ? nextStar : star, otherRole);
    const ext = { star: String(messageExtStar(message)), role: role ?? "" };
    call.sendMessageToPartnerByService(MessageType.challengeAccepted, { ext });
  };
  const popup = {
    ...senderOf(message),
    info: messageExtValue(message, "pop_window_title") ?? "想继续挑战",
    buttonsText: ["不了", canChallenge ? `挑战${nextStar}星` : "再来一次"],
    onButtonsClick: [undefined, accept],
    message,
  };
  await showChatPopup(popup, { forceShow });
}
