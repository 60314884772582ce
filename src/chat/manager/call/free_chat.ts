import { MessageType } from "@/channels/service/messages";
import type { CallActions } from "@/chat/manager/call_engine";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { ChatCategory, getDanMuList } from "@/chat/util/call_api";
import { senderOf } from "@/chat/util/popup_text";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { QZToast } from "@/common/component/toast";
import { closeDialogForPage } from "@/common/util/dialog_queue";
import { FriendManager } from "@/im/manager/friend_manager";
import type { Message } from "@/packages/zr_im/model/im_message";
import { type Timer, wait } from "@/toolkit/timer";

const { chatting, helping, freeChat, success } = VideoChatState;
const startStates = new Set([chatting, helping, success]);
const shortTime = 500;
const pause = 300;

/** After the dialogue the two may talk about anything for a while, friends longer than others. */
export class FreeChat {
  /** What one can talk about. */
  danmuList: readonly string[] = [];
  private startTime = -Infinity;
  private end: Timer | undefined;
  /** Who has become a friend in this call: both the learner's answer and a message tell of it. */
  private newFriend: string | undefined;

  constructor(private readonly engine: VideoChatScheduler) {}

  readonly start: CallActions["startFreeChat"] = ({ fromContinueFreeChatDialog = false } = {}) => {
    const { engine } = this;
    const { run, dialogManager } = engine;
    // The question whether to go on may be answered when another round has begun.
    if (!startStates.has(engine.chatState)) return;
    this.startTime = performance.now();
    engine.freeChatCount++;
    dialogManager.closeAddFriendDialog();
    if (!fromContinueFreeChatDialog) dialogManager.closeContinueFreeChatDialog();
    VideoChatEventUtil.onStartFreeChatEvent(engine.freeChatCount);
    engine.changeChatState(freeChat);
    engine.setActive({ me: true, partner: true });
    engine.setMicrophone(true);
    // Views count down as well, to 0 and a second on, but rest under other pages.
    this.end?.cancel();
    this.end = run.later(1000 * (engine.freeChatTime + 1), () => this.timeout(), freeChat);
    if (fromContinueFreeChatDialog) engine.messages.send(MessageType.continueFreeChat);
    if (this.danmuList.length > 0) return;
    getDanMuList((texts) => {
      this.danmuList = texts;
      engine.refreshPage();
    });
  };

  private timeout({ showContinueFreeChatDialog = true } = {}): void {
    const { engine } = this;
    const { dialogManager } = engine;
    this.end?.cancel();
    VideoChatEventUtil.onEndFreeChatEvent("finish_chat", engine.freeChatCount);
    engine.changeChatState(success);
    engine.setActive({ me: false, partner: false });
    void engine.result.endChat(ChatCategory.freeChat, { completeDialogue: true });
    engine.setMicrophone(false);
    engine.progress.canAcquireBonusPoint = false;
    if (!engine.isAllLogin) return;
    if (!engine.isFriend) dialogManager.showAddFriendDialog();
    else if (showContinueFreeChatDialog) {
      closeDialogForPage();
      dialogManager.showContinueFreeChatDialog();
    }
  }

  /** The partner wants to go on. A stranger could have the microphone opened again and again. */
  onContinued(message: Message): void {
    const { engine } = this;
    if (!engine.isFriend) return;
    if (performance.now() - this.startTime < shortTime) {
      engine.log("已经续聊");
      return;
    }
    const goOn = async () => {
      this.start();
      const { name = "" } = await senderOf(message);
      const text = `${name}选择再续${engine.freeChatMinute}分钟`;
      QZToast.showToast(text, { duration: QZToast.longShowDuration });
    };
    if (engine.chatState === freeChat) {
      engine.log("对方续聊，结束当前自由聊天时长");
      this.timeout({ showContinueFreeChatDialog: false });
      engine.run.later(200, () => void goOn(), success);
    } else if (engine.chatState === success) void goOn();
  }

  // Friendship.

  readonly requestToAddFriend: CallActions["requestToAddFriend"] = async ({
    fromFreeChatTimeout = false,
  } = {}) => {
    const { engine } = this;
    const userId = engine.partner?.userId;
    if (engine.isFriend) return QZToast.showToast("对方已是好友");
    engine.askedFriend = userId;
    if (fromFreeChatTimeout) {
      engine.messages.send(MessageType.freeChatEnded);
      await wait(500);
      // He may have asked as well.
      if (engine.isFriend) return;
    }
    if (!userId) return engine.logError("add friend null partner uid!!!");
    const failure = await FriendManager.instance.requestToAddFriend(userId);
    QZToast.showToast(failure || "请求已发送");
    VideoChatEventUtil.onVideoChatActionEvent("add_friend", "click");
  };

  /** Anybody can say so; the service knows. */
  async onFriendAccepted(userId: string | undefined): Promise<void> {
    const { engine } = this;
    const { run } = engine;
    const isFriend = !!userId && (await FriendManager.instance.hasBecomeFriend(userId));
    if (!run.isOver && isFriend) this.startAfterAddingFriend(userId);
  }

  readonly startAfterAddingFriend: CallActions["startFreeChatAfterAddingFriend"] = (userId) => {
    const { engine } = this;
    const { chatState, partner, run } = engine;
    engine.log(`增加聊天时长，${VideoChatState[chatState]}, ${userId}`);
    if (!userId || userId !== partner?.userId || userId === this.newFriend) return;
    if (chatState !== freeChat && chatState !== success) return;
    this.newFriend = userId;
    if (chatState === freeChat) {
      this.end?.cancel();
      engine.changeChatState(success);
      VideoChatEventUtil.onEndFreeChatEvent("end_chat_action", engine.freeChatCount);
    }
    run.later(pause, () => this.start(), success);
  };

  readonly refreshFriendStatus: CallActions["refreshFriendStatus"] = () => {
    const { engine } = this;
    engine.run.later(pause, () => {
      if (!engine.isFriend) return;
      engine.pictures.blurBoth();
      void engine.effects.wear();
      engine.keys.titleBarKey.state?.showTip();
    });
  };
}
