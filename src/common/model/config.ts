/*
 * Turns the loosely typed course settings into a Config with typed fields. The constructor reads
 * each setting by itself, so one that is missing ends as undefined, an empty list or a default
 * without costing the others. channelsOf and ruleOf prepare the nested parts, and the rule goes
 * straight on to deductionStrategyFactory, so callers hold a ready strategy and not its raw
 * numbers.
 */
import type {
  CourseConfig,
  Deduction,
  DownloadChannel,
  RedPacketText,
} from "@/channels/service/settings";
import {
  DeductionLimitType,
  type DeductionRule,
  type DeductionStrategy,
  deductionStrategyFactory,
} from "@/common/model/scholarship_deduction_strategy";
import { asInt, asList, asNumber, asText, fieldsOf, isMap, type Unread } from "@/toolkit/json";

/** What learners who come through a certain channel are led to. */
export interface DownloadChannelConfig {
  avatar: string | undefined;
  lessonId: string | undefined;
}

/** Texts, pictures and rules of the courses and of payment. */
export class Config {
  readonly redPacketRules: string[] | undefined;
  readonly titleRegex: string[];
  readonly challengeSubTitle: string | undefined;
  readonly challengeStaticImages: string[] | undefined;
  readonly downloadChannel: Map<string, DownloadChannelConfig>;
  readonly scholarshipUsage: string[];
  readonly deductionStrategy: DeductionStrategy;
  readonly reportReason: string[];
  /** How long a learner's online status holds. */
  readonly userStatusValidInterval: number | undefined;

  constructor(json: Unread<CourseConfig>) {
    const { red_packet_text: redPacket, challenge_static_images: images } = json;
    this.redPacketRules = asList(fieldsOf<RedPacketText>(redPacket).rules, asText);
    this.titleRegex = asList(json.title_regex, asText) ?? [];
    this.challengeSubTitle = asText(json.challenge_sub_title);
    // The keys of the object are dropped; the pictures become a plain list in the order of those
    // keys.
    this.challengeStaticImages = isMap(images) ? Object.values(images).map(String) : undefined;
    this.downloadChannel = channelsOf(json.download_channel);
    this.scholarshipUsage = asList(json.scholarship_usage, asText) ?? [];
    this.deductionStrategy = deductionStrategyFactory(ruleOf(json.deduction_rule));
    this.reportReason = asList(json.report_reason, asText) ?? [];
    this.userStatusValidInterval = asInt(json.user_status_valid_interval);
  }
}

function channelsOf(json: unknown): Map<string, DownloadChannelConfig> {
  const entries = Object.entries(fieldsOf(json));
  return new Map(
    entries.map(([name, channel]) => {
      const { avatar, lesson_id: lessonId } = fieldsOf<DownloadChannel>(channel);
      return [name, { avatar: asText(avatar), lessonId: asText(lessonId) }];
    }),
  );
}

const limitTypes: Record<string, DeductionLimitType> = {
  rate: DeductionLimitType.rate,
  minimum: DeductionLimitType.minimum,
};

/**
 * Without a rule, the rate applies with the default of RateDeduction, 0.5. A rule without
 * limit_type also counts as a rate, but keeps the rate it brings. A limit_type that limitTypes
 * does not list gives undefined, and the factory then ignores the rate that was sent: a price of
 * 1200 allows up to 600.
 */
function ruleOf(json: unknown): DeductionRule {
  if (!isMap<Deduction>(json)) return { limitType: DeductionLimitType.rate };
  return {
    limitType: limitTypes[asText(json.limit_type) ?? "rate"],
    rate: asNumber(json.rate),
    amount: asInt(json.amount),
  };
}
