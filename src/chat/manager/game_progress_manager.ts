import { englishLevelState } from "@/chat/component/topic/english_level_services";
import { currentCall } from "@/chat/manager/current_call";
import { ChatTopic } from "@/chat/model/chat_topic";
import { cacheOwner } from "@/chat/util/cache_owner";
import { QZToast } from "@/common/component/toast";
import { currentAccount } from "@/common/manager/account_state";
import { SettingManager } from "@/common/manager/setting_manager";
import { onQZEvent } from "@/common/util/applog";
import { ask, badData, get } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { asInt, asText, isMap, type JsonMap } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
import { Stream } from "@/toolkit/stream";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";

const mostTries = 6;
const pause = 500;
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
  private sequence = new TopicSequence();
  /** Counts requests and choices: an answer does not undo what came after its question. */
  private turns = 0;

  private constructor() {}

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
    this.sequence = sequence;
    this.tellChange();
    void this.load("last", neighbours);
    void this.load("next", neighbours);
  }

  private tellChange(): void {
    NotificationCenter.instance.postNotificationWithName("current_topic_changed");
  }

  /** Goes to the topic that was in front last time, else as `getGameProgress`. */
  async getGameProgressWhenAppLaunch(): Promise<void> {
    const turn = ++this.turns;
    await currentAccount.state.loginStatusReady.promise;
    const owner = cacheOwner();
    const id = owner && (await Preferences.instance()).getString(cacheKeyOf(owner));
    if (turn !== this.turns) return;
    if (!id) return this.getGameProgress();
    const data = await request("/api/v1/game/topic/mget", { topic_ids: id });
    info(`cacheTopic: ${textOf(data)}`);
    if (turn !== this.turns) return;
    if (!data) return this.tellChange();
    const topic = ChatTopic.fromJsonNew(data[id]);
    if (topic) this.replace(new TopicSequence([topic]), 2);
    else await this.getGameProgress();
  }

  /** Goes to the topic that the service says is next. */
  async getGameProgress(): Promise<void> {
    const turn = ++this.turns;
    const data = await request("/api/v1/game/process");
    info(`gameProgress: ${textOf(data)}`);
    if (turn !== this.turns) return;
    const [last, topic, next] = [data?.last_topic, data?.topic, data?.next_topic].map(
      ChatTopic.fromJsonNew,
    );
    const topics = [last, topic, next].flatMap((each) => each ?? []);
    if (topics.length === 0 || (!topic && this.topic)) return this.tellChange();
    this.replace(new TopicSequence(topics, topic && last ? 1 : 0), 1);
  }

  /** Fetches more topics at an end, one after the other. */
  private async load(end: End, count: number): Promise<void> {
    const { sequence } = this;
    const { topics, missing } = sequence;
    const isLoading = missing[end] > 0;
    missing[end] += count;
    if (isLoading) return;
    while (missing[end] > 0) {
      const edge = end === "last" ? topics[0] : topics.at(-1);
      const reply = await ask(get, `/api/v1/game/topic/${end}`, { topic_id: edge?.id });
      const topic = typeof reply === "string" ? undefined : ChatTopic.fromJsonNew(reply.data);
      info(`${end === "last" ? "pre" : "next"}Topic: ${textOf(reply)}`);
      if (!topic) {
        sequence.isOver[end] = true;
        missing[end] = 0;
        return;
      }
      missing[end]--;
      if (end === "next") {
        topics.push(topic);
      } else {
        topics.unshift(topic);
        sequence.index++;
      }
    }
  }

  /** Remembers the topic for the next start, where topics are free to choose. */
  async saveCurrentTopic(): Promise<void> {
    const owner = cacheOwner();
    if (!owner) return;
    const preferences = await Preferences.instance();
    const { topic } = this;
    if (SettingManager.instance.topicGameIsFreeMode && topic?.id) {
      await preferences.setString(cacheKeyOf(owner), topic.id);
    } else {
      preferences.remove(cacheKeyOf(owner));
    }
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
      if (sequence.isOver.next) QZToast.showToast("当前是最后一关");
      return;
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
      if (sequence.isOver.last) QZToast.showToast("当前是第1关");
      return;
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

  /** Asks whether somebody may speak a topic, the current one unless another is given. */
  checkCurrentTopicAndStarUnlock(question: {
    userId: string | undefined;
    topicId?: string | undefined;
    unlockResultCallback: (isUnlocked: boolean) => void;
    onFailure: (message: string) => void;
  }): void {
    const { userId, topicId = this.topic?.id, unlockResultCallback, onFailure } = question;
    const params = { topic_ids: topicId, user_id: userId };
    void ask(get, "/api/v1/game/user_topic/get", params).then((reply) => {
      if (typeof reply === "string") return onFailure(reply);
      if (reply.code !== 0) return onFailure(asText(reply.msg) ?? badData);
      const [result]: unknown[] = Array.isArray(reply.data) ? reply.data : [];
      info(`uid = ${userId}, tid = ${topicId}, result = ${textOf(result)}`);
      unlockResultCallback(isMap(result) && result.status === 2);
    });
  }

  /** Runs `action` if the partner may speak the topic; says so if not. */
  executeWhenPartnerTopicUnlock(
    partnerId: string | undefined,
    action: () => void,
    { topicId }: { topicId?: string | undefined } = {},
  ): void {
    this.checkCurrentTopicAndStarUnlock({
      userId: partnerId,
      topicId,
      unlockResultCallback: (isUnlocked) => {
        if (isUnlocked) action();
        else QZToast.showToast("对方还没解锁这个主题");
      },
      onFailure: (message) => QZToast.showToast(message),
    });
  }
}

const cacheKeyOf = (owner: string) => `cache_topic_id_${owner}`;

/** Asks again and again; undefined when there is no answer at all. */
async function request(path: string, params: JsonMap = {}): Promise<JsonMap | undefined> {
  for (let tries = 0; tries < mostTries; tries++) {
    if (tries > 0) await wait(pause);
    const reply = await ask(get, path, { ...params });
    if (typeof reply !== "string") return isMap(reply.data) ? reply.data : {};
  }
  return undefined;
}

let isLevelReported = false;
let levelRequests = 0;

/** Fetches the learner's level into `englishLevelState`. */
export async function getUserEnglishLevel(): Promise<void> {
  const turn = ++levelRequests;
  const reply = await ask(get, "/api/v1/user/info");
  // By now it may be asked for another account.
  if (typeof reply === "string" || turn !== levelRequests) return;
  const level = (isMap(reply.data) && asInt(reply.data.level)) || 0;
  englishLevelState.userEnglishLevel = level;
  if (isLevelReported) return;
  isLevelReported = true;
  const title_name = level === 0 ? "" : (levelTitles[level] ?? "");
  onQZEvent("my_title", { extMap: { title_name } });
}
