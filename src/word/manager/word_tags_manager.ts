/*
 * Runs the word tab by keeping one feed for each book beside the shared video feed and telling the
 * one on screen when it is shown or hidden. Loaded tags pass through a queue into `takeTags`,
 * which makes the feeds, settles the page, restores the last card and only then publishes the
 * list. `page` is what is on screen, while `book` outlasts a visit to the videos, so plans,
 * reviews and saving still have a book to work on. A change of page has to go hide, `setPage`,
 * show, because the feed and the names in reports are derived from `page` and `book`.
 */
import { QZToast } from "@/common/component/toast";
import { onQZEvent } from "@/common/util/applog";
import { watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import type { PageStatus } from "@/common/util/page_status";
import { openPage } from "@/common/util/push_page_route";
import { Retries } from "@/common/util/retries";
import { currentWordTag } from "@/common/util/upper_services";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { afterFrame } from "@/toolkit/frame";
import { Live } from "@/toolkit/live";
import type { Pager } from "@/toolkit/pager";
import { ViewKey } from "@/toolkit/state";
import { elapsedSince } from "@/toolkit/timer";
import type { GreatCounterWidget } from "@/word/component/great_counter_widget";
import type { MistakesNotebookButton } from "@/word/component/mistakes_notebook_button";
import { FeedPlayers } from "@/word/manager/feed_players";
import { VideoListManager } from "@/word/manager/video_list_manager";
import type { VideoStatusManager } from "@/word/manager/video_status_manager";
import { WordCounter } from "@/word/manager/word_counter";
import { WordListManager } from "@/word/manager/word_list_manager";
import { type MountedWordTab, wordTab } from "@/word/manager/word_tab";
import { getLearningRecords, giveRecord, WordTabRecords } from "@/word/manager/word_tab_records";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordItem } from "@/word/model/word_card";
import { WordLearningRecord } from "@/word/model/word_learning_record";
import { getTagId, videoTag } from "@/word/util/word_books";
import { loadLastCard, resortTags, saveLastCard, saveLastTag } from "@/word/util/word_cache";
import { getWordTags } from "@/word/util/word_http_utils";
import { getLearningRecord, LearningRecordType } from "@/word/util/word_record_http_utils";

/** The books of the word tab: their feeds, and which of them the learner has before her. */
export class WordTagsManager implements MountedWordTab {
  /** The names of the pages: the short videos, and the books. */
  readonly tags = new Live<readonly string[]>([]);
  /** How far `tags` have come. */
  readonly status = new Live<PageStatus>("loading");
  readonly retries = new Retries();
  /** The tag that is lit up; a swipe changes it on its way. */
  readonly selectedTag = new Live("");
  /** Tells that the bars over the feeds have to be drawn again. */
  readonly layout = new Live<void>(undefined);
  readonly pager = new ViewKey<Pager>();
  readonly greatCounterKey = new ViewKey<GreatCounterWidget>();
  readonly mistakesButtonKey = new ViewKey<MistakesNotebookButton>();
  /** Where the learner has come from, for the next report. */
  source: string | undefined = "feed";

  /** By their books; those of the former books stay. */
  private readonly feeds = new Map<string, WordListManager>();
  /**
   * Completed by `takeTags` once a list of tags is in place; `records` holds its promise.
   */
  private readonly tagsLoaded = new Completer();
  /**
   * Shares the map itself, so feeds that are added later are seen there too.
   */
  private readonly records = new WordTabRecords(this.feeds, this.tagsLoaded.promise);
  /** The page on screen, and the book that was there last. */
  private page = "";
  private book = "";
  /**
   * Numbers the loads, so that only the latest one may settle `status`.
   */
  private loads = 0;
  /**
   * The tail of a queue: `takeTags` awaits halfway, and two lists taken at once would mix their
   * pages.
   */
  private taking = Promise.resolve();
  /**
   * `isInFront` is what the tab was told last; `isFeedShown` is what the feed was told. They
   * differ until the tags are there and in the middle of a change of page.
   */
  private isInFront = false;
  private isFeedShown = false;
  private enterTime: number | undefined;
  private isOpeningReview = false;

  start(): void {
    void this.loadTags();
    void this.records.catchUp();
  }

