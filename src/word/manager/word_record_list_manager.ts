import { QZToast } from "@/common/component/toast";
import { onQZEvent } from "@/common/util/applog";
import { watchLearner } from "@/common/util/learner";
import type { PageStatus } from "@/common/util/page_status";
import { Stream } from "@/toolkit/stream";
import { settleAnswers } from "@/word/manager/word_answer_service";
import type { WordListSource } from "@/word/manager/word_list_manager";
import { wordTab } from "@/word/manager/word_tab";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordItem } from "@/word/model/word_card";
import { choices } from "@/word/util/word_answer";
import { getTagById } from "@/word/util/word_books";
import { postWordAnswer } from "@/word/util/word_http_utils";
import {
  getWordRecordList,
  getWrongWordsList,
  missingCards,
  WordListType,
} from "@/word/util/word_record_http_utils";

const requestInterval = 1000;
const retryTimes = 3;
const fewRows = 15;

/** Words that are no longer marked as mastered. */
export const revertedWords = new Stream<VideoFeed>();

interface ListPage<T> {
  items: readonly T[];
  hasMore: boolean;
  /** By how many places the next page lies further on. */
  count: number;
}

interface RefreshOptions {
  /** Begins anew. */
  clear?: boolean;
  successCallback?: () => void;
}

/** Words of a book that come page by page. */
abstract class PagedWords<T> {
  readonly items: T[] = [];
  status: PageStatus = "loading";
  isRequesting = false;
  /** Draws the list again. */
  onChanged = (): void => {};
  /** Told how the first page has ended. */
  onFirstLoadDone = (): void => {};

  protected offset = 0;
  protected isFirstLoad = true;
  private hasMore = true;
  private lastRequestTime = 0;
  /** The request whose reply counts. */
  private request = 0;
  private callbacks: (() => void)[] = [];

  constructor(public bookId: number) {}

  /** Asks until there is an answer, or until `mayGoOn` says no; once without it. */
  protected abstract fetchPage(mayGoOn?: () => boolean): Promise<ListPage<T> | string>;

  protected reset(): void {
    this.items.length = 0;
    this.offset = 0;
    this.isFirstLoad = true;
    this.hasMore = true;
  }

  /** Whether somebody who nears the end of the list should get more. */
  needRequestMore(): boolean {
    const isLate = performance.now() - this.lastRequestTime > requestInterval;
    return !this.isRequesting && isLate && this.hasMore;
  }

  /** Loads the next page. There is one request at a time, and a later call waits for it, too. */
  async refresh({ clear = false, successCallback }: RefreshOptions = {}): Promise<void> {
    if (successCallback) this.callbacks.push(successCallback);
    if (this.isRequesting && !clear) return;
    if (clear) this.reset();
    const request = ++this.request;
    const isHere = watchLearner();
    // Only the first page has a view that says so when it fails.
    const mayGoOn = this.isFirstLoad ? undefined : () => isHere() && request === this.request;
    this.isRequesting = true;
    if (this.isFirstLoad) this.status = "loading";
    this.onChanged();
    let page: ListPage<T> | string = missingCards;
    for (let tries = 0; tries <= retryTimes && page === missingCards; tries++) {
      this.lastRequestTime = performance.now();
      page = await this.fetchPage(mayGoOn);
      if (request !== this.request) return;
    }
    this.isRequesting = false;
    const callbacks = this.callbacks.splice(0);
    if (typeof page === "string") this.endFirstLoad("error");
    else this.take(page);
    this.onChanged();
    if (typeof page !== "string") for (const callback of callbacks) callback();
  }

  protected take({ items, hasMore, count }: ListPage<T>): void {
    this.endFirstLoad("success");
    this.isFirstLoad = false;
    this.hasMore = hasMore;
    this.offset += count;
    this.items.push(...items);
  }

  protected endFirstLoad(status: PageStatus): void {
    if (!this.isFirstLoad) return;
    this.status = status;
    this.onFirstLoadDone();
  }
}

