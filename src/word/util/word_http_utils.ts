/*
 * Exchanges the word tab's data with the service: the names of the books, pages of word cards,
 * answers, and reports of films that do not fit. Failures come back as values, such as false or a
 * text, which callers have to tell from data. A page of cards is cleared of items without a word
 * and then extended by copies for further questions. The reply to an answer is turned into one
 * result, which may already bring the next words. Only the list of books is stored here, for the
 * phone and not for each learner.
 */
import type { Earnings, RedPacket } from "@/channels/service/red_packet";
import type { ArgsOf, DataFrom } from "@/channels/service/route";
import { ask, askFor, get, isRefusal, post, readReply } from "@/common/util/http_util";
import { phoneStore } from "@/common/util/learner";
import { Alog } from "@/packages/zr_alog/alog";
import { asBool, asInt, asList, isMap, parseJson } from "@/toolkit/json";
import { wait } from "@/toolkit/timer";
import { PlanRedPacket } from "@/word/model/plan_red_packet";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import { NewReview } from "@/word/model/word_learning_record";
import { StudyReview, WrongWordsReview } from "@/word/model/word_review";
import { parseVideoFeeds } from "@/word/util/parse_video_feeds";
import { getFeedPage } from "@/word/util/video_http_utils";
import { LearnType, type PostedAnswer } from "@/word/util/word_answer_types";
import { decodeTags, getTagById } from "@/word/util/word_books";
import {
  cardsOf,
  getWordsFromFeeds,
  hasWord,
  parseCards,
  tag,
  takeWrongTimes,
} from "@/word/util/word_call";

// None of these throws.

const booksKey = "word_pack_tags";
/**
 * The number of rounds in copiesOf, and so the most copies that one word can get; further types in
 * its list are passed over.
 */
const mostCopies = 4;

/**
 * Tells the names of the word tab's tabs: those of the last start at once, and others that the
 * service has. False when it has not answered.
 */
export async function getWordTags(onTags: (tags: string[]) => void): Promise<boolean> {
  const store = await phoneStore();
  const stored = store.getString(booksKey);
  const storedBooks = readList(stored);
  if (storedBooks) onTags(decodeTags(storedBooks));
  // Four tries with a wait before each but the first. A reply without a list of packs uses up a
  // try just like a failed request.
  for (let tries = 0; tries < 4; tries++) {
    if (tries > 0) await wait(500);
    const packs = await askFor(get, "/qz_course/v1/word_pack", readPacks);
    if (typeof packs === "string") continue;
    const books = JSON.stringify(packs);
    // The texts are compared, so a changed order or field of a pack counts as new too. An equal
    // list is not told twice.
    if (books !== stored) {
      onTags(decodeTags(packs));
      void store.setString(booksKey, books);
    }
    // The service has answered, even if nothing was new.
    return true;
  }
  return false;
}

/**
 * An empty list is a valid answer; anything but a list is none.
 */
const readPacks = ({ packs }: DataFrom<"GET /qz_course/v1/word_pack">): unknown[] | undefined =>
  Array.isArray(packs) ? packs : undefined;

/**
 * The stored text passes the same check as a reply. If it cannot be parsed it counts as not
 * stored, and the tabs wait for the service.
 */
function readList(text: string | undefined): unknown[] | undefined {
  try {
    return text === undefined ? undefined : readPacks({ packs: parseJson(text) });
  } catch {
    return undefined;
  }
}

interface WordPage {
  /** Only items with a word. */
  items: VideoFeed[];
  /**
   * False ends the book for the caller, so a failure must not be reported as a page with false.
   */
  hasMore: boolean;
}

/**
 * The next words of a book, from the card at `offset` on, and further questions on them; or a
 * text that says why there are none.
 */
export async function getWordListByTag(bookId: number, offset: string): Promise<WordPage | string> {
  const page = await getFeedPage("/api/feed/mirelo_word/v1/", {
    category: "mirelo_word",
    offset,
    count: 100,
    client_extra_params: { pack_id: String(bookId) },
  });
  if (typeof page === "string") return page;
  const { hasMore } = page;
  // Filtered before the check for emptiness, so a page whose items all lack a word counts as
  // empty.
  const items = page.items.filter(hasWord);
  // With more to come, an empty page would give the caller no card to go on from, so it is a
  // failure. With hasMore false it is the end of the book and passes.
  if (items.length === 0 && hasMore) {
    const count = page.items.length;
    void Alog.error(tag, `getWordListByTag: 非法数据 - 服务端返回单词数：${count}`);
    return "非法数据";
  }
  void Alog.debug(tag, `${getTagById(bookId)}(${bookId}): ${getWordsFromFeeds(items)}`);
  return { items: [...items, ...(await copiesOf(items))], hasMore };
}

