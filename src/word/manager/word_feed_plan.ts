import { QZToast } from "@/common/component/toast";
import { showPushGuideDialogWhenSettingPlan } from "@/common/manager/push_config_manager";
import { onQZEvent } from "@/common/util/applog";
import { homeKey } from "@/common/util/home_key";
import { watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { openPage } from "@/common/util/push_page_route";
import { formatPushTime } from "@/common/util/tools";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { textOf } from "@/toolkit/text_of";
import { forgetKeptPlan } from "@/word/manager/kept_plan";
import {
  offerPlanReminder,
  type RemindedPlan,
  removePlanReminder,
  setPlanReminder,
} from "@/word/manager/plan_reminder";
import type { WordListManager } from "@/word/manager/word_list_manager";
import { wordTab } from "@/word/manager/word_tab";
import { MistakesReviewFinishData } from "@/word/model/mistakes_review_finish_data";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import type { NewReview } from "@/word/model/word_learning_record";
import type { WrongWordsReview } from "@/word/model/word_review";
import { LearnType } from "@/word/util/word_answer_types";
import {
  isFirstLaunchForStudyPlan,
  loadPlanFinishData,
  removePlanFinishData,
  savePlanFinishData,
  saveTagLastGid,
} from "@/word/util/word_cache";
import {
  getDefaultDailyCountForPlan,
  setOrUpdateStudyPlan,
} from "@/word/util/word_plan_http_utils";

const enterFrom = "finish_learning_plan";

/** The plan that a feed begins with, and the pages that end a day's plan or a round of review. */
export class WordFeedPlan {
  /** How many plans have been saved; records that were asked for before do not know the last. */
  static saves = 0;

  constructor(private readonly feed: WordListManager) {}

  get isThere(): boolean {
    const { dailyCount, hasFinishAll } = this.feed.learningRecord;
    return dailyCount > 0 || hasFinishAll;
  }

  /** Whether the book's plan must be known or made before words are asked for. */
  get comesFirst(): boolean {
    const { data, learnType, wordRecordListManager } = this.feed;
    const isWanted = learnType === LearnType.learning && !wordRecordListManager && wordTab.current;
    if (!isWanted || this.isThere) return false;
    return !data.some(({ wordItem }) => wordItem && !wordItem.fromCache && !wordItem.fromPush);
  }

  /** Has a plan made where the book has none. Answers whether words may be asked for. */
  async prepare(): Promise<boolean> {
    const { feed } = this;
    const { data } = feed;
    const isKnown = await wordTab.current?.loadRecord(feed.tag);
    // The feed has been emptied for another learner.
    if (data !== feed.data) return false;
    if (!isKnown) {
      feed.showStatus("error");
      return false;
    }
    if (this.isThere || !feed.learningRecord.lacksPlan) return true;
    if (!(await isFirstLaunchForStudyPlan())) feed.planCardMode = 1;
    if (data !== feed.data) return false;
    if (feed.planCardMode === 2) this.showCard();
    else await this.makePlan();
    return false;
  }

  private showCard(): void {
    const { data, studyPlanItem } = this.feed;
    if (!data.includes(studyPlanItem)) this.feed.put(studyPlanItem, data.length);
  }

  private async makePlan(): Promise<void> {
    const { feed } = this;
    const { data } = feed;
    const dailyCount = await getDefaultDailyCountForPlan();
    if (data !== feed.data) return;
    const isSaved = await this.save(dailyCount, "", { isAutomatic: true });
    if (!isSaved && data === feed.data) feed.showStatus("error");
  }

  private get remindedPlan(): RemindedPlan {
    const { bookId, tagEnglish, learningRecord } = this.feed;
    const { dailyCount, pushTime = "" } = learningRecord;
    return { bookId, book: tagEnglish, dailyCount, pushTime };
  }

  async offerReminder(): Promise<void> {
    const { dailyCount, hasFinishAll } = this.feed.learningRecord;
    if (dailyCount > 0 && !hasFinishAll) await attempt(() => offerPlanReminder(this.remindedPlan));
  }

  /**
   * Saves the learner's plan, with the reminder ("19:00") in the calendar. Answers whether the
   * service has taken it.
   */
  async change(dailyCount: number, time: string | undefined): Promise<boolean> {
    const isHere = watchLearner();
    if (time !== undefined) {
      const plan = { ...this.remindedPlan, dailyCount, pushTime: time };
      await attempt(() => setPlanReminder(plan));
      const { context } = homeKey;
      if (context && isHere()) await attempt(() => showPushGuideDialogWhenSettingPlan(context));
    }
    const isSaved = isHere() && (await this.save(dailyCount, time));
    if (isSaved && time === undefined) await attempt(() => removePlanReminder(this.feed.bookId));
    return isSaved;
  }

  /** The feed begins anew with a plan that has been saved. */
  async save(
    dailyCount: number,
    time: string | undefined,
    { isAutomatic = false } = {},
  ): Promise<boolean> {
    const { feed } = this;
    const isHere = watchLearner();
    const saving = setOrUpdateStudyPlan({
      bookId: feed.bookId,
      dailyCount,
      pushTime: time && !isAutomatic ? `${time}:00` : "",
      disablePush: time === undefined,
    });
    const isSaved = await QZToast.whileLoading(saving, () => isHere() && !isAutomatic);
    if (!isHere()) return false;
    if (!isSaved) {
      // Without an answer it may have been taken all the same.
      if (isSaved === undefined) void wordTab.current?.updateWordCounter();
      QZToast.showToast("保存学习计划失败，请重试");
      return false;
    }
    WordFeedPlan.saves++;
    void forgetKeptPlan();
    void removePlanFinishData(feed.bookId);
    const { learningRecord: record } = feed;
    if (record.dailyCount <= 0) {
      await saveTagLastGid(feed.tag, "0");
      onQZEvent("learning_plan", {
        extMap: {
          book: feed.tagEnglish,
          word_quantity_per_day: dailyCount,
          learning_progress: record.learnProgress,
        },
      });
    }
    if (record.dailyCount !== dailyCount) {
      feed.wordCounter.updateCount({ count1: 0, count2: dailyCount });
    }
    record.dailyCount = dailyCount;
    record.pushTime = time;
    NotificationCenter.instance.postNotificationWithName("updateLearningRecord");
    if (!isAutomatic) QZToast.showToast("学习计划制定成功！", { duration: 2000 });
    feed.resetUI();
    void feed.loadMore();
    return true;
  }

  reportShow({ enterFrom: source = "feed" } = {}): void {
    const { tagEnglish, learningRecord } = this.feed;
    const type = learningRecord.dailyCount > 0 ? "modify" : "create";
    onQZEvent("enter_learning_plan", { extMap: { book: tagEnglish, enter_from: source, type } });
  }

  reportLeave({ enterFrom: source = "feed", modifyPlan = false, savedPlan = false } = {}): void {
    const { tagEnglish, learningRecord } = this.feed;
    const extMap = {
      book: tagEnglish,
      enter_from: source,
      type: modifyPlan ? "modify" : "create",
      is_save_learning_plan: savedPlan ? "yes" : "no",
      word_quantity_per_day: learningRecord.dailyCount,
      remind_time: formatPushTime(learningRecord.pushTime),
    };
    onQZEvent("leave_learning_plan", { extMap });
  }

  private get isReview(): boolean {
    return this.feed.learnType === LearnType.review;
  }

  /** Today's finish page, which the learner has not answered before the app was closed. */
  async restoreFinishPage(): Promise<void> {
    const { feed, isReview } = this;
    if (feed.learnType === LearnType.mistakes || feed.wordRecordListManager) return;
    const { data } = feed;
    const page = await loadPlanFinishData(feed.bookId, { isReview });
    if (page && data === feed.data) this.showFinishPage(page);
  }

  /** A page that comes from the cache stands first, another one where the learner comes next. */
  showFinishPage(page: PlanFinishData): void {
    const { feed, isReview } = this;
    const { data, currentIndex } = feed;
    const isThere = data.slice(currentIndex).some((item) => item instanceof PlanFinishData);
    if (isThere || (page.fromCache ? currentIndex > 0 : data.length === 0)) return;
    // What follows begins at the place that is kept, which a finished plan sets back.
    if (!isReview && !page.fromCache) feed.loader.startOver();
    feed.currentRound = page.times ?? 0;
    feed.put(page, page.fromCache ? 0 : undefined);
    if (!page.fromCache) void savePlanFinishData(page, { bookId: feed.bookId, isReview });
  }

  removeFinishPage(): void {
    const { feed, isReview } = this;
    const page = feed.currentItem;
    if (!(page instanceof PlanFinishData)) return;
    feed.currentRound = (page.times ?? 0) + 1;
    feed.data.splice(feed.currentIndex, 1);
    feed.enterPage();
    feed.redraw();
    void removePlanFinishData(feed.bookId, { isReview });
  }

  /** Another day has begun, of which nothing is done yet. */
  endDay(): void {
    this.removeFinishPage();
    this.feed.removeNext((item) => item instanceof PlanFinishData);
  }

  /** For a book whose words are all reviewed; `scholarship` in fen. */
  openReviewFinishPage(progress: NewReview, scholarship: number): void {
    const { feed } = this;
    const buttons = [
      { text: "再复习下", onClick: () => this.removeFinishPage() },
      { text: "学新词书", onClick: () => void openPage(pages.WordBookPage({ enterFrom })) },
    ];
    this.showFinishPage(
      new PlanFinishData({
        days: progress.totalReviewDays,
        times: progress.roundsCnt,
        totalLearntCount: progress.hasLearntCnt,
        totalReviewCount: progress.totalReviewCnt,
        bookWordCount: progress.totalReviewCnt,
        buttonText: buttons.map(({ text }) => text),
        onButtonClick: (index) => buttons[index]?.onClick(),
        hasFinishAll: true,
        bookId: feed.bookId,
        bookTag: feed.tag,
        totalScholarship: scholarship,
        learnType: feed.learnType,
        reviewCnt: progress.perRoundCnt,
      }),
    );
  }

  showMistakesFinishPage(review: WrongWordsReview): void {
    if (this.feed.data.length > 0) this.feed.put(new MistakesReviewFinishData(review));
  }

  /** Takes out what is left of a review round that is over. */
  endReviewRound({ newReview }: WordChoiceResponse): void {
    // A late reply finds the words of the next round.
    const isOutdated = this.feed.currentRound > (newReview?.roundsCnt ?? Infinity);
    if (!isOutdated) this.feed.removeNext(() => true);
    const extMap = {
      book: this.feed.tagEnglish,
      word_review_num: newReview?.perRoundCnt,
      learning_time: newReview?.totalReviewDays,
      round: newReview?.roundsCnt,
    };
    onQZEvent("finish_word_review", { extMap });
  }
}

/** Words and plans do not depend on the reminder. */
async function attempt(step: () => Promise<void>): Promise<void> {
  try {
    await step();
  } catch (error) {
    void Alog.error("word list manager", textOf(error));
  }
}
