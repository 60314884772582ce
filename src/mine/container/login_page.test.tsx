import { beforeEach, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { accountChannel, type AccountReply } from "@/channels/account";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { oneKeyLogin, updatePhoneInfo } from "@/mine/manager/one_key_login";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;

const agree = "同意用户协议和隐私政策";
const isLogin = () => UserAccountManager.instance.isLogin;
const field = (name: string) => screen.querySelector<HTMLInputElement>(`[aria-label="${name}"]`);

const closings = () =>
  phone.calls
    .map(({ args }) => args as { event?: string; extJsonStr: string } | null)
    .filter((args) => args?.event === "auth_login_close")
    .map((args) => JSON.parse(args?.extJsonStr ?? "{}"));

async function open(args: { oneKeyLogin?: boolean } = {}): Promise<() => boolean | undefined> {
  let result: boolean | undefined;
  const page = pages.LoginPage({ enterFrom: "test", ...args });
  void openPage<boolean>(page, { mayRepeat: true }).then((value) => (result = value));
  await expect.poll(() => screen.textContent).toContain("关闭");
  return () => result;
}

async function type(name: string, text: string): Promise<void> {
  await expect.poll(() => field(name)).toBeTruthy();
  await userEvent.fill(field(name) as HTMLInputElement, text);
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await UserAccountManager.instance.logout();
  (await Preferences.instance()).clear();
  ({ screen } = await showHome());
  await updatePhoneInfo();
});

test("a code signs in by itself, but never before the agreement is ticked", async () => {
  const result = await open({ oneKeyLogin: false });
  await type("请输入手机号", "138 0013 8000");
  await type("请输入验证码", "1234");
  await expect.poll(() => screen.textContent).toContain("请先勾选同意再登录");
  buttonOf(screen, "立即登录").click();
  expect(phone.calls.map(({ method }) => method)).not.toContain("loginWithAuthCode");
  buttonOf(screen, agree).click();
  await expect.poll(result).toBe(true);
  expect(isLogin()).toBe(true);
});

test("while somebody signs in, no list opens over the page", async () => {
  const reply = new Completer<AccountReply>();
  phone.answer(accountChannel.name, "loginWithAuthCode", () => reply.promise);
  const result = await open({ oneKeyLogin: false });
  buttonOf(screen, agree).click();
  await type("请输入手机号", "13800138000");
  await type("请输入验证码", "1234");
  await expect.poll(() => phone.calls.at(-1)?.method).toBe("loginWithAuthCode");
  buttonOf(screen, "国家和地区代码 +86").click();
  await accountChannel.invoke("oneKeyLogin");
  reply.complete({ code: 0 });
  await expect.poll(result).toBe(true);
  await expect.poll(() => screen.textContent).toBe("home");
});

test("a wrong number gets no code, and a wrong code leaves the form as it is", async () => {
  await open({ oneKeyLogin: false });
  buttonOf(screen, agree).click();
  await type("请输入手机号", "1380013800");
  buttonOf(screen, "发送验证码").click();
  await type("请输入验证码", "9999");
  await expect.poll(() => screen.textContent).toContain("请输入正确的手机号");
  expect(phone.calls.map(({ method }) => method)).not.toContain("sendLoginAuthCode");

  await type("请输入手机号", "13800138000");
  buttonOf(screen, "发送验证码").click();
  await expect.poll(() => screen.textContent).toMatch(/5\ds/);
  await type("请输入验证码", "");
  phone.answer(accountChannel.name, "loginWithAuthCode", { code: 1, errorMsg: "验证码错误" });
  await type("请输入验证码", "9999");
  await expect.poll(() => screen.textContent).toContain("验证码错误");
  expect(field("请输入验证码")?.value).toBe("9999");
  expect(isLogin()).toBe(false);
});

test("the phone's own number signs in with one tap after the first agreement", async () => {
  const first = await open();
  buttonOf(screen, "本机号码一键登录").click();
  await expect.poll(() => screen.textContent).toContain("请先勾选同意再登录");
  expect(isLogin()).toBe(false);
  buttonOf(screen, agree).click();
  await expect.poll(first).toBe(true);

  await UserAccountManager.instance.logout();
  const second = await open();
  await expect.poll(() => screen.textContent).toContain("登录即表明同意");
  buttonOf(screen, "本机号码一键登录").click();
  await expect.poll(second).toBe(true);
});

test("a refused number leads to the code, whose result counts for both pages", async () => {
  await (await Preferences.instance()).setBool("oneKeyLoginFirstTime", false);
  phone.answer(accountChannel.name, "oneKeyLogin", { code: 1 });
  const result = await open();
  await expect.poll(() => screen.textContent).toContain("登录即表明同意");
  // The sign-in of the test before has the phone asked again, a second later.
  phone.answer(accountChannel.name, "getPhoneInfo", null);
  buttonOf(screen, "本机号码一键登录").click();
  await expect.poll(() => screen.textContent).toContain("欢迎登录");
  expect(oneKeyLogin.isEnabled).toBe(false);
  buttonOf(screen, agree).click();
  await type("请输入手机号", "13800138000");
  await type("请输入验证码", "1234");
  await expect.poll(result).toBe(true);
  await expect.poll(closings).toMatchObject([{ enter_from: "test", type: "new_login_fail" }]);
});

test("a sign-in page below the one that signs in does not ask once more", async () => {
  const first = await open({ oneKeyLogin: false });
  const second = await open();
  await expect.poll(() => screen.textContent).toContain("本机号码一键登录");
  buttonOf(screen, agree).click();
  buttonOf(screen, "本机号码一键登录").click();
  await expect.poll(() => [first(), second()]).toEqual([true, true]);
  await expect.poll(() => screen.textContent).toBe("home");
});
