import { type QuizQuestion, quizzes } from "./content/quizzes";

// All times are in milliseconds. Those of an event follow from its number, so that nothing of it
// needs to be kept, and no timer runs.

/** From the start of one event to that of the next. */
const period = 360_000;
/** For the questions of the event before. */
const reviewTime = 20_000;
export const answerTime = 10_000;
/** For the answer to be shown. */
export const extraTime = 3000;
const questionTime = answerTime + extraTime;
/** For the prize, once the last question is over. */
const resultTime = 15_000;

/** In fen. */
const pools = [188_800, 88_800, 300_000, 66_600, 1_200_000];

/** A live quiz that all players take at the same time. */
export class HeroEvent {
  readonly startTime: number;
  readonly questions: readonly QuizQuestion[];
  /** The money that the heroes share. */
  readonly pool: number;

  constructor(readonly id: number) {
    this.startTime = id * period;
    this.questions = quizzes[id % quizzes.length] ?? [];
    this.pool = pools[id % pools.length] ?? 0;
  }

  /** The event that runs at a time, or else the next one. */
  static at(time: number): HeroEvent {
    const latest = new HeroEvent(Math.floor(time / period));
    return time < latest.endTime ? latest : HeroEvent.nextAfter(time);
  }

  static nextAfter(time: number): HeroEvent {
    return new HeroEvent(Math.floor(time / period) + 1);
  }

  /** Of a question, counted from 1; of the one behind the last it is the end of all answers. */
  startOf(sequence: number): number {
    return this.startTime + reviewTime + (sequence - 1) * questionTime;
  }

  endOf(sequence: number): number {
    return this.startOf(sequence) + answerTime;
  }

  /** When no more answers are taken. */
  get closingTime(): number {
    return this.startOf(this.questions.length + 1);
  }

  get endTime(): number {
    return this.closingTime + resultTime;
  }

  /** 0 before the first question. The last one stays. */
  sequenceAt(time: number): number {
    const sequence = Math.floor((time - this.startOf(1)) / questionTime) + 1;
    return Math.min(Math.max(sequence, 0), this.questions.length);
  }

  /** How many questions are over. */
  finishedAt(time: number): number {
    const sequence = this.sequenceAt(time);
    return sequence > 0 && time >= this.endOf(sequence) ? sequence : Math.max(sequence - 1, 0);
  }

  /** "2020.02.03 第8场" */
  get name(): string {
    const start = new Date(this.startTime);
    const day = [start.getFullYear(), start.getMonth() + 1, start.getDate()];
    const texts = day.map((part) => String(part).padStart(2, "0"));
    const before = this.startTime - new Date(this.startTime).setHours(0, 0, 0, 0);
    return `${texts.join(".")} 第${Math.floor(before / period) + 1}场`;
  }
}