  /** The phone has got a connection. */
  resumeLoading(): void {
    // A load that is still under way is started anew as well; the older one then no longer sets
    // the status.
    if (this.status.value !== "success") void this.loadTags();
    void this.records.catchUp();
    for (const feed of [VideoListManager.instance, ...this.feeds.values()]) {
      if (feed.pageStatus === "error") feed.reload();
    }
  }

  /** Somebody has signed in or out: nothing that is here is hers. */
  async changeLearner(): Promise<void> {
    // Hidden before anything is reset, so that the visit is closed and reported under the page it
    // belonged to.
    this.showFeed(false);
    this.mistakesButton?.startOver();
    this.greatCounterKey.state?.startOver();
    VideoListManager.instance.startOver();
    for (const feed of this.feeds.values()) {
      // An empty record takes the place of the former learner's until `catchUp` brings new ones.
      giveRecord(feed, new WordLearningRecord());
      feed.loader.forgetAnswers();
      feed.resetUI();
    }
    this.showFeed(this.isInFront);
    // She has an order of her own.
    void this.loadTags();
    await this.records.catchUp();
  }

  lookAtDay(): void {
    this.records.lookAtDay();
  }

  // The pages

  async loadTags(): Promise<void> {
    const load = ++this.loads;
    this.status.value = "loading";
    const isDone = await getWordTags((tags) => {
      // Only queued here: the status below can turn to "success" before the tags have been taken.
      this.taking = this.taking.then(() => this.takeTags(tags));
    });
    if (load === this.loads) this.status.value = isDone ? "success" : "error";
  }

  private async takeTags(tags: string[]): Promise<void> {
    const first = tags[await resortTags(tags)] ?? "";
    // Compares names and order, as "a,b" against "b,a"; an unchanged list leaves feeds and page
    // alone.
    if (String(tags) === String(this.tags.value)) return;
    const { book: formerBook } = this;
    // Has to be read before `tags` is set below.
    const isStart = this.tags.value.length === 0;
    for (const tag of tags) {
      // The videos have a manager of their own, and a book that is already known keeps its feed
      // with all its cards.
      if (tag === videoTag || this.feeds.has(tag)) continue;
      const feed = this.makeFeed(tag);
      this.feeds.set(tag, feed);
      this.records.giveTo(feed);
    }
    if (!tags.includes(this.page)) {
      // The old page has to be hidden while `page` still names it; at the start this does nothing,
      // as `tags` is empty.
      this.showFeed(false);
      this.setPage(first);
    }
    // Needed apart from the page: with the videos on screen the page can stay although the book
    // behind it is gone.
    if (!tags.includes(this.book)) this.book = first;
    if (this.book !== formerBook) {
      NotificationCenter.instance.postNotificationWithName("updateLearningRecord");
    }
    // Comes before the tags are published. While they are empty `showFeed` does nothing, so the
    // feed is first shown with its card already in place.
    if (isStart) await this.restoreCard();
    this.tags.value = tags;
    this.tagsLoaded.complete();
    // Makes up for a tab that came to the front while there were no tags.
    this.showFeed(this.isInFront);
    this.layout.changed();
    afterFrame(() => this.playPushed());
  }

  private makeFeed(tag: string): WordListManager {
    const { greatCounterKey } = this;
    const feed = new WordListManager(tag, { wordCounter: new WordCounter(), greatCounterKey });
    feed.onLayoutChanged = () => this.layout.changed();
    return feed;
  }

  /**
   * The caller hides the old feed first. `currentWordTag` is set last because `tagEnglish` reads
   * the page and the book.
   */
  private setPage(tag: string): void {
    this.page = tag;
    if (tag !== videoTag) this.book = tag;
    this.selectedTag.value = tag;
    currentWordTag.value = this.tagEnglish;
  }

