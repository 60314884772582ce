import type { DataFrom } from "@/channels/service/route";
import { timeOfDay } from "@/common/util/date_text";
import { ask, askFor, get, isRefusal, post, readReply } from "@/common/util/http_util";
import { OfLearner } from "@/common/util/learner";
import { asInt, asList, asText } from "@/toolkit/json";

const countPath = "/qz_user/v1/default_count";
const generalId = 9999;
const usualDailyCount = 5;
export const usualTime = "19:00";

/** The service's proposal, from whichever book it came last. */
const proposal = new OfLearner<{ dailyCount?: number | undefined }>(() => ({}));

type CountChoice = DataFrom<"GET /qz_user/v1/default_count">;

interface StudyPlan {
  bookId: number;
  dailyCount: number;
  /** "19:00:00", or empty. */
  pushTime: string;
  disablePush?: boolean;
}

/** Answers whether the service has taken the plan; undefined when it has not answered. */
export async function setOrUpdateStudyPlan(plan: StudyPlan): Promise<boolean | undefined> {
  const { bookId, dailyCount, pushTime, disablePush = false } = plan;
  const params = {
    pkg_id: bookId,
    daily_count: dailyCount,
    push_time: pushTime,
    disable_push: disablePush ? 2 : 1,
  };
  const options = { headers: { "x-request-id": crypto.randomUUID() }, isRepeatable: true };
  const reply = await ask(post, "/qz_user/v1/update_plan", params, options);
  if (isRefusal(reply)) return false;
  return readReply(reply, () => true) === true || undefined;
}

/** What a plan may be. */
export interface PlanOffer {
  /** New words a day. */
  count: number;
  /** So long the book takes then. */
  days: number;
  /** The reminder that the service proposes: "19:00" */
  pushTime: string;
}

export interface PlanOffers {
  offers: PlanOffer[];
  /** The place of the one to begin with. */
  first: number;
}

/**
 * What there is to choose from for a book, with the learner's own count of now; throws when the
 * service does not tell.
 */
export async function getLearningWordCountPlan(bookId: number, ownCount = 0): Promise<PlanOffers> {
  const { value: proposed } = proposal;
  const read = (data: CountChoice) => {
    proposed.dailyCount = asInt(data.default_cnt);
    return readOffers(data, ownCount);
  };
  const offers = await askFor(get, countPath, read, { pkg_id: bookId });
  if (typeof offers === "string") throw new Error(offers);
  return offers;
}

function readOffers(data: CountChoice, ownCount: number): PlanOffers | undefined {
  const total = asInt(data.total_cnt) ?? 0;
  const given = (asList(data.count_list, asInt) ?? []).filter((count) => count > 0);
  // One that takes the whole book in a day is enough.
  const counts = new Set(given.filter((_, index) => (given[index - 1] ?? 0) <= total));
  if (total === 0 || counts.size === 0) return undefined;
  if (ownCount > 0) counts.add(ownCount);
  const pushTime = timeOfDay(asText(data.default_push_time)) ?? usualTime;
  const offers = [...counts]
    .sort((one, other) => one - other)
    .map((count) => ({ count, days: Math.ceil(total / count), pushTime }));
  const wanted = ownCount || asInt(data.default_cnt);
  return {
    offers,
    first: Math.max(
      offers.findIndex(({ count }) => count === wanted),
      0,
    ),
  };
}

/** For a plan that is made without asking the learner. */
export async function getDefaultDailyCountForPlan(): Promise<number> {
  const { value: proposed } = proposal;
  if (proposed.dailyCount === undefined) {
    const readCount = ({ default_cnt }: CountChoice) => asInt(default_cnt);
    const count = await askFor(get, countPath, readCount, { pkg_id: generalId });
    if (typeof count !== "string") proposed.dailyCount = count;
  }
  return proposed.dailyCount || usualDailyCount;
}

/** What the learner reads when a reminder is offered for the phone's calendar. */
export async function getCalendarDialogText(): Promise<string | undefined> {
  const readText = ({ text }: DataFrom<"GET /qz_course/v1/plan_calender_config">) => ({
    text: asText(text),
  });
  const reply = await askFor(get, "/qz_course/v1/plan_calender_config", readText);
  return typeof reply === "string" ? undefined : reply.text;
}
