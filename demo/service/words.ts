/*
 * Serves the learning side of the word books: the feed of new words, the answers, the plans and
 * the records. An answer is first written to WordProgress; the counts before and after tell
 * whether the word is newly learnt, and then the scene hands it to the plan's phase, the book
 * review or the mistakes round. Finishing a plan or a review round can pay a reward, which the
 * rewards table limits to one for each learner, book, day and kind. The end of the last feed page
 * is kept in memory only. The routes of wordLists are mounted beside these.
 */
import type { Context } from "hono";
import type { WordsRoutes } from "@/channels/service/words";
import { accounts, payScholarship } from "./accounts";
import type { Word } from "./content/word_book";
import { coverAddress } from "./covers";
import { failureWithoutCode, success, successWithoutCode } from "./envelope";
import { nowMs } from "./now";
import { serve } from "./serve";
import { Table } from "./store";
import { choicesOf, dailyWordsOf, feedItemOf, offsetOf } from "./word_cards";
import { books, learnerOf, noBook, progressOf } from "./word_learners";
import { wordLists } from "./word_lists";
import { MistakesReview } from "./word_mistakes";
import { WordPhase } from "./word_phase";
import { choices, dayOf, WordProgress } from "./word_progress";
import { WordReview } from "./word_review";

const usualDailyCount = 10;
const dailyCounts = [5, 10, 20, 30, 50];
/**
 * Answers under this id get their option counts back but touch no progress.
 */
const dailyWordBook = "99999";
/**
 * Should two books give the same key, the entry of the later book stands.
 */
const dailyWords = new Map(books.flatMap((book) => [...dailyWordsOf(book)]));

/** What the notification of today's word links to. */
export function dailyWordLink(): string {
  const ids = [...dailyWords.keys()];
  const day = Math.floor(dayOf(nowMs()) / 86_400_000);
  // The days step through the ids and begin again at the end: with 3 ids, day 20000 gives place 2
  // and day 20001 place 0. The link changes at four in the morning, as dayOf does.
  return `plorbkit1555://VideoListPage?gid=${ids[day % ids.length]}`;
}

/** Where an answer is given. */
const scenes = { review: "0", learning: "1", mistakes: "2" };

/** The end of the page that each learner got last of a book. */
const lastWords = new Map<string, Word | undefined>();

/** What is left to learn from a place on, and then what was only swiped past. */
function pageOf({ id, book, left }: WordProgress, offset: number, count: number) {
  const isAhead = (word: Word) => offsetOf(book, word) >= offset;
  // Words before the offset go to the end instead of being dropped, so they come round again until
  // they are learnt.
  const page = [...left.filter(isAhead), ...left.filter((word) => !isAhead(word))];
  // A second word is required below because the only word left must be sent again, not skipped as
  // already on screen.
  const [first, second] = page;
  // An app that reads on has the card that it asks from.
  const isReadOn =
    first && second && first === lastWords.get(id) && offsetOf(book, first) === offset;
  // Say the words at 3, 7 and 9 are left and the app reads on from 7 with count 2. The page is 7,
  // 9, 3; the 7 is dropped, and 9 and 3 are sent.
  const sent = page.slice(isReadOn ? 1 : 0).slice(0, count);
  lastWords.set(id, sent.at(-1));
  return sent;
}

/** What the app knows of a learner's book. */
function recordOf(progress: WordProgress) {
  const { book, counts, plan } = progress;
  const { dailyCount = 0, pushTime = "" } = plan ?? {};
  return {
    pkg_id: book.id,
    pkg_title: book.name,
    full_name: book.fullName,
    total_cnt: counts.total,
    has_learnt_cnt: counts.learnt,
    to_review_cnt: counts.toReview,
    today_learnt_cnt: counts.today,
    today_review_cnt: counts.reviewedToday,
    has_known_cnt: counts.known,
    cover_image: coverAddress(book.cover),
    category: book.category,
    daily_count: dailyCount,
    total_days: counts.days,
    push_time: pushTime,
    has_finish_plan: dailyCount > 0 && counts.today >= dailyCount,
    has_finish_all: counts.learnt === counts.total,
    finish_rounds: dailyCount > 0 ? Math.floor(counts.today / dailyCount) : 0,
    study_review: new WordPhase(progress).state,
  };
}

/** The rewards that were paid, by learner, book, day and kind. */
const rewards = new Table<{ readonly id: string }>("word_rewards", () => []);
/**
 * For each kind, the type of the daily packet and then that of the extra one.
 */
