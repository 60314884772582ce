import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { ChatTopic, ChatTopicCategory } from "@/chat/model/chat_topic";
import { advancedGet } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { asInt, asList, isMap, type JsonMap } from "@/toolkit/json";
import { Live } from "@/toolkit/live";
import { wait } from "@/toolkit/timer";
import { clearPosition } from "@/word/util/all_categories_position_util";

const recentCategory = "99998";
const pause = 500;
const mostTries = 3;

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
  sentencesCount = 0;
  wordsCount = 0;
  private readonly lastStudied = new Live<ChatTopic | undefined>(undefined);
  private isLoadingTopics = false;

  private constructor() {
    const events = NotificationCenter.instance;
    events.addObserverWithName(this, "startNotification", () => void this.getRecentTopics());
    events.addObserverWithName(this, "loginStatusChange", ({ data }) => {
      if (data === false) void clearPosition();
    });
  }

  /** A view that reads it follows it. */
  get recentStudyTopic(): ChatTopic | undefined {
    return this.lastStudied.value;
  }

  /** Fetches how many words and sentences there are. */
  updateToBeImprovedCount(): Promise<void> {
    return this.load({ onlyCount: true });
  }

  /** Fetches everything; a second try does so in any case. */
  async load({ onlyCount = false } = {}): Promise<void> {
    for (let tries = 0; tries < mostTries; tries++) {
      if (tries > 0) await wait(pause);
      if (await this.getCategories({ onlyCount: onlyCount && tries === 0 })) return;
    }
  }

  private async getCategories({ onlyCount }: { onlyCount: boolean }): Promise<boolean> {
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
    const studied = ChatTopic.fromJson(data.RecentStudy);
    if (studied) this.lastStudied.value = studied;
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
