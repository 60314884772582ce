import { monitorRedeemResult } from "@/common/manager/gauntry_monitor_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { SecGuardPlugin } from "@/common/plugin/sec_guard_plugin";
import { get, post } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { readRedeemRecord, type RedeemRecord } from "@/mine/model/redeem_record";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asText, isMap, type JsonMap } from "@/toolkit/json";

const log = (text: string) => void Alog.info("QZRedeemManager", text);
const logError = (text: string) => void Alog.error("QZRedeemManager", text);
const riskCodes = new Set([11104, 11105]);
const wrongCode = "请输入正确的兑换码";

export interface RedeemFailure {
  msg: string;
  /** Whether the request or the code was at fault. */
  errorType: "fail" | "wrong";
}

export type RedeemOutcome = { data: JsonMap; failure?: undefined } | { failure: RedeemFailure };

/** Takes the courses that a code gives. */
export async function redeem(redeemCode: string, enterFrom: string): Promise<RedeemOutcome> {
  const reply = await send(redeemCode);
  if (typeof reply === "string") return refuse(redeemCode, { msg: reply, errorType: "fail" });
  const code = asInt(reply.code) ?? -1;
  if (code === 0) return accept(redeemCode, isMap(reply.data) ? reply.data : {});
  if (!riskCodes.has(code)) {
    return refuse(redeemCode, { msg: asText(reply.msg) ?? wrongCode, errorType: "wrong" });
  }
  log(`命中验证码策略: redeemCode = ${redeemCode}`);
  const guard = SecGuardPlugin.instance;
  const isPassed = await guard
    .showVerificationViewWith({ errorCode: code, enterFrom })
    .catch(() => false);
  if (!isPassed) return { failure: { msg: asText(reply.msg) ?? "验证失败", errorType: "fail" } };
  log(`通过验证码验证: redeemCode = ${redeemCode}`);
  return redeem(redeemCode, enterFrom);
}

/** Answers the text of the failure when there is no reply. */
function send(redeemCode: string): Promise<JsonMap | string> {
  return new Promise((resolve) => {
    const params = { redeem_code: redeemCode };
    void post("/qz_pay/v1/redeem", resolve, { params, errorCallback: resolve });
  });
}

function accept(redeemCode: string, data: JsonMap): RedeemOutcome {
  log(`兑换成成功: redeemCode = ${redeemCode}`);
  monitorRedeemResult(true);
  const ids = Array.isArray(data.course_id) ? data.course_id : [data.course_id];
  const tell = () =>
    NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse", {
      data: ids.filter((id) => id != null),
    });
  void UserAccountManager.instance.getUserProfile(tell, tell);
  return { data };
}

function refuse(redeemCode: string, failure: RedeemFailure): RedeemOutcome {
  logError(`兑换失败: redeemCode = ${redeemCode}, msg = ${failure.msg}`);
  monitorRedeemResult(false);
  return { failure };
}

/** Null when the records cannot be had. */
export function loadRedeemRecords(): Promise<RedeemRecord[] | null> {
  return new Promise((resolve) => {
    const handle = ({ msg, data }: JsonMap) => {
      if (msg !== "success") return resolve(null);
      const details = isMap(data) && Array.isArray(data.details) ? data.details : [];
      resolve(details.flatMap(readRedeemRecord));
    };
    void get("/qz_pay/v1/redeem_record", handle, { errorCallback: () => resolve(null) });
  });
}
