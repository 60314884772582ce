import type { Line, StudyTopic } from "@/channels/service/dialogues";
import type { TopicCategory } from "@/channels/service/study";
import type { GameTopic, TopicGroup } from "@/channels/service/topics";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { needsPurchase } from "@/chat/model/topic_purchase";
import { asInt, asList, asText, fieldsOf, isMap, type JsonMap } from "@/toolkit/json";

type LevelNames = ReadonlyMap<number, string>;

const lockedStatus = 1;
const unlockedStatus = 2;
const noLesson = "0";
const firstLevelName = "萌新";
const localLevelNames: LevelNames = new Map(
  [firstLevelName, "小白", "进阶", "优秀", "高手", "王者"].entries(),
);

/** One line of a topic's dialogue. */
export class Dialogue {
  chinese: string | undefined;
  english: string | undefined;
  duration: number | undefined;
  role: string | undefined;
  vid: string | undefined;
  excludeWordsIdx: number[] = [0];

  /** An empty line keeps its place: the two sides of a call name their lines by number. */
  static fromJson(this: void, json: unknown): Dialogue {
    const line = new Dialogue();
    if (!isMap<Line>(json)) return line;
    line.chinese = asText(json.Chinese);
    line.english = asText(json.English);
    line.duration = asInt(json.Duration);
    line.role = asText(json.Role);
    line.vid = asText(json.Vid);
    line.excludeWordsIdx = asList(json.ExcludeWordsIdx, asInt) ?? line.excludeWordsIdx;
    return line;
  }
}

/** A dialogue for two that the learner speaks with a partner. */
export class ChatTopic {
  name: string | undefined;
  id: string | undefined;
  categoryId: string | undefined;
  memberGrade: number | undefined;
  level: number | undefined;
  dialogue: Dialogue[] | undefined;
  imageUrl: string | undefined;
  lessonId: string | undefined;
  needPurchased = true;
  dialogueCount: number | undefined;
  star = 0;
  status: number | undefined;
  teacherName: string | undefined;
  index: number | undefined;
  topCategoryName: string | undefined;
  categoryName: string | undefined;
  roleOf3star: string | undefined;

  /** A topic as the study service sends it. */
  static fromJson(this: void, json: unknown): ChatTopic | undefined {
    if (!isMap<StudyTopic>(json)) return undefined;
    const topic = new ChatTopic();
    topic.name = asText(json.NameCh);
    topic.id = asText(json.TId);
    topic.categoryId = asText(json.CId);
    topic.memberGrade = asInt(json.MemberGrade);
    topic.level = asInt(json.Level);
    topic.dialogue = asList(json.Dialogue, Dialogue.fromJson);
    topic.imageUrl = asText(json.ImageUrl);
    topic.lessonId = asText(json.LessonId) ?? noLesson;
    topic.dialogueCount = asInt(json.DialogueCount) ?? 0;
    topic.star = asInt(json.Star) ?? 0;
    topic.status = asInt(json.Status);
    topic.teacherName = asText(json.TeacherName);
    topic.roleOf3star = asText(json.role_of_3star);
    if (topic.dialogue && topic.lessonId !== noLesson) void topic.checkPurchase(topic.lessonId);
    return topic;
  }

  /** A topic as the game service sends it. */
  static fromJsonNew(this: void, json: unknown): ChatTopic | undefined {
    if (!isMap<GameTopic>(json)) return undefined;
    const topic = new ChatTopic();
    topic.name = asText(json.name_cn);
    topic.id = asText(json.id);
    topic.categoryId = asText(json.category_id);
    topic.imageUrl = asText(json.image_url);
    topic.star = asInt(json.star) ?? 0;
    topic.status = asInt(json.status);
    topic.index = asInt(json.index);
    topic.topCategoryName = asText(json.top_category_name);
    topic.categoryName = asText(json.category_name);
    topic.roleOf3star = asText(json.role_of_3star);
    return topic.canBeListed ? topic : undefined;
  }

