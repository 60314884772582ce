import type { ArgsOf, PathOf, Reply, ReplyOf } from "@/channels/service/route";
import { SecGuardPlugin } from "@/common/plugin/sec_guard_plugin";
import { ask, post } from "@/common/util/http_util";
import { watchLearner } from "@/common/util/learner";
import { asInt, asText } from "@/toolkit/json";

const riskCodes = new Set([11104, 11105]);

/** Whether the service wants to see first that a person asks. */
export function isStopped({ code }: Reply<unknown>): boolean {
  return riskCodes.has(asInt(code) ?? 0);
}

interface GuardedOptions<Params> {
  params: Params;
  enterFrom: string;
  log?: (event: string) => void;
}

/**
 * As `ask` with `post`. A request that risk control has stopped is sent again once the learner has
 * passed the check; without that the reply stays a stopped one, which says so. It is never sent as
 * somebody else's.
 */
export async function postGuarded<P extends PathOf<"POST">>(
  path: P,
  options: GuardedOptions<ArgsOf<"POST", P>>,
): Promise<ReplyOf<"POST", P> | string> {
  const { params, enterFrom, log } = options;
  const isHere = watchLearner();
  const reply = await ask(post, path, params);
  if (typeof reply === "string" || !isStopped(reply) || !isHere()) return reply;
  log?.("命中验证码策略");
  const errorCode = asInt(reply.code);
  const isPassed = await SecGuardPlugin.instance
    .showVerificationViewWith({ errorCode, enterFrom })
    .catch(() => false);
  if (!isPassed) return { ...reply, msg: asText(reply.msg) ?? "验证失败" };
  log?.("通过验证码验证");
  return isHere() ? postGuarded(path, options) : reply;
}
