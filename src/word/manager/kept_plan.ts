import { checkPermissions } from "@/common/util/permission_guards";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asText, isMap, parseJson } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
import { keptPlanKey } from "@/word/manager/plan_reminder";
import { setOrUpdateStudyPlan } from "@/word/util/word_plan_http_utils";

/** Saves the plan with which the learner went to the phone's settings and never came back. */
export async function sendKeptPlan(): Promise<void> {
  const preferences = await Preferences.instance();
  const text = preferences.getString(keptPlanKey);
  if (!text) return;
  const isAuthorized = await checkPermissions(["calendar"]);
  const line = `checkCachePlan found : ${text},isAuthorized:${isAuthorized},disablePush:false`;
  void Alog.info("WordListManager", line);
  const plan = parseJson(text);
  const { pkgId, dailyCount, pushTime } = isMap(plan) ? plan : {};
  const isSaved = await setOrUpdateStudyPlan({
    pkgId: asInt(pkgId) ?? 0,
    dailyCount: asInt(dailyCount) ?? 0,
    pushTime: `${asText(pushTime)}:00`,
  });
  // Another plan may have been kept meanwhile.
  if (isSaved && preferences.getString(keptPlanKey) === text) {
    void preferences.setString(keptPlanKey, "");
  }
}
