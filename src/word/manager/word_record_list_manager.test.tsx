/*
 * The tests run the word lists of `WordRecordListManager` and `MistakesWordListManager` against a
 * simulated phone that answers each request path as the test sets it. A test serves words, calls
 * `refresh`, and compares the rows by their words. Timing matters: several tests leave a promise
 * pending while they change the answers, the network or the learner, and await it only afterwards.
 * The requests the phone has recorded show what was asked, and how often.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { QZToast } from "@/common/component/toast";
import { setLearner } from "@/common/util/learner";
import {
  MistakesOrder,
  MistakesWordListManager,
  revertedWords,
  WordRecordListManager,
} from "@/word/manager/word_record_list_manager";
import { startWords, wordOf } from "@/word/testing_word_feed";
import { WordListType } from "@/word/util/word_record_http_utils";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const listPath = "GET /qz_user/v1/word_list";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await startWords(phone);
});

/** Answers every request with the words that follow its offset, two at a time. */
function serveWords(words: readonly string[]): void {
  // With a, b and c, offset 0 yields a and b with `has_more` true, as 2 < 3; offset 2 yields c
  // with false, as 4 < 3.
  phone.respond(listPath, ({ query }) => {
    const offset = Number(query.offset);
    const videos = words.slice(offset, offset + 2).map((vocabulary) => {
      // The word is JSON within JSON: it is a string inside `content`, which is encoded once more.
      const ezf_word = JSON.stringify({ vocabulary });
      const raw_data = { service_info: { qz_data: { ezf_word } } };
      return { content: JSON.stringify({ id: vocabulary, raw_data }) };
    });
    return { body: { code: 0, data: { videos, has_more: offset + 2 < words.length } } };
  });
}

const wordsOf = (list: WordRecordListManager) => list.items.map(wordOf);

/**
 * Loads the first page only, so three words give a list that holds two.
 */
async function listOf(...words: string[]): Promise<WordRecordListManager> {
  serveWords(words);
  const list = new WordRecordListManager(WordListType.mastered, 12);
  await list.refresh();
  return list;
}

test("two loads at once bring one page, and a reload drops what comes for the former book", async () => {
  serveWords(["a", "b", "c"]);
  const list = new WordRecordListManager(WordListType.learnt, 12);
  let told = 0;
  // Both calls start before either is awaited. Two separate loads would have brought c as well,
  // and the joined call still gets its callback.
  await Promise.all([list.refresh(), list.refresh({ successCallback: () => told++ })]);
  expect([wordsOf(list), told]).toEqual([["a", "b"], 1]);

  const release = phone.hold(listPath);
  const late = list.refresh();
  serveWords(["x", "y"]);
  // This load has to finish while the earlier reply is still held, so that the old reply comes
  // last.
  await list.refresh({ clear: true });
  release();
  await late;
  expect(wordsOf(list)).toEqual(["x", "y"]);
});

test("the next rows of a list come with the network", async () => {
  const list = await listOf("a", "b", "c");
  phone.network("none");
  const more = list.refresh();
  // Waits until the request has been made without a network; otherwise the reconnection could come
  // before it.
  await expect.poll(() => phone.requests.at(-1)?.query.offset).toBe("2");
  phone.network("wifi");
  await more;
  expect(wordsOf(list)).toEqual(["a", "b", "c"]);
});

test("a list whose words have no cards is asked for four times", async () => {
  let asked = 0;
  phone.respond(listPath, () => {
    asked++;
    // An empty object carries no word to build a card from, so one `refresh` asks four times and
    // then ends as an error.
    return { body: { code: 0, data: { videos: [{ content: "{}" }] } } };
  });
  const list = new WordRecordListManager(WordListType.learnt, 12);
  await list.refresh();
  expect([asked, list.status]).toEqual([4, "error"]);
});

