import type {
  GameState,
  PastQuestions,
  Players,
  Question,
  RevivalCards,
  Standing,
  Statistics,
  Verdict,
} from "@/channels/service/hero";
import type { RedPacket } from "@/channels/service/red_packet";
import { asBool, asInt, asList, asText, fieldsOf, isMap, type Unread } from "@/toolkit/json";
import { HeroRedPacket } from "@/word/model/hero_red_packet";

// Times are in milliseconds; options count from 0, sequences from 1.

/** Stands for the option of a player who has chosen none. */
export const noChoice = 100;

/** Nobody may lose by a reply that lacks something: it counts as none. */
export function required<T>(value: T | undefined): T {
  if (value === undefined) throw new TypeError("Something is missing");
  return value;
}

/** How the players answered a question. */
export class HeroAnswerStatistics {
  /** The players who chose each option. */
  options: number[] = [];
  revivalCnt: number | undefined;
  heroCnt: number | undefined;
  failCnt: number | undefined;
  onlineCnt: number | undefined;
  answer: number | undefined;
  /** Until the next question starts. */
  remainTime: number | undefined;

  static fromJson(this: void, json: Unread<Statistics>): HeroAnswerStatistics {
    const statistics = new HeroAnswerStatistics();
    const counts = fieldsOf<Players>(json.user_count);
    statistics.options = required(asList(json.options, (count) => asInt(count) ?? 0));
    statistics.revivalCnt = asInt(json.revival_cnt);
    statistics.heroCnt = asInt(counts.hero_cnt);
    statistics.failCnt = asInt(counts.fail_cnt);
    statistics.onlineCnt = asInt(counts.online_cnt);
    statistics.answer = asInt(json.answer);
    statistics.remainTime = asInt(json.remain_time);
    return statistics;
  }
}

/** A question, and what has become of it in the game or replay that shows it. */
export class HeroQuestion {
  id: number | undefined;
  text = "";
  options: string[] = [];
  /** The right option, as soon as it is known. */
  answer: number | undefined;
  eventId: number | undefined;
  /** For answering. */
  duration = 10_000;
  sequence: number | undefined;
  userSelect: number | undefined;
  /** The answer is shown. */
  showAnswer = false;
  answerRight: boolean | undefined;
  heroAnswerStatistics: HeroAnswerStatistics | undefined;

  static fromJson(this: void, json: unknown): HeroQuestion {
    const fields = fieldsOf<Question>(json);
    const question = new HeroQuestion();
    question.id = asInt(fields.id);
    question.text = asText(fields.text) ?? "";
    question.options = required(asList(fields.options, (option) => asText(option) ?? ""));
    question.answer = asInt(fields.answer);
    question.eventId = asInt(fields.event_id);
    question.duration = asInt(fields.duration) ?? question.duration;
    question.sequence = asInt(fields.sequence);
    return question;
  }

  /** How many players chose an option: "9999", "1.2万". */
  getPersonNum(option: number): string {
    if (!this.heroAnswerStatistics) return "";
    const count = this.heroAnswerStatistics.options[option] ?? 0;
    return count < 10_000 ? String(count) : `${(count / 10_000).toFixed(1)}万`;
  }

  /** The share of the players who chose an option: "34%". The first one makes up the hundred. */
  getPersonRate(option: number): string {
    const counts = this.heroAnswerStatistics?.options ?? [];
    const sum = counts.reduce((all, count) => all + count, 0) || 1;
    const rates = counts.map((count) => Math.round((count * 100) / sum));
    const others = rates.slice(1).reduce((all, rate) => all + rate, 0);
    const rate = option === 0 && counts.length > 0 ? Math.max(100 - others, 0) : rates[option];
    return rate === undefined ? "" : `${rate}%`;
  }
}

/** How the player stood when the questions were asked for. */
class AnswerInfo {
  /** An earlier question was answered. */
  isPreAnswered = false;
  /** All earlier questions were passed. */
  isPrePassed = false;
  isCurAnswered = false;
  userAnswer: number | undefined;
  isPass: boolean | undefined;
  isRevival: boolean | undefined;
  answer: number | undefined;

  static fromJson(this: void, json: Unread<Standing>): AnswerInfo {
    const info = new AnswerInfo();
    info.isPreAnswered = asBool(json.is_pre_answered) ?? false;
    info.isPrePassed = asBool(json.is_pre_passed) ?? false;
    info.isCurAnswered = asBool(json.is_cur_answered) ?? false;
    info.userAnswer = asInt(json.user_answer);
    info.isPass = asBool(json.is_pass);
    info.isRevival = asBool(json.is_revival);
    info.answer = asInt(json.answer);
    return info;
  }
}

const hasOptions = (json: unknown): json is Unread<Question & Statistics> =>
  isMap<Question & Statistics>(json) && Array.isArray(json.options);

/** Questions of past events with their statistics. A damaged one must keep nobody from playing. */
export class HistoryWrongQuestions {
  /** Until the first question of the coming event. */
  readonly totalDisplayTime: number;
  readonly perQuestionTime: number;
  readonly questions: HeroQuestion[];

