import type { CallActions } from "@/chat/manager/call_engine";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { sendMessageToUser } from "@/chat/util/chat_tools";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { RtcPlugin } from "@/common/plugin/rtc_plugin";
import { onQZEvent } from "@/common/util/applog";
import { MessageType } from "@/im/model/message_type";
import { messageExtValue } from "@/im/utils/im_utils";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";
import { asInt } from "@/toolkit/json";
import type { Timer } from "@/toolkit/timer";

type Ext = Record<string, string>;

const tag = "dialogue_message_manager";
const resendDelays = [3000, 3000, 3000, 5000, 8000, 8000];
const passingScore = 60;
/** Newer apps say that they have got a score. */
const lastVersionWithoutAnswer = 22_200;

export const answersScores = (versionCode: number | undefined): boolean =>
  versionCode !== undefined && versionCode > lastVersionWithoutAnswer;

/** What the two sides of a call tell each other. A score is sent again until it has arrived. */
export class CallMessages {
  /** The learner's last score of each line, by the line's name. */
  private readonly scores = new Map<string, Ext>();
  /** The partner's scores that have counted. */
  private readonly handled = new Set<string>();
  private lastId: string | undefined;
  private resending: Timer | undefined;

  constructor(private readonly engine: VideoChatScheduler) {}

  readonly send: CallActions["sendMessageToPartnerByService"] = (
    type,
    { ext = {}, showToast = false } = {},
  ) => {
    const { partner, isMachine, isFriend } = this.engine;
    if (!partner || isMachine) return;
    this.engine.agreements.noteRequest(type);
    const account = UserAccountManager.instance;
    const sender = {
      avatar: account.getUserAvatar() ?? "",
      nick_name: account.getUserNickName(),
      is_friend: isFriend ? "1" : "0",
    };
    sendMessageToUser(partner.id, type, { ...ext, ...sender });
    if (showToast) QZToast.showToast("请求已发送");
    onQZEvent("send_message", { extMap: { msgType: type, partner: partner.id } });
  };

  /** Another dialogue follows. */
  forgetScores(): void {
    this.scores.clear();
    this.handled.clear();
    this.lastId = undefined;
  }

  stopResending(): void {
    this.resending?.cancel();
  }

  /** `line` names the line that was read, `attempt` counts how often it has been missed. */
  sendScore(line: string, attempt: number, result: Ext): void {
    const ext = { ...result, msg_id: `${line}_${attempt}` };
    this.scores.set(line, ext);
    this.lastId = ext.msg_id;
    this.send(MessageType.score, { ext });
    if (answersScores(this.engine.partner?.updateVersionCode)) this.resendLater(ext);
  }

  private resendLater(ext: Ext, times = 0): void {
    this.resending?.cancel();
    const delay = resendDelays[times];
    if (delay === undefined) {
      void Alog.error(tag, `ack message lost, msgId:${ext.msg_id}`);
      QZToast.showToast("网络不太稳定");
      return;
    }
    this.resending = this.engine.run.later(delay, () => {
      if (times === 0) RtcPlugin.instance.reconnectWSIfNeed();
      this.send(MessageType.score, { ext });
      this.resendLater(ext, times + 1);
    });
  }

  onScoreReceived(id: string | undefined): void {
    if (id === this.lastId) this.stopResending();
  }

  /** What comes too early is not answered, so that it comes again. */
  onPartnerScore(message: Message): void {
    const { engine } = this;
    const ext = (key: string) => messageExtValue(message, key);
    const id = ext("msg_id");
    if (id && this.handled.has(id)) {
      void Alog.info(tag, `score message(id:${id}) has been handled, discarded`);
      return;
    }
    const { sentenceIndex } = engine.progress;
    const index = asInt(ext("index")) ?? Math.max(sentenceIndex, 0);
    if (engine.chatState !== VideoChatState.chatting || index > sentenceIndex) return;
    if (id) {
      this.handled.add(id);
      this.send(MessageType.scoreReceived, { ext: { msg_id: id } });
    }
    if (index < sentenceIndex) return;
    const score = asInt(ext("score")) ?? 0;
    const flags = { needHelp: ext("need_help") === "true", failed: ext("failed") === "true" };
    void Alog.info(tag, `收到消息：对方得分, ${score} ${flags.needHelp}, ${flags.failed}`);
    engine.partnerSpeakingResult(score, score >= passingScore, flags);
  }

  askForScore(line: string): void {
    this.send(MessageType.scoreOverdue, { ext: { msg_id: line } });
  }

  onScoreAsked(line: string | undefined): void {
    const ext = this.scores.get(line ?? "");
    if (ext) this.send(MessageType.score, { ext });
  }
}
