/*
 * Keeps the learners' points and lets them be turned into scholarship or withdrawn. The balance is
 * `bonus_point` on the account, and `pointEntries` is the history beside it; `payPoints`, the
 * exchange and a confirmed withdrawal write both, so a new way to earn or spend has to do so too.
 * Withdrawing takes two steps: the POST route stores an open order and answers with the address of
 * a page, and the link on that page takes the points.
 */
import type { CallConfig, RtcRoutes } from "@/channels/service/rtc";
import { accountOf, accounts } from "./accounts";
import { callsToday } from "./chat_plan";
import { failure, notSignedIn, success } from "./envelope";
import { now } from "./now";
import { serve } from "./serve";
import { Table } from "./store";
import { learnerOf } from "./topics";

/**
 * Its `amount` is signed in `pointEntries`: what is earned is above zero, what is spent below, so
 * an exchange of 86 points stands there as -86.
 */
interface PointEntry {
  readonly id: string;
  account: string;
  name: string;
  amount: number;
  /** In seconds since the epoch. */
  timestamp: number;
}

const day = 24 * 3600;
const scholarshipRatio = 2;
/** In fen, which a point is worth one of; the app names it in whole yuan. */
const withdrawThreshold = 100;

const pointEntries = new Table<PointEntry>("point_entries", () =>
  [
    { name: "视频对话", amount: 30, timestamp: now() - 4 * day },
    { name: "视频对话", amount: 36, timestamp: now() - 2 * day },
    { name: "无字幕对话", amount: 20, timestamp: now() - day },
  ].map((entry, index) => ({ id: String(index), account: "12000001", ...entry })),
);

interface Withdrawal extends PointEntry {
  /** Until the learner has confirmed it on its web page. */
  isOpen?: boolean;
}

/** In fen. */
const withdrawals = new Table<Withdrawal>("withdrawals", () => []);

const withdrawalPage = (...lines: string[]) =>
  `<!doctype html><meta name="viewport" content="width=device-width"><title>提现</title>
<style>body{margin:48px 24px;text-align:center;color:#202020;font:16px/1.6 sans-serif}
b{display:block;margin:8px 0 160px;font-size:36px}
a{display:block;border-radius:25px;background:#fde234;color:#202020;font-weight:600;line-height:50px;text-decoration:none}</style>
${lines.join("\n")}`;

/** What so many calls on one day earn besides. */
const dailyTargets = [
  { level: "初级奖励", amount: 5, calls: 1 },
  { level: "高级奖励", amount: 20, calls: 3 },
];

/**
 * Matches the count exactly, not as a minimum: the first call gives 5, the second 0, the third 20
 * and the fourth 0 again, so a target is not paid for twice as calls go on.
 */
export const dailyPoints = (calls: number) =>
  dailyTargets.find((target) => target.calls === calls)?.amount ?? 0;

/**
 * `Date` wants milliseconds, hence the factor. The day is that of the runtime's time zone.
 */
const dayOf = (timestamp: number) => new Date(1000 * timestamp).toDateString();

/** What the learner has earned and spent, the latest first. */
const pointsOf = (learner: string | undefined) =>
  pointEntries
    .all()
    .filter(({ account }) => account === learner)
    .sort((a, b) => b.timestamp - a.timestamp);

/**
 * An unknown learner is passed over silently, without an entry.
 */
export function payPoints(learner: string, amount: number, name: string): void {
  const account = accounts.get(learner);
  if (!account) return;
  accounts.put({ ...account, bonus_point: account.bonus_point + amount });
  pointEntries.put({
    ...{ id: crypto.randomUUID(), account: learner, name, amount, timestamp: now() },
  });
}

/**
 * The place gives the level, but `level_config` counts from 0 and `eng_level_list` from 1: 进阶 is 2
 * in the first and 3 in the second.
 */
const levelTitles = ["萌新", "小白", "进阶", "优秀", "高手", "王者"];

const config: CallConfig = {
  offline_match: { config: [{ timeout: 15_000 }, { timeout: 30_000 }] },
  online_match: { query_cycle: 2500 },
  chat: { free_chat_time: 120_000, friend_free_chat_time: 300_000, prepare_timeout: 15 },
  level_config: levelTitles.map((level_title, level) => ({ level, level_title })),
  eng_level_list: levelTitles.map((title, index) => ({ level: index + 1, level_title: title })),
  bonus_point: {
    withdraw_switch: 1,
    withdraw_threshold: withdrawThreshold,
    scholarship_ratio: scholarshipRatio,
    entrance_switch: 0,
  },
  study_plan: {
    count_lower_limit: 1,
    count_upper_limit: 10,
    count_interval: 1,
    default_push_time: "20:30",
  },
};

