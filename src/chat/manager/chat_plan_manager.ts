import { ChatPlanConfig } from "@/chat/model/call_records";
import { cacheOwner } from "@/chat/util/cache_owner";
import { onVideoChatPlanProgress } from "@/chat/util/chat_plan_event_util";
import { QZToast } from "@/common/component/toast";
import { currentAccount } from "@/common/manager/account_state";
import { showPushGuideDialogWhenSettingPlan } from "@/common/manager/push_config_manager";
import { homeKey } from "@/common/util/home_key";
import { advancedGet, advancedPost } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asText, isMap, type JsonMap, parseJson } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
import { textOf } from "@/toolkit/text_of";
import { Timer, wait } from "@/toolkit/timer";

const path = "/qz_study/v1/study_plan";
const usualCount = 3;
const mostTries = 3;
const pause = 500;

const cacheKeyOf = (owner: string) => `study_plan_${owner}`;
const info = (text: string) => void Alog.info("ChatPlanManager", text);

export interface ChatPlanSetting {
  planCount: number;
  /** "20:30"; absent when nothing is to remind the learner. */
  pushTime?: string | undefined;
}

/** How many calls a day the learner means to have, and how far she is. */
export class ChatPlanManager {
  static readonly instance = new ChatPlanManager();

  config = new ChatPlanConfig();
  defaultChatCount = usualCount;
  /** Of a day; 0 while there is no plan. */
  chatCount = 0;
  todayCount = 0;
  /** On how many days the plan was kept. */
  totalDays = 0;
  /** Today's plan is finished, and its reward taken. */
  hasAcquiredRedPacket = false;
  pushTime: string | undefined;
  disablePush = false;

  private owner: string | undefined;
  private refreshTimer: Timer | undefined;
  private lastRefreshDay: number | undefined;
  /** What was loaded before a plan has been saved says nothing about it. */
  private saves = 0;
  private loads = 0;

  private constructor() {
    this.armTimer();
  }

  async getStudyPlan(): Promise<void> {
    const load = ++this.loads;
    const { saves } = this;
    const owner = cacheOwner();
    const isOutdated = () => saves !== this.saves || owner !== cacheOwner();
    for (let tries = 0; tries < mostTries; tries++) {
      if (tries > 0) await wait(pause);
      const plan = await request();
      if (load !== this.loads) return;
      // Today's progress is still wanted, and perhaps the plan of another account.
      if (isOutdated()) return this.getStudyPlan();
      if (!plan) continue;
      info(`getPlan ${textOf(plan)}`);
      this.take(plan, owner);
      if (owner) await writeCache(owner, plan);
      return;
    }
    const kept = owner && (await readCache(owner));
    if (kept && load === this.loads && !isOutdated()) this.take(kept, owner);
  }

  private take(json: JsonMap, owner: string | undefined): void {
    this.defaultChatCount = asInt(json.default_chat_count) ?? usualCount;
    const isKnown = this.chatCount > 0 && currentAccount.state.isLogin && owner === this.owner;
    if (json.study_plan == null && isKnown) return;
    this.owner = owner;
    const plan = isMap(json.study_plan) ? json.study_plan : {};
    const progress = isMap(json.study_progress) ? json.study_progress : {};
    this.chatCount = asInt(plan.chat_count) ?? 0;
    this.pushTime = asText(plan.push_time);
    this.disablePush = plan.disable_push === 1;
    this.todayCount = asInt(progress.today_cnt) ?? 0;
    this.totalDays = asInt(progress.total_days) ?? 0;
    this.hasAcquiredRedPacket = progress.has_acquired_red_packet === true;
    this.tellChange(null);
    if (this.chatCount <= 0) void this.createPlan();
  }

  /** Who has no plan gets one without being asked. */
  private createPlan(): Promise<boolean> {
    const { defaultChatCount: planCount, config } = this;
    return this.save({ planCount, pushTime: config.defaultPushTime });
  }

  /** Answers whether the service has taken the plan, and tells the learner. */
  async setStudyPlan(setting: ChatPlanSetting): Promise<boolean> {
    const { context } = homeKey;
    if (context) await showPushGuideDialogWhenSettingPlan(context, { forceShow: true });
    const verb = this.chatCount > 0 ? "修改" : "创建";
    const isSaved = await this.save(setting);
    QZToast.showToast(`${verb}学习计划${isSaved ? "成功" : "失败"}！`);
    return isSaved;
  }

  private async save({ planCount, pushTime }: ChatPlanSetting): Promise<boolean> {
    info(`setPlan ${planCount} ${pushTime}`);
    this.saves++;
    const isNew = this.chatCount <= 0;
    const owner = cacheOwner();
    const disable_push = pushTime === undefined ? 1 : 0;
    const plan = { chat_count: planCount, push_time: pushTime, disable_push };
    let isSaved = false;
    await advancedPost(
      path,
      () => true,
      () => (isSaved = true),
      {
        params: { ...plan },
        nullResultTolerance: true,
      },
    );
    if (!isSaved || owner !== cacheOwner()) return isSaved;
    this.saves++;
    this.owner = owner;
    this.chatCount = planCount;
    this.pushTime = pushTime ?? this.pushTime;
    this.disablePush = pushTime === undefined;
    if (owner) {
      const push_time = this.pushTime;
      await writeCache(owner, { ...(await readCache(owner)), study_plan: { ...plan, push_time } });
    }
    this.tellChange(isNew);
    return true;
  }

  /** `isNew` says whether a plan has just been made; null when it has only been loaded. */
  private tellChange(isNew: boolean | null): void {
    NotificationCenter.instance.postNotificationWithName("chatPlanChanged", { data: isNew });
    void onVideoChatPlanProgress(this);
  }

  /** The app has come back; the day may be another one. */
  updateDataOnResume(): void {
    if (this.lastRefreshDay !== new Date().getDate()) void this.getStudyPlan();
    this.armTimer();
  }

  /** Loads the plan anew just after midnight. */
  private armTimer(): void {
    const now = new Date();
    this.lastRefreshDay = now.getDate();
    const next = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1, 0, 0, 1);
    this.refreshTimer?.cancel();
    this.refreshTimer = Timer.once(next.getTime() - now.getTime(), () => void this.getStudyPlan());
  }
}

async function request(): Promise<JsonMap | undefined> {
  let plan: JsonMap | undefined;
  await advancedGet(
    path,
    (data) => data,
    (data) => (plan = data),
    {},
  );
  return plan;
}

async function readCache(owner: string): Promise<JsonMap | undefined> {
  const text = (await Preferences.instance()).getString(cacheKeyOf(owner));
  try {
    const json = text === undefined ? undefined : parseJson(text);
    return isMap(json) ? json : undefined;
  } catch {
    return undefined;
  }
}

async function writeCache(owner: string, plan: JsonMap): Promise<void> {
  await (await Preferences.instance()).setString(cacheKeyOf(owner), JSON.stringify(plan));
}
