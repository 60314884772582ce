import type { ArgsOf, DataOf, PathOf, Reply } from "@/channels/service/route";
import type { GameTopic } from "@/channels/service/topics";
import { englishLevelState } from "@/chat/component/topic/english_level_services";
import { currentCall } from "@/chat/manager/current_call";
import { ChatTopic } from "@/chat/model/chat_topic";
import { inTime } from "@/chat/util/chat_request";
import { QZToast } from "@/common/component/toast";
import { SettingManager } from "@/common/manager/setting_manager";
import { onQZEvent } from "@/common/util/applog";
import { ask, askFor, get, isRefusal, readReply } from "@/common/util/http_util";
import { learnerStore, OfLearner, watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { asInt, isMap, type Unread } from "@/toolkit/json";
import { Live } from "@/toolkit/live";
import { Stream } from "@/toolkit/stream";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";

const mostTries = 6;
const pause = 500;
/** All tries together may take minutes. */
const patience = 30_000;
const cacheKey = "cache_topic_id";
const starsToUnlock = 2;
const levelTitles = ["萌新", "萌新", "小白", "进阶", "优秀", "高手", "王者"];
const info = (text: string) => void Alog.info("GameProgressManager", text);

/** A topic has got another star. Own the subscription: `this.own(topicStarChanges.listen(…))`. */
export const topicStarChanges = new Stream<{ topicId: string; star: number }>();

/** The service names the two ends of the game's topics so. */
type End = "last" | "next";

/** A part of the game's topics, which grows at both ends while it counts. */
class TopicSequence {
  readonly missing: Record<End, number> = { last: 0, next: 0 };
  readonly isOver: Record<End, boolean> = { last: false, next: false };

  constructor(
    readonly topics: ChatTopic[] = [],
    public index = 0,
  ) {}
}

/**
 * The topics that the learner goes through, one after the other, as far as they are loaded. Posts
 * "current_topic_changed".
 */
export class GameProgressManager {
  static readonly instance = new GameProgressManager();

  /** The star card that is chosen for the topic, from 0. */
  cardIndex = 0;
  /** Tells of another star card, unless it was chosen in a call. */
  readonly cardIndexChanges = new Stream<number>();
  /** Whether one is being asked for, as long as there is no topic; a late answer still counts. */
  readonly isAsking = new Live(false);
  private readonly ofLearner = new OfLearner(() => ({ sequence: new TopicSequence() }));
  private turns = 0;

  private constructor() {}

  private get sequence(): TopicSequence {
    return this.ofLearner.value.sequence;
  }

  /** In the order of the game. */
  get topicList(): readonly ChatTopic[] {
    return this.sequence.topics;
  }

  get topic(): ChatTopic | undefined {
    return this.topicList[this.sequence.index];
  }

  get preTopic(): ChatTopic | undefined {
    return this.topicList[this.sequence.index - 1];
  }

  get nextTopic(): ChatTopic | undefined {
    return this.topicList[this.sequence.index + 1];
  }

  private replace(sequence: TopicSequence, neighbours: number): void {
    this.turns++;
    this.ofLearner.value.sequence = sequence;
    this.tellChange();
    void this.load("last", neighbours);
    void this.load("next", neighbours);
  }

  /** Answers whether nothing else has been asked for or chosen since, nor by somebody else. */
  private begin(): () => boolean {
    const turn = ++this.turns;
    this.isAsking.value = true;
    void wait(patience).then(() => turn === this.turns && (this.isAsking.value = false));
    const isHere = watchLearner();
    return () => turn === this.turns && isHere();
  }

  private tellChange(): void {
    this.isAsking.value = false;
    NotificationCenter.instance.postNotificationWithName("current_topic_changed");
  }

  /** Goes to the topic that was in front last time, else as `getGameProgress`. */
  async getGameProgressWhenAppLaunch(): Promise<void> {
    const isCurrent = this.begin();
    const id = (await learnerStore()).getString(cacheKey);
    if (!isCurrent()) return;
    if (!id) return this.getGameProgress();
    const data = await request("/api/v1/game/topic/mget", { topic_ids: id });
    info(`cacheTopic: ${textOf(data)}`);
    if (!isCurrent()) return;
    if (!data) return this.tellChange();
    const topic = ChatTopic.fromJsonNew(data[id]);
    if (topic) this.replace(new TopicSequence([topic]), 2);
    else await this.getGameProgress();
  }

  /** Goes to the topic that the service says is next. */
  async getGameProgress(): Promise<void> {
    const isCurrent = this.begin();
    const data = await request("/api/v1/game/process");
    info(`gameProgress: ${textOf(data)}`);
    if (!isCurrent()) return;
    const [last, topic, next] = [data?.last_topic, data?.topic, data?.next_topic].map(
      ChatTopic.fromJsonNew,
    );
    const topics = [last, topic, next].flatMap((each) => each ?? []);
    if (topics.length === 0 || (!topic && this.topic)) return this.tellChange();
    this.replace(new TopicSequence(topics, topic && last ? 1 : 0), 1);
  }

  /** Fetches more topics at an end, one after the other. Answers a text when that fails. */
  private async load(end: End, count: number): Promise<string | undefined> {
    const { sequence } = this;
    const { topics, missing } = sequence;
    const isLoading = missing[end] > 0;
    missing[end] += count;
    if (isLoading) return undefined;
    while (missing[end] > 0 && sequence === this.sequence) {
      const params = { topic_id: (end === "last" ? topics[0] : topics.at(-1))?.id };
      const topic = await askFor(get, `/api/v1/game/topic/${end}`, readTopicOrNone, params);
      info(`${end === "last" ? "pre" : "next"}Topic: ${textOf(topic)}`);
      if (topic === null) sequence.isOver[end] = true;
      if (topic === null || typeof topic === "string") {
        missing[end] = 0;
        return topic ?? undefined;
      }
      missing[end]--;
      if (end === "next") {
        topics.push(topic);
      } else {
        topics.unshift(topic);
        sequence.index++;
      }
    }
    return undefined;
  }

  /** For a neighbour that is not there: asks for it again, unless there is none. */
  private async seek(end: End, limit: string, goOn: () => void): Promise<void> {
    const { sequence } = this;
    if (sequence.missing[end] > 0) return;
    const failure = sequence.isOver[end] ? limit : await this.load(end, 1);
    if (failure !== undefined) QZToast.showToast(failure);
    else if (sequence === this.sequence) goOn();
  }

  /** Remembers the topic for the next start, where topics are free to choose. */
  async saveCurrentTopic(): Promise<void> {
    const { topic } = this;
    const store = await learnerStore();
    if (!SettingManager.instance.topicGameIsFreeMode) store.remove(cacheKey);
    else if (topic?.id) void store.setString(cacheKey, topic.id);
  }

  /** Goes to a topic that the learner has picked. */
  changeCurrentTopic(topic: ChatTopic): void {
    if (this.topic && this.topic.id === topic.id) return;
    this.replace(new TopicSequence([topic]), 2);
  }

  /** Unlocked by two stars. */
  gotoNextTopic(): void {
    const { sequence, topic, nextTopic } = this;
    if (!topic) return;
    if (!nextTopic) {
      return void this.seek("next", "当前是最后一关", () => this.gotoNextTopic());
    }
    if (topic.star >= starsToUnlock) nextTopic.lock = false;
    if (nextTopic.lock) {
      QZToast.showToast("挑战2星成功后解锁下一关");
      return;
    }
    sequence.index++;
    void this.load("next", 1);
    this.tellChange();
  }

  /** `machine` says with whom the learner means to speak. */
  gotoPreTopic({ machine = false } = {}): void {
    const { sequence, topic, preTopic } = this;
    if (!preTopic) {
      return void this.seek("last", "当前是第1关", () => this.gotoPreTopic({ machine }));
    }
    if (!preTopic.lock) {
      sequence.index--;
      void this.load("last", 1);
      this.tellChange();
    } else if (preTopic.topCategoryName === topic?.topCategoryName) {
      QZToast.showToast("尚未解锁");
    } else {
      const enter_from = currentCall.value ? "video_chat" : "spoken_English";
      onQZEvent("all_theme", { extMap: { enter_from } });
      const { topCategoryName: categoryName } = preTopic;
      void openPage(pages.AllMissionPage({ categoryName, fromMachine: machine }));
    }
  }

  /** Chooses a star card; the level selectors turn to it. */
  changeCardIndex(index: number): void {
    if (index === this.cardIndex) return;
    this.cardIndex = index;
    this.cardIndexChanges.add(index);
  }

  /**
   * Answers whether somebody may speak a topic, the current one unless another is given; a text when
   * that cannot be found out.
   */
  checkCurrentTopicAndStarUnlock(
    userId: string | undefined,
    topicId = this.topic?.id,
  ): Promise<boolean | string> {
    const read = (_: unknown, { data }: Reply<unknown>) => {
      const [result]: unknown[] = Array.isArray(data) ? data : [];
      info(`uid = ${userId}, tid = ${topicId}, result = ${textOf(result)}`);
      return isMap<GameTopic>(result) && result.status === 2;
    };
    return askFor(get, "/api/v1/game/user_topic/get", read, {
      topic_ids: topicId,
      user_id: userId,
    });
  }

  /** Runs `action` if the partner may speak the topic; says so if not. */
  async executeWhenPartnerTopicUnlock(
    partnerId: string | undefined,
    action: () => void,
    { topicId }: { topicId?: string | undefined } = {},
  ): Promise<void> {
    const isUnlocked = await this.checkCurrentTopicAndStarUnlock(partnerId, topicId);
    if (isUnlocked === true) action();
    else QZToast.showToast(isUnlocked || "对方还没解锁这个主题");
  }
}

const readTopicOrNone = (_: unknown, { data }: Reply<unknown>) =>
  isMap(data) ? ChatTopic.fromJsonNew(data) : null;

/** Asks again and again; undefined when there is no answer at all. A refusal brings nothing. */
async function request<P extends PathOf<"GET">>(
  path: P,
  params?: ArgsOf<"GET", P>,
): Promise<Partial<Unread<DataOf<"GET", P>>> | undefined> {
  for (let tries = 0; tries < mostTries; tries++) {
    if (tries > 0) await wait(pause);
    const reply = await inTime(ask(get, path, params), tries);
    if (isRefusal(reply)) return {};
    const data = readReply(reply, (answer) => answer);
    if (typeof data !== "string") return data;
  }
  return undefined;
}

let isLevelReported = false;

/** Fetches the learner's level into `englishLevelState`. */
export async function getUserEnglishLevel(): Promise<void> {
  const isHere = watchLearner();
  const level = await askFor(get, "/api/v1/user/info", (data) => asInt(data.level));
  if (typeof level === "string" || !isHere()) return;
  englishLevelState.userEnglishLevel = level;
  if (isLevelReported) return;
  isLevelReported = true;
  const title_name = level === 0 ? "" : (levelTitles[level] ?? "");
  onQZEvent("my_title", { extMap: { title_name } });
}
