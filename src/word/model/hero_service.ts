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

export interface HeroAnswerReply {
  /** A text says why there is none. */
  verdict: HeroAnswerResponse | string;
  /** The service would say the same again. */
  isFinal: boolean;
}

/** What a game asks. It gets a text to show for what cannot be had. */
export interface HeroService {
  questions(eventId: number): Promise<HeroQuestions | string>;
  answer(answer: HeroAnswer): Promise<HeroAnswerReply>;
  statistics(question: {
    eventId: number;
    sequence: number;
  }): Promise<HeroAnswerStatistics | string>;
  /** The players online. */
  online(eventId: number): Promise<number | string>;
  /** What each hero gets. */
  reward(eventId: number): Promise<number | string>;
  cardInfo(): Promise<ResurrectionCardInfo | string>;
}
