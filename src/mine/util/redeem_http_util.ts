import type { CourseOffer } from "@/channels/service/redeem";
import type { DataFrom } from "@/channels/service/route";
import { notSignedIn } from "@/common/manager/account_profile";
import { monitorRedeemResult } from "@/common/manager/gauntry_monitor_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { isStopped, postGuarded } from "@/common/util/guarded_post";
import { ask, askFor, get, isRefusal, readReply } from "@/common/util/http_util";
import { watchLearner } from "@/common/util/learner";
import { moveMoney } from "@/common/util/move_money";
import { NotificationCenter } from "@/common/util/notification_center";
import { readRedeemRecord, type RedeemRecord } from "@/mine/model/redeem_record";
import { Alog } from "@/packages/zr_alog/alog";
import { asList, asText, fieldsOf } from "@/toolkit/json";
import { insist, within } from "@/toolkit/timer";

const log = (text: string) => void Alog.info("QZRedeemManager", text);
const logError = (text: string) => void Alog.error("QZRedeemManager", text);
const wrongCode = "请输入正确的兑换码";
const recordsPatience = 6000;
/** Before they are asked for once more: a reply may be lost. */
const recordsPauses = [1000, 2000];

/** A code is worth a course until it is used: no log and no statistics get it whole. */
export const masked = (redeemCode: string) =>
  redeemCode.replace(/^(.{4}).+(.{4})$/, "$1-****-****-$2");

export interface RedeemableCourse {
  redeemCode: string;
  courseId: string;
  courseName: string;
  imageUrl: string;
}

const unknownCodes = new Set<string>();

/** The course that a code gives, where it can be had now. A code that is refused is asked for once. */
export async function findCourseOf(redeemCode: string): Promise<RedeemableCourse | undefined> {
  if (unknownCodes.has(redeemCode)) return undefined;
  const reply = await ask(get, "/qz_pay/v1/redeem_code_info", { redeem_code: redeemCode });
  if (isRefusal(reply)) unknownCodes.add(redeemCode);
  const course = readReply(reply, ({ course: offer }) => {
    const { course_id: id, name, cover_image: cover } = fieldsOf<CourseOffer>(offer);
    const imageUrl = asText(cover);
    return imageUrl
      ? { redeemCode, courseId: asText(id) ?? "", courseName: asText(name) ?? "", imageUrl }
      : undefined;
  });
  return typeof course === "string" ? undefined : course;
}

interface RedeemFailure {
  msg: string;
  /** Whether the request or the code was at fault. */
  errorType: "fail" | "wrong";
}

type Redeemed = DataFrom<"POST /qz_pay/v1/redeem">;
type RedeemOutcome = { data: Redeemed; failure?: undefined } | { failure: RedeemFailure };

/** Takes the courses that a code gives. */
export async function redeem(redeemCode: string, enterFrom: string): Promise<RedeemOutcome> {
  const isHere = watchLearner();
  const course = findCourseOf(redeemCode);
  // Records that are read once the code is out may know of it already.
  const known = insist(recordsPauses, loadRedeemRecords);
  const before = await within(recordsPatience, known).catch(() => undefined);
  if (!isHere()) return { failure: { msg: notSignedIn, errorType: "fail" } };
  const { reply, result: data } = await moveMoney({
    name: `code ${redeemCode}`,
    send: () =>
      postGuarded("/qz_pay/v1/redeem", {
        params: { redeem_code: redeemCode },
        enterFrom,
        log: (event) => log(`${event}: redeemCode = ${masked(redeemCode)}`),
      }),
    read: (given) => given,
    look: async (): Promise<Redeemed | undefined> => {
      const id = (await course)?.courseId;
      if (!id || !before) return undefined;
      const count = (records: RedeemRecord[]) =>
        records.filter(({ courseId }) => courseId === id).length;
      return count(await loadRedeemRecords()) > count(before) ? { course_id: id } : undefined;
    },
  });
  if (typeof data !== "string") return accept(redeemCode, data, isHere);
  if (!isRefusal(reply)) return refuse(redeemCode, { msg: data, errorType: "fail" });
  const msg = asText(reply.msg);
  if (isStopped(reply)) return { failure: { msg: msg ?? "验证失败", errorType: "fail" } };
  return refuse(redeemCode, { msg: msg ?? wrongCode, errorType: "wrong" });
}

function accept(redeemCode: string, data: Redeemed, isHere: () => boolean): RedeemOutcome {
  log(`兑换成成功: redeemCode = ${masked(redeemCode)}`);
  monitorRedeemResult(true);
  const courseId = asList(data.course_id, asText) ?? asText(data.course_id);
  void UserAccountManager.instance.getUserProfile().then(() => {
    if (!isHere()) return;
    NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse", {
      data: [courseId ?? []].flat(),
    });
  });
  return { data: { ...data, course_id: courseId } };
}

function refuse(redeemCode: string, failure: RedeemFailure): RedeemOutcome {
  logError(`兑换失败: redeemCode = ${masked(redeemCode)}, msg = ${failure.msg}`);
  monitorRedeemResult(false);
  return { failure };
}

export async function loadRedeemRecords(): Promise<RedeemRecord[]> {
  const records = await askFor(get, "/qz_pay/v1/redeem_record", ({ details }) =>
    asList(details ?? [], readRedeemRecord),
  );
  if (typeof records === "string") throw new Error(records);
  return records;
}