export const rtc = serve<RtcRoutes>({
  "GET /qz_rtc/v1/config": (context) => success(context, config),
  "GET /qz_rtc/v1/my_bonus_point": (context) => {
    const done = callsToday(learnerOf(context));
    const today = dayOf(now());
    // Spending is left out, so an exchange does not lower what today shows as earned. Without an
    // account no entry matches and the sum is 0.
    const earned = pointsOf(accountOf(context)?.id).filter(
      ({ amount, timestamp }) => amount > 0 && dayOf(timestamp) === today,
    );
    // After two calls the targets still need "0" and "1", for the difference is kept from going
    // below zero.
    return success(context, {
      daily_info: {
        chat_count: String(done),
        bonus_point: earned.reduce((sum, { amount }) => sum + amount, 0),
        targets: dailyTargets.map(({ calls, ...target }) => ({
          ...target,
          need_chat_count: String(Math.max(calls - done, 0)),
        })),
      },
      attach: ["https://www.mirelo.example/points_rules.svg"],
    });
  },
  "GET /qz_rtc/v1/my_bonus_point/detail": (context) => {
    // A missing bound becomes NaN, and comparing with NaN is false, so that side stays open.
    const from = Number(context.req.query("from"));
    const to = Number(context.req.query("to"));
    // A Map keeps the order of insertion and the entries come latest first, so the days do too;
    // `date` is the time of a day's latest entry.
    const days = new Map<string, { date: number; bonus_point: PointEntry[] }>();
    for (const entry of pointsOf(accountOf(context)?.id)) {
      if (entry.timestamp < from || entry.timestamp > to) continue;
      const date = dayOf(entry.timestamp);
      const known = days.get(date);
      if (known) known.bonus_point.push(entry);
      else days.set(date, { date: entry.timestamp, bonus_point: [entry] });
    }
    return success(context, { details: [...days.values()] });
  },
  "GET /qz_rtc/v1/my_bonus_point/withdraw_detail": (context) => {
    const id = accountOf(context)?.id;
    const details = withdrawals
      .all()
      .filter(({ account, isOpen }) => account === id && !isOpen)
      .sort((a, b) => b.timestamp - a.timestamp);
    const total = details.reduce((sum, { amount }) => sum + amount, 0);
    return success(context, { total, details });
  },
  "POST /qz_pay/v1/exchange_scholarship": (context) => {
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    const { id, bonus_point: points } = account;
    if (points === 0) return failure(context, 1006, "没有可兑换的积分");
    const scholarship = points * scholarshipRatio;
    const bill = { action: 4, time: now(), desc: "积分兑换", amount: scholarship };
    // Clearing the points and adding the scholarship go into one `put`, so neither is stored
    // without the other.
    accounts.put({
      ...account,
      bonus_point: 0,
      scholarship: account.scholarship + scholarship,
      scholarshipBills: [...account.scholarshipBills, bill],
    });
    const entry = { account: id, name: "兑换奖学金", amount: -points, timestamp: now() };
    pointEntries.put({ id: crypto.randomUUID(), ...entry });
    return success(context, { scholarship });
  },
  "POST /qz_pay/v1/create_withdraw_order": async (context) => {
    const form = await context.req.parseBody<Record<string, string>>();
    const amount = Number(form.amount);
    const account = accountOf(context);
    if (!account) return notSignedIn(context);
    // A missing or unreadable amount is NaN and fails here as well, as do fractions: 100 passes,
    // 99 and 150.5 do not.
    if (!Number.isInteger(amount) || amount < withdrawThreshold) {
      return failure(context, 1007, "提现金额太小");
    }
    // Nothing is set aside for the order: with 300 points two orders of 200 both pass here, and
    // the second fails at its confirmation.
    if (amount > account.bonus_point) return failure(context, 1005, "积分不足");
    const id = crypto.randomUUID();
    const entry = { account: account.id, name: "提现", amount, timestamp: now() };
    withdrawals.put({ id, ...entry, isOpen: true });
    return success(context, { marvoll_url: `https://www.mirelo.example/withdrawal/${id}` });
  },
})
  .get("/withdrawal/:id", (context) => {
    const order = withdrawals.get(context.req.param("id"));
    if (!order) return context.notFound();
    const amount = `<b>¥${(order.amount / 100).toFixed(2)}</b>`;
    const link = `<a href="/withdrawal/${order.id}/confirmed">确认提现</a>`;
    return context.html(withdrawalPage("提现到我的支付账户", amount, link));
  })
  .get("/withdrawal/:id/confirmed", (context) => {
    const order = withdrawals.get(context.req.param("id"));
    const account = accounts.get(order?.account ?? "");
    if (!order || !account) return context.notFound();
    // Only an open order takes points, so opening the link again repeats the message and nothing
    // else.
    if (order.isOpen) {
      // Returns before any write: the order stays open and can be confirmed once there are enough
      // points.
      if (order.amount > account.bonus_point) return context.html(withdrawalPage("积分不足"));
      accounts.put({ ...account, bonus_point: account.bonus_point - order.amount });
      withdrawals.put({ ...order, isOpen: false });
      // The order keeps a positive amount, which `withdraw_detail` sums; the history gets it
      // negated, under the same id and with the time of the request.
      pointEntries.put({ ...order, amount: -order.amount });
    }
    return context.html(withdrawalPage("提现申请已提交，预计两个工作日内到账。"));
  });
