import { timeSince } from "@/common/util/date_text";
import { OfLearner } from "@/common/util/learner";

const patience = 300_000;

/** When the learner has called whom. A call page closes with her calls, an answer may follow. */
const calls = new OfLearner(() => new Map<string, number>());

export function awaitAnswer(userId: string | undefined): void {
  if (userId !== undefined) calls.value.set(userId, Date.now());
}

/** The two have met, or the learner has turned him away. */
export function forgetAnswer(userId: string | undefined): void {
  calls.value.delete(userId ?? "");
}

/** Whether somebody may still accept a call of the learner's, though she has given him up. */
export const isAnswerAwaited = (userId: string | undefined): boolean =>
  timeSince(calls.value.get(userId ?? "") ?? -Infinity) < patience;
