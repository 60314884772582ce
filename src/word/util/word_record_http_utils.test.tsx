/*
 * Checks how the service's replies about word lists, learning records, mistakes and reviews become
 * cards, or a text when there is nothing to give. A demo phone, reset before each test, plays the
 * service: `reply` sets the data for one path, and the call after it reads that data. A later
 * `reply` for the same path takes the place of the earlier one, so an expectation belongs to the
 * nearest reply above it.
 */
import { beforeEach, expect, test } from "vitest";
import {
  getLearningRecord,
  getReviewWordList,
  getReviewWrongWords,
  getWordRecordList,
  getWrongWordsList,
  hasWrongWords,
  LearningRecordType,
  missingCards,
  WordListType,
} from "@/word/util/word_record_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
});

/**
 * The card is JSON within JSON: `content` is a text, and `ezf_word` inside it is a text again.
 * Both have to be strings here, not plain objects.
 */
const itemOf = (vocabulary: string) => {
  const ezf_word = JSON.stringify({ vocabulary });
  const raw_data = { service_info: { qz_data: { ezf_word } } };
  return { content: JSON.stringify({ id: 1, raw_data }) };
};
const noCard = { content: "{}" };

function reply(path: string, data: object): void {
  phone.respond(`GET /qz_user/v1/${path}`, { body: { code: 0, data } });
}

/** What a failure leaves is a text. */
const isText = (result: unknown) => typeof result === "string";

test("the words of a list say whether the learner knows them", async () => {
  const knownIn = async (type: WordListType) => {
    const page = await getWordRecordList({ bookId: 12, type, offset: 0 });
    if (typeof page === "string") return page;
    return page.items.map(({ wordItem }) => wordItem?.iKnow);
  };
  // Four feeds give two cards: the one with an empty vocabulary and the one without a word are
  // left out.
  const videos = [itemOf("A"), itemOf("B"), itemOf(""), noCard];
  reply("word_list", { videos, is_known: { B: true } });
  // Among the learnt words `is_known` decides, and A, which it does not name, counts as unknown.
  // The mastered are known whatever it says.
  expect(await knownIn(WordListType.learnt)).toEqual([false, true]);
  expect(await knownIn(WordListType.mastered)).toEqual([true, true]);
  expect(await knownIn(WordListType.toReview)).toEqual([false, false]);
  // A feed came but gave no card, so asking again may help. Without `videos` the list is simply
  // empty.
  reply("word_list", { videos: [noCard] });
  expect(await knownIn(WordListType.learnt)).toBe(missingCards);
  reply("word_list", {});
  expect(await knownIn(WordListType.learnt)).toEqual([]);
});

test("records come in the order of their categories; without a list there is a failure", async () => {
  const ask = () => getLearningRecord(LearningRecordType.all);
  const bookOf = (category: string) => ({ pkg_id: 1, pkg_title: "书", category });
  const nameless = { ...bookOf("考试"), pkg_title: "" };
  // Three of the five stay, for one has no title and one no id. The category that the service
  // names comes first, though a record of the other one leads.
  const records = [bookOf("考试"), bookOf("生活"), nameless, { category: "生活" }, bookOf("考试")];
  reply("learn_record", { records, categories: ["生活"], if_has_wrong_words: false });
  const found = await ask();
  if (typeof found === "string") throw new Error(found);
  const sizes = [...found.byCategory].map(([name, list]) => [name, list.length]);
  expect(sizes).toEqual([
    ["生活", 1],
    ["考试", 2],
  ]);
  // Without `records` this call fails, and a failure would count as having wrong words. The first
  // answer, false, still holds.
  reply("learn_record", { if_has_wrong_words: true });
  expect(await ask()).toSatisfy(isText);
  expect(await hasWrongWords.value.promise).toBe(false);
});

test("cards of mistakes know how often the learner went wrong", async () => {
  const words_info = { A: { incorrect_times: 2, unknown_times: 1 } };
  reply("review_wrong_words", { review_words: [itemOf("A")], words_info });
  const review = { bookId: 12, firstRequest: true, requestId: "1" };
  const items = await getReviewWrongWords(review);
  const counted = { incorrectTimes: 2, unknownTimes: 1 };
  expect(items).toMatchObject([{ wordItem: counted }]);
  reply("review_wrong_words", {});
  expect(await getReviewWrongWords(review)).toSatisfy(isText);

  const notebook = { bookId: 12, type: 0, firstRequest: true };
  reply("wrong_words_list", {
    words: ["A"],
    BasicMap: { A: { BasicExplains: ["甲"] } },
    words_info,
  });
  expect(await getWrongWordsList(notebook)).toMatchObject({
    cards: [{ vocabulary: "A", basicExplains: ["甲"], ...counted }],
  });
  reply("wrong_words_list", { count: 0 });
  expect(await getWrongWordsList(notebook)).toMatchObject({ cards: [], count: 0 });
  // An empty page passes for an empty notebook only with a count of 0.
  reply("wrong_words_list", { count: 3 });
  expect(await getWrongWordsList(notebook)).toSatisfy(isText);
});

test("a review without words that are due has still its progress", async () => {
  reply("review", { count: 0, new_review: { rounds_cnt: 4 }, scholarship: { total: 150 } });
  expect(await getReviewWordList(12, "1")).toMatchObject({
    ...{ items: [], scholarship: 150, progress: { roundsCnt: 4 } },
  });
  // No `count` is not a count of 0, so the cards are read.
  reply("review", { videos: [itemOf("A")], all_has_known: true, exercise_type_list: [{}] });
  expect(await getReviewWordList(12, "1")).toMatchObject({
    items: [{ wordItem: { iKnow: true } }],
    questionTypes: [{ type: 0, name: "默认题型" }],
    hasMore: false,
  });
  reply("review", { count: 2 });
  expect(await getReviewWordList(12, "1")).toSatisfy(isText);
});