  constructor(json: Unread<PastQuestions>) {
    this.totalDisplayTime = asInt(json.total_display_time) ?? 0;
    this.perQuestionTime = asInt(json.per_question_time) ?? 4000;
    const read = (item: unknown) => (hasOptions(item) ? HeroQuestion.fromJson(item) : undefined);
    this.questions = asList(json.questions, read) ?? [];
    const statistics = fieldsOf<PastQuestions["question_statis"]>(json.question_statis);
    for (const question of this.questions) {
      const own = statistics[String(question.id)];
      if (hasOptions(own)) question.heroAnswerStatistics = HeroAnswerStatistics.fromJson(own);
    }
  }
}

/** What the player is to an event, as reports name it. */
type HeroRole = "answer_question" | "only_watch" | "come_late";

/** An event's questions and the player's standing at the moment of the reply. */
export class HeroQuestions {
  /** On the service's clock. */
  timestamp: number | undefined;
  onlineCnt = 1;
  heroCnt = 1;
  failCnt = 0;
  /** From the end of a question to the next one's start. */
  extraTime = 3000;
  /** Of the current question; 0 before the first. */
  curSequence = 0;
  /** For answering the current question. */
  remainTime: number | undefined;
  questions: HeroQuestion[] = [];
  answerInfo: AnswerInfo | undefined;
  historyWrongQuestions: HistoryWrongQuestions | undefined;

  static fromJson(this: void, json: Unread<GameState>): HeroQuestions {
    const reply = new HeroQuestions();
    const counts = fieldsOf<Players>(json.user_count);
    const { answer_info: answerInfo, history_wrong_questions: history } = json;
    reply.timestamp = asInt(json.timestamp);
    reply.onlineCnt = asInt(counts.online_cnt) ?? 1;
    reply.heroCnt = asInt(counts.hero_cnt) ?? 1;
    reply.failCnt = asInt(counts.fail_cnt) ?? 0;
    reply.extraTime = asInt(json.extra_time) ?? 3000;
    reply.curSequence = asInt(json.cur_sequence) ?? 0;
    reply.remainTime = asInt(json.remain_time);
    reply.questions = required(asList(json.questions ?? [], HeroQuestion.fromJson));
    if (isMap<Standing>(answerInfo)) reply.takeAnswer(AnswerInfo.fromJson(answerInfo));
    if (isMap<PastQuestions>(history))
      reply.historyWrongQuestions = new HistoryWrongQuestions(history);
    reply.fitDuration();
    return reply;
  }

  private takeAnswer(info: AnswerInfo): void {
    this.answerInfo = info;
    const { first } = this;
    if (!first || !info.isCurAnswered) return;
    first.userSelect = info.userAnswer;
    first.answer = info.answer;
    first.answerRight = info.isPass;
  }

  /** The current question lasts for what is left of it. */
  private fitDuration(): void {
    const { first, remainTime } = this;
    const lead = this.historyWrongQuestions?.totalDisplayTime ?? 0;
    if (this.curSequence > 0) {
      if (first && remainTime !== undefined) first.duration = remainTime;
    } else if (lead > 0 && lead <= 3000) {
      // Too short for a review: the first question is shown at once.
      this.curSequence = 1;
      if (first) first.duration += lead;
    }
  }

  /** The place of the current question. */
  get index(): number {
    return Math.max(this.curSequence - 1, 0);
  }

  /** The current question. */
  get first(): HeroQuestion | undefined {
    return this.questions[this.index];
  }

  get isStarted(): boolean {
    return this.questions.length > 0;
  }

  /** The player can no longer answer. */
  get watchBattle(): boolean {
    const { answerInfo, curSequence, remainTime = 1 } = this;
    if (answerInfo?.isPrePassed) return false;
    return curSequence > 1 || (curSequence === 1 && remainTime <= 0);
  }

  get type(): HeroRole {
    if (!this.watchBattle) return "answer_question";
    return this.answerInfo?.isPreAnswered ? "only_watch" : "come_late";
  }
}

/** The verdict on an answer. */
export class HeroAnswerResponse {
  answer: number | undefined;
  /** Also with a revival card. */
  isPass = false;
  isRevival = false;
  redPackets: HeroRedPacket[] = [];

  static fromJson(
    this: void,
    json: Unread<Verdict>,
    event: { questionsLeft: number; nextEventStartTime: number | undefined },
  ): HeroAnswerResponse {
    const response = new HeroAnswerResponse();
    response.answer = asInt(json.answer);
    response.isPass = required(asBool(json.is_pass));
    response.isRevival = asBool(json.is_revival) ?? false;
    const readPacket = (packet: unknown) =>
      isMap<RedPacket>(packet) ? new HeroRedPacket(packet, event) : undefined;
    response.redPackets = asList(json.red_packets, readPacket) ?? [];
    return response;
  }
}

/** The player's revival cards. */
export class ResurrectionCardInfo {
  /** Brings a card to the friend who enters it, and one to the player. */
  invitationCode: string | undefined;
  cardCount: number | undefined;
  incrementCount: number | undefined;
  createTime: number | undefined;

  static fromJson(this: void, json: Unread<RevivalCards>): ResurrectionCardInfo {
    const info = new ResurrectionCardInfo();
    info.invitationCode = asText(json.invitation_code);
    info.cardCount = asInt(json.card_count);
    info.incrementCount = asInt(json.increment_count);
    info.createTime = asInt(json.create_time);
    return info;
  }
}
