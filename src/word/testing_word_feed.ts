import { expect, onTestFinished } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Preferences } from "@/toolkit/preferences";
import { FeedPlayers } from "@/word/manager/feed_players";
import { wordAnswerService } from "@/word/manager/word_answer_service";
import { WordCounter } from "@/word/manager/word_counter";
import { WordListManager } from "@/word/manager/word_list_manager";
import { type MountedWordTab, wordTab } from "@/word/manager/word_tab";
import { WordTagsManager } from "@/word/manager/word_tags_manager";
import type { VideoFeed } from "@/word/model/video_feed";
import { WordLearningRecord } from "@/word/model/word_learning_record";
import { WordAnswer } from "@/word/util/word_answer";
import { getWordTags } from "@/word/util/word_http_utils";
import { getLearningRecord, LearningRecordType } from "@/word/util/word_record_http_utils";

export const book = "日常生活";

/** Makes the phone as new; its owner is signed in if `isSignedIn`. */
export async function startWords(
  phone: NonNullable<Window["phone"]>,
  { isSignedIn = false } = {},
): Promise<void> {
  await phone.reset();
  const account = UserAccountManager.instance;
  if (!account.loginStatusReady.isCompleted) account.initUserAccount();
  await account.loginStatusReady.promise;
  if (account.isLogin) await account.logout();
  (await Preferences.instance()).clear();
  if (isSignedIn) await account.oneKeyLogin();
  await getWordTags(() => {});
}

/** A feed with a pager that turns at once, on a word tab that knows nothing else. */
export function makeFeed(
  options: Partial<ConstructorParameters<typeof WordListManager>[1]> = {},
): WordListManager {
  const feed = new WordListManager(book, { wordCounter: new WordCounter(), ...options });
  feed.pager = {
    redraw: () => {},
    turnTo: (index) => feed.doOnListIndexChanged(index),
  };
  const tab: Partial<MountedWordTab> = {
    currentTag: book,
    loadRecord: () => updateRecord(feed),
    getWordManagerByBook: (name) => (name === book ? feed : undefined),
    updateWordCounter: () => updateRecord(feed),
    syncIKnowState: () => {},
    refresh: () => {},
  };
  wordTab.current ??= tab as MountedWordTab;
  onTestFinished(() => {
    feed.doOnListShowEvent(false);
    FeedPlayers.clear();
    wordTab.current = undefined;
  });
  return feed;
}

/** The tab as a start of the app makes it, with a pager that turns at once in each feed. */
export async function openTab(): Promise<WordTagsManager> {
  const tab = new WordTagsManager();
  wordTab.current = tab;
  onTestFinished(() => {
    tab.doOnListShowEvent(false);
    wordTab.current = undefined;
  });
  tab.start();
  tab.doOnListShowEvent(true);
  await expect.poll(() => tab.tags.value).toContain(book);
  for (const tag of tab.tags.value) {
    const feed = tab.getWordManagerByBook(tag);
    const turn = (index: number) => feed?.doOnListIndexChanged(index);
    if (feed) feed.pager = { redraw: () => {}, turnTo: turn };
  }
  return tab;
}

/** Gives the feed what the service knows of its book. */
export async function updateRecord(feed: WordListManager): Promise<boolean> {
  const reply = await getLearningRecord(LearningRecordType.all);
  const records = typeof reply === "string" ? [] : reply.records;
  feed.learningRecord =
    records.find(({ pkgTitle }) => pkgTitle === feed.tag) ?? new WordLearningRecord();
  return typeof reply !== "string";
}

export const wordOf = (item: VideoFeed | undefined) => item?.wordItem?.vocabulary;

/** Chooses an option on the card on screen; the right one is the first. */
export function answerCard(feed: WordListManager, index = 0): Promise<boolean> {
  const card = feed.currentWord;
  const option = card?.options.find((each) => each.index === index);
  if (!card || !option) throw new Error("There is no question on screen");
  card.answering = true;
  return new Promise((resolve) => {
    new WordAnswer(card, feed, wordAnswerService).select(option, (finished) => resolve(finished));
  });
}

/** Answers right and pages on, until so many words are learnt or none is left. Tells which. */
export async function learnWords(feed: WordListManager, count = Infinity): Promise<string[]> {
  const words = new Set<string>();
  while (words.size < count && feed.currentWord) {
    if (!feed.currentWord.learned) {
      words.add(wordOf(feed.currentItem) ?? "");
      await answerCard(feed);
    }
    feed.scrollToNext();
    await expect.poll(() => feed.currentItem ?? feed.pageStatus).not.toBe("success");
  }
  return [...words];
}
