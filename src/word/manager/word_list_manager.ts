import { stopPlayAudio } from "@/common/util/audio_player";
import { homeKey } from "@/common/util/home_key";
import type { PageStatus } from "@/common/util/page_status";
import { preloadByVideoId, preloadVideo } from "@/common/util/video_preload";
import type { Subtitle } from "@/course/model/subtitle";
import { Alog } from "@/packages/zr_alog/alog";
import { afterFrame } from "@/toolkit/frame";
import { ViewKey } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";
import type { SpringWidget } from "@/word/component/spring_widget";
import type { FeedPlayer } from "@/word/manager/feed_players";
import { VideoStatusManager } from "@/word/manager/video_status_manager";
import { wordAnswerService } from "@/word/manager/word_answer_service";
import type { WordCounter } from "@/word/manager/word_counter";
import { WordFeedFilms } from "@/word/manager/word_feed_films";
import { WordFeedLoader } from "@/word/manager/word_feed_loader";
import { WordFeedPlan } from "@/word/manager/word_feed_plan";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import { VideoFeed } from "@/word/model/video_feed";
import type { WordItem } from "@/word/model/word_card";
import { WordLearningRecord } from "@/word/model/word_learning_record";
import type { WordQuestionType } from "@/word/model/word_question_type";
import { resetAfterAnswer, WordAnswer } from "@/word/util/word_answer";
import { LearnType, type MistakesButton, type WordFeed } from "@/word/util/word_answer_types";
import { getTagId, tagToEnglishMap } from "@/word/util/word_books";
import { saveTagLastGid } from "@/word/util/word_cache";

const logTag = "word list manager";
const soundSize = 10_240;

/** A card on screen, as its feed reaches it. */
export interface FeedCell {
  /** Plays the word's pronunciation. */
  playAudio(): void;
  /** Shows a line under the film; none without one. */
  updateSubtitle(line?: Subtitle): void;
  /** Fades the film out, and turns back to the question. */
  fadeHideVideo(): void;
  /** Draws the card again. */
  updateUI(): void;
}

/** The view that pages through a feed. */
export interface FeedPager {
  /** Draws the pages anew, since `data` or what may be swiped has changed. */
  redraw(toFirstPage: boolean): void;
  /** Moves to a page in 300 ms. */
  turnTo(index: number): void;
}

/** The list whose words a feed shows in place of a book's. */
export interface WordListSource {
  readonly items: VideoFeed[];
  currentIndex: number;
  refresh(options: { successCallback: () => void }): void;
}

interface WordListOptions {
  learnType?: LearnType;
  wordCounter: WordCounter;
  /** Where the streak badge and the mistakes button are, when they are on screen. */
  greatCounterKey?: { readonly state: WordFeed["greatCounter"] };
  mistakesNotebookButtonKey?: { readonly state: MistakesButton | undefined };
  /** What every card that comes is asked by; 0 leaves that to the card. */
  questionType?: number;
  /** The word that a mistakes review begins with. */
  wrongWord?: string | undefined;
  makePlayer?: (item: VideoFeed) => FeedPlayer;
}

/** The engine of one word feed: its items, its place in them, its paging. */
export class WordListManager extends VideoStatusManager implements WordFeed {
  /** The pages in their order: cards, and the pages that stand between them. */
  data: VideoFeed[] = [];
  /** The page on screen; `data.length` is the trailing one, which shows `pageStatus`. */
  currentIndex = 0;
  pageStatus: PageStatus = "loading";
  learningRecord = new WordLearningRecord();
  /** The round of the review, or how often the plan was met. */
  currentRound = 0;
  /** How the card on screen was reached; the type of the next play's report. */
  slideDirection = "next";
  /** 2 while a plan's card stands alone, 1 when the plan is made without asking. */
  planCardMode = 2;
  readonly studyPlanItem = VideoFeed.studyPlan();

  /** The cards that are mounted. */
  readonly cells = new Map<VideoFeed, FeedCell>();
  pager: FeedPager | undefined;
  /** The heart over the pager, which a double tap starts. */
  readonly springKey = new ViewKey<SpringWidget>();
  /** Told when the bars around the feed have to be drawn again, not the pages. */
  onLayoutChanged = (): void => {};
  /** Told by which types of question the words can be reviewed. */
  onQuestionTypes = (_types: readonly WordQuestionType[]): void => {};