/** One more card for each further type of question: first one of every word, then the second. */
async function copiesOf(items: VideoFeed[]): Promise<VideoFeed[]> {
  // Each copy is parsed anew from the content of its card, so changing its question leaves the
  // first card as it was.
  const wanted: { content: string | undefined; type: number; word: string | undefined }[] = [];
  // Rounds outside, words inside: if A wants types 1 and 3 and B wants 2, the order is A1, B2, A3.
  for (let round = 0; round < mostCopies; round++) {
    for (const { content, wordItem } of items) {
      const type = wordItem?.extraExerciseType?.[round];
      if (type !== undefined) wanted.push({ content, type, word: wordItem?.vocabulary });
    }
  }
  if (wanted.length === 0) return [];
  void Alog.debug(tag, `复制题目: ${wanted.map(({ word, type }) => `${word} ${type}`).join()}`);
  const copies = await parseVideoFeeds(wanted);
  // Copy and type are matched by their place, so parseVideoFeeds has to return one item for each
  // entry, in the same order.
  for (const [index, copy] of copies.entries()) {
    copy.isCopy = true;
    copy.wordItem?.changeExerciseType(wanted[index]?.type ?? 0);
  }
  return copies;
}

/**
 * "lost" may never have reached the service; "refused" need not be sent again. By `requestId` the
 * service knows an answer that it has had already.
 */
export async function postWordAnswer(
  answer: PostedAnswer,
  requestId: string,
): Promise<WordChoiceResponse | "lost" | "refused"> {
  const params: ArgsOf<"POST", "/qz_user/v1/word_choice"> = {
    choice: answer.choice,
    pkg_id: answer.bookId,
    word: answer.word,
    gid: answer.gid,
    learn_type: answer.learnType ?? 0,
    cheat: Number(answer.watchedVideo),
    video_mode: Number(answer.autoWatchVideo),
    scene: answer.scene,
    exercise_type: answer.exerciseType,
    manual_exercise: answer.manualExercise,
  };
  // A repeat carries the same id, which keeps the service from counting the answer twice. A caller
  // that sends a lost answer again has to pass the same requestId.
  const options = { headers: { "x-request-id": requestId }, isRepeatable: true };
  const reply = await ask(post, "/qz_user/v1/word_choice", params, options);
  // This has to come before readReply, whose failures are all plain texts and end as "lost" below.
  if (isRefusal(reply)) return "refused";
  const data = readReply(reply, (result) => result);
  return typeof data === "string" ? "lost" : readAnswerReply(data, answer.learnType);
}

async function readAnswerReply(
  data: DataFrom<"POST /qz_user/v1/word_choice">,
  learnType: number | undefined,
): Promise<WordChoiceResponse> {
  const newReview = NewReview.fromJson(data.new_review);
  // Read before the next words, because its counts are written onto their cards.
  const wrongWordsReview = isMap(data.wrong_words_review)
    ? WrongWordsReview.fromJson(data.wrong_words_review)
    : undefined;
  const totalDays = asInt(data.total_days);
  // The day for the red packets: a review has its own count of days, any other answer takes that
  // of the plan. A missing count becomes 0 below.
  const day = learnType === LearnType.review ? newReview.totalReviewDays : totalDays;
  return {
    options: asList(data.options, asInt),
    studyReview: StudyReview.fromJson(data.study_review),
    newReview,
    todayLearnCnt: asInt(data.today_learn_cnt),
    toReviewCnt: asInt(data.to_review_cnt),
    hasReviewCnt: asInt(data.has_review_cnt),
    hasFinishAll: asBool(data.has_finish_all),
    hasFinishPlan: asBool(data.has_finish_plan),
    finishRounds: asInt(data.finish_rounds),
    totalDays,
    hasLearntCnt: asInt(data.has_learnt_cnt),
    totalWordsCnt: asInt(data.total_words_cnt),
    wrongWordsReview,
    nextWords: await readNextWords(data.next_words, wrongWordsReview),
    ...readScholarship(data.scholarship2, day ?? 0),
  };
}

async function readNextWords(
  list: unknown,
  review: WrongWordsReview | undefined,
): Promise<VideoFeed[] | undefined> {
  // Undefined means that the service sent no list; an empty list stays an empty list.
  if (!Array.isArray(list)) return undefined;
  const items = await parseCards(list);
  // Words that the review does not name get 0 for both counts; without a review the cards stay as
  // parsed.
  if (review) takeWrongTimes(cardsOf(items), review);
  void Alog.debug(tag, `做题接口返回单词: ${getWordsFromFeeds(items)}`);
  return items;
}

function readScholarship(json: unknown, day: number): Pick<WordChoiceResponse, "total" | "items"> {
  if (!isMap<Earnings>(json)) return {};
  const total = asInt(json.total) ?? 0;
  // Without a red packet only the total is passed on, and the items are not read even if there are
  // some.
  if (json.has_red_packet !== true) return { total };
  const items = asList(json.items, (item) =>
    isMap<RedPacket>(item) ? new PlanRedPacket(item, day) : undefined,
  );
  const [first, second] = items ?? [];
  if (!first) return { total };
  // Only a pair is linked, each packet being given the other; a single one or more than two stay
  // as they were built. The second gets the first after that one's own update.
  if (second && items?.length === 2) {
    first.updateWithRedPacket(second);
    second.updateWithRedPacket(first);
  }
  return { total, items };
}

/** Tells that a film does not fit its word. Answers whether the service has taken it. */
export async function postUnfitWordVideo(report: {
  bookId: number;
  gid: string | undefined;
  word: string | undefined;
}): Promise<boolean> {
  const { bookId, gid, word } = report;
  const path = "/qz_user/v1/unmatch_word_video";
  // The content of a success does not matter. False covers a refusal as well as a missing answer,
  // so the caller cannot tell them apart.
  return (await askFor(post, path, () => true, { package: bookId, gid, word })) === true;
}
