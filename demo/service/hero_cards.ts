import { draw } from "./hero_players";
import { nowMs } from "./now";
import { Table } from "./store";

/** The revival cards of a learner. */
interface HeroCards {
  /** The learner's. */
  readonly id: string;
  count: number;
  /** Come since the learner last looked. */
  news: number;
  /** When the latest one came, in milliseconds since the epoch. */
  time: number;
}

const day = 24 * 3600 * 1000;
const mostGiven = 3;

const cards = new Table<HeroCards>("hero_cards", () => []);

/** Everybody begins with two cards, and gets one a day while there are few. */
function heroCardsOf(learner: string): Readonly<HeroCards> {
  const known = cards.get(learner);
  const now = nowMs();
  if (!known) cards.put({ id: learner, count: 2, news: 2, time: now });
  else if (now >= known.time + day && known.count < mostGiven) {
    cards.put({ ...known, count: known.count + 1, news: known.news + 1, time: now });
  }
  return cards.get(learner) ?? { id: learner, count: 0, news: 0, time: now };
}

/** Answers whether there was a card to use. */
export function useHeroCard(learner: string): boolean {
  const own = heroCardsOf(learner);
  if (own.count > 0) cards.put({ ...own, count: own.count - 1 });
  return own.count > 0;
}

export function lookAtHeroCards(learner: string) {
  const own = heroCardsOf(learner);
  if (own.news > 0) cards.put({ ...own, news: 0 });
  return {
    invitation_code: codeOf(learner),
    card_count: own.count,
    increment_count: own.news,
    create_time: own.time,
  };
}

/** Eleven signs from 0 to F. */
function codeOf(learner: string): string {
  const letters = [...learner].map((letter) => letter.charCodeAt(0));
  const signs = Array.from({ length: 11 }, (_, place) => Math.floor(16 * draw(...letters, place)));
  return signs.map((sign) => sign.toString(16).toUpperCase()).join("");
}
