import { monitorRedeemResult } from "@/common/manager/gauntry_monitor_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { isStopped, postGuarded } from "@/common/util/guarded_post";
import { get, messageOf } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { readRedeemRecord, type RedeemRecord } from "@/mine/model/redeem_record";
import { Alog } from "@/packages/zr_alog/alog";
import { asInt, asList, asText, isMap, type JsonMap } from "@/toolkit/json";

const log = (text: string) => void Alog.info("QZRedeemManager", text);
const logError = (text: string) => void Alog.error("QZRedeemManager", text);
const wrongCode = "请输入正确的兑换码";

/** A code is worth a course until it is used, and the log leaves the phone with feedback. */
const masked = (redeemCode: string) => redeemCode.replace(/^(.{4}).+(.{4})$/, "$1-****-****-$2");

export interface RedeemFailure {
  msg: string;
  /** Whether the request or the code was at fault. */
  errorType: "fail" | "wrong";
}

export type RedeemOutcome = { data: JsonMap; failure?: undefined } | { failure: RedeemFailure };

/** Takes the courses that a code gives. */
export async function redeem(redeemCode: string, enterFrom: string): Promise<RedeemOutcome> {
  const reply = await postGuarded("/qz_pay/v1/redeem", {
    params: { redeem_code: redeemCode },
    enterFrom,
    log: (event) => log(`${event}: redeemCode = ${masked(redeemCode)}`),
  });
  if (typeof reply === "string") return refuse(redeemCode, { msg: reply, errorType: "fail" });
  if (asInt(reply.code) === 0) return accept(redeemCode, isMap(reply.data) ? reply.data : {});
  const msg = asText(reply.msg);
  if (isStopped(reply)) return { failure: { msg: msg ?? "验证失败", errorType: "fail" } };
  return refuse(redeemCode, { msg: msg ?? wrongCode, errorType: "wrong" });
}

function accept(redeemCode: string, data: JsonMap): RedeemOutcome {
  log(`兑换成成功: redeemCode = ${masked(redeemCode)}`);
  monitorRedeemResult(true);
  const ids = Array.isArray(data.course_id) ? data.course_id : [data.course_id];
  const tell = () =>
    NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse", {
      data: ids.filter((id) => typeof id === "string"),
    });
  void UserAccountManager.instance.getUserProfile().then(tell);
  return { data };
}

function refuse(redeemCode: string, failure: RedeemFailure): RedeemOutcome {
  logError(`兑换失败: redeemCode = ${masked(redeemCode)}, msg = ${failure.msg}`);
  monitorRedeemResult(false);
  return { failure };
}

export function loadRedeemRecords(): Promise<RedeemRecord[]> {
  return new Promise((resolve, reject) => {
    const handle = (reply: JsonMap) => {
      const { msg, data } = reply;
      if (msg !== "success") return reject(new Error(messageOf(reply)));
      const details = isMap(data) ? data.details : undefined;
      resolve(asList(details, readRedeemRecord) ?? []);
    };
    void get("/qz_pay/v1/redeem_record", handle, { errorCallback: reject });
  });
}
