import { learnerStore, OfLearner, watchLearner } from "@/common/util/learner";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { Timer } from "@/toolkit/timer";
import { wordTab } from "@/word/manager/word_tab";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import { hasWaitingMark, isMark, postQueuedAnswers, queueAnswer } from "@/word/util/answer_queue";
import { scenes } from "@/word/util/word_answer";
import { openPlanFinishPage } from "@/word/util/word_answer_plan";
import {
  LearnType,
  type PostedAnswer,
  type WordAnswerPost,
  type WordAnswerServices,
} from "@/word/util/word_answer_services";
import { getTagById, getTagId } from "@/word/util/word_books";
import { saveTagLastGid } from "@/word/util/word_cache";
import * as http from "@/word/util/word_http_utils";

const [shortestPause, longestPause] = [2000, 600_000];

/** What `WordAnswer` gets beside its card and its feed. */
export const wordAnswerService: WordAnswerServices = {
  get wordTab() {
    return wordTab.current;
  },
  postWordAnswer: (answer) => void post(answer),
  queueWordAnswer: (answer) => void queue(answer),
  getTagId,
  saveTagLastGid: (tag, gid) => void saveTagLastGid(tag, gid),
  openWordBookPage: (options) => void openPage(pages.WordBookPage(options)),
};

/** The last mark of each word: until it is sent, what comes after it on that word waits. */
const marks = new OfLearner(() => new Map<string, Promise<void>>());

async function post({ onReply, ...answer }: WordAnswerPost): Promise<void> {
  const store = learnerStore();
  const isHere = watchLearner();
  const word = `${answer.pkgId} ${answer.word}`;
  const former = marks.value.get(word);
  const sent = new Completer();
  if (isMark(answer)) marks.value.set(word, sent.promise);
  await former;
  const isBehind = !isHere() || (await hasWaitingMark(answer));
  const reply = isBehind ? "lost" : await http.postWordAnswer(answer);
  if (reply === "lost") await queueAnswer(answer, store);
  sent.complete();
  // The feed is somebody else's by now.
  if (!isHere()) return;
  onReply(reply);
  if (reply === "lost" && !isBehind) postLater();
  else void postKeptAnswers();
}

async function queue(answer: PostedAnswer): Promise<void> {
  await queueAnswer(answer);
  await postKeptAnswers();
}

/** Posts what has not reached the service; wanted at the start and when there is a chance again. */
export async function postKeptAnswers(): Promise<void> {
  const { hasPosted, isLeft } = await postQueuedAnswers(noteLateReply);
  if (hasPosted) pause = shortestPause;
  if (isLeft) postLater();
  if (hasPosted) await wordTab.current?.updateWordCounter();
}

let pause = shortestPause;
let retry: Timer | undefined;

/** A service that stumbles is left in peace for longer and longer. */
function postLater(): void {
  if (retry?.isActive) return;
  retry = Timer.once(pause, () => void postKeptAnswers());
  pause = Math.min(2 * pause, longestPause);
}

/** A plan may have been finished without a network. */
function noteLateReply({ pkgId, scene }: PostedAnswer, reply: WordChoiceResponse): void {
  const feed = wordTab.current?.getWordManagerByBook(getTagById(pkgId));
  if (!feed || scene !== scenes[LearnType.learning] || !(reply.hasFinishPlan || reply.hasFinishAll))
    return;
  feed.whenCardShown(() => openPlanFinishPage(feed, reply, wordAnswerService));
}
