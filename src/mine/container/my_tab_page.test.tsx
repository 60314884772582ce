import { expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { MyTabPage } from "@/mine/container/my_tab_page";
import { showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

test("the tab follows who is signed in", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const account = UserAccountManager.instance;
  account.initUserAccount();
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
