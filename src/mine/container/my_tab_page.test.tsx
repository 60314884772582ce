import { beforeAll, expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { NotificationCenter } from "@/common/util/notification_center";
import { buttonOf, showHome } from "@/main/testing_home";
import { MyTabPage } from "@/mine/container/my_tab_page";
import { showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
let phone: Phone;

beforeAll(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  account.initUserAccount();
});

test("the tab follows who is signed in", async () => {
  await showHome();
  const { screen } = await showApp(<MyTabPage />);
  expect(buttonOf(screen, "登录")).toBeTruthy();
  await account.loginWithAuthCode("+86", "13800138000", "1234", "test");
  await expect.poll(() => screen.textContent).toContain("小米粒");
  await expect.poll(() => screen.textContent).toContain("128.50");
  await account.logout();
  await expect.poll(() => screen.textContent).not.toContain("小米粒");
  expect(buttonOf(screen, "登录")).toBeTruthy();
});

test("an account's money is out of sight once it is signed out", async () => {
  await showHome();
  await account.loginWithAuthCode("+86", "13800138000", "1234", "test");
  const { screen } = await showApp(<MyTabPage />);
  await expect.poll(() => screen.textContent).toContain("128.50");
  // The tab asks again, and has its answer before the one for this call.
  NotificationCenter.instance.postNotificationWithName("buyOrRedeemCourse");
  await new Promise((resolve) => setTimeout(resolve));
  await account.getUserBalance();
  phone.respond("GET /qz_pay/v1/balance", () => new Promise(() => {}));
  await account.logout();
  await expect.poll(() => screen.textContent).not.toContain("小米粒");
  expect(screen.textContent).not.toContain("128.50");
});
