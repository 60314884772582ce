import { PlanFinishData } from "@/word/model/plan_finish_data";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import { LearnType, type WordAnswerServices, type WordFeed } from "@/word/util/word_answer_types";

const enterFrom = "finish_learning_plan";

export function needShowPlanFinishPage(feed: WordFeed, reply: WordChoiceResponse): boolean {
  const { learnType, learningRecord } = feed;
  if (learnType === LearnType.review) {
    return !!reply.newReview?.hasFinishRound || !!reply.newReview?.hasFinishAll;
  }
  if (learnType !== LearnType.learning || learningRecord.hasFinishAll) return false;
  return (learningRecord.dailyCount ?? 0) > 0 && !!(reply.hasFinishPlan || reply.hasFinishAll);
}

export function openPlanFinishPage(
  feed: WordFeed,
  reply: WordChoiceResponse,
  services: WordAnswerServices,
): void {
  // The end of a round has taken them out already.
  if (!reply.newReview?.hasFinishRound) feed.removePreloadWords();
  // What follows the page may be asked for at once.
  if (!reply.hasFinishAll) services.saveTagLastGid(feed.tag, "1");
  feed.plan.showFinishPage(planFinishOf(feed, reply, services));
  if (services.wordTab) services.wordTab.source = enterFrom;
}

function planFinishOf(
  feed: WordFeed,
  reply: WordChoiceResponse,
  services: WordAnswerServices,
): PlanFinishData {
  const { newReview } = reply;
  const isReview = feed.learnType === LearnType.review;
  const buttons = buttonsOf(feed, reply, services);
  return new PlanFinishData({
    times: isReview ? newReview?.roundsCnt : reply.finishRounds,
    days: isReview ? newReview?.totalReviewDays : reply.totalDays,
    todayCount: isReview ? newReview?.todayReviewCnt : reply.todayLearnCnt,
    totalLearntCount: isReview ? newReview?.hasLearntCnt : reply.hasLearntCnt,
    totalReviewCount: newReview?.totalReviewCnt,
    bookWordCount: reply.totalWordsCnt,
    buttonText: buttons.map(([text]) => text),
    hasFinishAll: isReview ? newReview?.hasFinishAll : reply.hasFinishAll,
    onButtonClick: (index) => buttons[index]?.[1](),
    bookId: feed.bookId,
    bookTag: feed.tag,
    pushTime: feed.learningRecord.pushTime,
    dailyCount: feed.learningRecord.dailyCount,
    redPackets: reply.items,
    totalScholarship: reply.total,
    learnType: feed.learnType,
    reviewCnt: newReview?.perRoundCnt,
  });
}

function buttonsOf(
  feed: WordFeed,
  reply: WordChoiceResponse,
  services: WordAnswerServices,
): [text: string, onClick: () => void][] {
  const goOn = () => feed.plan.removeFinishPage();
  const review = () => services.wordTab?.gotoReviewPage({ enterFrom });
  if (feed.learnType === LearnType.review) {
    if (!reply.newReview?.hasFinishAll) return [["继续复习", goOn]];
    const chooseBook = () => services.openWordBookPage({ enterFrom });
    return [
      ["再复习下", goOn],
      ["学新词书", chooseBook],
    ];
  }
  if (reply.hasFinishAll) return [["复习一下", review]];
  return [
    ["继续学习", goOn],
    ["复习一下", review],
  ];
}
