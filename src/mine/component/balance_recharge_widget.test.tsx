/*
 * Drives the balance page on a demo phone that claims to be iOS, so that a tap on the button goes
 * to the store's purchase call. The tests keep that call pending with a Completer and move things
 * on by pay events and lifecycle changes, then read the screen's text. The phone and the screen
 * are set anew before each test, while the widget's module-wide payment flag lives on between
 * them.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { payChannel, payEvents } from "@/channels/pay";
import { BalanceViewType } from "@/common/model/balance_view_type";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const showAuthView = 4;
const inVerify = 8;
const cancelled = 10;
const inTransaction = 2;
const verifiedInBackground = 5;
let phone: Phone;
let screen: HTMLElement;

const text = () => screen.textContent;
const purchases = () => phone.calls.filter(({ method }) => method === "buyIAPProduct");

/**
 * Waiting for the price means that the products have loaded, so the button can be tapped as soon
 * as this returns.
 */
async function open(): Promise<void> {
  const page = pages.BalancePage({ viewType: BalanceViewType.balance, enterFrom: "test" });
  void openPage(page, { mayRepeat: true });
  await expect.poll(text).toContain("¥6.00");
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await platform.start(async () => false);
  // Without this the payment would open the recharge dialog and never reach buyIAPProduct.
  vi.spyOn(platform, "isIOS", "get").mockReturnValue(true);
  ({ screen } = await showHome());
});

// The first test, since top-ups that have come stay for all later ones.
test("the top-ups come although the first request for them fails", async () => {
  // The first request takes the 502 and later ones find the list empty and get the real answer.
  // The empty list at the end proves that the failure did happen.
  const replies = [{ status: 502 }];
  phone.respond("GET /qz_pay/v1/product", (_, real) => replies.shift() ?? real());
  await open();
  expect(replies).toEqual([]);
});

test("until a purchase has ended there is no second one, also on a page opened anew", async () => {
  const answer = new Completer<unknown>();
  phone.answer(payChannel.name, "buyIAPProduct", () => answer.promise);
  await open();
  buttonOf(screen, "确认充值").click();
  await expect.poll(text).toContain("请求中...");
  // The event takes the message down while the purchase itself is still pending, so the next tap
  // meets the payment flag.
  phone.emit(payEvents, showAuthView);
  await expect.poll(text).not.toContain("请求中...");
  buttonOf(screen, "确认充值").click();
  // The old page's price has to go first, or the check within open() would be met before the new
  // page has loaded.
  void homeKey.context?.navigator.maybePop();
  await expect.poll(text).not.toContain("¥6.00");
  await open();
  buttonOf(screen, "确认充值").click();

  // Three taps have been made by now, and one call must have come of them. The enabled button at
  // the end shows that the flag is down again.
  answer.complete({ resultType: inVerify, msg: null });
  await expect.poll(text).toContain("支付中，请耐心等待");
  expect(purchases()).toHaveLength(1);
  await expect.poll(() => buttonOf(screen, "确认充值").ariaDisabled).toBeNull();
});

test("a store that never answers is given up by whoever comes back to the app", async () => {
  const answer = new Completer<unknown>();
  phone.answer(payChannel.name, "buyIAPProduct", () => answer.promise);
  await open();
  buttonOf(screen, "确认充值").click();
  await expect.poll(text).toContain("请求中...");
  phone.emit(payEvents, inTransaction);
  await expect.poll(text).toContain("购买中...");
  // An earlier one.
  phone.emit(payEvents, verifiedInBackground);
  // That a text stays cannot be polled for, so some time has to pass before it is checked.
  await wait(100);
  expect(text()).toContain("购买中...");
  phone.lifecycle("paused");
  phone.lifecycle("resumed");
  await expect.poll(text).not.toContain("购买中...");
  expect(buttonOf(screen, "确认充值").ariaDisabled).toBeNull();

  // What comes of it after all says nothing of the next purchase.
  phone.answer(payChannel.name, "buyIAPProduct", () => new Promise(() => {}));
  // This second purchase never ends, so its message must outlast the late result of the first.
  buttonOf(screen, "确认充值").click();
  await expect.poll(text).toContain("请求中...");
  answer.complete({ resultType: cancelled, msg: null });
  await wait(100);
  expect(text()).toContain("请求中...");
});
