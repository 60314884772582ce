import { onQZEvent } from "@/common/util/applog";

// What the learner does with her learning records.

export const onEnterPracticedPage = () => onQZEvent("enter_learning_record");

export function onReview(review: {
  enterFrom: string;
  fromButton: boolean;
  isWords: boolean;
}): void {
  const { enterFrom, fromButton, isWords } = review;
  const type = fromButton ? "bottom_button" : "page";
  onQZEvent(isWords ? "review_word" : "review_sentence", {
    extMap: { enter_from: enterFrom, type },
  });
}

export const onEnterImproveWordPage = (wordsCount: number) =>
  onQZEvent("enter_improve_word", { extMap: { word_num: wordsCount } });

export const onEnterImprovePage = (
  enterFrom: string,
  counts: { wordsCount: number; sentencesCount: number },
) =>
  onQZEvent("enter_improve_page", {
    extMap: {
      enter_from: enterFrom,
      word_num: counts.wordsCount,
      sentence_num: counts.sentencesCount,
    },
  });
