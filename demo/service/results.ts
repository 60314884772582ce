import type { Context } from "hono";
import { accountOf } from "./accounts";
import { Table } from "./store";

/** How far learners are with a lesson, by the app's numbers. */
export const progress = {
  classFinished: 2,
  challengeFailed: 4,
  practised: 5,
  passed: 6,
  passedHigh: 7,
} as const;

/** The learner's best challenge of a lesson. */
export interface Best {
  score: number;
  usedSubtitle: boolean;
  timestamp: string;
  vids: string[];
}

interface Result {
  /** The learner's id, and the lesson's. */
  readonly id: string;
  status: number;
  best?: Best;
  /** What the lesson has paid so far, in fen. */
  paid: number;
  hadHighRedPacket: boolean;
}

const firstResult = (lesson: string, score: number): Result => ({
  id: `12000001/${lesson}`,
  status: progress.passed,
  best: { score, usedSubtitle: false, timestamp: "", vids: [] },
  paid: 150,
  hadHighRedPacket: score >= 90,
});

const results = new Table<Result>("lesson_results", () => [
  firstResult("1103", 88),
  firstResult("1104", 85),
  firstResult("1203", 92),
]);

/** Guests of the demo phone share one learner. */
export const learnerOf = (context: Context) => accountOf(context)?.id ?? "0";

export function resultOf(learner: string, lessonId: string): Readonly<Result> {
  const id = `${learner}/${lessonId}`;
  return results.get(id) ?? { id, status: 0, paid: 0, hadHighRedPacket: false };
}

/** What has been reached once stays. */
export function putResult(result: Result): void {
  const { status = 0 } = results.get(result.id) ?? {};
  results.put({ ...result, status: Math.max(status, result.status) });
}
