import { askFor, get } from "@/common/util/http_util";
import { LastKnown } from "@/common/util/last_known";
import { asInt, isMap } from "@/toolkit/json";

const read = (json: unknown): ReadonlyMap<string, number> | undefined =>
  isMap(json)
    ? new Map(Object.entries(json).map(([status, count]) => [status, asInt(count) ?? 0]))
    : undefined;

/** How many topics the learner has practised, by their status; "-1" stands for all. */
export const studyCounts = new LastKnown({
  key: "study_counts",
  ask: (mayGoOn) =>
    askFor(get, "/qz_study/v1/study_topic/count", ({ Status }) => read(Status), {}, { mayGoOn }),
  read,
  write: Object.fromEntries,
});
