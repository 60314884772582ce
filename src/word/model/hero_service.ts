import type {
  HeroAnswerResponse,
  HeroAnswerStatistics,
  HeroQuestions,
  ResurrectionCardInfo,
} from "@/word/model/hero_question";

export interface HeroAnswer {
  eventId: number;
  sequence: number;
  choice: number;
  /** From this question to the last one. */
  questionsLeft: number;
}

/** What a game asks. A failure is an `Error` whose message is the text to show. */
export interface HeroService {
  questions(eventId: number): Promise<HeroQuestions>;
  answer(answer: HeroAnswer): Promise<HeroAnswerResponse>;
  statistics(question: { eventId: number; sequence: number }): Promise<HeroAnswerStatistics>;
  /** The players online. */
  online(eventId: number): Promise<number>;
  /** What each hero gets, in fen. */
  reward(eventId: number): Promise<number>;
  cardInfo(): Promise<ResurrectionCardInfo>;
}

/** The service has said no. After any other failure it may know nothing of the request. */
export class HeroRefusal extends Error {}

/** The text to show for a failure. */
export const textOfFailure = (error: unknown) =>
  error instanceof Error ? error.message : String(error);