test("a word that is no longer mastered leaves its list once, and joins those to review", async () => {
  serveWords(["a", "b", "c", "d"]);
  const mastered = new WordRecordListManager(WordListType.mastered, 12);
  const toReview = new WordRecordListManager(WordListType.toReview, 12);
  await Promise.all([mastered.refresh(), toReview.refresh()]);
  const subscription = revertedWords.listen((row) => toReview.add(row));
  const [, second] = mastered.items;
  if (!second) throw new Error("The list is empty");
  // A failed post leaves the word in its list and tells the learner.
  phone.respond("POST /qz_user/v1/word_choice", { status: 500, body: {} });
  const toast = vi.spyOn(QZToast, "showToast").mockReturnValue();
  await mastered.revertKnownWord(second);
  expect(wordsOf(mastered)).toEqual(["a", "b"]);
  expect(toast).toHaveBeenCalledWith("网络异常，请重试");

  phone.respond("POST /qz_user/v1/word_choice", { body: { code: 0, data: { options: [] } } });
  await Promise.all([mastered.revertKnownWord(second), mastered.revertKnownWord(second)]);
  subscription.cancel();
  // The service may have taken the first one, of which the reply got lost.
  const posts = phone.requests.filter(({ path }) => path.endsWith("/word_choice"));
  // Two posts are the failed one and a single one for the pair of calls; the retry repeats the id
  // of the first.
  expect([posts.length, new Set(posts.map((post) => post.headers["x-request-id"])).size]).toEqual([
    2, 1,
  ]);
  expect(wordsOf(mastered)).toEqual(["a"]);
  // The b that was added stands beside the b loaded before.
  expect(wordsOf(toReview)).toEqual(["a", "b", "b"]);
  // The service sends the rest of the list, whose place has moved, and the word that was added.
  serveWords(["a", "c", "d"]);
  // One row is left, and offset 1 yields c and d. The former offset 2 would yield d alone and skip
  // c.
  await mastered.refresh();
  expect(wordsOf(mastered)).toEqual(["a", "c", "d"]);
  serveWords(["a", "b", "b", "c"]);
  // Three rows make the offset 3, which yields c alone; offset 2 would send b again.
  await toReview.refresh();
  expect(wordsOf(toReview)).toEqual(["a", "b", "b", "c"]);
});

test("a word is not taken back for whoever is here next", async () => {
  const list = await listOf("a");
  const reverted = list.revertKnownWord(list.items[0]!);
  // The call is under way but not awaited, so the learner changes before anything is posted.
  setLearner("bella");
  await reverted;
  expect(phone.requests.filter(({ path }) => path.endsWith("/word_choice"))).toEqual([]);
});

test("a word to review that comes while its list is loading is there afterwards, once", async () => {
  const { items } = await listOf("b");
  const row = items[0]!;
  // In the first case the page lacks b, which then follows a; in the second the page brings b
  // itself, and the added row must not double it.
  for (const [first, words] of [
    ["a", ["a", "b"]],
    ["b", ["b"]],
  ] as const) {
    serveWords([first]);
    const list = new WordRecordListManager(WordListType.toReview, 12);
    const loading = list.refresh();
    list.add(row);
    await loading;
    expect(wordsOf(list)).toEqual(words);
  }
});

test("a notebook is empty only when the service says so", async () => {
  const data = { words: ["a"], has_more: true };
  phone.respond("GET /qz_user/v1/wrong_words_list", { body: { code: 0, data } });
  const list = new MistakesWordListManager(MistakesOrder.recommend, 12);
  await list.refresh();
  expect([list.status, list.items.length]).toEqual(["success", 1]);
});

test("an empty notebook is no error, and is asked for anew", async () => {
  const list = new MistakesWordListManager(MistakesOrder.recommend, 12);
  await list.refresh();
  await list.refresh();
  expect(list.status).toBe("emptyData");
  const asked = phone.requests.filter(({ path }) => path.includes("wrong_words_list"));
  // After an empty answer the second request again counts as the first, not as one for a further
  // page.
  expect(asked.map(({ query }) => query.is_first)).toEqual(["1", "1"]);
});
