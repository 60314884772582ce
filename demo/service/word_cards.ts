import type { DailyWordCard, FeedContent, FeedItem, WordCard } from "@/channels/service/feed_item";
import { bareIdOf, type Film, saidAt } from "./content/films";
import { exercisesOf, type Word, type WordBook } from "./content/word_book";
import { coverAddress } from "./covers";
import { media } from "./media";

/** The place of a word in its book's feed, where 0 and 1 stand for new and finished plans. */
export const offsetOf = ({ words }: WordBook, word: Word) => words.indexOf(word) + 2;

/** How many learners chose each of a word's three options; most are right. */
export function choicesOf(word: string): number[] {
  const seed = [...word].reduce((sum, letter) => sum + letter.charCodeAt(0), 0);
  return [300 + (seed % 90), 20 + ((seed * 7) % 60), 20 + ((seed * 11) % 60)];
}

export const idOf = (book: WordBook, word: Word) =>
  `${book.id}${String(offsetOf(book, word)).padStart(5, "0")}`;

/**
 * A word as an item of a feed. The card is a text within the item's text. A learnt word is asked
 * for in another way, before its film; a daily one comes with a question of its own.
 */
export function feedItemOf(
  book: WordBook,
  word: Word,
  { isReview = false, isDaily = false } = {},
): FeedItem {
  const place = offsetOf(book, word);
  const { film, meanings, example, phonetic } = word;
  const [English, Chinese] = example;
  const counts = choicesOf(word.word);
  const exercises = exercisesOf(word).map(({ type, title, options }) => ({
    exercise_type: type,
    exercise_title: title,
    options: options.map((text, index) => ({ text, count: counts[index] })),
  }));
  const { exercise_type = 1, exercise_title, options = [] } = exercises[isReview ? 1 : 0] ?? {};
  const audioId = `word-${word.word}`;
  const card: WordCard = {
    exercise_type,
    exercise_title,
    options,
    vocabulary: word.word,
    phonetic,
    audio_id: media.has(audioId) ? audioId : "",
    basic_explains: meanings,
    example: { English, Chinese },
    exercises,
    extra_exercise_type: [],
    subtitle: film ? linesOf(film) : [],
    // From source 2 a film fills the page.
    source: film && film.width > film.height ? 1 : 2,
    question: film && !isReview ? "2" : "1",
    review: isReview ? "1" : "0",
    offset: String(place),
  };
  const daily: DailyWordCard = {
    ...card,
    options,
    id: place,
    word: word.word,
    question: `${word.word} 是什么意思？`,
    right_answer: 0,
  };
  const item: FeedContent = {
    id: idOf(book, word),
    log_pb: { impr_id: `${book.id}-${place}` },
    raw_data: {
      title: `听听 ${word.word} 怎么用`,
      action: { digg_count: 12 + ((place * 37) % 400), user_digg: 0 },
      // The card of a daily word writes no sentence over its film.
      ...(film && filmOf(film, isDaily ? film.id : bareIdOf(film))),
      service_info: {
        qz_data: isDaily
          ? { daily_word: JSON.stringify(daily) }
          : { ezf_word: JSON.stringify(card) },
      },
    },
  };
  return { content: JSON.stringify(item) };
}

/** A film as a part of a feed's item. */
export const filmOf = ({ cover, width, height }: Film, video_id: string) => ({
  large_image_list: [{ url: coverAddress(cover) }],
  video: { video_id, width, height, duration: 9 },
});

/** The words that are sent out day by day, by their ids. */
export function dailyWordsOf(book: WordBook): Map<string, FeedItem> {
  const words = book.words.filter(({ film }) => film);
  return new Map(
    words.map((word) => [idOf(book, word), feedItemOf(book, word, { isDaily: true })]),
  );
}

/** Everything in the films is said twice. */
function linesOf({ english, chinese }: Film) {
  const line = { English: english, Chinese: chinese };
  return [
    { ...line, start: saidAt[0], end: 3600 },
    { ...line, start: saidAt[1], end: 8400 },
  ];
}
