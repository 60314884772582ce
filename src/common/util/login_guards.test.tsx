/*
 * Runs the login, profile and blocking checks against a simulated phone. Pages are replaced by
 * functions that write to `log`, so a test can tell which were opened and in which order, while
 * the dialogs are real ones, read from the screen by their text. The signed-in state and the user
 * are set directly on the shared account.
 */
import { beforeEach, expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { User } from "@/common/model/user";
import { checkLoginAndProfile, checkVideoChatIsBlocked } from "@/common/util/login_guards";
import {
  checkNeedSupplement,
  openLoginPage,
  openProfileSupplementPage,
} from "@/common/util/upper_services";
import { buttonOf, showHome } from "@/main/testing_home";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
let phone: Phone;
let log: string[];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  log = [];
  openProfileSupplementPage.fill(async () => void log.push("supplement page"));
  // `push` returns the new length, which is at least 1, so the profile counts as incomplete until
  // a test fills this anew.
  checkNeedSupplement.fill(async () => log.push("check") > 0);
});

function loginPageCloses(value: boolean | null): void {
  openLoginPage.fill(async () => {
    log.push("login page");
    return value;
  });
}

const enter = (fromVideoChat = false) => checkLoginAndProfile({ enterFrom: "tab", fromVideoChat });

test("who is not signed in is sent to the login page, unless the service lets them chat", async () => {
  account.isLogin = false;
  loginPageCloses(null);
  phone.respond("POST /qz_rtc/v1/can_match", { body: { code: 0, data: { can: true } } });
  expect(await enter(true)).toEqual({ loginPassed: true, profilePassed: true, pageShown: false });
  expect(log).toEqual([]);

  // Without a network there is no permission to chat, so the login page opens. It closes with
  // null, which counts as not signed in.
  phone.network("none");
  expect(await enter(true)).toEqual({ loginPassed: false, profilePassed: false, pageShown: true });
  expect(log).toEqual(["login page"]);

  loginPageCloses(true);
  // Outside the video chat the service is not asked at all. After the sign-in the profile is
  // looked at once, but its page is not opened: the log ends with "check".
  expect(await enter()).toEqual({ loginPassed: true, profilePassed: false, pageShown: true });
  expect(log).toEqual(["login page", "login page", "check"]);
});

test("an incomplete profile opens its page, and is looked at again afterwards", async () => {
  account.isLogin = true;
  expect(await enter()).toEqual({ loginPassed: true, profilePassed: false, pageShown: true });
  expect(log).toEqual(["check", "supplement page", "check"]);

  checkNeedSupplement.fill(async () => false);
  expect(await enter()).toEqual({ loginPassed: true, profilePassed: true, pageShown: false });
});

test("only the first reason that keeps somebody out of the video chat is shown", async () => {
  const { screen } = await showHome();
  const all = { all: "发布广告", video_chat: "举报较多" };
  // The first user is blocked for all, blocked for video chat and a minor, yet sees only the block
  // of the account. Without that block the age comes first, and with `checkMinor` off the block of
  // the feature is left.
  const cases = [
    {
      user: { prohibition: all, underage: 1 },
      shown: "账号违规提醒发布广告",
      button: "知道了",
    },
    {
      user: { prohibition: { video_chat: "举报较多" }, underage: 1 },
      shown: "提示未成年人不开放此功能",
      button: "了解了",
    },
    {
      user: { prohibition: { video_chat: "举报较多" }, underage: 1 },
      checkMinor: false,
      shown: "暂时无法使用此功能举报较多",
      button: "知道了",
    },
  ];
  for (const { user, shown, button, checkMinor } of cases) {
    account.user = User.fromJson({ user_id: "1", ...user })!;
    expect(checkVideoChatIsBlocked({ checkMinor })).toBe(true);
    await expect.poll(() => screen.textContent).toBe(`home${shown}${button}`);
    // The dialog has to be gone before the next case, or its text would be mixed into what that
    // case reads.
    buttonOf(screen, button).click();
    await expect.poll(() => screen.textContent).toBe("home");
  }
  account.user = User.fromJson({ user_id: "1", underage: 0 })!;
  expect(checkVideoChatIsBlocked()).toBe(false);
  account.user = null;
  expect(checkVideoChatIsBlocked()).toBe(false);
});
