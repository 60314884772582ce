import { learnerId, learnerStore } from "@/common/util/learner";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import { choices } from "@/word/util/word_answer";
import type { PostedAnswer } from "@/word/util/word_answer_services";
import { postWordAnswer } from "@/word/util/word_http_utils";

// Answers that have not reached the service, in their order.

interface QueuedAnswer {
  answer: PostedAnswer;
  tries: number;
}

const key = "key_word_answers";
/** An answer on which the service always fails no longer holds up the others by then. */
const mostTries = 20;

const textOf = (queued: QueuedAnswer) => JSON.stringify(queued);

/** Those whose answers are being posted. */
const posting = new Set<string>();

/** `owner`: the store of who gave the answer. */
export async function queueAnswer(answer: PostedAnswer, owner = learnerStore()): Promise<void> {
  const store = await owner;
  const queue = store.getStringList(key) ?? [];
  void store.setStringList(key, [...queue, textOf({ answer, tries: 0 })]);
}

/**
 * Whether the service has yet to hear that the word was marked as known, or no longer. What comes
 * after that must not overtake it.
 */
export async function hasWaitingMark({ pkgId, word }: PostedAnswer): Promise<boolean> {
  const queue = (await learnerStore()).getStringList(key) ?? [];
  return queue.some((text) => {
    const { answer } = JSON.parse(text) as QueuedAnswer;
    const isMark = answer.choice === choices.known || answer.choice === choices.unknown;
    return isMark && answer.pkgId === pkgId && answer.word === word;
  });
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
      const text = store.getStringList(key)?.[index];
      if (text === undefined) break;
      const { answer, tries } = JSON.parse(text) as QueuedAnswer;
      const reply = await postWordAnswer(answer);
      const isLost = reply === "lost";
      // Others may have joined meanwhile.
      const queue = store.getStringList(key) ?? [];
      queue.splice(index, 1, ...(isLost ? [textOf({ answer, tries: tries + 1 })] : []));
      void store.setStringList(key, queue);
      if (!isLost) {
        hasPosted = true;
        if (typeof reply !== "string" && (await isHere())) onReply(answer, reply);
      } else if (tries + 1 < mostTries) break;
      else index++;
    }
    return { hasPosted, isLeft: (store.getStringList(key) ?? []).length > 0 };
  } finally {
    posting.delete(learner);
  }
}
