/*
 * Collects a recording that arrives in slices and scores it. Each request adds its slice and its
 * time to the entry in `speeches` and gets the score so far; the one with `end` removes the entry,
 * joins the slices, keeps the audio and notes the reading of a word or a sentence.
 */
import type { SpeechRoutes } from "@/channels/service/speech";
import { dictionaryWord } from "./dictionary";
import { success } from "./envelope";
import { countReading } from "./games";
import { keepRecording, readSentence, readWord } from "./readings";
import { serve } from "./serve";
import { learnerOf } from "./topics";

interface Speech {
  sentence: string;
  /** Of the audio, in milliseconds. */
  time: number;
  slices: File[];
}

const types = { call: "2", sentence: "3", word: "4" };
const timePerWord = 280;
/** Calls go by it: the partner knows only the score. */
const passingScore = 60;
const speeches = new Map<string, Speech>();

/** Scores readings by how long they took: nobody says a sentence in half its time. */
export const speech = serve<SpeechRoutes>({
  "POST /qz_course/v1/audio": async (context) => {
    const { chunk, ...form } = await context.req.parseBody<Record<string, string | File>>();
    const fields = form as Record<string, string>;
    const { sentence = "", audio_id: id = crypto.randomUUID(), end, type } = fields;
    // The sentence is that of the first request; what later ones send is not used.
    const read = speeches.get(id) ?? { sentence, time: 0, slices: [] };
    read.time += Math.max(0, Number(fields.end_ts) - Number(fields.start_ts));
    // Placed by its number, so slices may arrive out of order; gaps are filtered out when they are
    // joined.
    if (chunk instanceof File) read.slices[Number(fields.sequence)] = chunk;
    speeches.set(id, read);
    const { score, badWords } = rate(read);

    const line = Number(fields.sentence_index);
    if (fields.game_id) {
      countReading(fields.game_id, line, Number(fields.sentence_type), score >= passingScore);
    }
    if (end) {
      speeches.delete(id);
      const audio = new Blob(read.slices.filter(Boolean));
      // Private windows keep no `Blob`.
      keepRecording(id, new Uint8Array(await audio.arrayBuffer()));
      const learner = learnerOf(context);
      const { topic_id: topic = "" } = fields;
      const word = type === types.word ? dictionaryWord(read.sentence)?.word : undefined;
      if (word) readWord({ learner, word, score, audio: id });
      if (type === types.call || type === types.sentence) {
        readSentence({ learner, topic, line, score, audio: id, badWords });
      }
    }
    return success(context, { audio_id: id, score, level: levelOf(score), bad_words: badWords });
  },
});

/**
 * Expects 280 ms a word. "How are you" needs 840 ms, so 420 ms give a share of 0.5, a score of 49
 * and the last two words as bad. Each word above 6 letters lowers the top score of 98 by 4, by 16
 * at most; one above 9 is always bad. The lower bound of 1 avoids dividing by zero when no word is
 * found.
 */
function rate({ sentence, time }: Speech): { score: number; badWords: number[] } {
  const words = sentence.match(/[\w'’-]+/g) ?? [];
  const share = Math.min(time / Math.max(words.length * timePerWord, 1), 1);
  const hard = words.filter((word) => word.length > 6).length;
  const score = Math.round(share * (98 - Math.min(4 * hard, 16)));
  const badWords = words.flatMap((word, place) =>
    place >= Math.floor(share * words.length) || word.length > 9 ? [place] : [],
  );
  return { score, badWords };
}

/**
 * Level 1 is the best: a score of 85 gives 1, 60 gives 2, 40 gives 3 and 39 gives 4.
 */
function levelOf(score: number): number {
  if (score >= 85) return 1;
  if (score >= passingScore) return 2;
  return score >= 40 ? 3 : 4;
}
