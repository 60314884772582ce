import type { HeroAgenda } from "@/word/manager/hero_agenda";
import type { HeroAnswerReply } from "@/word/model/hero_service";

const pause = 1000;
/** A reply may have got lost. A service that is slow for all gets more time with each try. */
const firstPatience = 3000;

interface AnswerPost {
  agenda: HeroAgenda;
  now: () => number;
  opensAt: number;
  /** Asked each time, since questions may move. */
  closesAt: () => number;
  send: () => Promise<HeroAnswerReply>;
}

/**
 * Sends an answer again until it has got through or the question is closed. After that the service
 * still repeats a verdict, so it is asked as long as any request may have reached it.
 */
export async function bringHeroAnswer(post: AnswerPost): Promise<HeroAnswerReply["verdict"]> {
  const { agenda, now, opensAt, closesAt, send } = post;
  let openRequests = 0;
  const isClosed = () => now() >= closesAt();
  const until = (time: number) => new Promise<void>((resolve) => agenda.plan(time, resolve));
  const passes = (time: number) =>
    until(isClosed() ? now() + time : Math.min(now() + time, closesAt()));
  const bring = async (patience: number): Promise<HeroAnswerReply> => {
    openRequests++;
    const sent = send().finally(() => openRequests--);
    const reply = await Promise.race([sent, passes(patience)]);
    if (reply?.isFinal) return reply;
    if (reply) await passes(pause);
    // However late its reply comes, it counts.
    if (isClosed() && openRequests === 0) return sent;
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
