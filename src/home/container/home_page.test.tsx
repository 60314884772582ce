import { beforeEach, expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { NotificationCenter } from "@/common/util/notification_center";
import { HomePage } from "@/home/container/home_page";
import { buttonOf } from "@/main/testing_home";
import { ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
const route = "GET /qz_course/v1/homepage";
let phone: Phone;

const cards = (screen: HTMLElement) =>
  [...screen.querySelectorAll("[data-card]")].map((card) => card.textContent);
const patient = { timeout: 4000 };

async function show(): Promise<HTMLElement> {
  const { screen } = await showApp(<HomePage />);
  return screen;
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await account.logout();
  await account.loginWithAuthCode("+86", "13800138000", "1234", "test");
});

test("the cards of the last time show at once, and a purchase marks its card", async () => {
  const first = await show();
  await expect.poll(() => cards(first), patient).toContain("立即上课");
  expect(cards(first)).toContain("免费试听");
  phone.respond(route, { status: 500 });
  const second = await show();
  await expect.poll(() => cards(second).length).toBeGreaterThan(2);
  const center = NotificationCenter.instance;
  center.postNotificationWithName("buyOrRedeemCourse", { data: ["13", "14"] });
  await expect.poll(() => cards(second)).not.toContain("免费试听");
});

test("who has paid but has no balance sees only the courses bought", async () => {
  const empty = { balance: 0, scholarship: 0, bonus_point: 0 };
  phone.respond("GET /qz_pay/v1/balance", { body: { code: 0, data: empty } });
  await account.getUserBalance();
  await account.updateUser(account.user?.copyWith({ balance: 0 }) ?? null, { store: false });
  const screen = await show();
  await expect.poll(() => cards(screen), patient).toEqual(["立即上课", "立即上课"]);
});

test("an empty answer is asked for once more", async () => {
  let requests = 0;
  phone.respond(route, () => {
    requests++;
    return { body: { code: 0, data: { courses: [] } } };
  });
  const screen = await show();
  await expect.poll(() => screen.textContent, patient).toContain("暂无数据");
  await expect.poll(() => requests, patient).toBe(2);
  await nextFrame();
});

test("a failed retry after an empty answer says so", async () => {
  const screen = await show();
  await expect.poll(() => cards(screen).length, patient).toBeGreaterThan(2);
  phone.respond(route, { body: { code: 0, data: { courses: [] } } });
  NotificationCenter.instance.postNotificationWithName("refreshHomePage");
  await expect.poll(() => screen.textContent, patient).toContain("暂无数据");
  phone.respond(route, { status: 500 });
  buttonOf(screen, "刷新试试").click();
  await expect.poll(() => screen.textContent, patient).toContain("网络不可用");
});

test("a card is reported once, when it is in full view and its tab has come to the front", async () => {
  const key = new ViewKey<HomePage>();
  const { screen } = await showApp(<HomePage viewKey={key} />);
  await expect.poll(() => cards(screen).length, patient).toBeGreaterThan(2);
  const reported = () =>
    phone.calls
      .map(({ args }) => args as { event?: string; extJsonStr?: string } | null)
      .filter((args) => args?.event === "course_card_impr")
      .map((args) => (JSON.parse(args?.extJsonStr ?? "") as { course_id: string }).course_id);
  await nextFrame();
  expect(reported()).toEqual([]);
  key.state?.willAppear();
  await expect.poll(reported).toEqual(["11"]);
  const list = screen.querySelector(".scroll-view");
  for (const top of [480, 0]) {
    list?.scrollTo({ top });
    await expect.poll(reported).toEqual(["11", "12"]);
  }
});
