import { type Context, Hono } from "hono";
import { accountOf } from "./accounts";
import { failure, success } from "./envelope";
import { type Word, type WordBook, wordBooks } from "./word_books";
import { choicesOf, feedItemOf, offsetOf } from "./word_cards";
import { choices, WordProgress } from "./word_progress";

const usualDailyCount = 10;
const dailyCounts = [5, 10, 20, 30, 50];
const noReview = { review_cnt: 0, cur_round_cnt: 0, in_review: false };

/** Holds the words of all others. */
const generalBook: WordBook = {
  id: 9999,
  name: "词库",
  eng: "word_bank",
  fullName: "全部单词",
  category: "综合",
  words: [
    ...new Map(wordBooks.flatMap(({ words }) => words).map((word) => [word.word, word])).values(),
  ],
};
const books = [generalBook, ...wordBooks];

/** The end of the page that each learner got last. */
const lastWords = new Map<string, Word | undefined>();

const learnerOf = (context: Context) => accountOf(context)?.id ?? "guest";

function progressOf(context: Context, bookId: string | undefined): WordProgress | undefined {
  const book = books.find(({ id }) => id === Number(bookId));
  return book && new WordProgress(learnerOf(context), book);
}

const noBook = (context: Context) => failure(context, 1004, "词书不存在");

/** What is left to learn from a place on, and then what was only swiped past. */
function pageOf(learner: string, { book, left }: WordProgress, offset: number, count: number) {
  const isAhead = (word: Word) => offsetOf(book, word) >= offset;
  const page = [...left.filter(isAhead), ...left.filter((word) => !isAhead(word))];
  const [first, second] = page;
  // An app that reads on has the card that it asks from.
  const isReadOn =
    first && second && first === lastWords.get(learner) && offsetOf(book, first) === offset;
  const sent = page.slice(isReadOn ? 1 : 0).slice(0, count);
  lastWords.set(learner, sent.at(-1));
  return sent;
}

/** What the app knows of a learner's book. */
function recordOf({ book, counts, plan }: WordProgress) {
  const { dailyCount = 0, pushTime = "" } = plan ?? {};
  return {
    pkg_id: book.id,
    pkg_title: book.name,
    full_name: book.fullName,
    total_cnt: counts.total,
    has_learnt_cnt: counts.learnt,
    to_review_cnt: counts.toReview,
    today_learnt_cnt: counts.today,
    today_review_cnt: 0,
    has_known_cnt: counts.known,
    cover_image: `https://www.mirelo.example/cover/${(book.id % 4) + 1}.svg`,
    category: book.category,
    daily_count: dailyCount,
    total_days: counts.days,
    push_time: pushTime,
    has_finish_plan: dailyCount > 0 && counts.today >= dailyCount,
    has_finish_all: counts.learnt === counts.total,
    finish_rounds: dailyCount > 0 ? Math.floor(counts.today / dailyCount) : 0,
    study_review: noReview,
  };
}

/** The word books: their feeds, the learner's answers and plans. */
export const words = new Hono()
  .get("/qz_course/v1/word_pack", (context) =>
    success(context, { packs: books.map(({ id, name, eng }) => ({ id, name, eng })) }),
  )
  .get("/api/feed/mirelo_word/v1/", (context) => {
    const { client_extra_params = "{}", offset = "0", count = "100" } = context.req.query();
    const { pack_id } = JSON.parse(client_extra_params) as { pack_id?: string };
    const progress = progressOf(context, pack_id);
    if (!progress) return context.json({ message: "error", data: null });
    const page = pageOf(learnerOf(context), progress, Number(offset), Number(count));
    const data = page.map((word) => feedItemOf(progress.book, word));
    return context.json({ message: "success", data, has_more: data.length > 0 });
  })
  .post("/qz_user/v1/word_choice", async (context) => {
    const { pkg_id, word = "", choice = "" } = await formOf(context);
    const progress = progressOf(context, pkg_id);
    if (!progress) return noBook(context);
    const before = progress.counts;
    progress.answer(word, Number(choice));
    const { counts, plan } = progress;
    const dailyCount = plan?.dailyCount ?? 0;
    const isCounted = counts.today > before.today;
    const isOption = Number(choice) < choices.unknown;
    const options = isOption ? choicesOf(word, 4) : [];
    return success(context, {
      options: options.map((times, index) => times + Number(index === Number(choice))),
      today_learn_cnt: counts.today,
      to_review_cnt: counts.toReview,
      has_learnt_cnt: counts.learnt,
      total_words_cnt: counts.total,
      total_days: counts.days,
      has_study_plan: dailyCount > 0,
      finish_rounds: dailyCount > 0 ? Math.floor(counts.today / dailyCount) : 0,
      // Only the answer that finishes says so, or the learner is congratulated again and again.
      ...(isCounted && counts.today % dailyCount === 0 && { has_finish_plan: true }),
      ...(isCounted && counts.learnt === counts.total && { has_finish_all: true }),
      study_review: noReview,
    });
  })
  .get("/qz_user/v1/learn_record", (context) => {
    const { get_type, pkg_id } = context.req.query();
    const learner = learnerOf(context);
    const all = books.map((book) => new WordProgress(learner, book));
    const asked = get_type === "1" ? all : all.filter(({ book }) => book.id === Number(pkg_id));
    if (asked.length === 0) return noBook(context);
    return success(context, {
      records: asked.map(recordOf),
      categories: [...new Set(books.map(({ category }) => category))],
      if_has_wrong_words: all.some(({ counts }) => counts.wrong > 0),
    });
  })
  .get("/qz_user/v1/default_count", (context) => {
    const progress = progressOf(context, context.req.query("pkg_id"));
    if (!progress) return noBook(context);
    const { plan, book } = progress;
    return success(context, {
      total_cnt: book.words.length,
      default_cnt: plan?.dailyCount ?? usualDailyCount,
      default_push_time: plan?.pushTime || "19:00",
      count_list: dailyCounts,
    });
  })
  .post("/qz_user/v1/update_plan", async (context) => {
    const { pkg_id, daily_count, push_time = "", disable_push } = await formOf(context);
    const progress = progressOf(context, pkg_id);
    if (!progress) return noBook(context);
    progress.setPlan(Number(daily_count), disable_push === "2" ? "" : push_time.slice(0, 5));
    return success(context, {});
  })
  .get("/qz_course/v1/plan_calender_config", (context) =>
    success(context, { text: "把背单词的时间写进日历，到点就提醒你" }),
  );

const formOf = (context: Context) => context.req.parseBody<Record<string, string>>();
