import type { HeroAgenda } from "@/word/manager/hero_agenda";
import type { HeroAnswerReply } from "@/word/model/hero_service";

const pause = 1000;

interface AnswerPost {
  agenda: HeroAgenda;
  now: () => number;
  opensAt: number;
  /** Asked each time, since questions may move. */
  closesAt: () => number;
  send: () => Promise<HeroAnswerReply>;
}

/** Sends an answer again until it has got through or the question is closed. */
export async function bringHeroAnswer(post: AnswerPost): Promise<HeroAnswerReply["verdict"]> {
  const { agenda, now, opensAt, closesAt, send } = post;
  const until = (time: number) => new Promise<void>((resolve) => agenda.plan(time, resolve));
  await until(opensAt);
  for (;;) {
    // However late its reply comes, it counts.
    const { verdict, isFinal } = await send();
    if (isFinal) return verdict;
    await until(Math.min(now() + pause, closesAt()));
    if (now() >= closesAt()) return verdict;
  }
}
