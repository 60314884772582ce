import { DIDListenerPlugin } from "@/common/plugin/did_listener_plugin";
import { isNetworkNotAvailable } from "@/common/plugin/reachability_plugin";
import { onQZEvent } from "@/common/util/applog";
import { learnerStore, OfLearner } from "@/common/util/learner";
import { ReplyOrder } from "@/common/util/reply_order";
import { wait } from "@/toolkit/timer";
import { sendKeptPlan } from "@/word/manager/kept_plan";
import { addWantedReminder } from "@/word/manager/plan_reminder";
import { postKeptAnswers } from "@/word/manager/word_answer_service";
import { WordFeedPlan } from "@/word/manager/word_feed_plan";
import type { WordListManager } from "@/word/manager/word_list_manager";
import { WordLearningRecord } from "@/word/model/word_learning_record";
import { WordAnswer } from "@/word/util/word_answer";
import { wordDay } from "@/word/util/word_cache";
import {
  getLearningRecord,
  LearningRecordType,
  type LearningRecords,
} from "@/word/util/word_record_http_utils";

const reportKey = "learning_plan_report_date";
const mostTries = 3;
const retryPause = 1000;

interface Known {
  /** What the service has said in this run of the app, by the names of the books. */
  records?: ReadonlyMap<string, WordLearningRecord>;
  /** Whether it has answered the last time that it was asked. */
  isCurrent?: boolean;
  catchingUp?: Promise<boolean> | undefined;
}

/** Tells the feeds of the word tab how far the learner has come in their books. */
export class WordTabRecords {
  private readonly known = new OfLearner<Known>(() => ({}));
  private readonly order = new ReplyOrder();
  private updates = 0;
  private day = wordDay();

  /** `feeds` has them by the names of their books; `whenFilled` settles once the books are known. */
  constructor(
    private readonly feeds: ReadonlyMap<string, WordListManager>,
    private readonly whenFilled: Promise<void>,
  ) {}

  /** Sends what waits for the service, and fetches the records unless they are there and current. */
  catchUp(): Promise<boolean> {
    const { value: known } = this.known;
    known.catchingUp ??= this.sendAndFetch(known).finally(() => (known.catchingUp = undefined));
    return known.catchingUp;
  }

  private async sendAndFetch(known: Known): Promise<boolean> {
    // Else the records would be behind.
    await sendKeptPlan();
    void addWantedReminder();
    await postKeptAnswers();
    return known.isCurrent || this.update();
  }

  /** Answers false when the service does not tell the record of a book. */
  async load(book: string): Promise<boolean> {
    const { value: known } = this.known;
    if (known.records?.has(book)) return true;
    return (await this.catchUp()) && (known.records?.has(book) || this.update());
  }

  /** Fetches the records anew. Answers whether they have come. */
  async update(): Promise<boolean> {
    const { value: known } = this.known;
    known.isCurrent = false;
    const isLatest = this.order.next();
    const update = ++this.updates;
    const { saves } = WordFeedPlan;
    const { replies } = WordAnswer;
    const store = await learnerStore();
    await DIDListenerPlugin.instance.waitingForFetchingDid();
    let reply = await getLearningRecords();
    for (let tries = 1; typeof reply === "string" && tries < mostTries; tries++) {
      // The network's return tries again.
      if (isNetworkNotAvailable()) return false;
      await wait(retryPause);
      reply = await getLearningRecords();
    }
    if (typeof reply === "string") return false;
    await this.whenFilled;
    if (known !== this.known.value) return false;
    // It may not know yet what has been planned and learnt meanwhile. One asks again for all.
    if (saves !== WordFeedPlan.saves || replies !== WordAnswer.replies) {
      return update < this.updates || this.update();
    }
    if (!isLatest()) return true;
    known.isCurrent = true;
    known.records = new Map(reply.records.map((record) => [record.pkgTitle ?? "", record]));
    const isReported = store.getString(reportKey) === wordDay();
    void store.setString(reportKey, wordDay());
    for (const feed of this.feeds.values()) {
      this.giveTo(feed);
      if (!isReported && feed.learningRecord.dailyCount > 0) reportPlan(feed);
    }
    return true;
  }

  giveTo(feed: WordListManager): void {
    const record = this.known.value.records?.get(feed.tag);
    if (record) giveRecord(feed, record);
  }

  /** The counts begin anew with the learner's day; the phone may have slept then. */
  lookAtDay(): void {
    const day = wordDay();
    if (day === this.day) return;
    this.day = day;
    for (const feed of this.feeds.values()) {
      feed.wordCounter.updateCount({ count1: 0 });
      feed.plan.endDay();
    }
    void this.update();
  }
}

/** Gives a feed the learner's progress in its book, and the counts that follow from it. */
export function giveRecord(feed: WordListManager, record: WordLearningRecord): void {
  const { studyReview, todayLearntCnt, dailyCount, toReviewCnt } = record;
  feed.learningRecord = record;
  feed.wordCounter.updateCount(
    studyReview.inReview
      ? { count1: studyReview.reviewCnt, count2: studyReview.curRoundCnt }
      : { count1: todayLearntCnt, count2: dailyCount || toReviewCnt },
  );
  // The plan was made on another phone.
  if (feed.plan.isThere && feed.data.includes(feed.studyPlanItem)) feed.resetUI();
}

/** The learner's progress in all books; a text says why there is none. */
export function getLearningRecords(): Promise<LearningRecords | string> {
  return getLearningRecord(LearningRecordType.all, { needPlan: true, needTodayLearn: true });
}

function reportPlan({ tagEnglish, learningRecord }: WordListManager): void {
  const extMap = {
    book: tagEnglish,
    word_quantity_per_day: learningRecord.dailyCount,
    learning_progress: learningRecord.learnProgress,
  };
  onQZEvent("learning_plan", { extMap });
}
