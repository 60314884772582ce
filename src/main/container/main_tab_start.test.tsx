/*
 * Runs the main page against the demo phone with nobody signed in and checks what happens before
 * the start has finished. One test taps a tab before homeShown settles and expects the wish to be
 * kept; the other looks at which tabs appear once the account has been read.
 */
import { expect, test } from "vitest";
import { page } from "vitest/browser";
import { accountChannel } from "@/channels/account";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { homeKey, homeShown } from "@/common/util/home_key";
import { openLoginPage } from "@/common/util/upper_services";
import { MainPage } from "@/main/container/main_tab_page";
import { Preferences } from "@/toolkit/preferences";
import { showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

test("taps on the messages right after the start lead there by one sign-in", async () => {
  const phone = await startPhone({ frame: false });
  phone.answer(accountChannel.name, "isLogin", false);
  await showApp(<MainPage viewKey={homeKey} />);
  const messages = page.getByRole("tab", { name: "消息" });
  await messages.click();
  // The second tap comes while the first still waits for homeShown, so the test would catch a
  // second sign-in here.
  await messages.click();

  const signIns: string[] = [];
  // push returns the new length, so the first call gives 1 > 0, which is true: the sign-in is
  // recorded and also reported as done.
  openLoginPage.fill(async ({ enterFrom }) => signIns.push(enterFrom) > 0);
  homeShown.complete();
  await expect.poll(() => homeKey.state?.selectedIndex).toBe(3);
  expect(signIns).toEqual(["message"]);
});

test("who has paid finds the courses right after the start, also signed out", async () => {
  const phone = await startPhone({ frame: false });
  phone.answer(accountChannel.name, "isLogin", false);
  await (await Preferences.instance()).setBool("paid_user", true);
  await showApp(<MainPage viewKey={homeKey} />);
  const courses = page.getByRole("tab", { name: "课程" });
  // The tab is missing until initUserAccount runs, although paid_user was stored beforehand.
  await expect.poll(() => courses.query()).toBeNull();
  UserAccountManager.instance.initUserAccount();
  await expect.element(courses).toBeVisible();
});
