import { MessageType } from "@/channels/service/messages";
import { requests as requestsOfCall } from "@/chat/manager/call/call_requests";
import { currentCall } from "@/chat/manager/current_call";
import { acceptedInvitation } from "@/chat/util/accept_invite";
import { getChatStatus } from "@/chat/util/call_api";
import { ChatDialogEventUtils } from "@/chat/util/chat_dialog_event_utils";
import { hasMatched, isCalled, sendMessageToUser } from "@/chat/util/chat_tools";
import { senderOf } from "@/chat/util/popup_text";
import { isTurnedAway } from "@/chat/util/turned_away";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { currentSceneName } from "@/common/util/common_page_observer";
import { dialogCompleter } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { watchLearner } from "@/common/util/learner";
import { checkUserIsMinorWithoutDialog } from "@/common/util/login_guards";
import { maskSecrets } from "@/common/util/mask_secrets";
import { serviceClock } from "@/common/util/service_clock";
import { ShowOwner } from "@/common/util/show_owner";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { TargetUser } from "@/im/model/call_records_match";
import {
  authorOf,
  messageExtGenderValue,
  messageExtIsFriendValue,
  messageExtValue,
  removeSelfMessages,
} from "@/im/util/im_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Message } from "@/packages/zr_im/model/im_message";
import { platform } from "@/toolkit/platform";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";

type Type = number | undefined;

const friendship = new Set<Type>([MessageType.friendRequest, MessageType.friendAccepted]);
const fromService = new Set<Type>([MessageType.systemPopup, MessageType.linkNotice]);

/** Popups open over these, and over the main page. */
const openScenes = new Set(["VideoChatPage", "IMChatPage", "IMTabPage", "AllMissionPage"]);

const matchValidity = 180_000;
const read = 1;

const log = (text: string) => void Alog.info("chat dialog manager", text);

const concernsCall = ({ msgType }: Message) =>
  requestsOfCall.has(msgType) || friendship.has(msgType);

const isPopup = (message: Message) =>
  message.msgType === MessageType.chatInvitation ||
  message.msgType === MessageType.mutualLike ||
  fromService.has(message.msgType) ||
  concernsCall(message);

/** What pops up over the app when others write, one at a time. There is one for the app. */
export class ChatDialogManager {
  static readonly instance = new ChatDialogManager();

  /** The popups of the latest batch. */
  private queue: Message[] = [];
  /** Whether the learner is still here to whom they were written. */
  private isHere = watchLearner();
  private isShowing = false;
  /** Of what the partner of a call has asked for. */
  private readonly requests = new ShowOwner();
  private listenTime = 0;
  private inBackground = false;

  private constructor() {}

  /** To be called once, when the app starts. */
  listenMessage(): void {
    this.listenTime = Date.now();
    IMManager.instance.addMessageListener((messages) => {
      this.onMessage(messages).catch((error: unknown) => log(textOf(error)));
    });
    platform.lifecycleChanges.listen((state) => {
      if (state === "paused") {
        this.inBackground = true;
        // What could not be shown until now will be old.
        this.queue = [];
      }
      if (state === "resumed" && this.inBackground) {
        this.inBackground = false;
        this.listenTime = Date.now();
        // The host may have handed over something meanwhile.
        void this.showDialogIfNeed();
      }
    });
    currentCall.listen((call) => log(call ? "进入闪聊页" : "离开闪聊页"));
  }

  /** Drops what concerns only the call, or its round, that has just ended. */
  removeChattingStateDialog(): void {
    this.queue = this.queue.filter((message) => !concernsCall(message));
    this.requests.closeAll();
  }

  private async onMessage(messages: readonly Message[]): Promise<void> {
    const isHere = watchLearner();
    if (acceptedInvitation.isUnderWay) {
      log("接受闪聊邀请，延迟弹窗");
      await wait(2000);
    }
    void sayIfElsewhere(messages[0]);
    const popups = await this.filter(removeSelfMessages(messages, IMClient.userId));
    // Anybody can say so, and the service may take its time to deny it.
    for (const like of popups.filter(isMutualLike)) {
      const isMutual = FriendManager.instance.hasBecomeFriend(authorOf(like) ?? "");
      void isMutual.then((isTrue) => this.take(isTrue ? [like] : [], isHere));
    }
    const others = popups.filter((popup) => !isMutualLike(popup));
    await this.take(others, isHere);
  }

  private async take(popups: readonly Message[], isHere: () => boolean): Promise<void> {
    if (popups.length === 0) return;
    this.queue = inOrder(popups);
    this.isHere = isHere;
    await this.showDialogIfNeed();
  }

  private async filter(messages: readonly Message[]): Promise<Message[]> {
    const [first] = messages;
    if (!first) return [];
    // A dialog that is closing may still be on the screen.
    if (isDialogOpen() && first.msgType === MessageType.friendAccepted) await wait(300);
    if (isDialogOpen()) {
      if (messages.some(isInvitation)) {
        ChatDialogEventUtils.filterDialog(MessageType.chatInvitation, "showing_dialog");
      }
      return [];
    }
    const kept = new Map<string, Message>();
    for (const message of messages) {
      if (isPopup(message) && !isDropped(message)) {
        kept.set(`${message.msgType} ${message.sender}`, message);
      }
    }
    return [...kept.values()];
  }

  private async showDialogIfNeed(): Promise<void> {
    for (;;) {
      const { isHere } = this;
      const [message] = this.queue;
      if (!message || !this.canShow(message)) return;
      this.isShowing = true;
      this.queue.shift();
      try {
        if (!(await this.isStillMeant(message))) {
          ChatDialogEventUtils.filterDialog(message.msgType, "partner_not_in_chat");
          continue;
        }
        await this.show(message, isHere);
        log("清除弹窗消息");
        this.queue = [];
      } catch (error) {
        log(textOf(error));
        this.queue = [];
      } finally {
        this.isShowing = false;
      }
    }
  }

