/** How far a dialogue has been read. Each round begins with a new one. */
export class DialogueProgress {
  /** Before the first line it is -1. */
  sentenceIndex = -1;
  /** Missed readings of the current line, by the learner and by the partner. */
  failTimes = 0;
  partnerFailTimes = 0;
  /** Of the lines that were passed. */
  readonly myScores: number[] = [];
  readonly partnerScores: number[] = [];
  /** Lines that the learner has passed at once without the English text. */
  sentenceWithoutSubtitle = 0;
  /** Whether the English text is hidden until a line is missed. */
  subtitleClosed = false;
  /** Whether the learner has had it at all. */
  withSubtitle = true;
  /** The most help that a line has given, from 1, its whole text, to 3, none of it. */
  tipsType = 1;

  /** Missing until the service has said it. */
  canAcquireBonusPoint: boolean | undefined;
  /** Points that the learner has seen, and of which the service has not been told. */
  shownPoints = 0;
  /** The service's name for the round, under which its lines are scored. */
  gameId: string | undefined;
}

/** The mean of the scores; 80 without any. */
export function finalScoreOf(scores: readonly number[]): number {
  const sum = scores.reduce((total, score) => total + score, 0);
  return scores.length ? Math.trunc(sum / scores.length) : 80;
}
