import { ChatTopic, ChatTopicCategory } from "@/chat/model/chat_topic";
import { ask, get } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { asList, asText, isMap } from "@/toolkit/json";

const separator = "·";

/** All topics, by category. */
export class AllMissionManager {
  static readonly instance = new AllMissionManager();

  /** The names of the top categories; loaded once. */
  categoryList: string[] = [];
  /** What the learner has spoken lately. */
  recentTopics: ChatTopic[] = [];
  private recentRequests = 0;

  private constructor() {}

  /** The names of the top categories by the part before their "·"; others are left out. */
  get mainCategoryMap(): Map<string, string[]> {
    const map = new Map<string, string[]>();
    for (const name of this.categoryList) {
      if (!name.includes(separator)) continue;
      const [main = ""] = name.split(separator);
      map.set(main, [...(map.get(main) ?? []), name]);
    }
    return map;
  }

  /** Throws when the service cannot be reached. */
  async getCategoryList(): Promise<string[]> {
    if (this.categoryList.length > 0) return this.categoryList;
    const nameOf = (json: unknown) => (isMap(json) ? asText(json.name) : undefined);
    this.categoryList = (await fetchList("/api/v1/top_category/list", {}, nameOf)) ?? [];
    return this.categoryList;
  }

  /** The topics of a top category, in groups. Throws when the service cannot be reached. */
  getTopicList(category: string): Promise<ChatTopicCategory[]> {
    const path = "/api/v1/top_category/topic/list";
    return fetchList(path, { name: category }, ChatTopicCategory.fromJsonNew2);
  }

  async getRecentTopics(): Promise<void> {
    const request = ++this.recentRequests;
    try {
      const topics = await fetchList("/api/v1/game/topic/recent", {}, ChatTopic.fromJsonNew);
      if (request !== this.recentRequests) return;
      this.recentTopics = topics;
    } catch {
      return;
    }
    NotificationCenter.instance.postNotificationWithName("recentMissionsChanged");
  }
}

async function fetchList<T>(
  path: string,
  params: Record<string, string>,
  read: (json: unknown) => T | undefined,
): Promise<T[]> {
  const reply = await ask(get, path, params);
  if (typeof reply === "string") throw new Error(reply);
  return asList(reply.data, read) ?? [];
}
