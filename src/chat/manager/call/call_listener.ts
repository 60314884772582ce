import { type ExtField, MessageType } from "@/channels/service/messages";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { hasPartner, VideoChatState } from "@/chat/model/video_chat_state";
import { isAnswerAwaited } from "@/chat/util/awaited_answers";
import { mayChat } from "@/chat/util/chat_tools";
import { captionsOf } from "@/chat/util/popup_text";
import { isTurnedAway } from "@/chat/util/turned_away";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { showGeneralDialog } from "@/common/component/common_dialog";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { onQZEvent } from "@/common/util/applog";
import { closeDialogForPage } from "@/common/util/dialog_queue";
import { checkUserIsMinorWithoutDialog } from "@/common/util/login_guards";
import { NotificationCenter } from "@/common/util/notification_center";
import { serviceClock } from "@/common/util/service_clock";
import { IMManager } from "@/im/manager/im_manager";
import { MatchModel } from "@/im/model/call_records_match";
import {
  authorOf,
  isFromService,
  messageExtButtonsValue,
  messageExtDialogTitleValue,
  messageExtTid,
  messageExtUuid,
  messageExtValue,
  removeSelfMessages,
} from "@/im/util/im_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Message } from "@/packages/zr_im/model/im_message";
import { asInt } from "@/toolkit/json";

const longestDelay = 120_000;
/** For so long a search may take to tell of a match. */
const searchPatience = 7000;

const { chatting, helping, lookingFor } = VideoChatState;

const log = (text: string) => void Alog.info("video chat message", text);

/** Of a moment, in the message's own words; now if it names none. */
const timeIn = (message: Message, key: ExtField) =>
  asInt(messageExtValue(message, key)) ?? Date.now();

/** Does what the service and the partner ask for. */
export class CallListener {
  /** A message may come twice, and roles that are swapped twice stay as they were. */
  private readonly handled = new Set<string>();
  /** Ends the listening. */
  readonly dispose: () => void;

  constructor(private readonly engine: VideoChatScheduler) {
    this.dispose = IMManager.instance.addMessageListener((messages) => {
      for (const message of removeSelfMessages(messages, IMClient.userId)) this.onMessage(message);
    });
  }

  private onMessage(message: Message): void {
    const { msgType, msgId, createdAt = 0, sender } = message;
    if (serviceClock.ageOf(createdAt) > longestDelay) {
      log(`过滤两分钟前的消息，${msgType} ${msgId}, ${createdAt}`);
      return;
    }
    if (msgId !== undefined) {
      if (this.handled.has(msgId)) return;
      this.handled.add(msgId);
    }
    onQZEvent("receive_message", { extMap: { msgType, sender } });
    if (this.takeServiceMessage(message)) return;
    const { chatState, partner } = this.engine;
    const isPartners = sender !== undefined && sender === partner?.userId;
    if (chatState >= VideoChatState.match) {
      if (msgType === MessageType.civilityWarning) {
        log("收到消息：文明聊天");
        // A learner's own words are no warning.
        QZToast.showToast((!isPartners && message.contentStr) || "请注意文明聊天");
      }
      if (!isPartners) return;
      const { agreements } = this.engine;
      if (agreements.isAgreement(msgType)) agreements.take(message);
      else this.takePartnerMessage(message);
    }
    this.takeAnywhere(message, isPartners);
  }

  /** Answers whether there is nothing more to it. */
  private takeServiceMessage(message: Message): boolean {
    const { engine } = this;
    const isAlone = !hasPartner(engine.chatState);
    switch (message.msgType) {
      case MessageType.matchSuccess:
        if (this.isFree) this.onMatch(message);
        return true;
      case MessageType.notice:
      case MessageType.chatForbidden:
      case MessageType.accountForbidden:
        this.onNotice(message);
        return true;
      case MessageType.matchFailed:
        if (!isAlone) return true;
        log("收到消息：匹配失败，发送弹窗");
        engine.matchFail();
        NotificationCenter.instance.postNotificationWithName("matchFailedNotification");
        return true;
      case MessageType.confirmTopic:
        if (engine.chatState !== lookingFor) return true;
        log("收到消息：指定主题匹配确认弹窗");
        VideoChatEventUtil.onVideoChatSearchDialog("show");
        engine.dialogManager.showConfirmMatchWithTopicDialog(
          message.contentStr,
          messageExtButtonsValue(message),
        );
        return true;
      default:
        return false;
    }
  }

