import { learnerStore, type Store, watchLearner } from "@/common/util/learner";
import { Alog } from "@/packages/zr_alog/alog";
import { read } from "@/word/util/word_cache";
import { setOrUpdateStudyPlan } from "@/word/util/word_plan_http_utils";

// The plan with which the learner goes to the phone's settings, where the system may end the app.

const key = "cache_plan";

interface KeptPlan {
  bookId: number;
  dailyCount: number;
  /** "19:00" */
  pushTime: string;
}

export function keepPlan(store: Store, { bookId, dailyCount, pushTime }: KeptPlan): void {
  void store.setString(key, JSON.stringify({ pkgId: bookId, dailyCount, pushTime }));
}

function readPlan(text: string): KeptPlan {
  const { pkgId, ...plan } = JSON.parse(text) as Omit<KeptPlan, "bookId"> & { pkgId: number };
  return { ...plan, bookId: pkgId };
}

/** Saves the plan of a learner who never came back. */
export async function sendKeptPlan(): Promise<void> {
  const isHere = watchLearner();
  const store = await learnerStore();
  const text = store.getString(key);
  if (!text || !isHere()) return;
  void Alog.info("WordListManager", `checkCachePlan found : ${text}`);
  const plan = read(text, readPlan);
  const isTaken =
    plan && (await setOrUpdateStudyPlan({ ...plan, pushTime: `${plan.pushTime}:00` }));
  // Another plan may have been kept meanwhile.
  if (isTaken !== undefined && store.getString(key) === text) store.remove(key);
}

/** The learner has made another plan. */
export async function forgetKeptPlan(): Promise<void> {
  (await learnerStore()).remove(key);
}
