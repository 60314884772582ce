import { hosts } from "@/common/constant/hosts";
import { ask, get, post } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { asBool, asInt, asList, isMap, type JsonMap, parseJson } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";
import { PlanRedPacket } from "@/word/model/plan_red_packet";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import { NewReview } from "@/word/model/word_learning_record";
import { StudyReview, WrongWordsReview } from "@/word/model/word_review";
import { parseVideoFeeds } from "@/word/util/parse_video_feeds";
import { LearnType, type PostedAnswer } from "@/word/util/word_answer_services";
import { decodeTags, getTagById } from "@/word/util/word_books";
import {
  callWords,
  cardsOf,
  dataOf,
  getWordsFromFeeds,
  hasCode,
  parseCards,
  tag,
  takeWrongTimes,
} from "@/word/util/word_call";

// None of these throws.

const booksKey = "word_pack_tags";
const mostCopies = 4;

/**
 * Tells the names of the word tab's tabs: those of the last start at once, and others that the
 * service has. False when it has not answered.
 */
export async function getWordTags(onTags: (tags: string[]) => void): Promise<boolean> {
  const preferences = await Preferences.instance();
  const stored = preferences.getString(booksKey);
  const storedBooks = readList(stored);
  if (storedBooks) onTags(decodeTags(storedBooks));
  for (let tries = 0; tries < 4; tries++) {
    if (tries > 0) await wait(500);
    const reply = await ask(get, "/qz_course/v1/word_pack");
    if (typeof reply === "string" || !hasCode(reply)) continue;
    const { packs } = dataOf(reply);
    if (!Array.isArray(packs)) continue;
    const books = JSON.stringify(packs);
    if (books !== stored) {
      onTags(decodeTags(packs));
      void preferences.setString(booksKey, books);
    }
    return true;
  }
  return false;
}

function readList(text: string | undefined): unknown[] | undefined {
  try {
    const list = text === undefined ? undefined : parseJson(text);
    return Array.isArray(list) ? list : undefined;
  } catch {
    return undefined;
  }
}

export interface WordPage {
  /** Only items with a card. */
  items: VideoFeed[];
  hasMore: boolean;
}

/**
 * The next words of a book, from the card at `offset` on, and further questions on them; or a
 * text that says why there are none.
 */
export async function getWordListByTag(tagId: number, offset: string): Promise<WordPage | string> {
  const params = {
    category: "mirelo_word",
    offset,
    count: 100,
    client_extra_params: { pack_id: String(tagId) },
  };
  const reply = await callWords("/api/feed/mirelo_word/v1/", {
    params,
    baseUrl: hosts.feed,
    isSuccess: ({ message, data }) => message === "success" && data != null,
    log: `getWordListByTag: ${textOf(params)} `,
  });
  if (typeof reply === "string") return reply;
  const { data, has_more } = reply;
  const items = await parseCards(data);
  const hasMore = has_more !== false;
  if (items.length === 0 && hasMore) {
    const count = Array.isArray(data) ? data.length : 0;
    void Alog.error(tag, `getWordListByTag: 非法数据 - 服务端返回单词数：${count}`);
    return "非法数据";
  }
  void Alog.debug(tag, `${getTagById(tagId)}(${tagId}): ${getWordsFromFeeds(items)}`);
  return { items: [...items, ...(await copiesOf(items))], hasMore };
}

/** One more card for each further type of question: first one of every word, then the second. */
async function copiesOf(items: VideoFeed[]): Promise<VideoFeed[]> {
  const wanted: { content: string | undefined; type: number; word: string | undefined }[] = [];
  for (let round = 0; round < mostCopies; round++) {
    for (const { content, wordItem } of items) {
      const type = wordItem?.extraExerciseType?.[round];
      if (type !== undefined) wanted.push({ content, type, word: wordItem?.vocabulary });
    }
  }
  if (wanted.length === 0) return [];
  void Alog.debug(tag, `复制题目: ${wanted.map(({ word, type }) => `${word} ${type}`).join()}`);
  const copies = await parseVideoFeeds(wanted);
  for (const [index, copy] of copies.entries()) {
    copy.isCopy = true;
    copy.wordItem?.changeExerciseType(wanted[index]?.type ?? 0);
  }
  return copies;
}

/** "lost" may never have reached the service; "refused" need not be sent again. */
export async function postWordAnswer(
  answer: PostedAnswer,
): Promise<WordChoiceResponse | "lost" | "refused"> {
  const params = {
    choice: answer.choice,
    pkg_id: answer.pkgId,
    word: answer.word,
    gid: answer.gid,
    learn_type: answer.learnType ?? 0,
    cheat: Number(answer.watchedVideo),
    video_mode: Number(answer.autoWatchVideo),
    scene: answer.scene,
    exercise_type: answer.exerciseType,
    manual_exercise: answer.manualExercise,
  };
  const reply = await ask(post, "/qz_user/v1/word_choice", params);
  const line = `postWordAnswer: ${textOf(params)} ${textOf(reply)}`;
  if (typeof reply === "string") {
    void Alog.error(tag, line);
    return "lost";
  }
  void Alog.debug(tag, line);
  const data = dataOf(reply);
  if (!hasCode(reply) || !Array.isArray(data.options)) return "refused";
  return readAnswerReply(data, answer.learnType);
}

async function readAnswerReply(
  data: JsonMap,
  learnType: number | undefined,
): Promise<WordChoiceResponse> {
  const newReview = NewReview.fromJson(data.new_review);
  const wrongWordsReview = isMap(data.wrong_words_review)
    ? WrongWordsReview.fromJson(data.wrong_words_review)
    : undefined;
  const totalDays = asInt(data.total_days);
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
  if (!Array.isArray(list)) return undefined;
  const items = await parseCards(list);
  if (review) takeWrongTimes(cardsOf(items), review);
  void Alog.debug(tag, `做题接口返回单词: ${getWordsFromFeeds(items)}`);
  return items;
}

function readScholarship(json: unknown, day: number): Pick<WordChoiceResponse, "total" | "items"> {
  if (!isMap(json)) return {};
  const total = asInt(json.total) ?? 0;
  if (json.has_red_packet !== true) return { total };
  const items = asList(json.items, (item) =>
    isMap(item) ? new PlanRedPacket(item, day) : undefined,
  );
  const [first, second] = items ?? [];
  if (!first) return { total };
  if (second && items?.length === 2) {
    first.updateWithRedPacket(second);
    second.updateWithRedPacket(first);
  }
  return { total, items };
}

/** Tells that a film does not fit its word. Answers whether the service has taken it. */
export async function postUnfitWordVideo(report: {
  pkgId: number;
  gid: string | undefined;
  word: string | undefined;
}): Promise<boolean> {
  const { pkgId, gid, word } = report;
  const reply = await callWords("/qz_user/v1/unmatch_word_video", {
    send: post,
    params: { package: pkgId, gid, word },
    isSuccess: hasCode,
    log: "post unfit word video error 2:",
    refusalLog: "post unfit word video error 1:",
  });
  return typeof reply !== "string";
}
