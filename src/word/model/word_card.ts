/*
 * Turns the service's JSON for a word into one mutable card that holds the quiz and what the
 * learner did on it. The static builders fill the default question, and fromJsonString also puts
 * the extra exercises into a map by type. The getters for options, answer, title and type then
 * consult selectedQuestionType to decide between the default question and one of those exercises,
 * so setting that one field switches the quiz. The right answer is known by object identity: it is
 * taken from the list before the shuffle and later compared with selectedOption.
 */
import type {
  CardQuestion,
  DailyWordCard,
  WordCard,
  WordExample,
} from "@/channels/service/feed_item";
import type { WordBasics, WordSound } from "@/channels/service/word_lists";
import { Subtitle } from "@/course/model/subtitle";
import { asInt, asList, asText, fieldsOf, isMap, parseJson, type Unread } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import type { WordSentence } from "@/word/model/review_item";
import { readOptions, resortOption, type WordOption } from "@/word/model/word_card_option";
import type { WordChoiceResponse } from "@/word/model/word_card_response";

/**
 * The exercise type is the index, so 0 and 1 both give "word" and 3 gives "listening"; a new order
 * here would change what analytics receive.
 */
const questionTypes = ["word", "word", "translate", "listening", "sentence"];
const dailyWordPush = "daily_word_push";

/** What a card takes from the daily word that it shows. */
interface DailyWordSource {
  id?: string | undefined;
  options: WordOption[];
  answer?: WordOption | undefined;
}

export class Exercise {
  exerciseType = 0;
  exerciseTitle: string | undefined;
  options: WordOption[] = [];
  answer: WordOption | undefined;

  /**
   * An entry without a readable type yields no exercise, because the type is the key under which
   * the card files it. `this: void` lets the method be handed to asList unbound.
   */
  static fromJson(this: void, question: unknown): Exercise | undefined {
    const json = fieldsOf<CardQuestion>(question);
    const type = asInt(json.exercise_type);
    if (type === undefined) return undefined;
    const exercise = new Exercise();
    exercise.exerciseType = type;
    exercise.exerciseTitle = asText(json.exercise_title);
    const { options, answer } = readOptions(json.options);
    exercise.options = options;
    exercise.answer = answer;
    // The answer is already held as an object, so shuffling cannot change which one is right. A
    // list sun, moon, star may come out as moon, star, sun: the answer is still sun with index 0,
    // now labelled C.
    resortOption(options);
    return exercise;
  }
}

/** A word with its quiz, and what the learner did on it. */
export class WordItem {
  gid: string | undefined;
  source: number | undefined;
  /** Stands in for the word of a daily card until that is learned. */
  word: string | undefined;
  vocabulary: string | undefined;
  audioId: string | undefined;
  defaultOptions: WordOption[] = [];
  defaultAnswer: WordOption | undefined;
  selectedOption: WordOption | undefined;
  lastSelectedOption: WordOption | undefined;
  basicExplains: string[] = [];
  exampleEnglish: string | undefined;
  exampleChinese: string | undefined;
  phonetic: string | undefined;
  learned = false;
  showVideo = false;
  /** "1" shows the quiz first, anything else the video. */
  question: string | undefined;
  review: number | undefined;
  isReview = false;
  subtitles: Subtitle[] = [];
  dailyWord: DailyWordSource | undefined;
  watchedVideo = false;
  autoWatchedVideo = false;
  iKnow = false;
  answering = false;
  videoFrom: string | undefined;
  pushText: string | undefined;
  offset: string | undefined;
  defaultExerciseType = 0;
  defaultExerciseTitle: string | undefined;
  markedUnfit = false;
  incorrectTimes = 0;
  unknownTimes = 0;
  /** 0 while the default exercise applies. */
  selectedQuestionType = 0;
  exercises = new Map<number, Exercise>();
  extraExerciseType: number[] | undefined;
  countedToday = false;
  fromCache = false;
  choiceResponse: WordChoiceResponse = {};

  /** Throws when the text holds no card. */
  static fromJsonString(this: void, content: string): WordItem {
    const json = readObject<WordCard>(content);
    const card = new WordItem();
    const { options, answer } = readOptions(json.options);
    card.defaultOptions = options;
    card.defaultAnswer = answer;
    card.subtitles = asList(json.subtitle, Subtitle.fromJson) ?? [];
    const exercises = asList(json.exercises, Exercise.fromJson) ?? [];
    // If two exercises share a type, the later one replaces the earlier.
    card.exercises = new Map(exercises.map((exercise) => [exercise.exerciseType, exercise]));
    card.extraExerciseType = asList(json.extra_exercise_type, asInt) ?? [];
    card.readCommon(json);
    // This is the same array as defaultOptions, so the card sees the new order and labels.
    resortOption(options);
    return card;
  }

  /**
   * Options and answer come from the daily word and are shared with it, not copied or shuffled
   * here; any options in the content are ignored. The exercises map stays empty, so
   * changeExerciseType does nothing on such a card.
   */
  static fromDailyWord(this: void, dailyWord: DailyWordSource, content: string): WordItem {
    const json = readObject<DailyWordCard>(content);
    const card = new WordItem();
    card.dailyWord = dailyWord;
    card.defaultOptions = dailyWord.options;
    card.defaultAnswer = dailyWord.answer;
    card.word = asText(json.word);
    card.readCommon(json);
    return card;
  }

