import { learnerId, learnerStore, type Store } from "@/common/util/learner";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import { choices } from "@/word/util/word_answer";
import type { PostedAnswer } from "@/word/util/word_answer_services";
import { read } from "@/word/util/word_cache";
import { postWordAnswer } from "@/word/util/word_http_utils";

// Answers that have not reached the service, in their order.

interface QueuedAnswer {
  answer: PostedAnswer;
  tries: number;
}

const key = "key_word_answers";
/** An answer on which the service always fails no longer holds up the others by then. */
const mostTries = 20;

/** An entry that cannot be read holds up no other. */
function readQueue(store: Store): QueuedAnswer[] {
  return (store.getStringList(key) ?? []).flatMap((text) => {
    const queued = read(text, (json) => JSON.parse(json) as QueuedAnswer | null);
    return queued?.answer ? [queued] : [];
  });
}

function keepQueue(store: Store, queue: readonly QueuedAnswer[]): void {
  void store.setStringList(
    key,
    queue.map((queued) => JSON.stringify(queued)),
  );
}

/** Those whose answers are being posted. */
const posting = new Set<string>();

/** `owner`: the store of who gave the answer. */
export async function queueAnswer(answer: PostedAnswer, owner = learnerStore()): Promise<void> {
  const store = await owner;
  keepQueue(store, [...readQueue(store), { answer, tries: 0 }]);
}

/** Whether it says that the word is known, or no longer. No later answer may overtake that. */
export const isMark = ({ choice }: PostedAnswer): boolean =>
  choice === choices.known || choice === choices.unknown;

/** Whether the service has yet to hear of a mark of the word. */
export async function hasWaitingMark({ pkgId, word }: PostedAnswer): Promise<boolean> {
  const queue = readQueue(await learnerStore());
  return queue.some(
    ({ answer }) => isMark(answer) && answer.pkgId === pkgId && answer.word === word,
  );
}

/**
 * Posts the answers of the learner who is here, until one does not get through. Tells whether any
 * did, and whether some are left.
 */
export async function postQueuedAnswers(
  onReply: (answer: PostedAnswer, reply: WordChoiceResponse) => void,
): Promise<{ hasPosted: boolean; isLeft: boolean }> {
  const [learner, store] = await Promise.all([learnerId(), learnerStore()]);
  const isHere = async () => learner === (await learnerId());
  let [hasPosted, index] = [false, 0];
  if (posting.has(learner)) return { hasPosted, isLeft: false };
  posting.add(learner);
  try {
    while (await isHere()) {
      const queued = readQueue(store)[index];
      if (!queued) break;
      const { answer, tries } = queued;
      const reply = await postWordAnswer(answer);
      const isLost = reply === "lost";
      // Others may have joined meanwhile.
      const queue = readQueue(store);
      queue.splice(index, 1, ...(isLost ? [{ answer, tries: tries + 1 }] : []));
      keepQueue(store, queue);
      if (!isLost) {
        hasPosted = true;
        if (typeof reply !== "string" && (await isHere())) onReply(answer, reply);
      } else if (tries + 1 < mostTries) break;
      else index++;
    }
    return { hasPosted, isLeft: readQueue(store).length > 0 };
  } finally {
    posting.delete(learner);
  }
}
