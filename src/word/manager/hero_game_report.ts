/*
 * Turns the turning points of a visit into calls of the app's report function and keeps what they
 * share: the money won and the sequences of the failed and the revived question. The result
 * reports read what earlier calls stored, so revived has to come before comforted or passed.
 */
import type { HeroQuestion } from "@/word/model/hero_question";
import type { HeroRedPacket } from "@/word/model/hero_red_packet";

interface Visit {
  eventId: number;
  /** From where the learner came to the quiz. */
  enterFrom: string | undefined;
  report: (event: string, params: Record<string, unknown>) => void;
}

/** Reports how a player fares in an event. */
export class HeroGameReport {
  /** First the red packets, then the prize. */
  private money = 0;
  private failedSequence: number | undefined;
  private revivedSequence: number | undefined;

  constructor(private readonly visit: Visit) {}

  /** How the visit has ended, unless nothing was won. */
  get result(): "success" | "fail" | undefined {
    // A player who failed without a packet, or passed without a reward, gives undefined and leaves
    // the caller to its fallback.
    if (this.money === 0) return undefined;
    return this.failedSequence === undefined ? "success" : "fail";
  }

  right(question: HeroQuestion): void {
    this.tellAnswer(question, "right");
  }

  revived(question: HeroQuestion): void {
    this.tellAnswer(question, "rival");
    this.revivedSequence = question.sequence;
  }

  comforted(question: HeroQuestion, packets: readonly HeroRedPacket[]): void {
    this.tellAnswer(question, "red_packet");
    this.failedSequence = question.sequence;
    // Summed before tellResult, which reads money: packets of 20 and 30 on a fresh visit report
    // 50.
    for (const { amount = 0 } of packets) this.money += amount;
    this.tellResult("fail", { fail_question: this.failedSequence });
  }

  lost(question: HeroQuestion, text: string): void {
    // Only the first character decides: a text opening with a brace gives server_error, while
    // "timeout" gives net_error.
    this.tellAnswer(question, text.startsWith("{") ? "server_error" : "net_error", text);
  }

  joined(): void {
    const { eventId, enterFrom, report } = this.visit;
    report("answer_question", { round: eventId, enter_from: enterFrom });
  }

  passed(reward = 0): void {
    // Replaces the sum instead of adding to it, so 50 from packets and a reward of 300 leave 300.
    this.money = reward;
    this.tellResult("success");
  }

  private tellAnswer({ id }: HeroQuestion, result: string, msg?: string): void {
    const { eventId, report } = this.visit;
    report("hero_post_answer", { round: eventId, question_id: id, result, msg });
  }

  private tellResult(result: string, details: Record<string, unknown> = {}): void {
    const { eventId, enterFrom, report } = this.visit;
    report("answer_question_result", {
      enter_from: enterFrom,
      round: eventId,
      result,
      relive_card: this.revivedSequence === undefined ? "no" : "yes",
      red_packet_amount: this.money,
      use_relive_card_question: this.revivedSequence,
      ...details,
    });
  }
}
