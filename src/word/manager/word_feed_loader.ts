import type { PageStatus } from "@/common/util/page_status";
import { Alog } from "@/packages/zr_alog/alog";
import { postKeptAnswers, settleAnswers } from "@/word/manager/word_answer_service";
import type { WordListManager } from "@/word/manager/word_list_manager";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordItem } from "@/word/model/word_card";
import { LearnType } from "@/word/util/word_answer_types";
import { getTagLastGid } from "@/word/util/word_cache";
import { getWordListByTag } from "@/word/util/word_http_utils";
import {
  getReviewWordList,
  getReviewWrongWords,
  type ReviewPage,
} from "@/word/util/word_record_http_utils";

const mostRetries = 3;
const beginning = "0";

/** Fetches the words of a feed, page by page. */
export class WordFeedLoader {
  private request: Promise<void> | undefined;
  /** Replies to what was asked for before are dropped. */
  private starts = 0;
  /** Where the next page begins; the place that is kept while it is unset. */
  private offset: string | undefined;
  /** Answered right or known since the last page; the service may not have left them out of it. */
  private removedWords: WordItem[] = [];
  /** No page of a review has come yet. */
  private isFirst = true;
  private reviewHasMore = true;
  private lastReviewBatch: VideoFeed[] = [];
  /** The round whose counts the bar was given. */
  private countedRound = 0;
  /** Of the request for the next cards of a review, until they have come. */
  private requestId = crypto.randomUUID();

  constructor(
    private readonly feed: WordListManager,
    /** The word that a mistakes review begins with. */
    private readonly wrongWord: string | undefined,
  ) {}

  /** Loads the next words, the first ones after the plan; joins a request that is under way. */
  loadPage(): Promise<void> {
    return this.request ?? this.keep(this.load());
  }

  private async load(): Promise<void> {
    const { plan, learnType } = this.feed;
    if (plan.comesFirst && !(await plan.prepare())) return;
    if (learnType === LearnType.learning) await this.loadWords();
    else if (learnType === LearnType.review) await this.loadReview();
    else await this.loadMistakes();
  }

  private keep(load: Promise<void>): Promise<void> {
    const request: Promise<void> = load.finally(() => {
      if (this.request === request) this.request = undefined;
    });
    this.request = request;
    return request;
  }

  /** The next page begins at the place that is kept. */
  startOver(): void {
    this.starts++;
    this.request = undefined;
    this.offset = undefined;
  }

  /** Goes on where the review by another type of question is. */
  follow(other: WordFeedLoader): void {
    this.startOver();
    this.takeState(other);
    if (other.request) void this.keep(this.takeNext(other, other.request));
  }

  private takeState(other: WordFeedLoader): void {
    const { isFirst, reviewHasMore, lastReviewBatch, countedRound, requestId, feed } = other;
    Object.assign(this, { isFirst, reviewHasMore, lastReviewBatch, countedRound, requestId });
    this.feed.currentRound = feed.currentRound;
    this.feed.showStatus(feed.pageStatus);
  }

  /** The service does not send the words again that are on their way to the other review. */
  private async takeNext(other: WordFeedLoader, request: Promise<void>): Promise<void> {
    const { starts } = this;
    const known = new Set(other.feed.data);
    await request;
    if (starts !== this.starts) return;
    this.feed.addQuestions(other.feed.data.filter((item) => !known.has(item)));
    this.takeState(other);
  }

  /** Another learner has answered nothing yet. */
  forgetAnswers(): void {
    this.removedWords = [];
  }

  leaveOut(card: WordItem): void {
    this.removedWords.push(card);
  }

  takeBack(card: WordItem): void {
    this.removedWords = this.removedWords.filter((word) => !word.isSameAs(card));
  }

  /** The next page follows the last one of `items`. */
  noteOffset(items: VideoFeed[]): void {
    // A copy carries the place of a word long before it.
    const last = items.findLast(({ isCopy }) => !isCopy);
    this.offset = last?.wordItem?.offset ?? last?.gid ?? this.offset;
  }

