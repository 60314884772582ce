import { currentAccount } from "@/common/manager/account_state";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { wordTab } from "@/word/manager/word_tab";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import { postQueuedAnswers, queueAnswer } from "@/word/util/answer_queue";
import { scenes } from "@/word/util/word_answer";
import { openPlanFinishPage } from "@/word/util/word_answer_plan";
import {
  LearnType,
  type PostedAnswer,
  type WordAnswerPost,
  type WordAnswerServices,
} from "@/word/util/word_answer_services";
import { getTagById, getTagId } from "@/word/util/word_books";
import { learnerId, saveTagLastGid } from "@/word/util/word_cache";
import * as http from "@/word/util/word_http_utils";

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

async function post({ callback, errorCallback, ...answer }: WordAnswerPost): Promise<void> {
  const learner = learnerId();
  const { user } = currentAccount.state;
  const reply = await http.postWordAnswer(answer);
  if (reply === "lost") void learner.then((id) => queueAnswer(answer, id));
  // The feed is somebody else's by now.
  if (user?.userId !== currentAccount.state.user?.userId) return;
  if (typeof reply === "string") {
    errorCallback(reply);
    return;
  }
  callback(reply);
  void postKeptAnswers();
}

async function queue(answer: PostedAnswer): Promise<void> {
  await queueAnswer(answer, await learnerId());
  await postKeptAnswers();
}

/** Posts what has not reached the service; wanted at the start and when there is a chance again. */
export async function postKeptAnswers(): Promise<void> {
  if (await postQueuedAnswers(noteLateReply)) await wordTab.current?.updateWordCounter();
}

/** A plan may have been finished without a network. */
function noteLateReply({ pkgId, scene }: PostedAnswer, reply: WordChoiceResponse): void {
  const feed = wordTab.current?.getWordManagerByBook(getTagById(pkgId));
  if (!feed || scene !== scenes[LearnType.learning] || !(reply.hasFinishPlan || reply.hasFinishAll))
    return;
  feed.whenCardShown(() => openPlanFinishPage(feed, reply, wordAnswerService));
}