/** One of a book's four lists. Its rows are also the cards of a feed. */
export class WordRecordListManager extends PagedWords<VideoFeed> implements WordListSource {
  currentIndex = 0;
  /** Put at the end by hand; the service will send them as well. */
  private readonly added: VideoFeed[] = [];
  private readonly reverting = new Set<VideoFeed>();
  /** By their rows: whoever tries again sends the same request, which may have got through. */
  private readonly revertIds = new WeakMap<VideoFeed, string>();

  constructor(
    readonly listType: WordListType,
    bookId: number,
  ) {
    super(bookId);
  }

  protected override reset(): void {
    super.reset();
    this.added.length = 0;
  }

  protected async fetchPage(mayGoOn?: () => boolean): Promise<ListPage<VideoFeed> | string> {
    const { bookId, listType: type, offset } = this;
    const page = await getWordRecordList({ bookId, type, offset, mayGoOn });
    if (typeof page === "string") return page;
    return { ...page, count: page.itemCount };
  }

  protected override take(page: ListPage<VideoFeed>): void {
    const early = this.isFirstLoad ? this.items.splice(0) : [];
    super.take({ ...page, items: page.items.filter((item) => !this.wasAdded(item)) });
    this.items.push(...early);
  }

  private wasAdded({ wordItem }: VideoFeed): boolean {
    const index = this.added.findLastIndex(
      (each) => each.wordItem?.vocabulary === wordItem?.vocabulary,
    );
    if (index >= 0) this.added.splice(index, 1);
    return index >= 0;
  }

  add(row: VideoFeed): void {
    // A list that nobody has asked for yet gets it from the service.
    if (this.isFirstLoad && !this.isRequesting) return;
    this.items.push(row);
    this.added.push(row);
    this.onChanged();
  }

  /** Takes back that the learner has marked a word as mastered. */
  async revertKnownWord(row: VideoFeed): Promise<void> {
    const card = row.wordItem;
    if (!card || this.reverting.has(row)) return;
    this.reverting.add(row);
    onQZEvent("revoke", { extMap: { enter_from: "word_list" } });
    const isHere = watchLearner();
    const { bookId } = this;
    const id = this.revertIds.get(row) ?? crypto.randomUUID();
    this.revertIds.set(row, id);
    const answer = {
      choice: choices.unknown,
      bookId,
      word: card.dailyWord ? card.dailyWord.id : card.vocabulary,
      gid: card.gid,
      learnType: 0,
      exerciseType: 0,
      scene: 0,
      manualExercise: 0,
      watchedVideo: false,
      autoWatchVideo: false,
    };
    // Else the mark that this takes back may come after it.
    await settleAnswers();
    if (!isHere()) return;
    const reply = await postWordAnswer(answer, id);
    this.reverting.delete(row);
    if (!isHere()) return;
    if (typeof reply === "string") {
      QZToast.showToast("网络异常，请重试");
      return;
    }
    const index = this.items.indexOf(row);
    if (index >= 0) {
      this.items.splice(index, 1);
      this.offset--;
      this.onChanged();
    }
    if (bookId === this.bookId) revertedWords.add(row);
    const tab = wordTab.current;
    tab?.syncIKnowState(card, false);
    const record = tab?.getWordManagerByBook(getTagById(bookId))?.learningRecord;
    if (record?.hasKnownCnt) record.hasKnownCnt--;
    if (this.items.length < fewRows && this.needRequestMore()) void this.refresh();
  }
}

/** How the mistakes notebook is sorted, as the service numbers it. */
export enum MistakesOrder {
  recommend,
  times,
}

/** The words of a book that the learner got wrong. */
export class MistakesWordListManager extends PagedWords<WordItem> {
  constructor(
    readonly type: MistakesOrder,
    bookId: number,
  ) {
    super(bookId);
  }

  protected async fetchPage(mayGoOn?: () => boolean): Promise<ListPage<WordItem> | string> {
    const { type, bookId, offset, isFirstLoad: firstRequest } = this;
    const page = await getWrongWordsList({ bookId, type, offset, firstRequest, mayGoOn });
    if (typeof page === "string") return page;
    return { ...page, items: page.cards };
  }

  protected override take(page: ListPage<WordItem>): void {
    // The next request is a first one again.
    if (this.isFirstLoad && page.count === 0) this.endFirstLoad("emptyData");
    else super.take(page);
  }
}
