import type { Id } from "@/channels/service/values";

/** Scores what is read aloud, while it is still spoken. */
export interface SpeechRoutes {
  /** A slice of a recording, as a form with files. The fields are texts. */
  "POST /qz_course/v1/audio": {
    args: {
      /** The audio: Opus where `compress_type` says so. */
      chunk: Uint8Array;
      compress_type?: "opus";
      /** In bytes. */
      length: string;
      /** Counts the slices, from 1. The first and the last one may come again. */
      sequence: string;
      /** When the slice was begun and ended, in milliseconds since the epoch. */
      start_ts: string;
      end_ts: string;
      /** "1" with the last slice. */
      end?: "1";
      /** 0 is a lesson's, 1 a dubbing's, 2 a call's, 3 a card's with a sentence, 4 one with a word. */
      type?: string;
      /** With the first slice: what is to be read, or what may be said in its place. */
      sentence?: string;
      alternative_english?: string;
      /** From the second slice on: the id that the first one was given. */
      audio_id?: string;
      topic_id?: string;
      /** The line's place in the dialogue. */
      sentence_index?: string;
      game_id?: string;
      /** How much help she had: 1 is the whole text, 2 part of it, 3 none. */
      sentence_type?: string;
      lesson_id?: string;
      video_id?: string;
    };
    /** Each slice is answered with the score of all that was heard until then. */
    data: {
      audio_id: Id;
      /** Up to 100. */
      score: number;
      /** 1 is good and 2 middling: these pass. 3 is bad, 4 has failed; 0 or none heard nothing. */
      level?: number;
      /** The places of the words that were missed. */
      bad_words?: number[];
    };
  };
}
