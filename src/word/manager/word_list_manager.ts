import type { PageStatus } from "@/common/util/page_status";
import type { Subtitle } from "@/course/model/subtitle";
import type { SpringWidget } from "@/main/component/spring_widget";
import type { FeedPlayer } from "@/main/manager/feed_players";
import { VideoFeed } from "@/main/model/video_feed";
import { WordLearningRecord } from "@/mine/model/word_learning_record";
import { ViewKey } from "@/toolkit/state";
import { VideoStatusManager } from "@/word/manager/video_status_manager";
import type { PlanFinishData } from "@/word/model/plan_finish_data";
import type { WordItem } from "@/word/model/word_card";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import type { WrongWordsReview } from "@/word/model/word_review";
import { LearnType, type MistakesButton, type WordFeed } from "@/word/util/word_answer_services";
import { getTagId, tagToEnglishMap } from "@/word/util/word_books";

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
  /** Is at a page at once. */
  jumpTo(index: number): void;
}

/** The two numbers of a count bar. */
export interface FeedCounter {
  readonly count1: number;
  readonly count2: number;
  /** A number that is absent stays; `refreshUI` false leaves the bar as it is. */
  updateCount(counts: { count1?: number; count2?: number; refreshUI?: boolean }): void;
}

/** The list whose words a feed shows in place of a book's. */
export interface WordListSource {
  readonly items: VideoFeed[];
  currentIndex: number;
  refresh(options: { successCallback: () => void }): void;
}

interface WordListOptions {
  learnType?: LearnType;
  wordCounter: FeedCounter;
  /** Where the streak badge and the mistakes button are, when they are on screen. */
  greatCounterKey?: { readonly state: WordFeed["streakBadge"] };
  mistakesNotebookButtonKey?: { readonly state: MistakesButton | undefined };
  /** What every card that comes is asked by; 0 leaves that to the card. */
  questionType?: number;
  /** The word that a mistakes review begins with. */
  wrongWord?: string;
  makePlayer?: (item: VideoFeed) => FeedPlayer;
}

type CardOfPlan = { enterFrom?: string };

/** The engine of one word feed: its items, its place in them, its paging. */
export abstract class WordListManager extends VideoStatusManager implements WordFeed {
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
  /** The film on screen waits for its data, or is gone. */
  isBuffering = false;
  isFailed = false;
  /** 2 while a plan's card stands alone, 1 when the plan is made without asking. */
  planCardMode = 2;
  readonly studyPlanItem = VideoFeed.studyPlan();
  /** Set by the page of a word list, whose words the feed then shows. */
  wordRecordListManager: WordListSource | undefined;

  /** The cards that are mounted. */
  readonly cells = new Map<VideoFeed, FeedCell>();
  pager: FeedPager | undefined;
  /** The heart over the pager, which a double tap starts. */
  readonly springKey = new ViewKey<SpringWidget>();
  /** Told when the bars around the feed have to be drawn again, not the pages. */
  onLayoutChanged = (): void => {};
  /** Told once, when the first page of a review has come. */
  onUpdateReviewPage = (): void => {};

  readonly learnType: LearnType;
  readonly wordCounter: FeedCounter;

  constructor(
    readonly tag: string,
    protected readonly options: WordListOptions,
  ) {
    super();
    this.learnType = options.learnType ?? LearnType.learning;
    this.wordCounter = options.wordCounter;
  }

  /** The item on screen, unless that is the plan's card. */
  get currentVideo(): VideoFeed | undefined {
    const item = this.data[this.currentIndex];
    return item?.isStudyPlan ? undefined : item;
  }

  get currentWord(): WordItem | undefined {
    return this.currentVideo?.wordItem;
  }

  get isVideoShow(): boolean {
    return this.currentWord?.showVideo ?? false;
  }

  get tagId(): number {
    return getTagId(this.tag);
  }

  /** The book as analytics name it. */
  get tagEnglish(): string {
    return tagToEnglishMap.get(this.tag) ?? "video";
  }

