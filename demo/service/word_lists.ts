/*
 * Serves the pages on which a learner looks back at a book. Each handler first resolves the book
 * into a WordProgress and fails with noBook if there is none, then picks words and turns them into
 * feed cards as review items. The two list handlers only read progress and cut pages by offset and
 * count. The two review handlers also move a stored round on, so asking them twice can give
 * different words.
 */
import type { WordListsRoutes } from "@/channels/service/word_lists";
import { accountOf } from "./accounts";
import type { Word } from "./content/word_book";
import { success } from "./envelope";
import { serve } from "./serve";
import { feedItemOf } from "./word_cards";
import { noBook, progressOf } from "./word_learners";
import { infoOf, MistakesReview } from "./word_mistakes";
import type { WordProgress } from "./word_progress";
import { WordReview } from "./word_review";

/** The kinds of question, as a review offers them. */
const exerciseTypes = ["推荐", "单词", "翻译", "听力", "例句"];

const itemsOf = ({ book }: WordProgress, words: Word[]) =>
  words.map((word) => feedItemOf(book, word, { isReview: true }));

/** What a learner has learnt: the lists of a book, its review and its mistakes. */
export const wordLists = serve<WordListsRoutes>({
  "GET /qz_user/v1/word_list": (context) => {
    const { pkg_id, list_type, offset = "0", count = "15", only_total } = context.req.query();
    const progress = progressOf(context, pkg_id);
    if (!progress) return noBook(context);
    const isKnown = ({ word }: Word) => progress.studied(word).isKnown === true;
    const { learnt, left } = progress;
    const known = learnt.filter(isKnown);
    const toReview = learnt.filter((word) => !isKnown(word));
    // The type is the place in this array: "0" learnt, "1" still to learn, "2" known, "3" to
    // review. A missing or unlisted type gives an empty list, while the totals below are still
    // those of the book.
    const list = [learnt, left, known, toReview][Number(list_type)] ?? [];
    const end = Number(offset) + Number(count);
    // With offset 15 and count 15 this takes the places 15 to 29, and a list of 40 has more
    // because 30 < 40.
    const page = only_total === "1" ? [] : list.slice(Number(offset), end);
    return success(context, {
      videos: itemsOf(progress, page),
      has_more: end < list.length,
      is_known: Object.fromEntries(page.map((word) => [word.word, isKnown(word)])),
      has_learnt_total: learnt.length,
      unlearnt_total: left.length,
      to_review_total: toReview.length,
      has_known_total: known.length,
    });
  },
  "GET /qz_user/v1/review": (context) => {
    const { pkg_id, only_count, review_clear } = context.req.query();
    const progress = progressOf(context, pkg_id);
    if (!progress) return noBook(context);
    const review = new WordReview(progress);
    const isNew = review_clear === "1";
    // Taking marks the round as sent. A request for the count alone must not do that, or the words
    // would be held back from the next real request.
    const words = only_count === "1" ? [] : review.take({ isNew });
    const types = exerciseTypes.map((type_name, type_value) => ({ type_value, type_name }));
    return success(context, {
      videos: itemsOf(progress, words),
      count: words.length,
      has_more: false,
      new_review: review.state,
      all_has_known: false,
      scholarship: { total: accountOf(context)?.scholarship ?? 0 },
      ...(isNew && { exercise_type_list: types }),
    });
  },
  "GET /qz_user/v1/review_wrong_words": (context) => {
    const { pkg_id, count = "12", word: first, is_first } = context.req.query();
    const progress = progressOf(context, pkg_id);
    if (!progress) return noBook(context);
    const review = new MistakesReview(progress);
    // Only a new round heeds the first word; otherwise the stored place decides, and the words
    // wrap round at the end.
    const words = review.take(Number(count), { isNew: is_first === "1", first });
    const { words_info } = infoOf(progress, words);
    return success(context, { review_words: itemsOf(progress, words), words_info });
  },
  "GET /qz_user/v1/wrong_words_list": (context) => {
    const { pkg_id, list_type, offset = "0", count = "12" } = context.req.query();
    const progress = progressOf(context, pkg_id);
    if (!progress) return noBook(context);
    const times = ({ word }: Word) => progress.studied(word).wrongTimes ?? 0;
    const { mistaken } = progress;
    // The getter builds a new array each time, so sorting in place harms nobody. The sort is
    // stable: words with equal counts keep the latest mistake first.
    if (list_type === "1") mistaken.sort((a, b) => times(b) - times(a));
    const end = Number(offset) + Number(count);
    const page = mistaken.slice(Number(offset), end);
    return success(context, {
      words: page.map(({ word }) => word),
      ...infoOf(progress, page),
      count: page.length,
      has_more: end < mistaken.length,
    });
  },
});
