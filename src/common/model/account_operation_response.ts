import type { AccountReply } from "@/channels/account";
import { asText, isMap } from "@/toolkit/json";

export enum AccountOperationResult {
  success,
  fail,
}

/** What became of an operation that the account service can refuse. */
export interface AccountOperationResponse {
  code: AccountOperationResult;
  /** To show to the learner. */
  errorMsg?: string | undefined;
  errorCode?: number | undefined;
  errorReason?: "passport_error" | "risk_error" | "profile_error" | undefined;
}

const { success, fail } = AccountOperationResult;

/** Undefined for a reply that is none. */
export function readOperationReply(
  reply: AccountReply | null,
): AccountOperationResponse | undefined {
  if (!isMap(reply)) return undefined;
  if (reply.code === success) return { code: success };
  const { errorCode } = reply;
  return {
    code: fail,
    errorMsg: asText(reply.errorMsg) ?? "出现错误，请重试",
    errorCode: Number.isInteger(errorCode) ? Number(errorCode) : undefined,
  };
}

/** Whether risk control wants the learner to pass a check first. */
export function isRiskControl({ errorCode }: AccountOperationResponse): boolean {
  return errorCode === 1104 || errorCode === 1105;
}
