import type { ReadLine, SpokenWord } from "@/channels/service/study";
import { asInt, asList, asText, isMap } from "@/toolkit/json";

const wordDuration = 5000;
/** For a sentence of which the service does not say how long it takes. */
const sentenceDuration = 10_000;

/** A sentence or a word to read aloud. */
export class WordSentence {
  eng: string | undefined;
  ch: string | undefined;
  duration: number | undefined;
  /** The places of the words that were missed. */
  wordIndex: number[] | undefined;
  standardAudio: string | undefined;
  score: number | undefined;
  isPassed: boolean | undefined;
  myAudio: string | undefined;
  localAudio: string | undefined;
  role: string | undefined;
  topicId: string | undefined;
  sentenceIndex: number | undefined;
  phonetic: string | undefined;
  basicExplains: string[] | undefined;

  /** A sentence of a dialogue. */
  static fromJson(this: void, json: unknown): WordSentence | undefined {
    if (!isMap<ReadLine>(json)) return undefined;
    const sentence = new WordSentence();
    sentence.eng = asText(json.English);
    sentence.ch = asText(json.Chinese);
    sentence.duration = asInt(json.Duration) || sentenceDuration;
    sentence.wordIndex = indexesOf(json.UnfamiliarWordIndexes);
    sentence.standardAudio = asText(json.Vid);
    sentence.score = asInt(json.Score);
    sentence.myAudio = asText(json.AudioId);
    sentence.role = asText(json.Role);
    sentence.topicId = asText(json.TopicId);
    sentence.sentenceIndex = asInt(json.Index);
    sentence.basicExplains = [];
    return sentence;
  }

  static fromWord(this: void, json: unknown): WordSentence | undefined {
    if (!isMap<SpokenWord>(json)) return undefined;
    const word = new WordSentence();
    word.eng = asText(json.vocabulary);
    word.duration = wordDuration;
    word.standardAudio = asText(json.audio_id);
    word.phonetic = asText(json.phonetic);
    word.basicExplains = asList(json.basic_explains, asText);
    return word;
  }

  toString(): string {
    return this.eng ?? "";
  }
}

// With one place unreadable, the others would mark only some of the missed words.
function indexesOf(value: unknown): number[] | undefined {
  const indexes = asList(value ?? [], asInt);
  return Array.isArray(value) && indexes?.length !== value.length ? undefined : indexes;
}