  readonly learnType: LearnType;
  readonly wordCounter: WordCounter;
  readonly loader: WordFeedLoader;
  readonly films: WordFeedFilms;
  readonly plan = new WordFeedPlan(this);

  private wordList: WordListSource | undefined;
  /** The learner has seen that the book is at its end. */
  private isEndShown = false;
  private atCard: (() => void) | undefined;

  constructor(
    readonly tag: string,
    protected readonly options: WordListOptions,
  ) {
    super();
    this.learnType = options.learnType ?? LearnType.learning;
    this.wordCounter = options.wordCounter;
    this.films = new WordFeedFilms(this, (item, onNew) =>
      this.openPlayer(item, onNew, options.makePlayer),
    );
    this.loader = new WordFeedLoader(this, options.wrongWord);
  }

  /** Set by the page of a word list, whose words the feed then shows. */
  get wordRecordListManager(): WordListSource | undefined {
    return this.wordList;
  }

  set wordRecordListManager(source: WordListSource | undefined) {
    this.wordList = source;
    if (source) this.data = source.items;
  }

  /** What is on screen, be it a card or not. */
  get currentItem(): VideoFeed | undefined {
    return this.data[this.currentIndex];
  }

  /** The item on screen, unless that is the plan's card. */
  get currentVideo(): VideoFeed | undefined {
    const item = this.currentItem;
    return item?.isStudyPlan ? undefined : item;
  }

  get currentWord(): WordItem | undefined {
    return this.currentVideo?.wordItem;
  }

  get currentCell(): FeedCell | undefined {
    const item = this.currentVideo;
    return item && this.cells.get(item);
  }

  get isVideoShow(): boolean {
    return this.currentWord?.showVideo ?? false;
  }

  get bookId(): number {
    return getTagId(this.tag);
  }

  /** The book as analytics name it. */
  get tagEnglish(): string {
    return tagToEnglishMap.get(this.tag) ?? "video";
  }

  /** The kind of learning as analytics name it. */
  get learnTypeName(): string {
    return ["study", "review"][this.learnType] ?? "Incorrection_book";
  }

  private get isLearning(): boolean {
    return this.learnType === LearnType.learning;
  }

  get greatCounter(): WordFeed["greatCounter"] {
    return this.options.greatCounterKey?.state;
  }

  get mistakesButton(): MistakesButton | undefined {
    return this.options.mistakesNotebookButtonKey?.state;
  }

  /** Whether the learner may swipe. */
  get pageScrollable(): boolean {
    const item = this.currentItem;
    if (!item) return !this.isEndShown || this.pageStatus !== "emptyData";
    // The button of a book that is learnt leaves its page in place.
    if (item instanceof PlanFinishData) return this.isLearning && !!item.hasFinishAll;
    return !item.wordItem?.answering;
  }

  /** How many pages there are to turn to. */
  get pageCount(): number {
    const { data, planCardMode, studyPlanItem, wordList } = this;
    // Words come once there is a plan.
    if (planCardMode === 2 && data.includes(studyPlanItem)) {
      return data.filter(({ wordItem }) => wordItem?.fromPush).length + 1;
    }
    return data.length + (wordList ? 0 : 1);
  }

  get isAtLastPage(): boolean {
    return this.currentIndex + 1 >= this.pageCount;
  }

  /** Draws the pages and the bars around them again. */
  redraw(): void {
    this.onUiUpdate(false);
    this.onLayoutChanged();
  }

  // Loading

  /** Asks for the next page of words; joins a request that is under way. */
  loadMore(): Promise<void> {
    return this.loader.loadPage();
  }

  /** Shows that it loads, and asks anew. */
  reload(): void {
    this.showStatus("loading");
    void this.loadMore();
    void Alog.info(logTag, "reload");
  }

  /** Empties the feed, for another plan or another learner. */
  resetUI(): void {
    this.films.reportWordLeave();
    this.slideDirection = "next";
    this.data = [];
    this.atCard = undefined;
    this.loader.startOver();
    this.currentIndex = 0;
    this.pageStatus = "loading";
    this.films.enter();
    this.onUiUpdate(true);
    this.onLayoutChanged();
    void Alog.info(logTag, "resetUI");
    // Nothing else tells a feed on screen to begin.
    if (this.listShown) void this.loadMore();
  }

  showStatus(status: PageStatus): void {
    this.pageStatus = status;
    if (status === "success") this.retries.reset();
    this.redraw();
    this.watchEnd();
  }

