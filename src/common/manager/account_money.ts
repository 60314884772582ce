/*
 * Fetches the learner's money, bills and bought courses. The bills are only passed on, while money
 * and courses also go into the record through `changeUser`. Those two requests note the session
 * and take their turn in a `ReplyOrder` before they start: afterwards a reply from an ended
 * session is refused, and one that a newer request has overtaken is not written.
 */
import type { DataFrom } from "@/channels/service/route";
import { AccountProfile, accountLog, notSignedIn } from "@/common/manager/account_profile";
import { Bill } from "@/common/model/bill";
import { CourseInfo } from "@/common/model/course_info";
import { askFor, get } from "@/common/util/http_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { ReplyOrder } from "@/common/util/reply_order";
import { asInt, asList } from "@/toolkit/json";

export interface Money {
  balance: number;
  scholarship: number;
  creditPoint: number;
}

interface Bills {
  balance: Bill[];
  scholarship: Bill[];
}

/** What the learner has: money, points and courses. All answer a text to show where they fail. */
export class AccountMoney extends AccountProfile {
  private readonly courseOrder = new ReplyOrder();

  async getUserBalance(mayGoOn?: () => boolean): Promise<Money | string> {
    const { session } = this;
    // The order is shared with `getUserProfile`, which brings money too, so that an older reply of
    // either kind does not overwrite newer sums.
    const isLatest = this.moneyOrder.next();
    const fetched = await askFor(get, "/qz_pay/v1/balance", readMoney, {}, { mayGoOn });
    if (typeof fetched === "string") return fetched;
    accountLog.info("用户余额获取接口请求成功");
    if (this.isOutdated(session)) return notSignedIn;
    if (isLatest() && !(await this.takeMoney(session, fetched))) return notSignedIn;
    // Read after the write: the caller gets the sums as the record has them now, even when this
    // reply was overtaken. The fetched ones only fill gaps.
    const { balance, user } = this;
    return {
      balance: balance ?? 0,
      scholarship: user?.scholarship ?? fetched.scholarship ?? 0,
      creditPoint: user?.creditPoint ?? fetched.creditPoint ?? 0,
    };
  }

  /** Answers false when the session has ended meanwhile. */
  private async takeMoney(session: number, money: FetchedMoney): Promise<boolean> {
    // Without a record the balance is kept on its own. It is compared before it is overwritten, so
    // that 30 after 30 sends no notice.
    if (!this.user) {
      const isNew = money.balance !== this.balance;
      this.balance = money.balance;
      if (isNew) {
        NotificationCenter.instance.postNotificationWithName("balanceChangeWhenNotLogin");
      }
      return true;
    }
    return (await this.changeUser(session, (user) => user?.copyWith(money) ?? null)) !== null;
  }

  /** Whoever sees an old balance after a payment may pay again, so it is asked for until it comes. */
  updateUserBalance(): void {
    // Fixed now, so that the asking ends with this session and does not go on under the next
    // learner.
    const { session } = this;
    if (this.isLogin) void this.getUserBalance(() => !this.isOutdated(session));
    else NotificationCenter.instance.postNotificationWithName("balanceChangeWhenNotLogin");
  }

  getUserBills(): Promise<Bills | string> {
    return askFor(get, "/qz_pay/v1/bill", readBills);
  }

  async getUserBoughtCourses(mayGoOn?: () => boolean): Promise<CourseInfo[] | string> {
    const { session } = this;
    const isLatest = this.courseOrder.next();
    const read = ({ info }: DataFrom<"GET /qz_user/v1/bought_course">) =>
      asList(info, CourseInfo.fromJson);
    const courses = await askFor(get, "/qz_user/v1/bought_course", read, {}, { mayGoOn });
    if (typeof courses === "string") return courses;
    accountLog.info("已购课程接口请求成功");
    if (this.isOutdated(session)) return notSignedIn;
    // An empty list does not take the flag back. An overtaken reply may still set it, since the
    // check for the latest comes afterwards.
    if (courses.length > 0 && !this.isPaid) this.paidUser = true;
    if (!this.user || !isLatest()) return courses;
    const change = { boughtCourses: courses };
    // The record in memory changes and its listeners are told, but this change is not written to
    // the phone.
    const options = { store: false };
    const user = await this.changeUser(
      session,
      (current) => current?.copyWith(change) ?? null,
      options,
    );
    return user ? courses : notSignedIn;
  }
}

/** A sum that is missing stays as it was known. */
type FetchedMoney = Partial<Money> & Pick<Money, "balance">;

/**
 * Without a readable balance the whole reply gives undefined; the other two sums may be missing.
 */
function readMoney(data: DataFrom<"GET /qz_pay/v1/balance">): FetchedMoney | undefined {
  const balance = asInt(data.balance);
  if (balance === undefined) return undefined;
  return { balance, scholarship: asInt(data.scholarship), creditPoint: asInt(data.bonus_point) };
}

/** Who has none gets no list. */
function readBills({ balance, scholarship }: DataFrom<"GET /qz_pay/v1/bill">): Bills {
  return { balance: billsOf(balance), scholarship: billsOf(scholarship) };
}

/**
 * A missing list means no bills, but anything else that is not a list throws, so that a broken
 * reply does not pass for an empty one.
 */
function billsOf(json: unknown): Bill[] {
  if (json == null) return [];
  const bills = asList(json, Bill.fromJson);
  if (!bills) throw new TypeError("The bills are no list");
  return bills;
}
