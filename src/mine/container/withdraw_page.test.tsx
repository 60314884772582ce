/*
 * Walks through withdrawals on a simulated phone whose order service answers from a script. Each
 * test opens the page with an amount, lines up replies, presses the confirm button and then checks
 * both the screen and the recorded order bodies. The replies lead the page into its branches: an
 * SMS code, an identity check, a web page or a refusal. What matters most is how many orders are
 * sent and which of them carry an earlier order's id.
 */
import { beforeEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { accountChannel } from "@/channels/account";
import { webViewChannel } from "@/channels/web_view";
import { CreditConfig } from "@/common/model/credit_config";
import { signIn } from "@/common/testing_learner";
import { learnerStore } from "@/common/util/learner";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

/**
 * This reply brings up the dialog for the SMS code, and its order_id is what the order after the
 * code must carry.
 */
const needsSMS = { code: 3025, data: { order_id: "o1" } };
/**
 * This one leads to the identity page instead. Its id differs from the one above, so the
 * expectations can't mix up the two flows.
 */
const needsIdentity = { code: 11106, data: { order_id: "o2" } };
const ordered = { code: 0, data: { marvoll_url: "https://www.mirelo.example/withdrawal/1" } };
/**
 * Used as the last scripted reply: its message on the screen shows that the final order was sent
 * and answered.
 */
const refused = { code: 1001, msg: "余额不足" };

let phone: Phone;
let screen: HTMLElement;
/**
 * The request bodies in the order of sending, emptied before each test.
 */
let orders: unknown[];

/**
 * The cast hides that the result is null while no such field is shown; several tests poll for just
 * that null.
 */
const field = (label: string) =>
  screen.querySelector<HTMLInputElement>(`[aria-label="${label}"]`) as HTMLInputElement;

/**
 * Each request takes the next reply from the front. A request beyond the list would still be
 * recorded, but answered with an undefined body.
 */
function answerOrdersWith(...replies: unknown[]): void {
  phone.respond("POST /qz_pay/v1/create_withdraw_order", ({ body }) => {
    orders.push(body);
    return { body: replies.shift() };
  });
}

/** Until the button takes taps again. */
async function confirm(): Promise<void> {
  // Null means that the button has no aria-disabled attribute, so it can be pressed.
  await expect.poll(() => buttonOf(screen, "确认提现").ariaDisabled).toBeNull();
  buttonOf(screen, "确认提现").click();
}

beforeEach(async () => {
  orders = [];
  phone = await startPhone({ frame: false });
  await phone.reset();
  ({ screen } = await showHome());
  await signIn();
});

/**
 * The amount 0.29 is a telling one: the orders must say "29", yet 0.29 * 100 is 28.999999999999996
 * in floating point, so cutting off the decimals would give 28.
 */
async function openWithAmount(): Promise<void> {
  const creditConfig = CreditConfig.fromJson({ withdraw_threshold: 10 });
  void openPage(pages.WithdrawPage({ creditConfig }), { mayRepeat: true });
  await expect.poll(() => field("提现金额")).toBeTruthy();
  await userEvent.fill(field("提现金额"), "0.29");
}

// Closing the dialog drops the order, so the second press sends no order_id. Only the order that
// follows the code names "o1", and it goes out once the code is filled in, without another press.
test("an order goes on after the SMS code, and is forgotten when its dialog is closed", async () => {
  await openWithAmount();
  answerOrdersWith(needsSMS, needsSMS, refused);
  await confirm();
  await expect.poll(() => field("验证码")).toBeTruthy();
  buttonOf(screen, "关闭").click();
  await expect.poll(() => field("验证码")).toBeNull();

  await confirm();
  await expect.poll(() => field("验证码")).toBeTruthy();
  await userEvent.fill(field("验证码"), "1234");
  await expect.poll(() => screen.textContent).toContain("余额不足");
  expect(orders).toEqual([
    expect.not.objectContaining({ order_id: expect.anything() }),
    expect.not.objectContaining({ order_id: expect.anything() }),
    expect.objectContaining({ amount: "29", order_id: "o1" }),
  ]);
});

// Unlike the SMS dialog, leaving the identity page keeps the order: the next press already sends
// "o2", and so does the order that follows the identity form.
test("an order waits for the identity, also when the learner first leaves that page", async () => {
  await openWithAmount();
  answerOrdersWith(needsIdentity, needsIdentity, refused);
  await confirm();
  await expect.poll(() => screen.textContent).toContain("实名信息授权");
  buttonOf(screen, "取消").click();
  await expect.poll(() => field("姓名")).toBeNull();
  // The page does not open twice in quick succession.
  await wait(700);
  // Cancelling the identity page must not send an order by itself.
  expect(orders).toHaveLength(1);

  await confirm();
  await expect.poll(() => screen.textContent).toContain("实名信息授权");
  buttonOf(screen, "同意").click();
  await userEvent.fill(field("姓名"), "米粒");
  await userEvent.fill(field("身份证号"), "11010519491231002X");
  buttonOf(screen, "确定").click();
  await expect.poll(() => screen.textContent).toContain("余额不足");
  expect(orders.slice(1)).toEqual([
    expect.objectContaining({ order_id: "o2" }),
    expect.objectContaining({ amount: "29", order_id: "o2" }),
  ]);
});

test("one order is made, and the page makes way for its web page", async () => {
  await openWithAmount();
  const opened = new Completer<null>();
  // The opening of the web page is held back, which leaves time for a second press while the first
  // order is still being handled.
  phone.answer(webViewChannel.name, "openWebView", () => opened.promise);
  // Two replies are ready, so that a second order, if one were sent, would be answered and counted
  // like the first.
  answerOrdersWith(ordered, ordered);
  await confirm();
  await expect.poll(() => phone.calls.map(({ method }) => method)).toContain("openWebView");
  buttonOf(screen, "确认提现").click();
  opened.complete(null);
  await expect.poll(() => field("提现金额")).toBeNull();
  expect(orders).toHaveLength(1);
});

test("an order without a web page, or whose page does not open, is a failure", async () => {
  await openWithAmount();
  phone.answer(webViewChannel.name, "openWebView", () => {
    throw { code: "no_container" };
  });
  answerOrdersWith({ code: 0, data: {} }, ordered);
  // The first round gets an order without a web address, the second one whose web page fails to
  // open. Both must show the same message and leave the page usable.
  for (const count of [1, 2]) {
    await confirm();
    await expect.poll(() => screen.textContent).toContain("返回数据异常");
    expect(orders).toHaveLength(count);
    // Waits until the message is gone, or the next round could take the old one for its own.
    await expect.poll(() => screen.textContent).not.toContain("返回数据异常");
  }
  expect(field("提现金额")).toBeTruthy();
});

test("the SMS code goes to the number of the account, not to the last one that signed in", async () => {
  // Plants a misleading area code from an earlier sign-in; the request for the code must still say
  // "+86".
  await (await Preferences.instance()).setString("login_area_code", "+1");
  phone.answer(accountChannel.name, "getUserPhoneNum", "13900139000");
  await openWithAmount();
  answerOrdersWith(needsSMS);
  await confirm();
  await expect.poll(() => screen.textContent).toContain("139xxxx9000");
  buttonOf(screen, "发送验证码").click();
  await expect
    .poll(() => phone.calls.findLast(({ method }) => method === "sendNormalAuthCode")?.args)
    .toMatchObject({ areaCode: "+86", phoneNum: "13900139000" });
  buttonOf(screen, "关闭").click();
});

test("the third wrong SMS code of a day ends the withdrawal and closes the page", async () => {
  const store = await learnerStore();
  // The date goes with the count, so that the two earlier errors belong to today and the next
  // wrong code is the third.
  await store.setInt("withdraw_date", Date.now());
  await store.setInt("withdraw_error_count", 2);
  await openWithAmount();
  answerOrdersWith(needsSMS);
  await confirm();
  await expect.poll(() => field("验证码")).toBeTruthy();
  await userEvent.fill(field("验证码"), "0000");
  await expect.poll(() => screen.textContent).toContain("今日已无法提现");
  // The page is still there behind the notice and closes only when that is acknowledged.
  expect(field("提现金额")).toBeTruthy();
  buttonOf(screen, "好的").click();
  await expect.poll(() => field("提现金额")).toBeNull();
  // The single order is the one that asked for the code; a wrong code must not lead to another.
  expect(orders).toHaveLength(1);
});
