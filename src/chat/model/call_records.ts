import type { DataFrom } from "@/channels/service/route";
import type { ButtonOffer, MatchRule, PlanLimits } from "@/channels/service/rtc";
import { asInt, asText, isMap } from "@/toolkit/json";

export enum ChatButtonType {
  unknown,
  addFriend,
  retry,
  switchTheme,
  exchangeRole,
  match,
  withoutSubtitle,
  practiceWithAI,
  share,
  machinePractice,
  dialogueDetail,
  preGame,
}

/** What the learner can do after a dialogue. */
export class ChatButton {
  type = ChatButtonType.unknown;
  icon: string | undefined;
  text: string | undefined;

  static fromJson(this: void, json: unknown): ChatButton {
    const button = new ChatButton();
    if (!isMap<ButtonOffer>(json)) return button;
    const type = asInt(json.type) ?? 0;
    button.type = type in ChatButtonType ? type : ChatButtonType.unknown;
    button.icon = asText(json.icon);
    button.text = asText(json.text);
    return button;
  }
}

/** Whom the learner wants to be matched with; the field "all" stands for anybody. */
export class MatchCondition {
  name: string | undefined;
  field: string | undefined;

  static fromJson(this: void, json: unknown): MatchCondition | undefined {
    if (!isMap<MatchRule>(json)) return undefined;
    const condition = new MatchCondition();
    condition.name = asText(json.name);
    condition.field = asText(json.field);
    return condition;
  }
}

/** The limits of the daily study plan. */
export class ChatPlanConfig {
  countInterval = 1;
  countLowerLimit = 1;
  countUpperLimit = 100;
  /** Hours and minutes. */
  defaultPushTime = "20:30";

  static fromJson(this: void, json: unknown): ChatPlanConfig {
    const config = new ChatPlanConfig();
    if (!isMap<PlanLimits>(json)) return config;
    config.countInterval = asInt(json.count_interval) ?? config.countInterval;
    config.countLowerLimit = asInt(json.count_lower_limit) ?? config.countLowerLimit;
    config.countUpperLimit = asInt(json.count_upper_limit) ?? config.countUpperLimit;
    config.defaultPushTime = asText(json.default_push_time) ?? config.defaultPushTime;
    return config;
  }
}

/** How well the learner knows a topic. */
export enum SceneStatus {
  not_pass,
  pass,
  grasp,
  master,
}

export class EndGameResponse {
  star: number | undefined;
  /** Of the topic, after the game. */
  topicStar: number | undefined;
  upgradeLevel: number | undefined;
  nextTopicId: string | undefined;
  tips: string | undefined;
  sceneStatus = SceneStatus.not_pass;

  static fromJson(this: void, json: unknown): EndGameResponse {
    const response = new EndGameResponse();
    if (!isMap<DataFrom<"POST /api/v1/game/end">>(json)) return response;
    response.star = asInt(json.star);
    response.topicStar = asInt(json.topic_star);
    response.upgradeLevel = asInt(json.upgrade_level);
    response.nextTopicId = asText(json.next_topic_id);
    response.tips = asText(json.tips);
    response.sceneStatus = sceneStatusOf(asInt(json.topic_group_star) ?? 0);
    return response;
  }
}

function sceneStatusOf(stars: number): SceneStatus {
  if (stars >= 5) return SceneStatus.master;
  if (stars === 4) return SceneStatus.grasp;
  return stars >= 2 ? SceneStatus.pass : SceneStatus.not_pass;
}
