import { ask, get, post } from "@/common/util/http_util";
import { asInt, asList, asText } from "@/toolkit/json";
import { callWords, dataOf, hasCode } from "@/word/util/word_call";

const countPath = "/qz_user/v1/default_count";
const generalId = 9999;
const usualDailyCount = 5;

/** The service's proposal, from whichever book it came last. */
let defaultDailyCount: number | undefined;

interface StudyPlan {
  pkgId: number;
  dailyCount: number;
  /** "19:00:00", or empty. */
  pushTime: string;
  disablePush?: boolean;
}

/** Answers whether the service has taken the plan. */
export async function setOrUpdateStudyPlan(plan: StudyPlan): Promise<boolean> {
  const { pkgId, dailyCount, pushTime, disablePush = false } = plan;
  const params = {
    pkg_id: pkgId,
    daily_count: dailyCount,
    push_time: pushTime,
    disable_push: disablePush ? 2 : 1,
  };
  const reply = await callWords("/qz_user/v1/update_plan", {
    send: post,
    params,
    isSuccess: hasCode,
    log: `setOrUpdateStudyPlan: ${JSON.stringify(params)} `,
  });
  return typeof reply !== "string";
}

/** The daily counts to choose from, and how many days the book takes with each. */
export interface DailyCounts {
  counts: number[];
  days: number[];
  defaultIndex: number;
  /** "19:00" */
  pushTime: string;
}

export async function getLearningWordCountPlan(pkgId: number): Promise<DailyCounts | null> {
  const reply = await callWords(countPath, {
    params: { pkg_id: pkgId },
    isSuccess: (envelope) => hasCode(envelope) && envelope.data != null,
    log: "get default count error 2:",
    refusalLog: "get default count error 1:",
  });
  if (typeof reply === "string") return null;
  const data = dataOf(reply);
  const total = asInt(data.total_cnt) ?? 0;
  const offers = (asList(data.count_list, asInt) ?? []).filter((count) => count > 0);
  // One that takes the whole book in a day is enough.
  const counts = offers.filter((_, index) => (offers[index - 1] ?? 0) <= total);
  if (total === 0 || counts.length === 0) return null;
  defaultDailyCount = asInt(data.default_cnt);
  return {
    counts,
    days: counts.map((count) => Math.ceil(total / count)),
    defaultIndex: Math.max(counts.indexOf(defaultDailyCount ?? 0), 0),
    pushTime: asText(data.default_push_time) ?? "19:00",
  };
}

/** For a plan that is made without asking the learner. */
export async function getDefaultDailyCountForPlan(): Promise<number> {
  if (defaultDailyCount === undefined) {
    const reply = await ask(get, countPath, { pkg_id: generalId });
    if (typeof reply !== "string") defaultDailyCount = asInt(dataOf(reply).default_cnt);
  }
  return defaultDailyCount || usualDailyCount;
}

/** What the learner reads when a reminder is offered for the phone's calendar. */
export async function getCalendarDialogText(): Promise<string | undefined> {
  const reply = await ask(get, "/qz_course/v1/plan_calender_config");
  return typeof reply !== "string" && hasCode(reply) ? asText(dataOf(reply).text) : undefined;
}
