import { media } from "./media";
import type { Word, WordBook } from "./word_books";

/** As a card numbers its questions. */
const types = { word: 1, translate: 2, listening: 3, sentence: 4 };
const wrongOptions = 3;

/** The place of a word in its book's feed. The feed keeps "0" and "1" for new and finished plans. */
export const offsetOf = ({ words }: WordBook, word: Word) => words.indexOf(word) + 2;

/** How many learners chose each option; most are right. */
export function choicesOf(text: string, count: number): number[] {
  const seed = [...text].reduce((sum, letter) => sum + letter.charCodeAt(0), 0);
  return Array.from({ length: count }, (_, index) =>
    index === 0 ? 300 + (seed % 90) : 20 + ((seed * (index + 6)) % 60),
  );
}

/** "v." of "v. 放弃" */
const kindOf = ({ meanings: [first = ""] }: Word) => first.split(" ")[0];

/** Words that could be taken for another one: of its kind, as far as there are enough. */
function similarTo(word: Word, words: Word[]): Word[] {
  const start = words.indexOf(word);
  const others = [...words.slice(start + 1), ...words.slice(0, start)];
  const isSimilar = (other: Word) => kindOf(other) === kindOf(word);
  return [...others.filter(isSimilar), ...others.filter((other) => !isSimilar(other))];
}

function exercisesOf(word: Word, words: Word[]) {
  const choices = [word, ...similarTo(word, words).slice(0, wrongOptions)];
  const counts = choicesOf(word.word, choices.length);
  const optionsOf = (textOf: (choice: Word) => string) =>
    choices.map((choice, index) => ({ text: textOf(choice), count: counts[index] }));
  const meanings = optionsOf(({ meanings: [first = ""] }) => first);
  const exercise = (exercise_type: number, exercise_title: string, options = meanings) => ({
    exercise_type,
    exercise_title,
    options,
  });
  return [
    exercise(types.word, ""),
    exercise(
      types.translate,
      word.meanings.join("；"),
      optionsOf((choice) => choice.word),
    ),
    exercise(types.listening, ""),
    exercise(types.sentence, word.example[0]),
  ];
}

/** A word as an item of a feed. The card is a text within the item's text. */
export function feedItemOf(book: WordBook, word: Word): { content: string } {
  const { id, words } = book;
  const index = words.indexOf(word);
  const { film, meanings, example, phonetic } = word;
  const [English, Chinese] = example;
  const exercises = exercisesOf(word, words);
  const audioId = `word-${word.word}`;
  const card = {
    ...exercises[0],
    vocabulary: word.word,
    phonetic,
    audio_id: media.has(audioId) ? audioId : "",
    basic_explains: meanings,
    example: { English, Chinese },
    exercises,
    extra_exercise_type: [],
    subtitle: film ? linesOf(film) : [],
    source: 2,
    question: film ? "2" : "1",
    review: "0",
    offset: String(offsetOf(book, word)),
  };
  const item = {
    id: `${id}${String(index).padStart(5, "0")}`,
    log_pb: { impr_id: `${id}-${index}` },
    raw_data: {
      title: word.word,
      action: { digg_count: 12 + ((index * 37) % 400), user_digg: 0 },
      large_image_list: [],
      video: film ? { video_id: film.id, width: 540, height: 960, duration: 9 } : {},
      service_info: { qz_data: { ezf_word: JSON.stringify(card) } },
    },
  };
  return { content: JSON.stringify(item) };
}

/** Everything in the films is said twice. */
function linesOf({ english, chinese }: NonNullable<Word["film"]>) {
  const line = { English: english, Chinese: chinese };
  return [
    { ...line, start: 500, end: 4300 },
    { ...line, start: 4500, end: 8700 },
  ];
}
