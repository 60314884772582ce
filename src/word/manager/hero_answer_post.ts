import type { HeroAgenda } from "@/word/manager/hero_agenda";
import type { HeroAnswerReply } from "@/word/model/hero_service";

const pause = 1000;
/** A reply may have got lost. A service that is slow for all gets more time with each try. */
const firstPatience = 3000;
/** From a question's close on, for a verdict that may have been given. */
const longestSilence = 30_000;

interface AnswerPost {
  agenda: HeroAgenda;
  now: () => number;
  opensAt: number;
  /** Asked each time, since questions may move. */
  closesAt: () => number;
  /** Whether what is sent now may reach the service. */
  isConnected: () => boolean;
  send: () => Promise<HeroAnswerReply>;
}

/**
 * Sends an answer again until it has got through or the question is closed. After that the service
 * still repeats a verdict, so it is asked for a while where any request may have reached it.
 */
export async function bringHeroAnswer(post: AnswerPost): Promise<HeroAnswerReply["verdict"]> {
  const { agenda, now, opensAt, closesAt, isConnected, send } = post;
  let mayBeTaken = false;
  const isClosed = () => now() >= closesAt();
  const isOver = () => now() >= closesAt() + (mayBeTaken ? longestSilence : 0);
  const until = (time: number) => new Promise<void>((resolve) => agenda.plan(time, resolve));
  const passes = (time: number) =>
    until(isClosed() ? now() + time : Math.min(now() + time, closesAt()));
  const bring = async (patience: number): Promise<HeroAnswerReply> => {
    mayBeTaken ||= isConnected();
    const sent = send();
    const reply = await Promise.race([sent, passes(patience)]);
    if (reply?.isFinal) return reply;
    if (reply) await passes(isClosed() ? firstPatience : pause);
    // However late its reply comes, it counts.
    if (isOver()) return sent;
    return firstFinal([sent, bring(reply ? patience : 2 * patience)]);
  };
  await until(opensAt);
  return (await bring(firstPatience)).verdict;
}

async function firstFinal(replies: Promise<HeroAnswerReply>[]): Promise<HeroAnswerReply> {
  const first = await Promise.race(replies);
  if (first.isFinal) return first;
  const all = await Promise.all(replies);
  return all.find(({ isFinal }) => isFinal) ?? first;
}