  get streakBadge(): WordFeed["streakBadge"] {
    return this.options.greatCounterKey?.state;
  }

  get mistakesButton(): MistakesButton | undefined {
    return this.options.mistakesNotebookButtonKey?.state;
  }

  /** Whether the learner may swipe. */
  abstract get pageScrollable(): boolean;
  /** Writes a log line and draws the pager again; `pageScrollable` is worked out. */
  abstract setPageScrollable(value: boolean): void;

  // Loading

  /** Asks for the next page of words; joins a request that is under way. */
  abstract loadMore(): Promise<void>;
  /** Shows that it loads, and asks anew. */
  abstract reload(): void;
  /** Empties the feed, for another plan or another learner. */
  abstract resetUI(): void;
  /** Makes the first load: the plan's card, a plan made without asking, or words. */
  abstract addPlanCardBeforeLoadDataIfNeeded(): Promise<void>;
  /** Adds words at the end, with the questions that follow from them. */
  abstract addDataAndPreload(items: VideoFeed[]): void;
  /** Takes out what comes after the page on screen, but not a plan's finish page. */
  abstract removePreloadWords(): void;
  /** The word was answered right: takes out its later cards, marks the earlier ones. */
  abstract removeSameWordFromPreloadData(card: WordItem): void;
  /** The word was marked as known, here or elsewhere, or that was taken back. */
  abstract syncIKnowState(card: WordItem, known: boolean): void;
  /** Puts a pushed word behind the page on screen, and turns to it. */
  abstract insertWord(item: VideoFeed): void;

  // What the views report

  /** The pager has come to another page. */
  abstract doOnListIndexChanged(index: number): void;
  abstract scrollToNext(): void;
  /** Opens a page without a motion, as the review does when the type of question changes. */
  abstract jumpToPage(index: number): void;
  /** Asks every card by this type of question. */
  abstract selectQuestionType(type: number): void;
  /** Takes over the words and the place of the review by another type of question. */
  abstract syncReviewData(other: WordListManager): void;
  /** A count that is absent stays. Only the book on screen changes the count bar. */
  abstract updateCount(counts: { count1?: number | undefined; count2?: number | undefined }): void;
  /** Draws the pager anew, from the first page if `toFirstPage`. */
  abstract onUiUpdate(toFirstPage: boolean): void;

  // The film of a card

  /** The item's player; makes one, so only the face with the film asks. */
  abstract playerOf(item: VideoFeed): FeedPlayer | undefined;
  /** Turns the card on screen to its film, and plays it. */
  abstract showVideo(): void;
  /** Turns the card on screen back to its question. */
  abstract hideVideo(): void;

  // Plans and the pages that end them

  /** Saves the plan, with the reminder ("19:00") in the calendar, and begins the feed anew. */
  abstract setStudyPlan(
    dailyCount: number,
    time: string | undefined,
    options?: { autoSetPlan?: boolean; callback?: () => void },
  ): Promise<void>;
  abstract onStudyPlanShow(options?: CardOfPlan): void;
  abstract onStudyPlanLeave(
    options?: CardOfPlan & { modifyPlan?: boolean; savedPlan?: boolean },
  ): void;
  abstract showPlanFinishPage(data: PlanFinishData): void;
  /** Removes the finish page on screen, so that the words go on. */
  abstract removePlanFinishPage(): void;
  abstract showMistakesReviewFinishPage(review: WrongWordsReview): void;
  /** Takes out what is left of a review round that is over. */
  abstract finishCurReviewRound(reply: WordChoiceResponse): void;

  // Analytics

  /** The question on screen is being looked at, or no longer. */
  abstract reportWordEnter(): void;
  abstract reportWordLeave(): void;
  /** The way back from the film was shown ("show") or taken ("click"). */
  abstract reportReturnWord(action: "show" | "click"): void;
  abstract reportVideoOver(): void;
}