  /**
   * The given word is the fallback name, both when there is no info and when the info lacks its
   * Vocabulary. readCommon does not run, so fields such as question and source stay undefined.
   */
  static fromWrongWordJson(this: void, info: unknown, word: string): WordItem {
    const card = new WordItem();
    card.vocabulary = word;
    if (!isMap<WordBasics>(info)) return card;
    card.vocabulary = asText(info.Vocabulary) ?? word;
    const sounds =
      asList(info.Pronounces, (item) => (isMap<WordSound>(item) ? item : undefined)) ?? [];
    // Prefers the first sound with a phonetic, else takes the last one, and reads phonetic and
    // audio from that same sound so that they match. With no sounds both stay undefined.
    const sound = sounds.find(({ Phonetic }) => asText(Phonetic) !== undefined) ?? sounds.at(-1);
    card.phonetic = asText(sound?.Phonetic);
    card.audioId = asText(sound?.AudioId);
    card.basicExplains = asList(info.BasicExplains, asText) ?? [];
    return card;
  }

  get exercise(): Exercise | undefined {
    return this.exercises.get(this.selectedQuestionType);
  }

  get options(): WordOption[] {
    return this.chosenExercise?.options ?? this.defaultOptions;
  }

  /**
   * Unlike options, this does not fall back with `??`: a chosen exercise without an answer must
   * give undefined, since the default answer belongs to another list.
   */
  get answer(): WordOption | undefined {
    return this.chosenExercise ? this.chosenExercise.answer : this.defaultAnswer;
  }

  get exerciseTitle(): string | undefined {
    return this.chosenExercise ? this.chosenExercise.exerciseTitle : this.defaultExerciseTitle;
  }

  get exerciseType(): number {
    return this.selectedQuestionType || this.defaultExerciseType;
  }

  /** As analytics name it. */
  get questionType(): string {
    return questionTypes[this.exerciseType] ?? "unknown";
  }

  /**
   * Compares objects, not texts, so selectedOption has to be taken from the current options. The
   * first check keeps an unanswered card without an answer from counting as right.
   */
  get answerRight(): boolean {
    return this.selectedOption !== undefined && this.selectedOption === this.answer;
  }

  get fromPush(): boolean {
    return this.videoFrom === dailyWordPush;
  }

  /**
   * Computed afresh, so it follows a later change of videoFrom, whereas showVideo keeps the value
   * that readCommon gave it.
   */
  get showWordVideoFirst(): boolean {
    return this.question !== "1" || this.fromPush;
  }

  get alwaysShowVideo(): boolean {
    return this.showWordVideoFirst && !this.learned;
  }

  get logStr(): string {
    return [this.vocabulary, this.question, this.exerciseType].map(textOf).join(" ");
  }

  /**
   * The same word with different exercise types counts as two cards until either was counted
   * today. "sun" with type 1 and "sun" with type 3 differ at first, and are the same once one has
   * countedToday.
   */
  isSameAs(other: WordItem | undefined): boolean {
    if (!other || this.vocabulary !== other.vocabulary) return false;
    const counted = this.countedToday || other.countedToday;
    return counted || this.exerciseType === other.exerciseType;
  }

  /**
   * Overwrites the default question, whose former options are not kept. A nonzero
   * selectedQuestionType with an exercise still takes precedence, and a type without an exercise
   * changes nothing.
   */
  changeExerciseType(type: number): void {
    const exercise = this.exercises.get(type);
    if (!exercise) return;
    this.defaultExerciseType = type;
    this.defaultExerciseTitle = exercise.exerciseTitle;
    this.defaultOptions = exercise.options;
    this.defaultAnswer = exercise.answer;
  }

  /**
   * 0 means the default question even if the map holds an exercise of type 0.
   */
  private get chosenExercise(): Exercise | undefined {
    return this.selectedQuestionType === 0 ? undefined : this.exercise;
  }

  private readCommon(json: Unread<WordCard>): void {
    const example = fieldsOf<WordExample>(json.example);
    this.audioId = asText(json.audio_id);
    this.vocabulary = asText(json.vocabulary);
    this.basicExplains = asList(json.basic_explains, asText) ?? [];
    this.exampleEnglish = asText(example.English);
    this.exampleChinese = asText(example.Chinese);
    // A missing source counts as 2 and so takes the first branch below.
    this.source = asInt(json.source) ?? 2;
    this.videoFrom = this.source === 2 || this.source === 3 ? "Tivvo" : "ED";
    this.pushText = asText(json.push_text);
    this.question = asText(json.question) ?? "1";
    // Must follow videoFrom and question, from which showWordVideoFirst is derived.
    this.showVideo = this.showWordVideoFirst;
    this.review = asInt(json.review) ?? 0;
    this.isReview = asText(json.review) === "1";
    // The loose comparison catches null and undefined but lets an offset of 0 through.
    this.offset = json.offset == null ? undefined : textOf(json.offset);
    this.phonetic = asText(json.phonetic);
    this.defaultExerciseType = asInt(json.exercise_type) ?? 0;
    this.defaultExerciseTitle = asText(json.exercise_title) ?? "";
  }
}

/** A card for the words to improve of the learning record. */
export class WordItemAdapter extends WordItem {
  /**
   * Leaves the quiz empty and shares the record's list of explanations instead of copying it.
   */
  constructor(record: WordSentence) {
    super();
    this.vocabulary = record.eng;
    this.audioId = record.standardAudio;
    this.basicExplains = record.basicExplains ?? [];
  }
}

/**
 * Checks only that the content is an object. Its fields stay unread, which is why callers pass
 * each through asText, asInt and the like.
 */
function readObject<T extends object>(content: string): Unread<T> {
  const json = parseJson(content);
  if (!isMap<T>(json)) throw new TypeError("The word card is no object");
  return json;
}