  private async loadWords(): Promise<void> {
    const { feed, starts } = this;
    if (feed.pageStatus === "emptyData") return;
    // Else words come again that are learnt.
    await postKeptAnswers();
    if (starts !== this.starts) return;
    const offset = this.offset ?? (await getTagLastGid(feed.tag));
    const page = await getWordListByTag(feed.bookId, offset);
    if (starts !== this.starts) return;
    if (typeof page === "string") {
      feed.showStatus("error");
      return;
    }
    const { items, hasMore } = page;
    const restored = feed.data.at(-1)?.wordItem;
    const isRepeated = restored?.fromCache && restored.isSameAs(items[0]?.wordItem);
    if (isRepeated) restored.fromCache = false;
    const words = items
      .slice(isRepeated ? 1 : 0)
      .filter(({ wordItem }) => !this.removedWords.some((word) => word.isSameAs(wordItem)));
    this.removedWords = [];
    feed.addDataAndPreload(words);
    this.noteOffset(items);
    const status = hasMore ? "success" : await this.statusAtEnd(items.length > 0);
    if (starts !== this.starts) return;
    // What was swiped past lies before the place.
    if (items.length === 0 && status === "error" && offset !== beginning) {
      this.offset = beginning;
      return this.loadWords();
    }
    feed.showStatus(status);
    // The learner may be waiting behind the last word.
    if (status === "success" && words.length === 0) await this.loadWords();
  }

  /** A book ends with its last word, not with whatever page has no more after it. */
  private async statusAtEnd(hasWords: boolean): Promise<PageStatus> {
    const isLearnt = () => {
      const { hasFinishAll, hasLearntCnt, totalCnt } = this.feed.learningRecord;
      return hasFinishAll || hasLearntCnt >= totalCnt;
    };
    if (isLearnt()) return "emptyData";
    if (hasWords) return "success";
    await settleAnswers();
    return isLearnt() ? "emptyData" : "error";
  }

  private async loadReview(): Promise<void> {
    const { feed, starts } = this;
    if (feed.pageStatus === "emptyData") feed.showStatus("loading");
    // The reply to the last one may end the round.
    await settleAnswers();
    if (starts !== this.starts) return;
    const wasAtEnd = !feed.currentItem;
    for (let retries = mostRetries; ; retries--) {
      const { requestId, isFirst: reviewClear } = this;
      const page = await getReviewWordList(feed.bookId, requestId, { reviewClear });
      if (starts !== this.starts) return;
      if (typeof page !== "string") {
        this.requestId = crypto.randomUUID();
        await this.addReview(page, wasAtEnd);
        return;
      }
      if (retries === 0) {
        feed.showStatus("error");
        return;
      }
      void Alog.error("word list manager", `get review word retry:${retries}`);
    }
  }

  private async addReview(page: ReviewPage, wasAtEnd: boolean): Promise<void> {
    const { feed } = this;
    const { progress, scholarship, questionTypes, items, hasMore } = page;
    if (progress.hasFinishAll) feed.plan.openReviewFinishPage(progress, scholarship);
    if (!(feed.currentItem instanceof PlanFinishData)) feed.currentRound = progress.roundsCnt;
    // Who goes on before the words have come is in their round already.
    if (this.countedRound !== progress.roundsCnt) {
      this.countedRound = progress.roundsCnt;
      const { hasReviewCnt: count1, perRoundCnt: count2 } = progress;
      feed.wordCounter.updateCount({ count1, count2 });
    }
    if (questionTypes.length > 0) feed.onQuestionTypes(questionTypes);
    this.isFirst = false;
    if (items.length === 0) {
      // Only after the last answer there is an end.
      feed.showStatus(wasAtEnd ? "emptyData" : "loading");
      if (!wasAtEnd && !feed.currentItem) await this.loadReview();
      return;
    }
    const words = this.reviewHasMore ? this.withoutLastBatch(items) : items;
    this.reviewHasMore = hasMore;
    feed.addDataAndPreload(words);
    feed.showStatus("success");
    if (words.length === 0) await this.loadReview();
  }

  private withoutLastBatch(items: VideoFeed[]): VideoFeed[] {
    const known = new Set(this.lastReviewBatch.map(({ wordItem }) => wordItem?.vocabulary));
    this.lastReviewBatch = items.filter(({ wordItem }) => !known.has(wordItem?.vocabulary));
    return this.lastReviewBatch;
  }

  private async loadMistakes(): Promise<void> {
    const { feed, isFirst: firstRequest, requestId, starts } = this;
    const word = firstRequest ? this.wrongWord : undefined;
    await postKeptAnswers();
    const request = { bookId: feed.bookId, firstRequest, word, requestId };
    const items = await getReviewWrongWords(request);
    if (starts !== this.starts) return;
    if (typeof items === "string") {
      feed.showStatus("error");
      return;
    }
    this.isFirst = false;
    this.requestId = crypto.randomUUID();
    feed.addDataAndPreload(items);
    feed.showStatus("success");
  }
}
