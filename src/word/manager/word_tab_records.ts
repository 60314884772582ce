import { DIDListenerPlugin } from "@/common/plugin/did_listener_plugin";
import { isNetworkNotAvailable } from "@/common/plugin/reachability_plugin";
import { onQZEvent } from "@/common/util/applog";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import { wait } from "@/toolkit/timer";
import type { WordListManager } from "@/word/manager/word_list_manager";
import { WordLearningRecord } from "@/word/model/word_learning_record";
import { today } from "@/word/util/word_cache";
import {
  getLearningRecord,
  LearningRecordType,
  type LearningRecords,
} from "@/word/util/word_record_http_utils";

const reportKey = "learning_plan_report_date";
const retryPause = 1000;

/** Tells the feeds of the word tab how far the learner has come in their books. */
export class WordTabRecords {
  private loaded = new Completer();
  private latest = 0;
  private day = wordDay();

  /** `feeds` has them by the names of their books; `whenFilled` settles once the books are known. */
  constructor(
    private readonly feeds: ReadonlyMap<string, WordListManager>,
    private readonly whenFilled: Promise<void>,
  ) {}

  /** Settled once the feeds have the records of the learner who is here. */
  get whenLoaded(): Promise<void> {
    return this.loaded.promise;
  }

  get isLoaded(): boolean {
    return this.loaded.isCompleted;
  }

  async update(): Promise<void> {
    const { loaded } = this;
    const update = ++this.latest;
    await DIDListenerPlugin.instance.waitingForFetchingDid();
    let reply = await getLearningRecords();
    while (typeof reply === "string") {
      // The network's return, or a later update, tries again.
      if (isNetworkNotAvailable() || update !== this.latest) return;
      await wait(retryPause);
      reply = await getLearningRecords();
    }
    const [preferences] = await Promise.all([Preferences.instance(), this.whenFilled]);
    // They may be another learner's.
    if (loaded !== this.loaded) return;
    const isReported = preferences.getString(reportKey) === today();
    void preferences.setString(reportKey, today());
    for (const record of reply.records) {
      const feed = this.feeds.get(record.pkgTitle ?? "");
      if (!feed) continue;
      giveRecord(feed, record);
      if (!isReported && record.dailyCount > 0) reportPlan(feed);
    }
    loaded.complete();
  }

  /** Forgets what is known of the learner who was here. */
  startOver(): void {
    const former = this.loaded;
    this.loaded = new Completer();
    former.complete(this.loaded.promise);
    for (const feed of this.feeds.values()) giveRecord(feed, new WordLearningRecord());
  }

  /** The counts begin anew at four in the morning; the phone may have slept then. */
  lookAtDay(): void {
    const day = wordDay();
    if (day === this.day) return;
    this.day = day;
    for (const feed of this.feeds.values()) feed.updateCount({ count1: 0 });
    void this.update();
  }
}

/** Gives a feed the learner's progress in its book, and the counts that follow from it. */
export function giveRecord(feed: WordListManager, record: WordLearningRecord): void {
  const { studyReview, todayLearntCnt, dailyCount, toReviewCnt } = record;
  feed.learningRecord = record;
  feed.updateCount(
    studyReview.inReview
      ? { count1: studyReview.reviewCnt, count2: studyReview.curRoundCnt }
      : { count1: todayLearntCnt, count2: dailyCount || toReviewCnt },
  );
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

function wordDay(): string {
  const now = new Date();
  now.setHours(now.getHours() - 4);
  return now.toDateString();
}
