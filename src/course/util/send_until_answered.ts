import { isRefusal } from "@/common/util/http_util";
import type { JsonMap } from "@/toolkit/json";
import { wait } from "@/toolkit/timer";

const firstPause = 1000;
const longestPause = 60_000;

/**
 * Sends until the service has taken or refused it, after pauses that grow. Undefined when `mayGoOn`
 * has put an end to that.
 */
export async function sendUntilAnswered(
  send: () => Promise<JsonMap | string>,
  mayGoOn: () => boolean | Promise<boolean>,
): Promise<JsonMap | undefined> {
  for (let pause = firstPause; ; pause = Math.min(2 * pause, longestPause)) {
    const reply = await send();
    if (typeof reply !== "string" && (reply.code === 0 || isRefusal(reply))) return reply;
    await wait(pause);
    if (!(await mayGoOn())) return undefined;
  }
}
