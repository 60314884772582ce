import { beforeEach, expect, test } from "vitest";
import { payChannel } from "@/channels/pay";
import { shareChannel } from "@/channels/share";
import { homeKey } from "@/common/util/home_key";
import { showPopup } from "@/common/util/ui_utils";
import { showHome } from "@/main/testing_home";
import { RechargePayDialog } from "@/pay/component/recharge_pay_dialog";
import { PayPlatform } from "@/pay/model/pay_platform";
import { saveDefaultPayWay } from "@/pay/utils/pay_cache_util";
import { Completer } from "@/toolkit/completer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;

const find = (name: string) =>
  [...screen.querySelectorAll<HTMLElement>("[role=button], [role=radio]")].find(
    (element) => element.ariaLabel === name || element.textContent === name,
  );
const chosen = () => screen.querySelector("[role=radio][aria-checked=true]")?.textContent;
const payments = () => phone.calls.filter(({ method }) => method === "pay");

async function open(): Promise<void> {
  ({ screen } = await showHome());
  const builder = () => <RechargePayDialog rechargeAmount={600} enterFrom="mine_banlance" />;
  void showPopup({ context: homeKey.context, builder });
  await expect.poll(() => screen.textContent).toContain("¥6.00");
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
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
  find("确认支付")?.click();
  find("确认支付")?.click();
  await expect.poll(() => screen.textContent).toContain("支付完成！");
  expect(payments().map(({ args }) => args)).toMatchObject([
    { payParams: { amount: "600", payType: PayPlatform.wx } },
  ]);
  await expect.poll(() => screen.textContent, { timeout: 4000 }).not.toContain("支付完成！");
});

test("a phone without WeChat does not offer it, although it was used last", async () => {
  phone.answer(shareChannel.name, "checkIfAppInstalled", false);
  await saveDefaultPayWay(PayPlatform.wx);
  await open();
  await expect.poll(() => find("微信支付")).toBeUndefined();
  expect(chosen()).toBe("支付宝支付");
});
