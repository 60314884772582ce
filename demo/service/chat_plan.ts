import type { ChatPlanRoutes } from "@/channels/service/chat_plan";
import { payScholarship } from "./accounts";
import { success } from "./envelope";
import { now, nowMs } from "./now";
import { serve } from "./serve";
import { Table } from "./store";
import { allTopics, spokenBy } from "./topic_progress";
import { learnerOf } from "./topics";

/** How many calls a day a learner means to have. */
interface Plan {
  /** The learner's. */
  readonly id: string;
  count: number;
  /** "20:30"; none when nothing is to remind her. */
  pushTime?: string | undefined;
}

interface Day {
  readonly id: string;
  learner: string;
  calls: number;
  isKept: boolean;
}

const usualCount = 3;
const demoLearner = "12000001";
const dayLength = 24 * 3600;
const reward = { type: 10, amount: 50, text: "今日练口语计划完成" };

const plans = new Table<Plan>("chat_plans", () => [
  { id: demoLearner, count: usualCount, pushTime: "20:30" },
]);

const dayAt = (time: number) => new Date(time).toDateString();

const days = new Table<Day>("chat_days", () =>
  [1, 2, 4, 5, 9].map((ago) => ({
    ...{ id: `${demoLearner}/${dayAt(1000 * (now() - ago * dayLength))}`, learner: demoLearner },
    ...{ calls: usualCount, isKept: true },
  })),
);

function todayOf(learner: string): Readonly<Day> {
  const id = `${learner}/${dayAt(nowMs())}`;
  return days.get(id) ?? { id, learner, calls: 0, isKept: false };
}

export const callsToday = (learner: string) => todayOf(learner).calls;

/** What a call is told of the plan. */
export const planOf = (learner: string) => ({
  total_days: days.all().filter((day) => day.learner === learner && day.isKept).length,
  plan_chat_cnt: plans.get(learner)?.count ?? 0,
  today_cnt: callsToday(learner),
});

/** Counts a dialogue with somebody. Answers the red packets for a plan that it has finished. */
export function countCall(learner: string): (typeof reward)[] {
  const day = todayOf(learner);
  const calls = day.calls + 1;
  const plan = plans.get(learner);
  const isFinished = !day.isKept && plan !== undefined && calls >= plan.count;
  days.put({ ...day, calls, isKept: day.isKept || isFinished });
  if (!isFinished) return [];
  payScholarship(learner, reward.amount, "练口语奖金");
  return [reward];
}

export const chatPlan = serve<ChatPlanRoutes>({
  "GET /qz_study/v1/study_plan": (context) => {
    const learner = learnerOf(context);
    const plan = plans.get(learner);
    const { today_cnt, total_days } = planOf(learner);
    const spoken = spokenBy(learner).length;
    return success(context, {
      default_chat_count: usualCount,
      study_plan: plan
        ? { chat_count: plan.count, push_time: plan.pushTime, disable_push: plan.pushTime ? 0 : 1 }
        : null,
      study_progress: {
        today_cnt,
        total_days,
        total_cnt: spoken,
        remain_cnt: allTopics.length - spoken,
        has_acquired_red_packet: todayOf(learner).isKept,
      },
    });
  },
  "POST /qz_study/v1/study_plan": async (context) => {
    const form = await context.req.parseBody<Record<string, string>>();
    const pushTime = form.disable_push === "1" ? undefined : form.push_time;
    plans.put({ id: learnerOf(context), count: Number(form.chat_count), pushTime });
    return success(context, {});
  },
});
