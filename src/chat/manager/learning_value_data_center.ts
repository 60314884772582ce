import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { ChatTopic, ChatTopicCategory } from "@/chat/model/chat_topic";
import { advancedGet } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { asInt, asList, isMap, type JsonMap } from "@/toolkit/json";
import { wait } from "@/toolkit/timer";
import { clearPosition } from "@/word/util/all_categories_position_util";

const recentCategory = "99998";
const pause = 500;

/** What the learner has studied, and how much she has still to improve. */
export class LearningValueDataCenter {
  private static existing: LearningValueDataCenter | undefined;

  static get instance(): LearningValueDataCenter {
    return (LearningValueDataCenter.existing ??= new LearningValueDataCenter());
  }

  recentTopics: ChatTopic[] = [];
  categories: ChatTopicCategory[] = [];
  /** One for each level of English. */
  levelCategories: ChatTopicCategory[] = [];
  recentStudyTopic: ChatTopic | undefined;
  sentencesCount = 0;
  wordsCount = 0;
  private isLoadingTopics = false;

  private constructor() {
    const events = NotificationCenter.instance;
    events.addObserverWithName(this, "startNotification", () => void this.getRecentTopics());
    events.addObserverWithName(this, "loginStatusChange", ({ data }) => {
      if (data === false) void clearPosition();
    });
  }

  /** Fetches how many words and sentences there are; a second try fetches everything. */
  async updateToBeImprovedCount(): Promise<void> {
    if (await this.getCategories({ onlyCount: true })) return;
    for (let tries = 0; tries < 2; tries++) {
      await wait(pause);
      if (await this.getCategories()) return;
    }
  }

  private async getCategories({ onlyCount = false } = {}): Promise<boolean> {
    const data = await request("/qz_study/v1/category", { rich: 1 });
    if (!data) return false;
    const [sentences, words] = [asInt(data.sentences), asInt(data.words)];
    const { sentencesCount, wordsCount } = this;
    this.sentencesCount = sentences ?? sentencesCount;
    this.wordsCount = words ?? wordsCount;
    if (this.sentencesCount !== sentencesCount || this.wordsCount !== wordsCount) {
      NotificationCenter.instance.postNotificationWithName("improvedCountChanged");
    }
    if (onlyCount) return true;
    this.recentStudyTopic = ChatTopic.fromJson(data.RecentStudy) ?? this.recentStudyTopic;
    this.categories = asList(data.CategoryList, ChatTopicCategory.fromJson) ?? [];
    await this.takeLevels(isMap(data.level_cnt) ? data.level_cnt : {});
    return true;
  }

  private async takeLevels(counts: JsonMap): Promise<void> {
    const config = await RTCConfigManager.instance.getRtcConfig();
    if (!config || config.levels.length === 0 || Object.keys(counts).length === 0) return;
    this.levelCategories = config.levels.map((level) => {
      const name = config.levelMap.get(level) ?? "";
      return ChatTopicCategory.fromLevel(level, name, asInt(counts[level]) ?? 0);
    });
  }

  async getRecentTopics(): Promise<void> {
    if (this.isLoadingTopics) return;
    this.isLoadingTopics = true;
    for (let tries = 0; tries < 4; tries++) {
      const data = await request("/qz_study/v1/topic", { count: 0, cid: recentCategory });
      if (!data) continue;
      this.recentTopics = asList(data.Topics, ChatTopic.fromJson) ?? [];
      NotificationCenter.instance.postNotificationWithName("recentTopicsChanged");
      break;
    }
    this.isLoadingTopics = false;
  }
}

async function request(path: string, params: JsonMap): Promise<JsonMap | undefined> {
  let reply: JsonMap | undefined;
  await advancedGet(
    path,
    (data) => data,
    (data) => (reply = data),
    { params },
  );
  return reply;
}
