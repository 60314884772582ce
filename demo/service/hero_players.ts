import type { HeroEvent } from "./hero_event";

/** How a question went. */
export interface Round {
  /** The players who chose each option. */
  options: number[];
  /** Those whom a card has saved. */
  revivals: number;
  /** Those who are still in the game after it. */
  heroes: number;
  /** Those who are out. */
  fails: number;
}

/** Of a hundred players, so many know the answer. The questions become harder. */
const knowing = [96, 93, 89, 84, 79, 73, 67, 61];
const cardHolders = 0.2;

/** Always the same number for the same seeds, from 0 up to 1. */
export function draw(...seeds: number[]): number {
  let hash = 0x9e3779b9;
  for (const seed of seeds) {
    hash = Math.imul(hash ^ seed, 0x85ebca6b);
    hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35);
    hash ^= hash >>> 16;
  }
  return (hash >>> 0) / 2 ** 32;
}

const countOf = ({ id }: HeroEvent) => 360 + Math.floor(240 * draw(id));

/** How the players fare whom nobody plays: some hundreds in each event. */
export function roundsOf(event: HeroEvent): Round[] {
  const count = countOf(event);
  const players = Array.from({ length: count }, (_, player) => ({
    player,
    hasCard: draw(event.id, player) < cardHolders,
  }));
  let heroes = players;
  return event.questions.map(({ answer, options }, place) => {
    const round: Round = { options: options.map(() => 0), revivals: 0, heroes: 0, fails: 0 };
    heroes = heroes.filter((hero) => {
      const luck = 100 * draw(event.id, hero.player, place);
      const isRight = luck < (knowing[place] ?? 0);
      const other = answer + 1 + (Math.floor(luck) % 2);
      const choice = isRight ? answer : other % options.length;
      round.options[choice] = (round.options[choice] ?? 0) + 1;
      if (isRight) return true;
      if (!hero.hasCard) return false;
      hero.hasCard = false;
      round.revivals++;
      return true;
    });
    return { ...round, heroes: heroes.length, fails: count - heroes.length };
  });
}

/** The players online: they come until the first question, and some leave when they are out. */
export function onlineAt(event: HeroEvent, time: number): number {
  const { fails = 0 } = roundsOf(event)[event.finishedAt(time) - 1] ?? {};
  const come = (time - event.startTime) / (event.endOf(1) - event.startTime);
  const share = 0.6 + 0.4 * Math.min(Math.max(come, 0), 1);
  return Math.floor(countOf(event) * share) - Math.floor(0.4 * fails);
}
