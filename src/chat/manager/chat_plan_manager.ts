import type { HttpHeaders } from "@/channels/network";
import type { Plan, PlanProgress } from "@/channels/service/chat_plan";
import type { DataFrom } from "@/channels/service/route";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { ChatPlanConfig } from "@/chat/model/call_records";
import { onVideoChatPlanProgress } from "@/chat/util/chat_plan_event_util";
import { askUntilAnswered, inTime } from "@/chat/util/chat_request";
import { QZToast } from "@/common/component/toast";
import { showPushGuideDialogWhenSettingPlan } from "@/common/manager/push_config_manager";
import { isNetworkAvailable } from "@/common/plugin/reachability_plugin";
import { isSameDay } from "@/common/util/date_text";
import { homeKey } from "@/common/util/home_key";
import { ask, askFor, get, post } from "@/common/util/http_util";
import { OfLearner, recordedStore, watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { isMeantFor } from "@/common/util/send_until_answered";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asText, fieldsOf, isMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { elapsedSince, Timer, wait } from "@/toolkit/timer";

type Progress = DataFrom<"GET /qz_study/v1/study_plan">;

const path = "/qz_study/v1/study_plan";
const cacheKey = "study_plan";
const usualCount = 3;
const mostTries = 3;
const pause = 500;
/** How long a plan that got lost is sent again. */
const patience = 7000;

const info = (text: string) => void Alog.info("ChatPlanManager", text);

interface ChatPlanSetting {
  planCount: number;
  /** "20:30" or "8:0"; absent when nothing is to remind the learner. */
  pushTime?: string | undefined;
}

/** How many calls a day the learner means to have, and how far she is. */
export class ChatPlanManager {
  private static readonly ofLearner = new OfLearner(
    () => new ChatPlanManager(),
    (plan) => plan.midnight?.cancel(),
  );

  /** That of whoever is here. */
  static get instance(): ChatPlanManager {
    return ChatPlanManager.ofLearner.value;
  }

  defaultChatCount = usualCount;
  /** Of a day; 0 while no plan is known. */
  chatCount = 0;
  todayCount = 0;
  /** On how many days the plan was kept. */
  totalDays = 0;
  /** Today's plan is finished, and its reward taken. */
  hasAcquiredRedPacket = false;
  pushTime: string | undefined;
  disablePush = false;

  private readonly store = recordedStore();
  private readonly isHere = watchLearner();
  /** When the progress was that of the day; none before anything is known. */
  private time: number | undefined;
  private midnight: Timer | undefined;
  private loads = 0;
  /** What was asked for before a plan has been saved says nothing about it. */
  private saves = 0;
  private saving: Promise<boolean> | undefined;

  private constructor() {}

  get config(): ChatPlanConfig {
    return RTCConfigManager.instance.rtcConfig?.chatPlan ?? new ChatPlanConfig();
  }

  /** The service has said so. */
  get lacksPlan(): boolean {
    return this.time !== undefined && this.chatCount <= 0;
  }

  async getStudyPlan(): Promise<void> {
    const load = ++this.loads;
    this.lookAtDay();
    for (let tries = 0; tries < mostTries; tries++) {
      if (tries > 0) await wait(pause);
      await this.saving;
      const { saves } = this;
      const plan = await inTime(askFor(get, path, readPlan), tries);
      if (load !== this.loads || !this.isHere()) return;
      // Today's progress is still wanted.
      if (saves !== this.saves) return this.getStudyPlan();
      if (typeof plan === "string") {
        void this.restore();
        continue;
      }
      // Nobody loses the plan that she has.
      if (plan.study_plan === null && this.chatCount > 0) return;
      info(`getPlan ${textOf(plan)}`);
      this.take(plan, Date.now());
      void this.keep();
      if (this.chatCount <= 0) void this.createPlan();
      return;
    }
  }

  /** Another day begins with nothing done, whether or not the service can be asked. */
  private lookAtDay(): void {
    const now = new Date();
    const next = new Date(now.getFullYear(), now.getMonth(), now.getDate() + 1, 0, 0, 1);
    this.midnight?.cancel();
    this.midnight = Timer.once(next.getTime() - now.getTime(), () => void this.getStudyPlan());
    if (this.time === undefined || isSameDay(this.time, now.getTime())) return;
    this.time = now.getTime();
    this.todayCount = 0;
    this.hasAcquiredRedPacket = false;
    NotificationCenter.instance.postNotificationWithName("chatPlanChanged");
  }

  private take(reply: Progress, time: number): void {
    const plan = fieldsOf<Plan>(reply.study_plan);
    const { study_progress: progress } = reply;
    this.time = time;
    this.defaultChatCount = asInt(reply.default_chat_count) ?? usualCount;
    this.chatCount = asInt(plan.chat_count) ?? 0;
    this.pushTime = asText(plan.push_time);
    this.disablePush = plan.disable_push === 1;
    // What is not told stays as it is known.
    if (isMap<PlanProgress>(progress)) {
      this.todayCount = asInt(progress.today_cnt) ?? 0;
      this.totalDays = asInt(progress.total_days) ?? 0;
      this.hasAcquiredRedPacket = progress.has_acquired_red_packet === true;
    }
    this.tellChange(null);
  }

  /** Writes it down as the service would tell it. */
  private async keep(): Promise<void> {
    const plan = {
      chat_count: this.chatCount,
      push_time: this.pushTime,
      disable_push: this.disablePush ? 1 : 0,
    };
    const progress = {
      today_cnt: this.todayCount,
      total_days: this.totalDays,
      has_acquired_red_packet: this.hasAcquiredRedPacket,
    };
    const { time, defaultChatCount: default_chat_count } = this;
    const kept = { time, default_chat_count, study_plan: plan, study_progress: progress };
    void (await this.store).setString(cacheKey, JSON.stringify(kept));
  }

  private async restore(): Promise<void> {
    const text = (await this.store).getString(cacheKey);
    if (!text || this.time !== undefined) return;
    const kept = JSON.parse(text) as Progress & { time: number };
    this.take(kept, kept.time);
    this.lookAtDay();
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
    // It may have been taken, and only the answer lost.
    if (!isSaved) void this.getStudyPlan();
    if (this.isHere()) QZToast.showToast(`${verb}学习计划${isSaved ? "成功" : "失败"}！`);
    return isSaved;
  }

  /** Each after the one before: the last plan counts. */
  private save(setting: ChatPlanSetting): Promise<boolean> {
    this.saves++;
    this.saving = Promise.resolve(this.saving).then(() => this.send(setting));
    return this.saving;
  }

  private async send({ planCount, pushTime }: ChatPlanSetting): Promise<boolean> {
    // Who has signed in meanwhile has a plan of her own.
    if (!(await isMeantFor(this.isHere))) return false;
    info(`setPlan ${planCount} ${pushTime}`);
    const disablePush = pushTime === undefined;
    const disable_push = disablePush ? 1 : 0;
    const plan = { chat_count: planCount, push_time: pushTime, disable_push };
    const start = performance.now();
    const mayGoOn = () => this.isHere() && isNetworkAvailable() && elapsedSince(start) < patience;
    const askWith = (headers: HttpHeaders) => ask(post, path, plan, { headers });
    const reply = await askUntilAnswered(askWith, mayGoOn);
    if (reply?.code !== 0) return false;
    const isNew = this.chatCount <= 0;
    this.chatCount = planCount;
    this.pushTime = pushTime ?? this.pushTime;
    this.disablePush = disablePush;
    void this.keep();
    this.tellChange(isNew);
    return true;
  }

  /** `isNew` says whether a plan has just been made; null when none was saved. */
  private tellChange(isNew: boolean | null): void {
    if (!this.isHere()) return;
    NotificationCenter.instance.postNotificationWithName("chatPlanChanged", { data: isNew });
    void onVideoChatPlanProgress(this);
  }
}

/** Null or a count of 0 says that there is no plan: a reply without one cannot be relied on. */
function readPlan(data: Progress): Progress | undefined {
  const { study_plan: plan } = data;
  const isTold = plan === null || (isMap<Plan>(plan) && asInt(plan.chat_count) !== undefined);
  return isTold ? data : undefined;
}
