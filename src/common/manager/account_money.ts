import { AccountProfile, accountLog, notSignedIn } from "@/common/manager/account_profile";
import { Bill } from "@/common/model/bill";
import { CourseInfo } from "@/common/model/course_info";
import { badData, get, messageOf } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { asInt, isMap, type JsonMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

type Failure = ((message: string) => void) | undefined;

/** What the learner has: money, points and courses. Amounts are in fen. */
export class AccountMoney extends AccountProfile {
  async getUserBalance(
    callbacks: {
      successCallback?: (balance: number, scholarship: number, points: number) => void;
      failureCallback?: Failure;
    } = {},
  ): Promise<void> {
    const { successCallback, failureCallback } = callbacks;
    const { session } = this;
    const handle = ({ code, msg, data }: JsonMap) => {
      if (code !== 0 || !isMap(data)) {
        accountLog.error(`用户余额获取接口请求失败 ${textOf(msg)}`);
        failureCallback?.(messageOf({ msg }));
        return;
      }
      accountLog.info("用户余额获取接口请求成功");
      const balance = amountOf(data.balance);
      const scholarship = amountOf(data.scholarship);
      const creditPoint = amountOf(data.bonus_point);
      const finish = () => successCallback?.(balance, scholarship, creditPoint);
      if (this.isOutdated(session)) {
        failureCallback?.(notSignedIn);
        return;
      }
      const { user } = this;
      const isNew = balance !== this.balance;
      this.balance = balance;
      if (isNew && !user) {
        NotificationCenter.instance.postNotificationWithName("balanceChangeWhenNotLogin");
      }
      const isKnown =
        user?.balance === balance &&
        user.scholarship === scholarship &&
        user.creditPoint === creditPoint;
      if (!user || isKnown) {
        finish();
        return;
      }
      const change = { balance, scholarship, creditPoint };
      void this.changeUser(session, (current) => current?.copyWith(change) ?? null).then(
        (changed) => (changed ? finish() : failureCallback?.(notSignedIn)),
      );
    };
    await get("/qz_pay/v1/balance", handle, { errorCallback: failureCallback });
  }

  updateUserBalance(): void {
    if (this.isLogin) void this.getUserBalance();
    else NotificationCenter.instance.postNotificationWithName("balanceChangeWhenNotLogin");
  }

  /** Answers the bills of the balance and those of the scholarship. */
  async getUserBills(
    successCallback?: (balance: Bill[], scholarship: Bill[]) => void,
    failureCallback?: Failure,
  ): Promise<void> {
    const handle = ({ code, msg, data }: JsonMap) => {
      if (code !== 0) {
        accountLog.error(`余额明细接口请求失败 ${textOf(msg)}`);
        failureCallback?.(messageOf({ msg }));
        return;
      }
      accountLog.info("余额明细接口请求成功");
      const bills = isMap(data) ? data : {};
      successCallback?.(billsOf(bills.balance), billsOf(bills.scholarship));
    };
    await get("/qz_pay/v1/bill", handle, { errorCallback: failureCallback });
  }

  async getUserBoughtCourses(
    successCallback?: (courses: CourseInfo[]) => void,
    failureCallback?: Failure,
  ): Promise<void> {
    const { session } = this;
    const handle = ({ code, msg, data }: JsonMap) => {
      if (code !== 0) {
        accountLog.error(`已购课程列表请求结果错误 ${textOf(msg)}`);
        failureCallback?.(messageOf({ msg }));
        return;
      }
      if (!isMap(data) || !Array.isArray(data.info)) {
        accountLog.error("已购课程列表请求结果错误");
        failureCallback?.(badData);
        return;
      }
      accountLog.info("已购课程接口请求成功");
      const courses = data.info.flatMap((course) => CourseInfo.fromJson(course) ?? []);
      if (this.isOutdated(session)) {
        failureCallback?.(notSignedIn);
        return;
      }
      if (courses.length > 0 && !this.isPaid) this.paidUser = true;
      if (!this.user) {
        successCallback?.(courses);
        return;
      }
      const change = { boughtCourses: courses };
      void this.changeUser(session, (user) => user?.copyWith(change) ?? null, {
        store: false,
      }).then((user) => (user ? successCallback?.(courses) : failureCallback?.(notSignedIn)));
    };
    await get("/qz_user/v1/bought_course", handle, { errorCallback: failureCallback });
  }
}

/** A damaged amount must not pass for an empty purse. */
function amountOf(value: unknown): number {
  const amount = asInt(value ?? 0);
  if (amount === undefined) throw new TypeError("An amount is no number");
  return amount;
}

function billsOf(json: unknown): Bill[] {
  if (json == null) return [];
  if (!Array.isArray(json)) throw new TypeError("The bills are no list");
  return json.flatMap((bill) => Bill.fromJson(bill) ?? []);
}
