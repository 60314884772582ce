import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { accountChannel, accountEvents } from "@/channels/account";
import { payEvents } from "@/channels/pay";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { NotificationCenter } from "@/common/util/notification_center";
import { HostError } from "@/toolkit/channel";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const channel = accountChannel.name;
const never = () => new Promise<never>(() => {});
let phone: Phone;
let preferences: Preferences;
let started: UserAccountManager[] = [];
const logins: unknown[] = [];
NotificationCenter.instance.addObserverForName("loginStatusChange", ({ data }) => {
  logins.push(data);
});

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  preferences = await Preferences.instance();
  preferences.clear();
  logins.length = 0;
});

afterEach(async () => {
  await Promise.all(started.map((account) => account.logout()));
  started = [];
});

/** The account as a new start of the app makes it. */
function startAccount(): UserAccountManager {
  const account: UserAccountManager = Reflect.construct(UserAccountManager, []);
  started.push(account);
  account.initUserAccount();
  return account;
}

const settle = () => wait(20);
const signIn = (account: UserAccountManager) =>
  account.loginWithAuthCode("+86", "13900001111", "1234", "test");

test("who was signed in still is, before the service has answered anything", async () => {
  await preferences.setString("user", '{"user_id": "7", "nick_name": "小米"}');
  phone.answer(channel, "isLogin", true);
  phone.respond("GET /qz_user/v1/profile", never);
  const account = startAccount();
  await account.loginStatusReady.promise;
  expect([account.isLogin, account.user?.nickname]).toEqual([true, "小米"]);
  await settle();
  expect(logins).toEqual([true]);
});

test("a damaged record is fetched anew and stored", async () => {
  await preferences.setString("user", '{"user_id": ');
  await startAccount().oneKeyLogin();
  await preferences.setString("user", '{"nick_name": 5}');
  const account = startAccount();
  await account.loginStatusReady.promise;
  expect([account.isLogin, account.user?.nickname]).toEqual([true, "小米粒"]);
  expect(preferences.getString("user")).toContain("小米粒");
});

test("a record that could not be had at the start is fetched when the network is back", async () => {
  await accountChannel.invoke("oneKeyLogin");
  phone.network("none");
  const account = startAccount();
  await account.loginStatusReady.promise;
  expect([account.isLogin, account.user]).toEqual([true, null]);
  phone.network("wifi");
  await expect.poll(() => account.user?.boughtCourses?.length).toBe(2);
});

test("money that an iPhone's store confirms late shows also when the service stumbles", async () => {
  const isIOS = vi.spyOn(platform, "isIOS", "get").mockReturnValue(true);
  onTestFinished(() => void isIOS.mockRestore());
  const account = startAccount();
  await account.oneKeyLogin();
  const replies = [{ status: 502 }];
  phone.respond("GET /qz_user/v1/profile", { status: 502 });
  phone.respond(
    "GET /qz_pay/v1/balance",
    () => replies.shift() ?? { body: { code: 0, data: { balance: 99 } } },
  );
  phone.emit(payEvents, 5);
  await expect.poll(() => account.user?.balance).toBe(99);
});

test("a record that a stumbling service did not bring at the start comes a moment later", async () => {
  await accountChannel.invoke("oneKeyLogin");
  const answerAgain = phone.respond("GET /qz_user/v1/profile", { status: 502 });
  const account = startAccount();
  await account.loginStatusReady.promise;
  answerAgain();
  await expect.poll(() => account.user?.nickname).toBe("小米粒");
});

test("a sign-in of which the host tells only later brings the record, too", async () => {
  await accountChannel.invoke("oneKeyLogin");
  const answerHost = phone.answer(channel, "isLogin", null);
  const account = startAccount();
  await account.loginStatusReady.promise;
  answerHost();
  const answerAgain = phone.respond("GET /qz_user/v1/profile", { status: 502 });
  expect(await account.isLoginAsync()).toBe(true);
  answerAgain();
  await expect.poll(() => account.user?.nickname).toBe("小米粒");
});

test.each([
  ["null", () => null],
  ["a text", () => "yes"],
  ["an error", () => Promise.reject(new HostError({ code: "broken" }))],
])("%s instead of the login status counts as signed out", async (_, answer) => {
  phone.answer(channel, "isLogin", answer);
  const account = startAccount();
  await account.loginStatusReady.promise;
  expect(account.isLogin).toBe(false);
});

test("a session that expires during the start ends right after it", async () => {
  const status = new Completer<boolean>();
  phone.answer(channel, "isLogin", () => status.promise);
  const account = startAccount();
  phone.emit(accountEvents, { method: "session_expired_event" });
  await settle();
  status.complete(true);
  await expect.poll(() => logins).toEqual([true, false]);
  expect(account.user).toBe(null);
});

test("a start that gets no answer holds up neither a sign-in nor its end", async () => {
  const status = new Completer<boolean>();
  phone.answer(channel, "isLogin", () => status.promise);
  const account = startAccount();
  phone.emit(accountEvents, { method: "session_expired_event" });
  await settle();
  await signIn(account);
  await account.loginStatusReady.promise;
  await settle();
  expect(account.isLogin).toBe(true);

  phone.emit(accountEvents, { method: "session_expired_event" });
  await expect.poll(() => account.isLogin).toBe(false);
  status.complete(true);
  await settle();
  expect([account.isLogin, account.user]).toEqual([false, null]);
  expect(logins).toEqual([true, false]);
});
