/*
 * Keeps readings of sentences and words per learner, along with the recordings, and lists those
 * that still score too low. An id is made of the learner and the place or word, so reading the
 * same thing again uses the same id. Reading a sentence also records its missed words, which then
 * appear among the words to improve.
 */
import { dialogueOf } from "./content/topic_category";
import { dictionaryWord } from "./dictionary";
import { now } from "./now";
import { Table } from "./store";
import { allTopics, findTopic, seededTopics } from "./topic_progress";
import { books } from "./word_learners";

interface Reading {
  readonly id: string;
  learner: string;
  /** The last one's; 0 for a word that was missed in a sentence. */
  score: number;
  /** The id of the recording; none for what was read long ago. */
  audio?: string;
  /** In seconds since the epoch. */
  time: number;
}

interface SentenceReading extends Reading {
  topic: string;
  line: number;
  /**
   * Positions in the English sentence split at spaces, counted from 0.
   */
  badWords: number[];
}

interface WordReading extends Reading {
  word: string;
}

interface Recording {
  readonly id: string;
  audio: Uint8Array;
}

/** From here on a word or a sentence needs no more practice. */
export const goodScore = 80;
const mostRecordings = 300;
const hour = 3600;
const demoLearner = "12000001";

/**
 * Sample scores run from 38 to 77, all below goodScore, so each row is listed for practice: index
 * 3 gives 38 + 51 % 40 = 49.
 */
const sentences = new Table<SentenceReading>("sentence_readings", () =>
  allTopics
    .slice(0, seededTopics)
    .flatMap((topic) => dialogueOf(topic).map((_, line) => ({ topic: topic.id, line })))
    .slice(0, 60)
    .map((place, index) => ({
      ...{ ...place, learner: demoLearner, score: 38 + ((index * 17) % 40), badWords: [index % 3] },
      ...{ id: `${demoLearner}/${place.topic}/${place.line}`, time: now() - (index + 30) * hour },
    })),
);

/**
 * Scores stay between 0 and 74 here: index 6 gives 78 % 75 = 3.
 */
const words = new Table<WordReading>("word_readings", () =>
  (books[0]?.words ?? []).slice(0, 100).map(({ word }, index) => ({
    ...{ id: `${demoLearner}/${word}`, learner: demoLearner, word },
    ...{ score: (index * 13) % 75, time: now() - (index + 30) * hour },
  })),
);

const recordings = new Table<Recording>("recordings", () => []);

/** What a learner has recorded, by its id. */
export const recordingOf = (id: string): Uint8Array | undefined => recordings.get(id)?.audio;

export function keepRecording(id: string, audio: Uint8Array): void {
  recordings.put({ id, audio });
  // Takes the first row for the oldest. With 301 rows, others holds 300 and that first one goes;
  // one put adds at most one row, so one deletion is enough.
  const [oldest, ...others] = recordings.all();
  if (oldest && others.length >= mostRecordings) recordings.delete(oldest.id);
}

export const sentenceReading = (learner: string, topic: string, line: number | string) =>
  sentences.get(`${learner}/${topic}/${line}`);

/**
 * Stores nothing if the topic or the line does not exist.
 */
export function readSentence(
  reading: Pick<SentenceReading, "learner" | "topic" | "line" | "score" | "audio" | "badWords">,
): void {
  const { learner, topic, line, badWords } = reading;
  const found = findTopic(topic);
  const spoken = found && dialogueOf(found)[line]?.English.split(" ");
  if (!spoken) return;
  sentences.put({ ...reading, id: `${learner}/${topic}/${line}`, time: now() });
  for (const place of badWords) {
    // The word is kept in the dictionary's form, not the sentence's; one it does not find is
    // skipped.
    const missed = dictionaryWord(spoken[place] ?? "")?.word;
    if (missed) readWord({ learner, word: missed, score: 0 });
  }
}

export function readWord(reading: Pick<WordReading, "learner" | "word" | "score" | "audio">): void {
  words.put({ ...reading, id: `${reading.learner}/${reading.word}`, time: now() });
}

/**
 * A score of exactly 80 is left out. Sorting is done on the new array from filter, not on the
 * table's.
 */
const toImprove = <T extends Reading>(table: Table<T>, learner: string): Readonly<T>[] =>
  table
    .all()
    .filter((reading) => reading.learner === learner && reading.score < goodScore)
    .sort((a, b) => b.time - a.time);

/** What a learner has still to improve, the latest first. */
export const sentencesToImprove = (learner: string) => toImprove(sentences, learner);
export const wordsToImprove = (learner: string) => toImprove(words, learner);
