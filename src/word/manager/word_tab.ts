import type { WordListManager } from "@/word/manager/word_list_manager";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordTab } from "@/word/util/word_answer_types";

/** Where a book was chosen, as analytics name it. */
type Origin = { enterFrom?: string };

/** The tab of the word books, as the rest of the app reaches it. */
export interface MountedWordTab extends WordTab {
  /** The book shown last; empty before there are any. */
  readonly currentTag: string;
  /** The English name of what is on screen; "video" for the short videos. */
  readonly tagEnglish: string;
  /** The feed of the book shown last. */
  readonly currentWordManager: WordListManager;
  getWordManagerByBook(book: string): WordListManager | undefined;
  /** The service has said that there is a plan for no book. */
  readonly lacksPlan: boolean;
  /** A book with an unfinished plan, the one shown last before others. */
  readonly recentUnfinishedTag: string;
  /** A book with words to review; null when the service cannot tell. */
  getRecentToReviewTag(): Promise<string | null | undefined>;
  /** Answers whether a book's learning record is there, after it has been fetched if need be. */
  loadRecord(book: string): Promise<boolean>;
  /** Fetches the learning records anew. */
  updateWordCounter(): Promise<boolean>;
  jumpToTag(tag: string, options?: Origin): void;
  jumpToRecentWordTag(options?: Origin): void;
  /** Plays `wordTab.pushed`. */
  playPushed(): void;
  /** These are no longer liked. */
  syncCancelUpvoteState(items: VideoFeed[]): void;
  /** The tab may have come on screen or left it. */
  doOnListShowEvent(visible: boolean): void;
  /** Frees the players of what is not on screen. */
  clearVideoCacheExceptCurrent(): void;
}

interface WordTabPlace {
  /** Set by the tab's page while it is mounted. */
  current: MountedWordTab | undefined;
  /** What a notification has brought, until the tab can play it. */
  pushed?: VideoFeed | undefined;
}

export const wordTab: WordTabPlace = { current: undefined };