  private onMatch(message: Message): void {
    const { engine } = this;
    const { sender: partner_uid, createdAt: created_at } = message;
    log("收到消息：匹配成功");
    onQZEvent("match_success_msg", { extMap: { partner_uid, created_at } });
    const { user } = UserAccountManager.instance;
    if (user?.videoChatFeatureBlocked || user?.accountBlocked) {
      log("功能被禁用");
      onQZEvent("feature_block");
      return;
    }
    const meet = () => void engine.matchSuccess(MatchModel.fromMessage(message));
    const isSearching = () => engine.chatState === lookingFor;
    if ((isSearching() && isFromService(message)) || this.isAnswer(message)) return meet();
    if (checkUserIsMinorWithoutDialog()) return;
    // Whoever has not looked for anybody may prefer to go on with what she does.
    const accept = async () => {
      if (!(await mayChat("dialog_video_chat")) || engine.isDisposed || !this.isFree) return;
      // That would cancel the very search that may have found him.
      if (!isSearching()) engine.resetChatState();
      meet();
    };
    const ask = () => {
      if (isTurnedAway(message)) return log("过滤刚被关闭的邀请");
      engine.dialogManager.showMatchDialog(message, () => void accept());
    };
    // Anybody can send a match: whom the service has found, the search itself hears of.
    if (isSearching()) engine.run.later(searchPatience, ask, lookingFor);
    else ask();
  }

  private get isFree(): boolean {
    return !hasPartner(this.engine.chatState) || this.engine.isMachine;
  }

  /** Whether it is from whom the learner calls, or from the service: anybody can send one. */
  private isAnswer(message: Message): boolean {
    const { isCalling, connectingPartner, chatState } = this.engine;
    const author = authorOf(message);
    if (isCalling) return isFromService(message) || author === connectingPartner?.userId;
    // Who has given him up, and looks for others, would still rather meet him.
    return chatState === lookingFor && isAnswerAwaited(author);
  }

  private onNotice(message: Message): void {
    const { msgType, contentStr } = message;
    const description = contentStr || "暂时无法使用此功能";
    log(`收到消息：${msgType}`);
    this.engine.resetChatState();
    const account = UserAccountManager.instance;
    if (msgType === MessageType.accountForbidden) void account.noteBan("all", description);
    if (msgType === MessageType.chatForbidden) void account.noteBan("video_chat", description);
    const captions = captionsOf(message).slice(0, 2);
    void showGeneralDialog({
      title: messageExtDialogTitleValue(message),
      description,
      buttonsText: captions.length > 0 ? captions : ["知道了"],
      barrierDismissible: false,
    });
  }

  /** Then the topic stays as it is. */
  private get isReading(): boolean {
    const { chatState, isFinishing } = this.engine;
    return (chatState === chatting || chatState === helping) && !isFinishing;
  }

  private takePartnerMessage(message: Message): void {
    const { engine } = this;
    const { messages, keys } = engine;
    const { msgType } = message;
    const id = messageExtValue(message, "msg_id");
    const tid = messageExtTid(message);
    switch (msgType) {
      case MessageType.score:
        return messages.onPartnerScore(message);
      case MessageType.scoreReceived:
        return messages.onScoreReceived(id);
      case MessageType.scoreOverdue:
        return messages.onScoreAsked(id);
      case MessageType.helpFinished:
        log("收到消息：完成帮助");
        return engine.finishHelp();
      case MessageType.playSentence:
        log("收到消息：播放音频");
        return keys.rippleAudioButtonKey.state?.playAudio();
      case MessageType.topicSwitched:
        log(`收到消息：对方切换主题，${tid}`);
        if (!tid || tid === engine.tid || this.isReading) return;
        return engine.switchTopic(tid, { notifyPartner: false });
      case MessageType.topicOfDialogue: {
        log(`收到消息，确认主题。tid: ${tid}`);
        // He may count before she does, but not while they read.
        if (this.isReading) return;
        engine.agreements.onPartnerCounting();
        const { countdownTime = Infinity } = engine.opening;
        // Who has begun to count first keeps her topic.
        if (!tid || timeIn(message, "time") >= countdownTime) return;
        return engine.switchTopic(tid, { notifyPartner: false });
      }
      case MessageType.continueFreeChat:
        log("收到消息：继续自由聊天");
        return engine.freeChat.onContinued(message);
      case MessageType.partnerPaused:
        log("收到消息，对方暂时离开");
        QZToast.showToast("对方暂时离开");
    }
  }

  private takeAnywhere(message: Message, isPartners: boolean): void {
    const { engine } = this;
    if (message.msgType === MessageType.newCallId) {
      log("收到消息，更新uuid");
      engine.uuid = messageExtUuid(message);
    }
    if (!isPartners) return;
    switch (message.msgType) {
      case MessageType.freeChatEnded:
        log("收到消息，聊天结束加好友");
        // His request follows. Her result stays open.
        return engine.dialogManager.closeAddFriendDialog();
      case MessageType.friendAccepted:
        log("收到消息，对方同意加好友");
        closeDialogForPage();
        return void engine.freeChat.onFriendAccepted(message.sender);
      case MessageType.partnerElsewhere:
        log("收到消息，对方不在闪聊页");
        engine.partnerNotInChatPage();
    }
  }
}
