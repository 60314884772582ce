import { payScholarship } from "./accounts";
import { useHeroCard } from "./hero_cards";
import { HeroEvent } from "./hero_event";
import { draw, type Round, roundsOf } from "./hero_players";
import { nowMs } from "./now";
import { Table } from "./store";

interface Verdict {
  choice: number;
  isPass: boolean;
  isRevival: boolean;
  /** In fen; 0 for one without money. */
  redPacket?: number;
}

/** A learner's answers in an event. */
interface HeroPlay {
  /** "<event>/<learner>" */
  readonly id: string;
  event: number;
  learner: string;
  /** By the question's sequence. */
  verdicts: Record<number, Verdict>;
  /** In fen; there once the event is closed. */
  prize?: number;
}

const plays = new Table<HeroPlay>("hero_plays", () => []);

export function heroPlayOf({ id: event }: HeroEvent, learner: string): Readonly<HeroPlay> {
  const id = `${event}/${learner}`;
  return plays.get(id) ?? { id, event, learner, verdicts: {} };
}

/** Whether all questions up to this one were passed. */
export function hasPassed({ verdicts }: HeroPlay, sequence: number): boolean {
  return Array.from({ length: sequence }, (_, place) => verdicts[place + 1]?.isPass).every(Boolean);
}

/** The first answer to a question counts. */
export function takeAnswer(play: HeroPlay, sequence: number, choice: number): Readonly<Verdict> {
  const { learner, verdicts } = play;
  const given = verdicts[sequence];
  if (given) return given;
  const event = new HeroEvent(play.event);
  const isIn = hasPassed(play, sequence - 1);
  const isRight = choice === event.questions[sequence - 1]?.answer;
  const hasRevived = Object.values(verdicts).some(({ isRevival }) => isRevival);
  const isRevival = isIn && !isRight && !hasRevived && useHeroCard(learner);
  const verdict: Verdict = { choice, isPass: isIn && (isRight || isRevival), isRevival };
  if (isIn && !verdict.isPass) verdict.redPacket = packetFor(event, learner);
  plays.put({ ...play, verdicts: { ...verdicts, [sequence]: verdict } });
  if (verdict.redPacket) payScholarship(learner, verdict.redPacket, "vuva红包");
  return verdict;
}

/** Most packets have a little money in them. */
function packetFor({ id }: HeroEvent, learner: string): number {
  const luck = draw(id, Number(learner));
  return luck < 0.2 ? 0 : Math.floor(100 * luck);
}

/** How all players fared on a question. */
export function roundOf(event: HeroEvent, sequence: number): Round {
  const round = roundsOf(event)[sequence - 1];
  if (!round) return { options: [], revivals: 0, heroes: 0, fails: 0 };
  for (const play of plays.all()) {
    if (play.event !== event.id) continue;
    const { choice = -1, isRevival = false } = play.verdicts[sequence] ?? {};
    const count = round.options[choice];
    if (count !== undefined) round.options[choice] = count + 1;
    if (isRevival) round.revivals++;
    if (hasPassed(play, sequence)) round.heroes++;
    else round.fails++;
  }
  return round;
}

/** What each hero gets, in fen. */
export function prizeOf(event: HeroEvent): number {
  const { heroes } = roundOf(event, event.questions.length);
  return Math.floor(event.pool / Math.max(heroes, 1));
}

/** Pays a learner, once, for each event that is closed by now. */
export function payHeroPrizes(learner: string): void {
  for (const play of plays.all()) {
    const event = new HeroEvent(play.event);
    const isOpen = play.prize === undefined && nowMs() >= event.closingTime;
    if (play.learner !== learner || !isOpen) continue;
    const prize = hasPassed(play, event.questions.length) ? prizeOf(event) : 0;
    plays.put({ ...play, prize });
    if (prize > 0) payScholarship(learner, prize, "vuva闯关奖金");
  }
}

/** What each learner has won in all, in fen. */
export function heroWinnings(): Map<string, number> {
  const sums = new Map<string, number>();
  for (const { learner, prize = 0 } of plays.all()) {
    if (prize > 0) sums.set(learner, (sums.get(learner) ?? 0) + prize);
  }
  return sums;
}