  /** Adds words at the end, with the questions that follow from them. */
  addDataAndPreload(items: VideoFeed[]): void {
    if (this.wordList) return;
    const copies = items
      .filter(({ wordItem }) => wordItem?.question === "2")
      .map((item) => item.copyAQuestion());
    this.data.push(...items, ...copies);
    for (const { wordItem } of [...items, ...copies]) {
      if (wordItem) wordItem.selectedQuestionType = this.options.questionType ?? 0;
    }
    this.loader.noteOffset(items);
    this.preloadNextWords();
  }

  private preloadNextWords(): void {
    const next = this.data.slice(this.currentIndex, this.currentIndex + 6);
    for (const { wordItem } of next) {
      preloadByVideoId(wordItem?.audioId, { preloadSize: soundSize });
    }
    for (const { videoId } of next.slice(0, 3)) void preloadVideo(videoId);
  }

  /** Takes out what comes after the page on screen, but not a plan's finish page. */
  removePreloadWords(): void {
    if (!this.wordList) this.removeNext((item) => !(item instanceof PlanFinishData));
  }

  /** Takes out of what comes after the page on screen. */
  removeNext(isGone: (item: VideoFeed) => boolean): void {
    const next = this.currentIndex + 1;
    const kept = this.data.slice(next).filter((item) => !isGone(item));
    // A word list shares its items.
    this.data.splice(next, Infinity, ...kept);
    this.onUiUpdate(false);
  }

  /** The word was answered right: takes out its later cards, marks the earlier ones. */
  removeSameWordFromPreloadData(card: WordItem): void {
    if (!card.vocabulary) return;
    this.loader.leaveOut(card);
    this.removeNext(({ wordItem }) => card.isSameAs(wordItem));
    for (const each of this.cardsOf(card)) {
      each.selectedOption = each.answer;
      each.learned = true;
    }
  }

  /** The word was marked as known, here or elsewhere, or that was taken back. */
  syncIKnowState(card: WordItem, known: boolean): void {
    if (!card.vocabulary) return;
    if (known) {
      this.loader.leaveOut(card);
      if (this.isLearning && homeKey.context?.navigator.canPop) this.markOwnCard(card);
      this.removeNext(({ wordItem }) => card.isSameAs(wordItem));
    } else {
      this.loader.takeBack(card);
      if (this.pageStatus === "emptyData") this.reload();
    }
    for (const each of this.cardsOf(card)) {
      each.iKnow = known;
      each.learned = known;
    }
  }

  /** A mark that was made on another page is posted for this book, too. */
  private markOwnCard(card: WordItem): void {
    const next = this.data.slice(this.currentIndex);
    const own = next.find(({ wordItem }) => card.isSameAs(wordItem) && !wordItem?.iKnow)?.wordItem;
    if (own) new WordAnswer(own, this, wordAnswerService).markAsIKnowOrNot(true);
  }

  private cardsOf(card: WordItem): WordItem[] {
    return this.data.flatMap(({ wordItem }) =>
      wordItem && card.isSameAs(wordItem) ? wordItem : [],
    );
  }

  /** Puts a page where the learner comes next: behind a card, but in place of the trailing page. */
  put(item: VideoFeed, index = Math.min(this.currentIndex + 1, this.data.length)): void {
    const isOnScreen = index === this.currentIndex;
    if (isOnScreen) this.leavePage();
    this.data.splice(index, 0, item);
    if (isOnScreen) this.enterPage();
    this.redraw();
  }

  /** Puts a pushed word behind the page on screen, and turns to it. */
  insertWord(item: VideoFeed): void {
    this.slideDirection = "push";
    this.put(item);
    if (item !== this.currentItem) afterFrame(() => this.scrollToNext());
  }

  // What the views report

  /** The pager has come to another page. */
  doOnListIndexChanged(index: number): void {
    if (index === this.currentIndex) return;
    const isNext = index > this.currentIndex;
    this.slideDirection = isNext ? "next" : "prev";
    if (isNext) this.preloadNextWords();
    this.leavePage();
    this.currentIndex = index;
    if (this.wordList) this.wordList.currentIndex = index;
    this.enterPage();
    this.onLayoutChanged();
    this.isEndShown = false;
    this.watchEnd();
  }

  /** The page on screen is about to leave it. */
  leavePage(): void {
    const { currentItem, currentWord } = this;
    if (!currentWord?.alwaysShowVideo) this.hideVideo();
    if (currentItem?.isStudyPlan) this.plan.reportLeave();
    if (this.listShown) stopPlayAudio();
    this.films.reportWordLeave();
    if (currentWord?.answering) resetAfterAnswer(currentWord);
  }