  private async show(message: Message, isHere: () => boolean): Promise<void> {
    const dialogs = import("@/chat/manager/chat_dialogs");
    const [sender, { showChatDialog }] = await Promise.all([senderOf(message), dialogs]);
    // Meanwhile the learner may have begun something else, or gone.
    if (!isHere() || this.reasonToWait(message) || isOutdated(message)) return;
    const owner = requestsOfCall.has(message.msgType) ? this.requests : undefined;
    await showChatDialog(message, sender, owner);
  }

  private canShow(head: Message): boolean {
    const reason = this.isShowing ? "showing_dialog" : this.reasonToWait(head);
    if (reason === undefined) return true;
    if (this.queue.some(isInvitation)) {
      ChatDialogEventUtils.filterDialog(MessageType.chatInvitation, reason);
    }
    return false;
  }

  private reasonToWait(head: Message): string | undefined {
    if (isDialogOpen()) return "showing_dialog";
    const isAnswer = isInvitation(head) && isCalled(authorOf(head));
    if (currentCall.value?.isCalling && !isAnswer) return "connecting";
    if (hasMatched() && !concernsCall(head)) return "chatting";
    if (this.inBackground) return "background";
    if (acceptedInvitation.isUnderWay) return "accepting_invite";
    if (isOnOtherPage() && !isAnswer) return "secondary_page";
    return undefined;
  }

  /** Who has invited while the app was away may have left since. */
  private async isStillMeant(message: Message): Promise<boolean> {
    if (!isInvitation(message) || (message.createdAt ?? 0) >= this.listenTime) return true;
    const isThere = await new Promise<boolean>((resolve) => {
      const onFailure = () => resolve(false);
      getChatStatus(authorOf(message) ?? "", { onSuccess: resolve, onFailure });
    });
    log(`闪聊邀请，对方在：${isThere}`);
    return isThere;
  }
}

const isInvitation = ({ msgType }: Message) => msgType === MessageType.chatInvitation;
const isMutualLike = ({ msgType }: Message) => msgType === MessageType.mutualLike;

/** Popups may lie over the dialogs of a call, but over no others. */
const isDialogOpen = () =>
  dialogCompleter !== undefined && !currentCall.value?.dialogManager.dialogCount;

function isOnOtherPage(): boolean {
  if (!homeKey.context?.navigator.canPop) return false;
  const scene = currentSceneName();
  return !openScenes.has(scene) && !(currentCall.value && scene === "ChatWordCard");
}

/** Only the partner asks for something of a call, and only between dialogues. */
function isOutdated(message: Message): boolean {
  if (!concernsCall(message)) return false;
  const call = currentCall.value;
  const isPartners = call?.partner !== undefined && authorOf(message) === call.partner.uid;
  return !isPartners || (call.isDialogueState && !call.isFinishing);
}

/** Why a popup is not shown is in the log. */
function isDropped(message: Message): boolean {
  const { msgType, msgId } = message;
  const drop = (text: string, reason?: string) => {
    log(`${text}，${msgType}, ${msgId}`);
    if (reason !== undefined) ChatDialogEventUtils.filterDialog(msgType, reason);
    return true;
  };
  if (messageExtValue(message, "hide_pop_window") === "1") {
    return drop("过滤隐藏弹窗", "frequency_control");
  }
  if (isInvitation(message) && isTurnedAway(message) && !isCalled(authorOf(message))) {
    return drop("过滤刚被关闭的邀请", "frequency_control");
  }
  if (msgId !== undefined && msgId === acceptedInvitation.msgIdOfPush) {
    acceptedInvitation.msgIdOfPush = undefined;
    ConversationListManager.instance.markMessageAsRead(message);
    return drop("过滤已push弹窗", "push");
  }
  if (isOutdated(message)) return drop("过滤聊天相关请求弹窗");
  if (!concernsCall(message) && message.readStatus === read) return drop("过滤已读消息");
  if (checkUserIsMinorWithoutDialog() && !fromService.has(msgType)) {
    return drop("user is minor, ship message(not audit)", "minor");
  }
  return false;
}

/** What the service says comes first, then friends of the preferred gender. */
function inOrder(messages: readonly Message[]): Message[] {
  const { user } = UserAccountManager.instance;
  const rank = (message: Message): number => {
    if (message.msgType === MessageType.systemPopup) {
      return messageExtValue(message, "scene") === "1" ? 0 : 1;
    }
    const isFriend = messageExtIsFriendValue(message);
    const isPreferred = user?.isPreferGender(messageExtGenderValue(message)) ?? false;
    return 4 - Number(isFriend) - Number(isPreferred);
  };
  const sorted = [...messages].sort((a, b) => rank(a) - rank(b));
  for (const { msgType, ext, msgId, createdAt } of sorted) {
    log(
      `收到聊天弹窗:${msgType}, info:${maskSecrets(textOf(ext))}, id:${msgId}，createAt:${createdAt}`,
    );
  }
  return sorted;
}

/** A partner was found while the learner has left the page: the partner is not to wait. */
async function sayIfElsewhere(message: Message | undefined): Promise<void> {
  if (!message || message.sender === IMClient.userId) return;
  if (message.msgType !== MessageType.matchSuccess) return;
  if (serviceClock.ageOf(message.createdAt ?? 0) > matchValidity) return;
  await wait(2000);
  if (currentCall.value) return;
  // A stranger's message could name somebody else's phone.
  const { id, did } = TargetUser.fromMessage(message);
  if (!authorOf(message) || did === "0") void sendMessageToUser(id, MessageType.partnerElsewhere);
}
