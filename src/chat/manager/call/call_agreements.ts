import { agreed, MessageType } from "@/channels/service/messages";
import { requests } from "@/chat/manager/call/call_requests";
import type { CallActions, Round } from "@/chat/manager/call_engine";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { closeDialogForPage } from "@/common/util/dialog_queue";
import { messageExtRole, messageExtStar, messageExtTid, messageExtValue } from "@/im/util/im_utils";
import { Message } from "@/packages/zr_im/model/im_message";
import { asInt } from "@/toolkit/json";

const { challengeOnTopic, challenge, exchangeRoles } = MessageType;
const { exchangeRolesWithoutSubtitle, retryWithoutSubtitle } = MessageType;

/** So long after hers an agreement of the partner's may still arrive. */
const crossingTime = 3000;

/** What both sides agree to about the next round. */
export class CallAgreements {
  /** What the partner has been asked for, and in which words, and has not agreed to yet. */
  private readonly asked = new Map<number, Message>();
  /** The same was asked for with either role: only his agreement says with which. */
  private isRoleOpen = false;
  /** The learner's own agreement, which may cross one of the partner's, and what held before it. */
  private own:
    | { request: number; time: number; restore: () => void; begin: () => void }
    | undefined;
  /** Begins what she has agreed to, also when she has asked for something else since. */
  private agreed: (() => void) | undefined;

  constructor(private readonly engine: VideoChatScheduler) {}

  noteRequest(type: number, ext: Record<string, string>): void {
    if (!requests.has(type)) return;
    const [message, before] = [new Message({ ext }), this.asked.get(type)];
    if (before && messageExtRole(before) !== messageExtRole(message)) this.isRoleOpen = true;
    this.asked.set(type, message);
    this.own = undefined;
  }

  /** What was asked for lapses with the next round, and with the partner. */
  forget(): void {
    this.asked.clear();
    this.isRoleOpen = false;
    this.own = this.agreed = undefined;
  }

  /** Begins once the partner can know of it: alone she would wait for his lines. */
  readonly agree: CallActions["agree"] = (request, round = {}, ext = {}) => {
    const { engine } = this;
    const { run } = engine;
    if (!engine.rounds.canRestart) return;
    const time = Date.now();
    const begin = run.take(() => {
      this.begin(request, { setChallengeStar: true, ...round });
      engine.run.later(crossingTime, () => this.forget());
    });
    this.own = { request, time, restore: this.remember(), begin };
    this.agreed = begin;
    const all = { ...ext, request_time: String(time) };
    void engine.messages.ask(request + agreed, all).then((isOut) => {
      if (isOut) begin();
      else if (!run.isOver && this.agreed === begin) this.own = this.agreed = undefined;
    });
  };

  /** The partner counts down: he has got her agreement, or his own has been lost on its way. */
  onPartnerCounting(): void {
    if (this.agreed) return this.agreed();
    if (this.isRoleOpen) {
      // It may still arrive. If it is lost, the last wish is the best guess.
      this.engine.run.later(crossingTime, () => {
        if (!this.isRoleOpen) return;
        this.isRoleOpen = false;
        this.onPartnerCounting();
      });
      return;
    }
    const [request, ...others] = this.asked;
    if (request && others.length === 0) this.follow(...request);
  }

  isAgreement(type: number | undefined): boolean {
    return type !== undefined && requests.has(type - agreed);
  }

  /** The partner agrees. When both have agreed to something at once, the earlier agreement holds. */
  take(message: Message): void {
    const { engine, own } = this;
    const request = (message.msgType ?? 0) - agreed;
    if (!this.asked.delete(request)) {
      engine.log(`没有请求过，忽略：${message.msgType}`);
      return;
    }
    engine.log(`对方同意：${message.msgType}`);
    // Older apps tell no time but for another topic, and take both agreements, one after the other.
    const time = asInt(messageExtValue(message, "request_time"));
    if (own && time !== undefined) {
      // Of the same moment the lower request holds, on both sides.
      if (time > own.time || (time === own.time && request >= own.request)) return;
      own.restore();
    } else own?.begin();
    this.follow(request, message);
  }

  /** An agreement repeats what the request has said. */
  private follow(request: number, message: Message): void {
    this.forget();
    closeDialogForPage();
    const hasStar = !!messageExtValue(message, "star");
    this.begin(request, {
      tid: messageExtTid(message),
      role: messageExtRole(message),
      star: hasStar ? messageExtStar(message) : undefined,
      setChallengeStar: !hasStar,
      withoutSubtitle: request === exchangeRolesWithoutSubtitle || request === retryWithoutSubtitle,
    });
  }

  private remember(): () => void {
    const { engine } = this;
    const { myRole, partnerRole, challengeStar, tid } = engine;
    return () => {
      Object.assign(engine, { myRole, partnerRole, challengeStar });
      if (tid !== engine.tid) engine.switchTopic(tid, { notifyPartner: false });
    };
  }

  private begin(request: number, round: Round & { setChallengeStar: boolean }): void {
    const { engine } = this;
    const { tid, star, role, setChallengeStar, withoutSubtitle = false } = round;
    if (star !== undefined) engine.challengeStar = star;
    switch (request) {
      case challengeOnTopic:
        if (engine.chatState !== VideoChatState.countingDown) {
          return engine.agreeSwitchChatTopic({ topicId: tid, setChallengeStar });
        }
        return engine.switchTopic(tid, { notifyPartner: false, setChallengeStar });
      case challenge:
        return role === engine.myRole ? engine.retry() : engine.exchangeRoles();
      case exchangeRoles:
      case exchangeRolesWithoutSubtitle:
        return engine.exchangeRoles({ withoutSubtitle });
      default:
        return engine.retry({ withoutSubtitle });
    }
  }
}
