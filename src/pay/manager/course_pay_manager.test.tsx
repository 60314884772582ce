import { beforeEach, expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Course } from "@/common/model/course";
import { CourseDetail } from "@/common/model/course_detail";
import { buttonOf, showHome } from "@/main/testing_home";
import { buyCourse } from "@/pay/manager/course_pay_manager";
import { getUnverifiedOrder, saveUnverifiedOrder } from "@/pay/utils/pay_cache_util";
import { Completer } from "@/toolkit/completer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;

const text = () => screen.textContent;
const exchanges = () => phone.requests.filter(({ path }) => path === "/qz_pay/v1/exchange");
const buy = (id: string) =>
  buyCourse(new CourseDetail({ course: Course.fromJson({ id, price: 8900 }) }), "test");

/** The panel takes no taps until it could be read. */
async function confirm(): Promise<void> {
  await expect.poll(text).toContain("余额支付");
  const tap = () => {
    buttonOf(screen, "确认支付").click();
    return exchanges();
  };
  const before = exchanges().length;
  await expect.poll(tap).toHaveLength(before + 1);
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await saveUnverifiedOrder();
  ({ screen } = await showHome());
  await UserAccountManager.instance.loginWithAuthCode("+86", "13800138000", "1234", "test");
});

test("two taps open one panel, and a refused purchase says why", async () => {
  const purchases = [buy("14"), buy("14")];
  phone.respond("POST /qz_pay/v1/exchange", { body: { code: 1005, msg: "余额不足" } });
  await confirm();
  await expect.poll(text).toContain("余额不足");
  expect(text()).toContain("余额支付");
  buttonOf(screen, "关闭").click();
  await Promise.all(purchases);
  await expect.poll(text).not.toContain("余额支付");
});

test("a course whose panel was closed while it was being bought is not bought again", async () => {
  const answered = new Completer<void>();
  phone.respond("POST /qz_pay/v1/exchange", async (_, real) => {
    await answered.promise;
    return real();
  });
  const first = buy("14");
  await confirm();
  buttonOf(screen, "关闭").click();
  await first;
  const second = buy("14");
  await expect.poll(text).toContain("正在获取余额");
  answered.complete();
  await second;
  expect(text()).toContain("您已购买此课程");
  expect(exchanges()).toHaveLength(1);
});

test("a top-up of another account does not stand in the way of a purchase", async () => {
  await saveUnverifiedOrder({ orderId: "of somebody else" });
  const purchase = buy("14");
  await expect.poll(text).toContain("余额支付");
  expect(await getUnverifiedOrder()).toBeUndefined();
  buttonOf(screen, "关闭").click();
  await purchase;
});

test("a top-up that cannot be asked about stays open", async () => {
  await saveUnverifiedOrder({ orderId: "9" });
  phone.respond("GET /qz_pay/v1/order", { status: 500 });
  await buy("14");
  expect(text()).toContain("支付中，请耐心等待");
  expect(await getUnverifiedOrder()).toMatchObject({ orderId: "9" });
});
