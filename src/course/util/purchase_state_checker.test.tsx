import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { openLoginPage } from "@/common/util/upper_services";
import { checkPurchaseState } from "@/course/util/purchase_state_checker";
import { showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { PageRoute } from "@/toolkit/route";
import type { TestApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
let phone: Phone;
let screen: HTMLElement;
let navigator: TestApp["navigator"];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await account.logout();
  ({ screen, navigator } = await showHome());
});

test("free lessons are open to all, the others to those who have bought the course", async () => {
  expect(await checkPurchaseState("1301", "home")).toBe(true);
  expect(await checkPurchaseState("1302", "home", { isFree: true })).toBe(true);
  await signIn();
  expect(await checkPurchaseState("1202", "home")).toBe(true);
  expect(await checkPurchaseState("1302", "home")).toBe(false);
  await expect.poll(() => screen.textContent).toContain("确认支付");
});

test("a lesson that is found late opens nothing over another page, and holds nothing up", async () => {
  const release = phone.hold("GET /qz_course/v1/class");
  const mayOpen = checkPurchaseState("1301", "home");
  await expect.poll(() => screen.textContent).toContain("加载中");
  void navigator.push(new PageRoute({ builder: () => "another page" }));
  release();
  expect(await mayOpen).toBe(false);
  navigator.pop();
  expect(await checkPurchaseState("1301", "home")).toBe(true);
});

test("a lesson that cannot be found is told of, and only one is looked for at a time", async () => {
  openLoginPage.fill(async () => false);
  phone.respond("GET /qz_course/v1/class", { status: 500 });
  const checks = [1, 2].map(() => checkPurchaseState("1302", "home"));
  expect(await Promise.all(checks)).toEqual([false, false]);
  const asked = phone.requests.filter(({ path }) => path === "/qz_course/v1/class");
  expect(asked).toHaveLength(1);
  await expect.poll(() => document.body.textContent).toContain("网络请求失败");
  expect(screen.textContent).not.toContain("确认支付");
});

test("a lesson that is never found is told of before the sign of loading ends", async () => {
  const release = phone.hold("GET /qz_course/v1/class");
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => {
    vi.useRealTimers();
    release();
  });
  const mayOpen = checkPurchaseState("1302", "home");
  await vi.advanceTimersByTimeAsync(29_000);
  await expect.poll(() => screen.textContent).toContain("加载中");
  await vi.advanceTimersByTimeAsync(1200);
  // Looking must not pass the time that the sign of loading has left.
  vi.useRealTimers();
  await expect.poll(() => document.body.textContent).toContain("网络请求失败");
  expect(await mayOpen).toBe(false);
});

test("a lesson that is found late opens nothing for another learner, and holds nothing up", async () => {
  const asked = new Completer();
  const stop = phone.respond("GET /qz_course/v1/class", async (_, real) => {
    await asked.promise;
    return real();
  });
  const mayOpen = checkPurchaseState("1301", "home");
  await signIn();
  stop();
  expect(await checkPurchaseState("1201", "home")).toBe(true);
  asked.complete();
  expect(await mayOpen).toBe(false);
});
