/** How well a sentence was read. The service sends the member's number. */
export enum RecordSentenceLevel {
  noVoice,
  excellent,
  middle,
  bad,
  fail,
}

export interface SpeechResult {
  score: number;
  level: RecordSentenceLevel;
  /** The places of the badly read words. */
  badWords: number[] | undefined;
  /** Of the audio that the service keeps. */
  audioId: string | undefined;
}

export const isWellRead = (level: RecordSentenceLevel | undefined): boolean =>
  level === RecordSentenceLevel.excellent || level === RecordSentenceLevel.middle;
