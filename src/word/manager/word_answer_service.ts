import {
  hasRecord,
  OfLearner,
  recordedStore,
  type Store,
  watchLearner,
} from "@/common/util/learner";
import { openPage } from "@/common/util/push_page_route";
import { Retries } from "@/common/util/retries";
import { isMeantFor } from "@/common/util/send_until_answered";
import { pages } from "@/pages";
import { wait } from "@/toolkit/timer";
import { wordTab } from "@/word/manager/word_tab";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import {
  isHeldUp,
  nextAnswer,
  type QueuedAnswer,
  queueAnswer,
  readQueue,
  settleAnswer,
} from "@/word/util/answer_queue";
import { scenes } from "@/word/util/word_answer";
import { openPlanFinishPage } from "@/word/util/word_answer_plan";
import {
  LearnType,
  type PostedAnswer,
  type WordAnswerPost,
  type WordAnswerServices,
} from "@/word/util/word_answer_types";
import { getTagById, getTagId } from "@/word/util/word_books";
import { saveTagLastGid } from "@/word/util/word_cache";
import { postWordAnswer } from "@/word/util/word_http_utils";

const longestPause = 60_000;
const patience = 10_000;

/** What `WordAnswer` gets beside its card and its feed. */
export const wordAnswerService: WordAnswerServices = {
  get wordTab() {
    return wordTab.current;
  },
  postWordAnswer: (answer) => void answers.value.post(answer),
  getTagId,
  saveTagLastGid: (tag, gid) => void saveTagLastGid(tag, gid),
  openWordBookPage: (options) => void openPage(pages.WordBookPage(options)),
};

/** Posts what has not reached the service; nobody waits longer than 10 s for that. */
export const postKeptAnswers = (): Promise<unknown> => inTime(answers.value.repeat());

/** As `postKeptAnswers`, but waits for the replies to what is on its way, too. */
export const settleAnswers = (): Promise<unknown> => inTime(answers.value.settle());

const inTime = (replies: Promise<unknown>) => Promise.race([replies, wait(patience)]);

/** The answers of the learner who is here, until the service has replied to them. */
class AnswersOnTheirWay {
  private readonly isHere = watchLearner();
  private readonly store = recordedStore();
  private readonly retries = new Retries(longestPause);
  /** Who hears the replies, by the ids of the answers. */
  private readonly listeners = new Map<string, WordAnswerPost["onReply"]>();
  /** What is sent for the first time, by the ids of the answers; and how long to wait for that. */
  private readonly firstTries = new Map<string, Promise<unknown>>();
  private repeats: Promise<unknown> | undefined;
  /** Something was left behind since the last repeats. */
  private isLeft = false;

  async post({ onReply, ...answer }: WordAnswerPost): Promise<void> {
    const store = await this.store;
    const queued = queueAnswer(store, answer);
    const { id } = queued;
    if (!this.isHere()) return;
    this.listeners.set(id, onReply);
    const firstTry = this.sendFirst(queued, store).finally(() => this.firstTries.delete(id));
    this.firstTries.set(id, inTime(firstTry));
  }

  private async sendFirst(queued: QueuedAnswer, store: Store): Promise<void> {
    const isHeldBack = isHeldUp(queued, readQueue(store));
    const reply = isHeldBack ? "lost" : await this.send(queued, store);
    if (!this.isHere()) return;
    if (reply === "lost") {
      this.isLeft = true;
      void this.repeatLater();
    } else if (this.isLeft) {
      void this.repeat();
    }
    this.tell(queued, reply);
  }

  async settle(): Promise<void> {
    await Promise.all(this.firstTries.values());
    await this.repeat();
  }

  /** Sends again what is left, until one gets lost. */
  repeat(): Promise<unknown> {
    this.repeats ??= this.sendAgain()
      .finally(() => (this.repeats = undefined))
      .then((hasSent) => hasSent && wordTab.current?.updateWordCounter());
    return this.repeats;
  }

  /** Answers whether any got through. */
  private async sendAgain(): Promise<boolean> {
    if (!hasRecord()) return false;
    const store = await this.store;
    const next = () => nextAnswer(readQueue(store), (id) => this.firstTries.has(id));
    let hasSent = false;
    this.isLeft = false;
    for (let queued = next(); queued && this.isHere(); queued = next()) {
      const reply = await this.send(queued, store);
      if (reply === "lost") {
        settleAnswer(store, queued, { ...queued, tries: queued.tries + 1 });
        break;
      }
      hasSent = true;
      this.retries.reset();
      this.tell(queued, reply);
    }
    if (readQueue(store).some(({ id }) => !this.firstTries.has(id))) void this.repeatLater();
    return hasSent;
  }

  private async send(queued: QueuedAnswer, store: Store) {
    const reply = await postWordAnswer(queued.answer, queued.id);
    const isAnswer = reply === "refused" ? await isMeantFor(this.isHere) : reply !== "lost";
    if (isAnswer) settleAnswer(store, queued);
    return reply;
  }

  private tell({ id, answer }: QueuedAnswer, reply: WordChoiceResponse | string): void {
    if (!this.isHere()) return;
    const listener = this.listeners.get(id);
    if (reply !== "lost") this.listeners.delete(id);
    if (listener) listener(reply);
    else if (typeof reply !== "string") noteLateReply(answer, reply);
  }

  /** A service that stumbles is left in peace for longer and longer. */
  private async repeatLater(): Promise<void> {
    await this.retries.next();
    if (this.isHere()) await this.repeat();
  }
}

const answers = new OfLearner(() => new AnswersOnTheirWay());

/** A plan may have been finished without a network. */
function noteLateReply({ bookId, scene }: PostedAnswer, reply: WordChoiceResponse): void {
  const feed = wordTab.current?.getWordManagerByBook(getTagById(bookId));
  if (!feed || scene !== scenes[LearnType.learning] || !(reply.hasFinishPlan || reply.hasFinishAll))
    return;
  feed.whenCardShown(() => openPlanFinishPage(feed, reply, wordAnswerService));
}
