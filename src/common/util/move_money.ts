import type { Reply } from "@/channels/service/route";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { isNetworkAvailable } from "@/common/plugin/reachability_plugin";
import { isRefusal, readReply } from "@/common/util/http_util";
import { OfLearner, watchLearner } from "@/common/util/learner";
import type { Unread } from "@/toolkit/json";
import { wait, within } from "@/toolkit/timer";

/** The service may still be at work when its answer is lost. */
const lookPauses = [0, 1000, 2000, 4000, 8000];
/** A look whose answer is lost as well does not hold up the next one. */
const lookPatience = 6000;

/**
 * What was sent, and is not known to have moved anything, with the look of its first try: only that
 * knows what the learner had before.
 */
const unanswered = new OfLearner(() => new Map<string, () => Promise<unknown>>());

interface Move<Data, T> {
  /** Tells what is moved from all else that the learner can move. */
  name: string;
  send: () => Promise<Reply<Data> | string>;
  read: (data: Unread<Data>) => T | undefined;
  /** What has come of it, going by what the learner has now; undefined when nothing has. */
  look: () => Promise<T | undefined>;
}

/**
 * For money, and what is as good as money: it is sent once, and when the answer is lost, what the
 * learner has then tells what has become of it. The result is a text to show when nothing has.
 */
export async function moveMoney<Data, T extends object | number>(
  move: Move<Data, T>,
): Promise<{ reply: Reply<Data> | string; result: T | string }> {
  const isHere = watchLearner();
  const { value: lost } = unanswered;
  // What has not left the phone moves nothing.
  const isSent = isNetworkAvailable();
  const reply = await move.send();
  const result = readReply(reply, move.read);
  if (typeof result !== "string") {
    lost.delete(move.name);
    return { reply, result };
  }
  const isRefused = isRefusal(reply);
  const firstLook = lost.get(move.name) as typeof move.look | undefined;
  // It may refuse what it has done already.
  const look = isRefused ? firstLook : isSent && move.look;
  if (!look) return { reply, result };
  lost.set(move.name, firstLook ?? look);
  const found = await lookFor(look, isRefused ? [0] : lookPauses, isHere);
  if (found !== undefined) lost.delete(move.name);
  if (isHere()) {
    void UserAccountManager.instance.getUserBalance(isHere);
    void UserAccountManager.instance.getUserBoughtCourses(isHere);
  }
  return { reply, result: found ?? result };
}

async function lookFor<T>(
  look: () => Promise<T | undefined>,
  pauses: readonly number[],
  isHere: () => boolean,
): Promise<T | undefined> {
  for (const pause of pauses) {
    await wait(pause);
    const found = isHere() ? await within(lookPatience, look()).catch(() => undefined) : undefined;
    if (found !== undefined || !isHere()) return found;
  }
  return undefined;
}