const packetTypes = { learning: [4, 6], review: [5, 7] };
const extraDays = 5;

/** The red packets for a day's work, with an extra one now and then; once a day. */
function rewardFor({ id, learner }: WordProgress, kind: "learning" | "review", days: number) {
  // The book is part of the id, so each book has its own reward for the day.
  const reward = `${id}/${dayOf(nowMs())}/${kind}`;
  // A guest has no account, so nothing is paid or recorded for one.
  const isNew = accounts.get(learner) !== undefined && !rewards.get(reward);
  const [type, extraType] = packetTypes[kind];
  // On day 3 the extra packet is 2 days off. On day 5 both are given, 30 + 200 = 230, and the
  // count starts again at 5.
  const packets = [{ type, amount: 30, extra_diff: extraDays - (days % extraDays) }];
  if (days % extraDays === 0) packets.push({ type: extraType, amount: 200, extra_diff: extraDays });
  if (isNew) {
    // This record is what stops a second payment when the plan or another round is finished later
    // the same day.
    rewards.put({ id: reward });
    const amount = packets.reduce((sum, packet) => sum + packet.amount, 0);
    payScholarship(learner, amount, kind === "learning" ? "背单词奖金" : "复习奖金");
  }
  // Read after the payment, so that the total can include it.
  const total = accounts.get(learner)?.scholarship ?? 0;
  return { scholarship2: { total, has_red_packet: isNew, items: isNew ? packets : [] } };
}

/** 1 while the day's packet is still to be earned. */
function packetLeft(learner: string, kind: "learning" | "review"): 0 | 1 {
  const end = `/${dayOf(nowMs())}/${kind}`;
  // A packet from any one book counts. The slash after the learner keeps "1" from matching the
  // rewards of "12".
  return rewards.all().some(({ id }) => id.startsWith(`${learner}/`) && id.endsWith(end)) ? 0 : 1;
}

/** What an answer in the feed of new words brings about. */
function answerLearning(progress: WordProgress, word: string, choice: number, isNewWord: boolean) {
  const { counts, plan } = progress;
  const dailyCount = plan?.dailyCount ?? 0;
  // The counts already include this answer, which the caller has noted before.
  const isLast = isNewWord && counts.learnt === counts.total;
  // With a daily count of 10 the 10th and the 20th new word finish, and so does the last word of
  // the book, even as the 23rd. Without a plan nothing finishes.
  const isFinished = isNewWord && dailyCount > 0 && (isLast || counts.today % dailyCount === 0);
  const isRight = choice === choices.right || choice === choices.known;
  const phase = new WordPhase(progress).answer(word, { isRight, isLearnt: isNewWord });
  return {
    study_review: phase.state,
    ...(phase.next.length > 0 && {
      next_words: phase.next.map((each) => feedItemOf(progress.book, each, { isReview: true })),
    }),
    // Only the answer that finishes says so, or the learner is congratulated again and again.
    ...(isFinished && { has_finish_plan: true, ...rewardFor(progress, "learning", counts.days) }),
    ...(isLast && { has_finish_all: true }),
  };
}

function answerReview(progress: WordProgress, word: string, choice: number) {
  const state = new WordReview(progress).answer(word, choice);
  // The review days already include today, since a right answer adds it before the round can end.
  return {
    new_review: state,
    ...(state.has_finish_round && rewardFor(progress, "review", state.total_review_days)),
  };
}

