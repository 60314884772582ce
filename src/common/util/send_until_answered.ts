import type { Reply } from "@/channels/service/route";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { isRefusal } from "@/common/util/http_util";
import { watchLearner } from "@/common/util/learner";
import { within } from "@/toolkit/timer";

const firstPause = 1000;
const longestPause = 60_000;
const hostPatience = 3000;

/**
 * Sends until the service has taken or refused it: after pauses that grow, and with each new
 * connection. Undefined when `mayGoOn` has put an end to that.
 */
export async function sendUntilAnswered<Data>(
  send: () => Promise<Reply<Data> | string>,
  mayGoOn: () => boolean | Promise<boolean>,
): Promise<Reply<Data> | undefined> {
  for (let pause = firstPause; ;) {
    const isHere = watchLearner();
    const reply = await send();
    if (typeof reply !== "string") {
      if (reply.code === 0 || (isRefusal(reply) && (await isMeantFor(isHere)))) return reply;
    }
    const isConnected = await ReachabilityPlugin.instance.nextConnection(pause);
    if (!(await mayGoOn())) return undefined;
    pause = isConnected ? firstPause : Math.min(2 * pause, longestPause);
  }
}

/** A service that no longer knows the session refuses everything. */
export async function isMeantFor(isHere: () => boolean): Promise<boolean> {
  await within(hostPatience, UserAccountManager.instance.isLoginAsync()).catch(() => false);
  return isHere();
}
