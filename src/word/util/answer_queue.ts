import { Preferences } from "@/toolkit/preferences";
import type { WordChoiceResponse } from "@/word/model/word_card_response";
import type { PostedAnswer } from "@/word/util/word_answer_services";
import { learnerId } from "@/word/util/word_cache";
import { postWordAnswer } from "@/word/util/word_http_utils";

// Answers that have not reached the service. Each learner has her own.

interface QueuedAnswer {
  answer: PostedAnswer;
  tries: number;
}

/** An answer on which the service always fails must not hold up the others for ever. */
const mostTries = 20;

let isPosting = false;

/** `learner` is who gave the answer. */
export function queueAnswer(answer: PostedAnswer, learner: string): Promise<void> {
  return changeQueue(learner, (queue) => [...queue, textOf({ answer, tries: 0 })]);
}

/**
 * Posts the answers of the learner who is here, in their order, until one does not get through.
 * Tells whether any did.
 */
export async function postQueuedAnswers(
  onReply: (answer: PostedAnswer, reply: WordChoiceResponse) => void,
): Promise<boolean> {
  if (isPosting) return false;
  isPosting = true;
  try {
    const learner = await learnerId();
    const isHere = async () => learner === (await learnerId());
    for (let hasPosted = false; ; hasPosted = true) {
      const [first] = (await Preferences.instance()).getStringList(keyOf(learner)) ?? [];
      if (!first || !(await isHere())) return hasPosted;
      const { answer, tries } = JSON.parse(first) as QueuedAnswer;
      const reply = await postWordAnswer(answer);
      if (reply === "lost" && tries + 1 < mostTries) {
        const again = textOf({ answer, tries: tries + 1 });
        await changeQueue(learner, ([, ...others]) => [again, ...others]);
        return hasPosted;
      }
      await changeQueue(learner, ([, ...others]) => others);
      if (typeof reply !== "string" && (await isHere())) onReply(answer, reply);
    }
  } finally {
    isPosting = false;
  }
}

const keyOf = (learner: string) => `key_word_answers_${learner}`;
const textOf = (queued: QueuedAnswer) => JSON.stringify(queued);

async function changeQueue(learner: string, change: (queue: string[]) => string[]): Promise<void> {
  const preferences = await Preferences.instance();
  const queue = change(preferences.getStringList(keyOf(learner)) ?? []);
  if (queue.length > 0) void preferences.setStringList(keyOf(learner), queue);
  else preferences.remove(keyOf(learner));
}
