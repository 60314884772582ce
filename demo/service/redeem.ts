/*
 * Looks up codes, trades them for courses and lists what an account has redeemed. Asking about a
 * code changes nothing; redeeming it writes a record and then adds the course to the account. The
 * record's id joins account and course, so an account can redeem a course once, while other
 * accounts can still use the same code.
 */
import type { RedeemRoutes } from "@/channels/service/redeem";
import { accountOf, accounts } from "./accounts";
import { courseCards } from "./courses";
import { failure, notSignedIn, success } from "./envelope";
import { now } from "./now";
import { serve } from "./serve";
import { Table } from "./store";

/** Codes that give a course, by the course's id. */
const codes: Record<string, string> = {
  "MIRE-LO26-COFF-EE12": "12",
  "MIRE-LO26-WORK-AB13": "13",
};

interface Redeemed {
  /** The account's and the course's. */
  readonly id: string;
  account: string;
  course: string;
  time: number;
}

const redeemed = new Table<Redeemed>("redeemed", () => []);

/**
 * An unknown code leads to an undefined id here, which finds no card.
 */
const cardOf = (id: string | undefined) => courseCards.find((card) => card.id === id);

/** Codes that become courses. */
export const redeem = serve<RedeemRoutes>({
  "GET /qz_pay/v1/redeem_code_info": (context) => {
    const card = cardOf(codes[context.req.query("redeem_code") ?? ""]);
    if (!card) return failure(context, 1001, "兑换码不存在");
    const { name, cover_image } = card.course;
    return success(context, { course: { course_id: card.id, name, cover_image } });
  },
  "POST /qz_pay/v1/redeem": async (context) => {
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    const { redeem_code: code = "" } = await context.req.parseBody<Record<string, string>>();
    const course = codes[code];
    if (!course) return failure(context, 1002, "兑换码不存在，请检查");
    const id = `${account.id} ${course}`;
    // Comes before both writes, so a repeated attempt changes nothing.
    if (redeemed.get(id)) return failure(context, 1003, "这个兑换码已经用过了");
    redeemed.put({ id, account: account.id, course, time: now() });
    // The new course goes first and the set drops its older mention: redeeming 12 with 13 and 12
    // already bought gives 12, 13.
    const boughtCourses = [...new Set([course, ...account.boughtCourses])];
    accounts.put({ ...account, boughtCourses });
    return success(context, { success_msg: "兑换成功，快去学习吧", course_id: course });
  },
  "GET /qz_pay/v1/redeem_record": (context) => {
    // Without an account the id is undefined and matches no record, so the list is empty.
    const own = redeemed.all().filter(({ account }) => account === accountOf(context)?.id);
    const details = own.map(({ course, time }) => ({
      course_id: course,
      name: cardOf(course)?.course.name ?? "",
      redeem_time: String(time),
    }));
    return success(context, { details });
  },
});