  /** The learner has chosen the page, or has swiped to it. */
  turnTo(tag: string): void {
    const index = this.tags.value.indexOf(tag);
    // Also ends the round trip when a pager reports a jump that was made from here.
    if (index < 0 || tag === this.page) return;
    this.showFeed(false);
    // Taken before `setPage`, so this is the book being left or, coming from the videos, the one
    // that was there last.
    const { currentWordManager: feed } = this;
    if (!feed.currentWord?.showWordVideoFirst) feed.hideVideo();
    this.setPage(tag);
    const pager = this.pager.state;
    // After a swipe the pager is already there; after a choice by name it has to follow.
    if (pager && pager.page !== index) pager.jumpToPage(index);
    this.showFeed(this.isInFront);
    this.layout.changed();
    NotificationCenter.instance.postNotificationWithName("updateLearningRecord");
  }

  jumpToTag(tag: string, { enterFrom = this.source }: { enterFrom?: string | undefined } = {}) {
    // Set before turning, since the report on entering uses it up and puts "feed" back. Without an
    // `enterFrom` the present source stays.
    this.source = enterFrom;
    this.turnTo(tag);
  }

  jumpToRecentWordTag(options?: { enterFrom?: string }): void {
    this.jumpToTag(this.book, options);
  }

  /** Brings the book and the card of the last time. */
  private async restoreCard(): Promise<void> {
    const { currentWordManager: feed } = this;
    const isHere = watchLearner();
    const { record, item } = await loadLastCard();
    // Reading takes time: the card is dropped if the learner has changed meanwhile, if none was
    // saved, or if it belongs to another book.
    if (!isHere() || record?.pkgTitle !== feed.tag) return;
    giveRecord(feed, record);
    if (record.hasFinishAll) feed.showStatus("emptyData");
    else if (item) feed.put(item);
  }

  /** Keeps the pages and the card on screen for the next start. */
  save(): void {
    const { currentWordManager: feed } = this;
    if (!feed.tag) return;
    void saveLastTag(this.tags.value, this.pageIndex);
    // With no current item the last card of the list is kept.
    void saveLastCard(feed.learningRecord, feed.currentItem ?? feed.data.at(-1));
  }

  // What is on screen

  get pageIndex(): number {
    return this.tags.value.indexOf(this.page);
  }

  get currentTag(): string {
    return this.book;
  }

  get tagEnglish(): string {
    return this.page === videoTag ? "video" : this.currentWordManager.tagEnglish;
  }

  get currentWordManager(): WordListManager {
    // Without a book each call makes a new, empty feed that is not kept, so callers need no check
    // but nothing put into it lasts.
    return this.feeds.get(this.book) ?? this.makeFeed("");
  }

  private get feedOnScreen(): VideoStatusManager {
    return this.page === videoTag ? VideoListManager.instance : this.currentWordManager;
  }

  getWordManagerByBook(book: string): WordListManager | undefined {
    return this.feeds.get(book);
  }

  /** Whether a question is on screen, with the counts above it. */
  get showsQuestion(): boolean {
    const { currentWord } = this.currentWordManager;
    return this.page !== videoTag && currentWord !== undefined && !currentWord.showVideo;
  }

  get mistakesButton(): MistakesNotebookButton | undefined {
    return this.mistakesButtonKey.state;
  }

  /** Draws the bars again. */
  refresh(): void {
    this.layout.changed();
  }

  /** The tab has come to the front or left it; a dialog over it counts, too. */
  doOnListShowEvent(visible: boolean): void {
    this.isInFront = visible;
    this.showFeed(visible);
  }

  private showFeed(isShown: boolean): void {
    // Lets only real changes through, so enter and leave reports alternate. Turning a page in
    // front gives a leave for the old one and an enter for the new; behind another tab it gives
    // neither.
    if (this.tags.value.length === 0 || isShown === this.isFeedShown) return;
    this.isFeedShown = isShown;
    this.feedOnScreen.doOnListShowEvent(isShown);
    if (isShown) this.reportEnter();
    else this.reportLeave();
  }

  private reportEnter(): void {
    const { tagEnglish: enter_from, source } = this;
    onQZEvent("enter_channel", { extMap: { enter_from, source } });
    this.enterTime = performance.now();
    this.source = "feed";
  }

  private reportLeave(): void {
    if (this.enterTime === undefined) return;
    // Needs the old page still set, as `tagEnglish` names the page that is being left.
    const stay_time = elapsedSince(this.enterTime);
    const extMap = { enter_from: this.tagEnglish, source: "feed", stay_time };
    onQZEvent("leave_channel", { extMap });
    this.enterTime = undefined;
  }

