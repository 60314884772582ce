/*
 * Keeps the config of courses and payment in memory and answers from it, with built-in values
 * where it has none. fetchConfig first loads the copy cached by an earlier start, then asks the
 * service in the background, and a usable reply replaces both the config and the cache. The
 * getters can therefore be called before anything has arrived; getDownloadChannelConfig alone
 * waits for the service when there is no config.
 */
import type { CourseConfig } from "@/channels/service/settings";
import { SettingManager } from "@/common/manager/setting_manager";
import { Config, type DownloadChannelConfig } from "@/common/model/config";
import { RateDeduction } from "@/common/model/scholarship_deduction_strategy";
import { ask, get } from "@/common/util/http_util";
import { phoneStore } from "@/common/util/learner";
import { ReplyOrder } from "@/common/util/reply_order";
import { downloadFirstLessonResource } from "@/common/util/upper_services";
import { Alog } from "@/packages/zr_alog/alog";
import { isMap, parseJson } from "@/toolkit/json";

const tag = "QZConfigManager";
const cacheKey = "qz_config";

const defaultReasons = ["色情低俗", "辱骂谩骂", "政治敏感", "垃圾广告", "诈骗欺骗", "其它违规"];
const defaultTitleRegex = ["[@#]Tivvo[^ ]* ?"];
const defaultBonusRules = [
  "红包奖励：每节课场景挑战成功可得红包",
  "高分奖励：得分90+挑战成功可得大红包",
];

/** The config of courses and payment; what it does not say has a value of its own here. */
export class ConfigManager {
  static readonly instance = new ConfigManager();

  config: Config | undefined;
  /**
   * Lets a reply be dropped when a later request has been started since, so that a slow old one
   * cannot overwrite newer data.
   */
  private readonly order = new ReplyOrder();

  private constructor() {}

  /** Ends when the config of the last start is there; that of the service follows. */
  async fetchConfig(): Promise<void> {
    await this.loadConfig();
    void this.fetchFromService();
  }

  private async loadConfig(): Promise<void> {
    const cached = (await phoneStore()).getString(cacheKey);
    if (!cached) return;
    try {
      const json = parseJson(cached);
      // JSON that is not a map is passed over without a log entry, and the config stays as it was.
      if (isMap<CourseConfig>(json)) this.config = new Config(json);
    } catch {
      void Alog.error(tag, "the cached config is damaged");
    }
  }

  private async fetchFromService(): Promise<void> {
    const isLatest = this.order.next();
    const reply = await ask(get, "/qz_course/v1/course_config");
    const data = typeof reply === "string" ? undefined : reply.data;
    // A failure, a reply without data and an overtaken reply all leave config and cache untouched.
    if (!isMap<CourseConfig>(data) || !isLatest()) return;
    this.config = new Config(data);
    // The raw data is stored, not the Config, so the next start builds it through the same
    // constructor.
    void phoneStore().then((store) => store.setString(cacheKey, JSON.stringify(data)));
    const { pre_download_resources: resources } = data;
    // Set off by a reply of the service, not by the cached config.
    if (Array.isArray(resources)) void downloadFirstLessonResource(resources);
  }

  async getDownloadChannelConfig(channel: string): Promise<DownloadChannelConfig | undefined> {
    // If this fails too, the config is still undefined and so is the answer.
    if (!this.config) await this.fetchFromService();
    return this.config?.downloadChannel.get(channel);
  }

  /** The part of a price that the scholarship covers. */
  calculateDeductionScholarship(price: number, scholarship: number, balance: number): number {
    const strategy = this.config?.deductionStrategy ?? new RateDeduction();
    return strategy.calculateDeductionScholarship(price, scholarship, balance);
  }

  getChallengeStaticImage({ hasRed = false, opening = false } = {}): string | undefined {
    const isReview = SettingManager.instance.reviewModeEnabled;
    const withRed = hasRed && !isReview;
    // Positions: 0 opening, 1 with reward, 2 plain, 3 opening under review. Opening goes before
    // hasRed, and under review hasRed falls back to 2.
    const position = opening ? (isReview ? 3 : 0) : withRed ? 1 : 2;
    return this.config?.challengeStaticImages?.[position];
  }

  reportReasons(): string[] {
    // An empty list counts as missing here, unlike in feedVideoRegex and bonusRules, where ?? lets
    // it stand.
    const reasons = this.config?.reportReason ?? [];
    return reasons.length > 0 ? reasons : defaultReasons;
  }

  /** What is cut out of the titles of short videos. */
  feedVideoRegex(): string[] {
    return this.config?.titleRegex ?? defaultTitleRegex;
  }

  bonusRules(): string[] {
    return this.config?.redPacketRules ?? defaultBonusRules;
  }
}