/** The word books: their feeds, the learner's answers and plans. */
export const words = serve<WordsRoutes>({
  "GET /qz_pay/v1/study_plan_red_packet": (context) => {
    const learner = learnerOf(context);
    return success(context, {
      has_learn_red_packet: packetLeft(learner, "learning"),
      has_review_red_packet: packetLeft(learner, "review"),
    });
  },
  "GET /qz_course/v1/word_pack": (context) =>
    success(context, { packs: books.map(({ id, name, eng }) => ({ id, name, eng })) }),
  "GET /qz_course/v1/stream_video": (context) => {
    const { gids = "" } = context.req.query();
    return success(context, { [gids]: dailyWords.get(gids) });
  },
  "GET /api/feed/mirelo_word/v1/": (context) => {
    const { client_extra_params = "{}", offset = "0", count = "100" } = context.req.query();
    // Without parameters the pack id is undefined, which finds no book and ends in the failure
    // below.
    const { pack_id } = JSON.parse(client_extra_params) as { pack_id?: string };
    const progress = progressOf(context, pack_id);
    if (!progress) return failureWithoutCode(context);
    const page = pageOf(progress, Number(offset), Number(count));
    const data = page.map((word) => feedItemOf(progress.book, word));
    // Any word on the page promises more, because pageOf comes back to words swiped past. The feed
    // ends once none is left to learn.
    return successWithoutCode(context, data, { has_more: data.length > 0 });
  },
  "POST /qz_user/v1/word_choice": async (context) => {
    const form = await formOf(context);
    const { pkg_id, word = "", scene = scenes.learning, cheat } = form;
    const choice = Number(form.choice);
    // Choices from 98 on are not options of the question, so they get no counts.
    const options = choice < choices.unknown ? choicesOf(word) : [];
    // Adds the learner's own choice to the reply: counts of 4, 1, 0, 2 with choice 2 become 4, 1,
    // 1, 2.
    const counted = options.map((times, index) => times + Number(index === choice));
    if (pkg_id === dailyWordBook) return success(context, { options: counted });
    const progress = progressOf(context, pkg_id);
    if (!progress) return noBook(context);
    // Must be read before the answer is noted. Only a word learnt for the first time raises the
    // count, as a repeated right answer keeps its old moment.
    const before = progress.counts.learnt;
    progress.answer(word, choice, { isCheat: cheat === "1" });
    const { counts, plan } = progress;
    const dailyCount = plan?.dailyCount ?? 0;
    // The part of the scene is spread last, so in learning its study_review replaces the one read
    // before the phase saw the answer.
    return success(context, {
      options: counted,
      today_learn_cnt: counts.today,
      to_review_cnt: counts.toReview,
      has_review_cnt: counts.reviewedToday,
      has_learnt_cnt: counts.learnt,
      total_words_cnt: counts.total,
      total_days: counts.days,
      has_study_plan: dailyCount > 0,
      finish_rounds: dailyCount > 0 ? Math.floor(counts.today / dailyCount) : 0,
      study_review: new WordPhase(progress).state,
      ...(scene === scenes.learning &&
        answerLearning(progress, word, choice, counts.learnt > before)),
      ...(scene === scenes.review && answerReview(progress, word, choice)),
      ...(scene === scenes.mistakes && {
        wrong_words_review: new MistakesReview(progress).answer(word, choice),
      }),
    });
  },
  "POST /qz_user/v1/unmatch_word_video": (context) => success(context, {}),
  "GET /qz_user/v1/learn_record": (context) => {
    const { get_type, pkg_id } = context.req.query();
    const learner = learnerOf(context);
    const all = books.map((book) => new WordProgress(learner, book));
    // Type "1" asks for the records of all books, anything else for the one named.
    const asked = get_type === "1" ? all : all.filter(({ book }) => book.id === Number(pkg_id));
    if (asked.length === 0) return noBook(context);
    // The categories and the mark for mistakes cover all books, even when one record was asked
    // for.
    return success(context, {
      records: asked.map(recordOf),
      categories: [...new Set(books.map(({ category }) => category))],
      if_has_wrong_words: all.some(({ mistaken }) => mistaken.length > 0),
    });
  },
  "GET /qz_user/v1/default_count": (context) => {
    const progress = progressOf(context, context.req.query("pkg_id"));
    if (!progress) return noBook(context);
    const { plan, book } = progress;
    // An empty push time means no reminder, yet the form still suggests 19:00; hence the looser
    // fallback there than for the count.
    return success(context, {
      total_cnt: book.words.length,
      default_cnt: plan?.dailyCount ?? usualDailyCount,
      default_push_time: plan?.pushTime || "19:00",
      count_list: dailyCounts,
    });
  },
  "POST /qz_user/v1/update_plan": async (context) => {
    const { pkg_id, daily_count, push_time = "", disable_push } = await formOf(context);
    const progress = progressOf(context, pkg_id);
    if (!progress) return noBook(context);
    // "19:00:00" is stored as "19:00". Changing only the reminder keeps the day's progress, since
    // the plan starts anew only with another daily count.
    progress.setPlan(Number(daily_count), disable_push === "2" ? "" : push_time.slice(0, 5));
    return success(context, {});
  },
  "GET /qz_course/v1/plan_calender_config": (context) =>
    success(context, { text: "把背单词的时间写进日历，到点就提醒你" }),
}).route("/", wordLists);

/**
 * Defined below its users, which works because the handlers call it only on a request, after the
 * module has loaded.
 */
const formOf = (context: Context) => context.req.parseBody<Record<string, string>>();
