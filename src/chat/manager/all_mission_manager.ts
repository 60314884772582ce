import type { ArgsOf, PathOf, Reply } from "@/channels/service/route";
import type { TopCategory } from "@/channels/service/topics";
import { ChatTopic, ChatTopicCategory } from "@/chat/model/chat_topic";
import { askFor, get } from "@/common/util/http_util";
import { OfLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { ReplyOrder } from "@/common/util/reply_order";
import { asList, asText, fieldsOf } from "@/toolkit/json";

const separator = "·";

/** All topics, by category. Requests answer a text when they fail. */
export class AllMissionManager {
  static readonly instance = new AllMissionManager();

  /** The names of the top categories; loaded once. */
  categoryList: string[] = [];
  private readonly recent = new OfLearner<{ topics: ChatTopic[] }>(() => ({ topics: [] }));
  private readonly recentOrder = new ReplyOrder();

  private constructor() {}

  /** What the learner has spoken lately. */
  get recentTopics(): readonly ChatTopic[] {
    return this.recent.value.topics;
  }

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

  async getCategoryList(mayGoOn?: () => boolean): Promise<string[] | string> {
    if (this.categoryList.length > 0) return this.categoryList;
    const nameOf = (json: unknown) => asText(fieldsOf<TopCategory>(json).name);
    const names = await fetchList("/api/v1/top_category/list", nameOf, {}, mayGoOn);
    if (typeof names !== "string") this.categoryList = names;
    return names;
  }

  /** The topics of a top category, in groups. */
  getTopicList(category: string): Promise<ChatTopicCategory[] | string> {
    const path = "/api/v1/top_category/topic/list";
    return fetchList(path, ChatTopicCategory.fromJsonNew2, { name: category });
  }

  async getRecentTopics(): Promise<void> {
    const { value: recent } = this.recent;
    const isLatest = this.recentOrder.next();
    const topics = await fetchList("/api/v1/game/topic/recent", ChatTopic.fromJsonNew);
    if (typeof topics === "string" || !isLatest()) return;
    recent.topics = topics;
    NotificationCenter.instance.postNotificationWithName("recentMissionsChanged");
  }
}

function fetchList<P extends PathOf<"GET">, T>(
  path: P,
  read: (json: unknown) => T | undefined,
  params?: ArgsOf<"GET", P>,
  mayGoOn?: () => boolean,
): Promise<T[] | string> {
  const readAll = (_: unknown, { data }: Reply<unknown>) =>
    data === null ? [] : asList(data, read);
  return askFor(get, path, readAll, params, { mayGoOn });
}
