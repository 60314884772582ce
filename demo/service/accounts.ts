import type { Context } from "hono";
import { now } from "./now";
import { Table } from "./store";

interface Bill {
  /** 1 top-up, 2 lesson, 3 challenge, 4 scholarship, 6 course. */
  action: number;
  /** In seconds since the epoch. */
  time: number;
  desc: string;
  /** In fen. */
  amount: number;
  lesson_id?: string;
  lesson_name?: string;
  course_id?: string;
}

/** A learner of the service. */
export interface Account {
  readonly id: string;
  phone: string;
  nickname: string;
  avatar: string;
  gender: number;
  prefer_gender: number;
  /** In seconds since the epoch. */
  birthday: number | null;
  signature: string;
  pictures: string[];
  paying: boolean;
  balance: number;
  scholarship: number;
  bonus_point: number;
  isComplete: boolean;
  balanceBills: Bill[];
  scholarshipBills: Bill[];
  boughtCourses: string[];
}

const day = 24 * 3600;
const guestId = "guest";

/** Whose card is in the demo phone: a learner of some weeks. */
export const ownPhoneNumber = "13800138000";

export const accounts = new Table<Account>("accounts", () => [
  {
    id: "12000001",
    phone: ownPhoneNumber,
    nickname: "小米粒",
    avatar: "https://www.mirelo.example/avatar/me.svg",
    gender: 2,
    prefer_gender: 0,
    birthday: 879_000_000,
    signature: "每天开口十分钟",
    pictures: [],
    paying: true,
    balance: 12_850,
    scholarship: 1260,
    bonus_point: 86,
    isComplete: true,
    balanceBills: [
      { action: 1, time: now() - 20 * day, desc: "充值", amount: 30_000 },
      { action: 6, time: now() - 20 * day, desc: "购买课程", amount: -9900, course_id: "11" },
      { action: 6, time: now() - 6 * day, desc: "购买课程", amount: -6900, course_id: "12" },
      {
        action: 2,
        time: now() - 2 * day,
        desc: "购买课时",
        amount: -350,
        lesson_id: "1303",
        lesson_name: "第3课 介绍公司",
      },
    ],
    scholarshipBills: [
      {
        action: 3,
        time: now() - 3 * day,
        desc: "挑战成功奖学金",
        amount: 260,
        lesson_id: "1103",
        lesson_name: "第3课 过海关",
      },
      { action: 4, time: now() - day, desc: "邀请好友奖励", amount: 1000 },
    ],
    boughtCourses: ["11", "12"],
  },
]);

/** The account of a number; a new one for a number that is not known yet. */
export function accountOfPhone(phone: string): Account {
  const known = accounts.all().find((account) => account.phone === phone);
  if (known) return known;
  const id = String(12_000_001 + accounts.all().length);
  const account = { ...newAccount(id), phone, nickname: `用户${phone.slice(-4)}` };
  accounts.put(account);
  return account;
}

/** Guests may pay as well; all of them share one balance. */
export const payerOf = (account: Account | undefined): Account =>
  account ?? accounts.get(guestId) ?? newAccount(guestId);

/** What a guest has paid in is hers once she signs in. */
export function takeGuestMoney(id: string): void {
  const [guest, account] = [accounts.get(guestId), accounts.get(id)];
  if (!guest?.balance || !account) return;
  const balanceBills = [...account.balanceBills, ...guest.balanceBills];
  accounts.put({ ...account, balance: account.balance + guest.balance, balanceBills });
  accounts.delete(guestId);
}

function newAccount(id: string): Account {
  return {
    id,
    phone: "",
    nickname: "",
    avatar: "",
    gender: 0,
    prefer_gender: 0,
    birthday: null,
    signature: "",
    pictures: [],
    paying: false,
    balance: 0,
    scholarship: 0,
    bonus_point: 0,
    isComplete: false,
    balanceBills: [],
    scholarshipBills: [],
    boughtCourses: [],
  };
}

/** The phone's account service adds this to the requests of somebody who is signed in. */
export const accountHeader = "x-account";

export function accountOf(context: Context): Account | undefined {
  return accounts.get(context.req.header(accountHeader) ?? "");
}

/** Who has no account learns for the honour. */
export function payScholarship(
  learner: string,
  amount: number,
  desc: string,
  reason: Pick<Bill, "action" | "lesson_id" | "lesson_name"> = { action: 4 },
): void {
  const account = accounts.get(learner);
  if (!account) return;
  const bill = { ...reason, time: now(), desc, amount };
  accounts.put({
    ...account,
    scholarship: account.scholarship + amount,
    scholarshipBills: [...account.scholarshipBills, bill],
  });
}
