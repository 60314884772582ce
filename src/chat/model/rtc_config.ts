import type { CallConfig, SearchPause, TopicLevel } from "@/channels/service/rtc";
import {
  ChatButton,
  ChatButtonType,
  ChatPlanConfig,
  MatchCondition,
} from "@/chat/model/call_records";
import { EnglishLevel } from "@/chat/model/english_level";
import { CreditConfig } from "@/common/model/credit_config";
import { asInt, asList, asText, fieldsOf, isMap, type Unread } from "@/toolkit/json";

const defaultMatchRule = [
  { name: "所有", field: "all" },
  { name: "同城", field: "same_city" },
  { name: "附近", field: "near_by" },
  { name: "高手", field: "master" },
  { name: "会员", field: "member" },
];

export const defaultFinishButtons: readonly ChatButton[] = [
  { type: ChatButtonType.addFriend, icon: "", text: "加为好友" },
  { type: ChatButtonType.retry, icon: "", text: "重来一次" },
  { type: ChatButtonType.exchangeRole, icon: "", text: "互换角色" },
  { type: ChatButtonType.switchTheme, icon: "", text: "聊新主题" },
  { type: ChatButtonType.match, icon: "", text: "重新匹配" },
  { type: ChatButtonType.practiceWithAI, icon: "", text: "AI教练" },
];

const hiddenButtons = new Set([ChatButtonType.unknown, ChatButtonType.withoutSubtitle]);

/** The titles that the service gives to learners. */
export let englishLevelList: readonly EnglishLevel[] = [];

/** The service's settings for video calls. */
export class RtcConfig {
  readonly offlineMatchTimeouts: readonly number[];
  readonly levelMap: ReadonlyMap<number, string>;
  readonly levels: readonly number[];
  readonly freeChatTime: number;
  readonly friendFreeChatTime: number;
  readonly matchRule: readonly MatchCondition[];
  readonly finishButtonsGame: readonly ChatButton[];
  readonly creditConfig: CreditConfig;
  readonly prepareTimeout: number;
  readonly startButtonText: string | undefined;
  readonly queryCycle: number;
  readonly chatPlan: ChatPlanConfig;

  private constructor(json: Unread<CallConfig>) {
    const offlineMatch = section(json, "offline_match");
    const chat = section(json, "chat");
    const onlineMatch = section(json, "online_match");
    const levels = asList(json.level_config, levelOf) ?? [];
    const buttons = asList(json.finish_buttons_game, ChatButton.fromJson);
    this.offlineMatchTimeouts = asList(offlineMatch.config, timeoutOf) ?? [];
    this.levelMap = new Map(levels.filter(([, title]) => title));
    this.levels = levels.map(([level]) => level);
    this.freeChatTime = asInt(chat.free_chat_time) ?? 120_000;
    this.friendFreeChatTime = asInt(chat.friend_free_chat_time) ?? 300_000;
    this.matchRule = asList(json.match_rule, MatchCondition.fromJson) ?? defaultMatchRule;
    this.finishButtonsGame = (buttons ?? defaultFinishButtons).filter(
      ({ type }) => !hiddenButtons.has(type),
    );
    this.creditConfig = CreditConfig.fromJson(json.bonus_point);
    this.prepareTimeout = asInt(chat.prepare_timeout) ?? 15;
    this.startButtonText = asText(chat.start_button_text);
    this.queryCycle = asInt(onlineMatch.query_cycle) ?? 2500;
    this.chatPlan = ChatPlanConfig.fromJson(json.study_plan);
  }

  /** Throws when a needed section is missing. */
  static fromJson(this: void, json: Unread<CallConfig>): RtcConfig {
    const config = new RtcConfig(json);
    englishLevelList = asList(json.eng_level_list, EnglishLevel.fromJson) ?? [];
    return config;
  }
}

function section<Key extends "offline_match" | "online_match" | "chat">(
  json: Unread<CallConfig>,
  key: Key,
): Unread<CallConfig[Key]> {
  const value = json[key];
  if (!isMap<CallConfig[Key]>(value)) throw new TypeError(`The config has no ${key}`);
  return value;
}

function timeoutOf(json: unknown): number | undefined {
  return asInt(fieldsOf<SearchPause>(json).timeout);
}

function levelOf(json: unknown): [number, string] | undefined {
  const { level: number, level_title: title } = fieldsOf<TopicLevel>(json);
  const level = asInt(number);
  return level === undefined ? undefined : [level, asText(title) ?? ""];
}