  /** Another page is on screen. */
  enterPage(): void {
    this.films.enter();
    if (this.currentWord?.alwaysShowVideo) this.showVideo();
    if (this.listShown) this.greet();
    this.loadAhead();
    this.savePlace();
  }

  private greet(): void {
    if (this.currentItem?.isStudyPlan) this.plan.reportShow();
    if (!this.isVideoShow) {
      this.films.reportWordEnter();
      this.currentCell?.playAudio();
    }
    this.runAtCard();
  }

  /** Runs `action` as soon as the feed shows a card. */
  whenCardShown(action: () => void): void {
    this.atCard = action;
    this.runAtCard();
  }

  private runAtCard(): void {
    const { atCard } = this;
    if (!atCard || !this.listShown || !this.currentWord) return;
    this.atCard = undefined;
    atCard();
  }

  private loadAhead(): void {
    if (this.currentIndex < this.data.length - 2) return;
    if (this.wordList) {
      this.wordList.refresh({ successCallback: () => this.onUiUpdate(false) });
    } else if (this.slideDirection === "next") {
      void this.loadMore();
    }
  }

  /** The book goes on with the card on screen after a restart. */
  savePlace(): void {
    const { currentVideo: item, currentWord: card } = this;
    if (!item || !card || item.isCopy || card.fromPush) return;
    if (this.wordList || !this.isLearning || this.slideDirection !== "next") return;
    const place = card.offset ?? card.gid;
    if (place !== undefined) void saveTagLastGid(this.tag, place);
  }

  /** Who has come to the end of a book stays there. */
  private watchEnd(): void {
    const isAtEnd = () =>
      this.isLearning && this.pageStatus === "emptyData" && this.currentIndex === this.data.length;
    if (!isAtEnd()) return;
    Timer.once(300, () => {
      if (!isAtEnd()) return;
      this.isEndShown = true;
      void Alog.info(logTag, "set page scrollable:false");
      this.onUiUpdate(false);
    });
  }

  override doOnListShowEvent(visible: boolean): void {
    if (visible === this.listShown) return;
    super.doOnListShowEvent(visible);
    if (visible) {
      this.greet();
      void this.plan.restoreFinishPage();
      if (this.data.length === 0 && this.pageStatus !== "emptyData") void this.begin();
      return;
    }
    stopPlayAudio();
    this.films.reportWordLeave();
    if (this.currentItem?.isStudyPlan) this.plan.reportLeave();
  }

  private async begin(): Promise<void> {
    await this.loadMore();
    await this.plan.offerReminder();
  }

  scrollToNext(): void {
    if (!this.isAtLastPage) this.pager?.turnTo(this.currentIndex + 1);
  }

  /** Takes over the words and the place of the review by another type of question. */
  syncReviewData(other: WordListManager): void {
    this.data = [];
    this.currentIndex = other.currentIndex;
    this.addQuestions(other.data);
    this.loader.follow(other.loader);
  }

  /** Adds words of a review by another type of question. */
  addQuestions(items: VideoFeed[]): void {
    const questions = items.flatMap((item) => {
      if (!item.wordItem) return [];
      const { learned, iKnow } = item.wordItem;
      const copy = item.copyAQuestion();
      if (copy.wordItem) Object.assign(copy.wordItem, { learned, iKnow });
      return copy;
    });
    this.addDataAndPreload(questions);
  }

  updateCurrentPage(): void {
    this.currentCell?.updateUI();
  }

  /** Draws the pager anew, from the first page if `toFirstPage`. */
  onUiUpdate(toFirstPage: boolean): void {
    this.pager?.redraw(toFirstPage);
    this.runAtCard();
  }

  // The film of a card

  /** Turns the card on screen to its film, and plays it. */
  showVideo(): void {
    const { currentWord } = this;
    if (!currentWord) return;
    currentWord.showVideo = true;
    this.paused = !this.listShown;
    this.films.enter();
    this.playOrPause();
    this.onLayoutChanged();
    this.films.reportWordLeave();
  }

  /** Turns the card on screen back to its question. */
  hideVideo(): void {
    const { currentWord } = this;
    if (!currentWord?.showVideo) return;
    currentWord.showVideo = false;
    this.updateCurrentPage();
    this.onLayoutChanged();
    this.films.rewind();
  }
}