  /** The role of the challenge is not taken over: it is asked for anew. */
  static clone(this: void, source: ChatTopic): ChatTopic {
    const dialogue = [...(source.dialogue ?? [])];
    return Object.assign(new ChatTopic(), source, { dialogue, roleOf3star: undefined });
  }

  /** One without an id or a name would be an empty entry. */
  get canBeListed(): boolean {
    return !!this.id && !!this.name;
  }

  get lock(): boolean {
    return this.status === lockedStatus;
  }

  set lock(isLocked: boolean) {
    this.status = isLocked ? lockedStatus : unlockedStatus;
  }

  get levelDesc(): string {
    return this.levelString(RTCConfigManager.instance.rtcConfig?.levelMap);
  }

  levelString(levelNames: LevelNames | undefined): string {
    const names = levelNames?.size ? levelNames : localLevelNames;
    return (this.level === undefined ? undefined : names.get(this.level)) ?? firstLevelName;
  }

  private async checkPurchase(lessonId: string): Promise<void> {
    this.needPurchased = await needsPurchase(lessonId);
  }
}

/** A group of topics: of one subject or of one level. */
export class ChatTopicCategory {
  id: string | undefined;
  name: string | undefined;
  nameEn: string | undefined;
  imageUrl: string | undefined;
  topics = 0;
  study: number | undefined;
  master: number | undefined;
  topicList: ChatTopic[] | undefined;
  /** How many topics are in each state of mastery; "-1" stands for all. */
  status: Map<string, number> | undefined;

  /** A category as the study service sends it. */
  static fromJson(this: void, json: unknown): ChatTopicCategory | undefined {
    if (!isMap<TopicCategory>(json)) return undefined;
    const category = new ChatTopicCategory();
    category.id = asText(json.CId);
    category.name = asText(json.NameCh);
    category.nameEn = asText(json.NameEn);
    category.imageUrl = asText(json.ImageUrl);
    category.topics = asInt(json.Topics) ?? 0;
    category.study = asInt(json.Study) ?? 0;
    category.master = asInt(json.Master) ?? 0;
    category.status = countsOf(fieldsOf(json.Status)).set("-1", category.topics);
    return category;
  }

  /** A category as the game service sends it. */
  static fromJsonNew2(this: void, group: unknown): ChatTopicCategory | undefined {
    const json = fieldsOf<TopicGroup>(group);
    const name = asText(json.name);
    if (!name) return undefined;
    const category = new ChatTopicCategory();
    category.name = name;
    category.topicList = asList(json.topic_list, ChatTopic.fromJsonNew) ?? [];
    category.topics = category.topicList.length;
    return category;
  }

  static fromLevel(this: void, level: number, name: string, count: number): ChatTopicCategory {
    return Object.assign(new ChatTopicCategory(), { id: `${level}`, name, topics: count });
  }

  /** From 0 to 1. */
  get learningRate(): number {
    if (this.topics === 0) return 0;
    if (this.master === undefined) return this.rateOfStars / this.topics;
    const rate = (this.master + (this.study ?? 0) / 2) / this.topics;
    return rate === 0 ? 0 : Math.max(rate, 0.1);
  }

  /** The lowest star of the topics. */
  get star(): number {
    const stars = this.topicList?.map((topic) => topic.star) ?? [];
    return stars.length ? Math.min(...stars) : 0;
  }

  equals(other: ChatTopicCategory): boolean {
    return this.id === other.id && this.name === other.name && this.nameEn === other.nameEn;
  }

  private get rateOfStars(): number {
    const rates = this.topicList?.map(({ star }) => (star >= 4 ? 1 : star > 0 ? 0.5 : 0)) ?? [];
    return rates.reduce<number>((sum, rate) => sum + rate, 0);
  }
}

function countsOf(json: JsonMap): Map<string, number> {
  return new Map(Object.entries(json).map(([state, count]) => [state, asInt(count) ?? 0]));
}
