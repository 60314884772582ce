import type { AgendaPorts } from "@/word/manager/hero_agenda";
import type { HeroService } from "@/word/model/hero_service";

/** What a game needs of the app. All its times are on the service's clock. */
export interface HeroGamePorts extends AgendaPorts {
  service: HeroService;
  isConnected(): boolean;
  /** From where the learner came to the quiz. */
  enterFrom: string | undefined;
  /** Plays a sound once. */
  sound(name: string, volume?: number): void;
  /** Plays a tune over and over, in place of the one before; null is silence. */
  music(name: string | null): void;
  report(event: string, params: Record<string, unknown>): void;
}

export interface HeroResult {
  isPass: boolean;
  /** The players who passed, as far as that is known. */
  heroes: number | undefined;
  /** What each of them gets. */
  reward: number | undefined;
}

/** The page that shows a game. */
export interface HeroGameView {
  /** The game is to be drawn again. */
  changed(): void;
  /** The questions are there. */
  loaded(): void;
  /** The learner has got money. */
  paid(): void;
  toast(text: string): void;
  showResult(result: HeroResult): void;
  leave(): void;
}
