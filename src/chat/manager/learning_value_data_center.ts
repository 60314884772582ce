/*
 * Keeps one learner's study data: recent topics, categories, levels and the counts of words and
 * sentences. `load` brings the counts and categories, while `getRecentTopics` runs on
 * "startNotification" and fills the recent topics. Both ask several times and drop what arrives
 * after the learner has changed. Values are replaced only by usable answers, so a failure leaves
 * the last known ones in place. Changes to the counts and recent topics are posted as
 * notifications; the last studied topic is followed through a `Live`.
 */
import type { DataFrom, Reply } from "@/channels/service/route";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { ChatTopic, ChatTopicCategory } from "@/chat/model/chat_topic";
import { askFor, get } from "@/common/util/http_util";
import { OfLearner, watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { asInt, asList, fieldsOf, isMap } from "@/toolkit/json";
import { Live } from "@/toolkit/live";
import { wait } from "@/toolkit/timer";

type Study = DataFrom<"GET /qz_study/v1/category">;

const recentCategory = "99998";
const pause = 500;
const mostTries = 3;

/** What the learner has studied, and how much she has still to improve. */
export class LearningValueDataCenter {
  /**
   * The second function undoes the registration made in the constructor, so that a centre given up
   * no longer reacts to notifications.
   */
  private static readonly ofLearner = new OfLearner(
    () => new LearningValueDataCenter(),
    (center) => NotificationCenter.instance.removeObserver(center),
  );

  /** That of whoever is here. */
  static get instance(): LearningValueDataCenter {
    return LearningValueDataCenter.ofLearner.value;
  }

  recentTopics: ChatTopic[] = [];
  categories: ChatTopicCategory[] = [];
  /** One for each level of English. */
  levelCategories: ChatTopicCategory[] = [];
  sentencesCount = 0;
  wordsCount = 0;
  private readonly lastStudied = new Live<ChatTopic | undefined>(undefined);
  /**
   * Taken once, when the centre is made, and so bound to the learner of that moment for as long as
   * the centre exists.
   */
  private readonly isHere = watchLearner();
  private isLoadingTopics = false;

  private constructor() {
    const events = NotificationCenter.instance;
    events.addObserverWithName(this, "startNotification", () => void this.getRecentTopics());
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
    // An answer whose data is no map becomes undefined here, which `askFor` hands back as a text,
    // so the loop tries again.
    const read = (data: Study, reply: Reply<unknown>) => (isMap(reply.data) ? data : undefined);
    for (let tries = 0; tries < mostTries; tries++) {
      if (tries > 0) await wait(pause);
      const data = await askFor(get, "/qz_study/v1/category", read, { rich: 1 });
      if (!this.isHere()) return;
      if (typeof data === "string") continue;
      this.takeCounts(data);
      if (!onlyCount || tries > 0) await this.takeCategories(data);
      return;
    }
  }

  private takeCounts(data: Study): void {
    const { sentencesCount, wordsCount } = this;
    // A missing count keeps its old value. With 12 words known and an answer that names only the
    // sentences, `wordsCount` stays 12 and cannot cause a notification by itself.
    this.sentencesCount = asInt(data.sentences) ?? sentencesCount;
    this.wordsCount = asInt(data.words) ?? wordsCount;
    if (this.sentencesCount !== sentencesCount || this.wordsCount !== wordsCount) {
      NotificationCenter.instance.postNotificationWithName("improvedCountChanged");
    }
  }

  private async takeCategories(data: Study): Promise<void> {
    this.lastStudied.value = ChatTopic.fromJson(data.RecentStudy) ?? this.lastStudied.value;
    this.categories = asList(data.CategoryList, ChatTopicCategory.fromJson) ?? this.categories;
    const counts = fieldsOf(data.level_cnt);
    // Awaited only after the topic and categories are set, so these do not depend on the config.
    // Without levels or counts, the former level categories stay.
    const config = await RTCConfigManager.instance.getRtcConfig();
    if (!config || config.levels.length === 0 || Object.keys(counts).length === 0) return;
    // The config decides which levels appear and in what order, not the answer. If it lists three
    // levels and the answer counts two of them, the third still appears, with 0.
    this.levelCategories = config.levels.map((level) => {
      const name = config.levelMap.get(level) ?? "";
      return ChatTopicCategory.fromLevel(level, name, asInt(counts[level]) ?? 0);
    });
  }

  async getRecentTopics(): Promise<void> {
    // A call during a running one returns at once, without waiting for the topics.
    if (this.isLoadingTopics) return;
    this.isLoadingTopics = true;
    const read = ({ Topics }: DataFrom<"GET /qz_study/v1/topic">) =>
      asList(Topics ?? [], ChatTopic.fromJson);
    for (let tries = 0; tries < 4; tries++) {
      const topics = await askFor(get, "/qz_study/v1/topic", read, {
        count: 0,
        cid: recentCategory,
      });
      if (!this.isHere()) return;
      if (typeof topics === "string") continue;
      this.recentTopics = topics;
      NotificationCenter.instance.postNotificationWithName("recentTopicsChanged");
      break;
    }
    // Reached after success and after four failures alike, so that a later call can ask again.
    this.isLoadingTopics = false;
  }
}
