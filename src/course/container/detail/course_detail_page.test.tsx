import { beforeEach, expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { openPage } from "@/common/util/push_page_route";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { saveUnverifiedOrder } from "@/pay/utils/pay_cache_util";
import { type Phone, startPhone } from "../../../../demo/phone/phone";
import { courseDetailOf } from "../../../../demo/service/lessons";

const account = UserAccountManager.instance;
let phone: Phone;
let screen: HTMLElement;

const text = () => screen.textContent;
const shown = () => expect.poll(text, { timeout: 3000 });

async function tap(name: string): Promise<void> {
  await expect.poll(() => buttonOf(screen, name)).toBeTruthy();
  buttonOf(screen, name).click();
}

async function open(courseId: string): Promise<void> {
  void openPage(pages.CourseDetailPage({ courseId, enterFrom: "home" }), { mayRepeat: true });
  await shown().toContain("课程内容");
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await account.logout();
  await account.loginWithAuthCode("+86", "13800138000", "1234", "test");
  ({ screen } = await showHome());
});

test("a course is bought from the balance, and can be attended at once", async () => {
  const { balance = 0 } = account.user ?? {};
  await open("14");
  await tap("立即购买89元");
  await shown().toContain("已抵¥89.00");
  buttonOf(screen, "确认支付").click();
  await tap("确认支付");
  await shown().toContain("支付完成！");
  await shown().toContain("立即上课");
  expect(phone.requests.filter(({ path }) => path === "/qz_pay/v1/exchange")).toHaveLength(1);
  await expect.poll(() => account.user?.balance).toBe(balance - 8900);
  await shown().not.toContain("支付完成！");
});

test("a top-up left open for the same course is settled first", async () => {
  await saveUnverifiedOrder({ orderId: "9", courseId: "13" });
  phone.respond("GET /qz_pay/v1/order", { body: { code: 0, data: { order: { status: 0 } } } });
  await open("13");
  await tap("立即购买128元");
  await shown().toContain("支付中，请耐心等待");
  expect(text()).not.toContain("确认支付");
});

test("without a network the course shows as it was seen last", async () => {
  await open("12");
  await shown().toContain("咖啡馆里的英语");
  await tap("返回");
  phone.respond("GET /qz_course/v1/course/12", { status: 500 });
  await open("12");
  await shown().toContain("咖啡馆里的英语");
  await tap("8节课+2节福利课");
  await expect.poll(text).toContain("你好，一杯拿铁");
});

// A second try would find the lessons kept from the first.
test("the lessons show where the learner is, however late they come", { retry: 0 }, async () => {
  await ClassProgressManager.instance.recordCourseProgress("11", "1106");
  phone.respond("GET /qz_course/v1/course/11", async () => {
    await new Promise((resolve) => setTimeout(resolve, 800));
    return { body: { code: 0, data: courseDetailOf("11", undefined) } };
  });
  await open("11");
  await shown().toContain("学习中 • 待挑战");
  const cardWidth = 159;
  const offset = () => screen.querySelector(".lesson-strip")?.scrollLeft;
  await expect.poll(offset, { timeout: 3000 }).toBe(4 * cardWidth);
});
