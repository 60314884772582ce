import type { Store } from "@/common/util/learner";
import { choices } from "@/word/util/word_answer";
import type { PostedAnswer } from "@/word/util/word_answer_types";
import { read } from "@/word/util/word_cache";

// Answers to which the service has not replied yet, in their order.

export interface QueuedAnswer {
  /** By which the service knows an answer that it has had already. */
  readonly id: string;
  readonly answer: PostedAnswer;
  /** How often it was sent again in vain. */
  readonly tries: number;
}

const key = "key_word_answers";
/** An answer that the service never takes lets the others pass after that. */
const fewTries = 3;

/** An entry that cannot be read holds up no other. */
export function readQueue(store: Store): QueuedAnswer[] {
  return (store.getStringList(key) ?? []).flatMap((text) => {
    const queued = read(text, (json) => JSON.parse(json) as QueuedAnswer | null);
    if (!queued?.answer) return [];
    // Earlier versions of the app gave no ids, and books another name.
    const { id = encodeURIComponent(text), answer } = queued;
    const { pkgId = answer.bookId } = answer as { pkgId?: number };
    return [{ ...queued, id, answer: { ...answer, bookId: pkgId } }];
  });
}

function keepQueue(store: Store, queue: readonly QueuedAnswer[]): void {
  void store.setStringList(
    key,
    queue.map((queued) => JSON.stringify(queued)),
  );
}

export function queueAnswer(store: Store, answer: PostedAnswer): QueuedAnswer {
  const queued = { id: crypto.randomUUID(), answer, tries: 0 };
  keepQueue(store, [...readQueue(store), queued]);
  return queued;
}

/** Takes it out of the queue unless it is to stay there as `changed`. */
export function settleAnswer(store: Store, { id }: QueuedAnswer, changed?: QueuedAnswer): void {
  keepQueue(
    store,
    readQueue(store).flatMap((queued) => (queued.id === id ? (changed ?? []) : queued)),
  );
}

/** Whether it says that the word is known, or no longer. */
const isMark = ({ choice }: PostedAnswer): boolean =>
  choice === choices.known || choice === choices.unknown;

/** A mark overtakes no earlier answer on its word, and no later one overtakes the mark. */
export function isHeldUp({ id, answer }: QueuedAnswer, queue: readonly QueuedAnswer[]): boolean {
  const earlier = queue.slice(
    0,
    queue.findIndex((each) => each.id === id),
  );
  return earlier.some(
    ({ answer: other }) =>
      other.bookId === answer.bookId &&
      other.word === answer.word &&
      (isMark(answer) || isMark(other)),
  );
}

/** Which answer to send again, if any; `isOnItsWay` knows those that need not be. */
export function nextAnswer(
  queue: readonly QueuedAnswer[],
  isOnItsWay: (id: string) => boolean,
): QueuedAnswer | undefined {
  const rank = ({ tries }: QueuedAnswer) => Math.max(tries, fewTries);
  return queue
    .filter((queued) => !isOnItsWay(queued.id) && !isHeldUp(queued, queue))
    .sort((a, b) => rank(a) - rank(b))[0];
}
