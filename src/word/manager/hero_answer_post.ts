import type { HeroAgenda } from "@/word/manager/hero_agenda";
import type { HeroAnswerResponse } from "@/word/model/hero_question";
import { HeroRefusal } from "@/word/model/hero_service";

const pause = 1000;

interface AnswerPost {
  agenda: HeroAgenda;
  now: () => number;
  opensAt: number;
  /** Asked each time, since questions may move. */
  closesAt: () => number;
  send: () => Promise<HeroAnswerResponse>;
}

/** Sends an answer each second until there is a verdict. It fails when the question is closed. */
export function bringHeroAnswer(post: AnswerPost): Promise<HeroAnswerResponse> {
  const { agenda, now, opensAt, closesAt, send } = post;
  return new Promise((resolve, reject) => {
    let isSettled = false;
    let failure: unknown = new Error("网络请求错误");
    const settle = (end: () => void) => {
      isSettled = true;
      end();
    };
    const bring = () => {
      if (isSettled) return;
      const [time, end] = [now(), closesAt()];
      if (time >= end) {
        // When the app has slept, the reply may be waiting to be let in.
        agenda.plan(time > end + pause ? time + pause : time, () => reject(failure));
        return;
      }
      send().then(
        (verdict) => settle(() => resolve(verdict)),
        (error: unknown) => {
          failure = error;
          if (error instanceof HeroRefusal) settle(() => reject(error));
        },
      );
      agenda.plan(Math.min(time + pause, end), bring);
    };
    agenda.plan(opensAt, bring);
  });
}
