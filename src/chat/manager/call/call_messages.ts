import { type ExtField, MessageType } from "@/channels/service/messages";
import type { CallActions } from "@/chat/manager/call_engine";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { sendMessageToUser } from "@/chat/util/chat_tools";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { RtcPlugin } from "@/common/plugin/rtc_plugin";
import { onQZEvent } from "@/common/util/applog";
import { messageExtValue } from "@/im/util/im_utils";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";
import { asInt } from "@/toolkit/json";
import type { Timer } from "@/toolkit/timer";

type Ext = Record<string, string>;

const tag = "dialogue_message_manager";
const resendDelays = [3000, 3000, 3000, 5000, 8000, 8000];
const passingScore = 60;
const askingPatience = 3000;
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
  /** By what it is about: something newer takes the place of what has not gone out. */
  private readonly newest = new Map<string, symbol>();

  constructor(private readonly engine: VideoChatScheduler) {}

  readonly send: CallActions["sendMessageToPartnerByService"] = (
    type,
    { ext, showToast = false } = {},
  ) => {
    if (!showToast) return void this.deliver(type, ext);
    void this.ask(type, ext).then((isOut) => isOut && QZToast.showToast("请求已发送"));
  };

  /** Answers whether it has gone out in this round. The learner is told when that takes long. */
  async ask(type: number, ext?: Ext): Promise<boolean> {
    const { run } = this.engine;
    const late = run.later(askingPatience, () => QZToast.showToast("网络不太稳定"));
    const isOut = await this.deliver(type, ext);
    late.cancel();
    if (run.isOver) return false;
    if (isOut === false) QZToast.showToast("网络出错");
    return isOut === true;
  }

  /** Sends until the service has answered, or until `mayGoOn` says no or else the round is over. */
  async deliver(
    type: number,
    ext: Ext = {},
    mayGoOn?: () => boolean,
  ): Promise<boolean | undefined> {
    const { partner, isMachine, isFriend, run } = this.engine;
    if (!partner || isMachine) return undefined;
    this.engine.agreements.noteRequest(type, ext);
    const subject = `${type} ${ext.msg_id ?? ""}`;
    const own = Symbol(subject);
    this.newest.set(subject, own);
    const isNews = () => this.newest.get(subject) === own && (mayGoOn?.() ?? !run.isOver);
    const account = UserAccountManager.instance;
    const sender = {
      avatar: account.getUserAvatar() ?? "",
      nick_name: account.getUserNickName(),
      is_friend: isFriend ? "1" : "0",
    };
    onQZEvent("send_message", { extMap: { msgType: type, partner: partner.id } });
    return sendMessageToUser(partner.id, type, { ...ext, ...sender }, isNews);
  }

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
    const ext = (key: ExtField) => messageExtValue(message, key);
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
