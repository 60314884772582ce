import { Hono } from "hono";
import { success } from "./envelope";

interface Reading {
  words: string[];
  /** Of the audio, in milliseconds. */
  time: number;
}

const timePerWord = 280;
const readings = new Map<string, Reading>();

/** Scores readings by how long they took: nobody says a sentence in half its time. */
export const speech = new Hono().post("/qz_course/v1/audio", async (context) => {
  const form = await context.req.parseBody<Record<string, string>>();
  const { sentence = "", audio_id: id = crypto.randomUUID() } = form;
  const reading = readings.get(id) ?? { words: sentence.match(/[\w'’-]+/g) ?? [], time: 0 };
  reading.time += Math.max(0, Number(form.end_ts) - Number(form.start_ts));
  readings.set(id, reading);
  if (form.end) readings.delete(id);
  const { score, badWords } = rate(reading);
  return success(context, { audio_id: id, score, level: levelOf(score), bad_words: badWords });
});

function rate({ words, time }: Reading): { score: number; badWords: number[] } {
  const share = Math.min(time / Math.max(words.length * timePerWord, 1), 1);
  const hard = words.filter((word) => word.length > 6).length;
  const score = Math.round(share * (98 - Math.min(4 * hard, 24)));
  const badWords = words.flatMap((word, place) =>
    place >= Math.floor(share * words.length) || word.length > 9 ? [place] : [],
  );
  return { score, badWords };
}

function levelOf(score: number): number {
  if (score >= 85) return 1;
  if (score >= 65) return 2;
  return score >= 40 ? 3 : 4;
}
