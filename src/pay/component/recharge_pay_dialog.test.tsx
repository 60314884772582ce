import { beforeEach, expect, test } from "vitest";
import { payChannel } from "@/channels/pay";
import { shareChannel } from "@/channels/share";
import { signIn } from "@/common/testing_learner";
import { showPopup } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { showHome } from "@/main/testing_home";
import { RechargePayDialog } from "@/pay/component/recharge_pay_dialog";
import { PayPlatform } from "@/pay/model/pay_platform";
import { saveDefaultPayWay } from "@/pay/util/pay_cache_util";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;

const find = (name: string) =>
  [...screen.querySelectorAll<HTMLElement>("[role=button], [role=radio]")].find(
    (element) => element.ariaLabel === name || element.textContent === name,
  );
const chosen = () => screen.querySelector("[role=radio][aria-checked=true]")?.textContent;
const payments = () => phone.calls.filter(({ method }) => method === "pay");
const tapPay = () => find("确认支付")?.click();

function comeBack(): void {
  phone.lifecycle("paused");
  phone.lifecycle("resumed");
}

/** The panel takes no taps until it could be read. */
async function pay(): Promise<void> {
  const before = payments().length;
  const tap = () => {
    tapPay();
    return payments().length;
  };
  await expect.poll(tap).toBe(before + 1);
}

async function open(): Promise<void> {
  ({ screen } = await showHome());
  const builder = () => <RechargePayDialog rechargeAmount={600} enterFrom="mine_banlance" />;
  void showPopup({ context: homeKey.context, builder });
  await expect.poll(() => screen.textContent).toContain("¥6.00");
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await signIn();
});

test("the way that was chosen is the one that is paid, once", async () => {
  const hasWeChat = new Completer<boolean>();
  phone.answer(shareChannel.name, "checkIfAppInstalled", () => hasWeChat.promise);
  phone.answer(payChannel.name, "pay", 0);
  await saveDefaultPayWay(PayPlatform.aliPay);
  await open();
  find("微信支付")?.click();
  hasWeChat.complete(true);
  await expect.poll(chosen).toBe("微信支付");
  await pay();
  tapPay();
  await expect.poll(() => screen.textContent).toContain("支付完成！");
  expect(payments().map(({ args }) => args)).toMatchObject([
    { payParams: { amount: "600", payType: PayPlatform.wx } },
  ]);
  await expect.poll(() => screen.textContent).not.toContain("支付完成！");
});

test("the second of two taps that open the panel does not pay", async () => {
  await open();
  tapPay();
  const panel = () => homeKey.context?.navigator.top?.animation.status;
  await expect.poll(panel).toBe("completed");
  tapPay();
  find("关闭")?.click();
  await expect.poll(() => screen.textContent).not.toContain("¥6.00");
  expect(phone.requests.filter(({ path }) => path.endsWith("create_order"))).toHaveLength(0);
});

test("whoever comes back without an answer may try again, but not while the first is confirmed", async () => {
  const answers = [new Completer<number>(), new Completer<number>()];
  const [first, second] = answers;
  phone.answer(payChannel.name, "pay", () => answers[payments().length - 1]?.promise);
  const release = phone.hold("GET /qz_pay/v1/order");
  await platform.start(async () => false);
  await open();
  await pay();
  comeBack();
  await pay();

  first?.complete(1);
  const queries = () => phone.requests.filter(({ path }) => path === "/qz_pay/v1/order");
  await expect.poll(queries).toHaveLength(1);
  second?.complete(2);
  await expect.poll(() => screen.textContent).toContain("取消支付");
  comeBack();
  tapPay();

  phone.respond("GET /qz_pay/v1/order", { body: { code: 0, data: { order: { status: 2 } } } });
  release();
  await expect.poll(() => screen.textContent).toContain("支付完成！");
  expect(payments()).toHaveLength(2);
  await expect.poll(() => screen.textContent).not.toContain("支付完成！");
});

test("who has come back before the answer sees that her payment is being confirmed", async () => {
  const answer = new Completer<number>();
  phone.answer(payChannel.name, "pay", () => answer.promise);
  phone.respond("GET /qz_pay/v1/order", () => new Promise(() => {}));
  await platform.start(async () => false);
  await open();
  await pay();
  comeBack();
  await expect.poll(() => find("确认支付")).toBeDefined();
  answer.complete(1);
  await expect.poll(() => find("支付中，请耐心等待")).toBeDefined();
  find("关闭")?.click();
  await expect.poll(() => screen.textContent).not.toContain("¥6.00");
});

test("a phone without WeChat does not offer it, although it was used last", async () => {
  phone.answer(shareChannel.name, "checkIfAppInstalled", false);
  await saveDefaultPayWay(PayPlatform.wx);
  await open();
  await expect.poll(() => find("微信支付")).toBeUndefined();
  expect(chosen()).toBe("支付宝支付");
});