  clearVideoCacheExceptCurrent(): void {
    FeedPlayers.clear({ keepItem: this.feedOnScreen.currentVideo });
  }

  // What the learner has done elsewhere

  playPushed(): void {
    const { pushed: item } = wordTab;
    // The item stays in `wordTab` until there are tags; `takeTags` then calls again.
    if (!item || this.tags.value.length === 0) return;
    // Cleared before use, so a second call can't play it twice.
    wordTab.pushed = undefined;
    // On the video page even an item with a word is played as a video.
    if (item.wordItem && this.page !== videoTag) {
      this.currentWordManager.insertWord(item);
      return;
    }
    VideoListManager.instance.playVideo(item);
    this.turnTo(videoTag);
  }

  syncIKnowState(card: WordItem, known: boolean): void {
    for (const feed of this.feeds.values()) {
      if (feed.data.length > 0) feed.syncIKnowState(card, known);
    }
  }

  syncCancelUpvoteState(items: VideoFeed[]): void {
    // The same video may lie in several books, so the likes are matched by `gid` across all feeds.
    const ids = new Set(items.map(({ gid }) => gid));
    for (const item of [...this.feeds.values()].flatMap(({ data }) => data)) {
      if (ids.has(item.gid)) item.cancelLike();
    }
  }

  // Plans and reviews

  loadRecord(book: string): Promise<boolean> {
    return this.records.load(book);
  }

  updateWordCounter(): Promise<boolean> {
    return this.records.update();
  }

  get lacksPlan(): boolean {
    const records = [...this.feeds.values()].map(({ learningRecord }) => learningRecord);
    const hasPlan = records.some(({ dailyCount }) => dailyCount > 0);
    // One plan in any book is enough: daily counts of 0 and 20 give false. With only zeros, a
    // record must itself say that it lacks a plan.
    return !hasPlan && records.some(({ lacksPlan }) => lacksPlan);
  }

  get recentUnfinishedTag(): string {
    // The current book comes first and so wins over other unfinished ones; its second place in the
    // list does no harm.
    const books = [this.currentWordManager, ...this.feeds.values()];
    const unfinished = books.find(
      ({ learningRecord }) => learningRecord.dailyCount > 0 && !learningRecord.hasFinishPlan,
    );
    return (unfinished ?? this.currentWordManager).tag;
  }

  async getRecentToReviewTag(): Promise<string | null | undefined> {
    const reply = await getLearningRecords();
    // Null means that the request failed, undefined that no book has words to review.
    if (typeof reply === "string") return null;
    const books = [this.book, ...this.tags.value];
    return books.find((tag) =>
      reply.records.some((record) => record.pkgTitle === tag && hasWordsToReview(record)),
    );
  }

  /** Opens the review of the book that was on screen last. */
  gotoReviewPage({ enterFrom = "feed" } = {}): void {
    onQZEvent("click_review", { extMap: { enter_from: this.tagEnglish } });
    // Each click is reported, but a second one during the request starts nothing.
    if (!this.isOpeningReview) void this.openReview(enterFrom);
  }

  private async openReview(enterFrom: string): Promise<void> {
    const { book: tag } = this;
    const isHere = watchLearner();
    this.isOpeningReview = true;
    const record = getLearningRecord(LearningRecordType.wordBook, { bookId: getTagId(tag) });
    const reply = await QZToast.whileLoading(record, () => this.isInFront);
    // Reset before the checks below, or leaving early would block later clicks.
    this.isOpeningReview = false;
    // The learner may have gone elsewhere.
    if (!this.isInFront || tag !== this.book || !isHere()) return;
    if (typeof reply === "string") QZToast.showToast("网络异常，请重试");
    else if (reply.records.some(hasWordsToReview)) {
      void openPage(pages.WordReviewPage({ tag, enterFrom }));
    } else QZToast.showToast("暂无要复习的单词");
  }
}

function hasWordsToReview({ toReviewCnt, hasKnownCnt, hasLearntCnt }: WordLearningRecord): boolean {
  // With nothing marked for review, 8 known of 10 learnt still counts as work; 10 of 10 does not.
  return toReviewCnt > 0 || hasKnownCnt < hasLearntCnt;
}
