/*
 * Plays sign-in, sign-out and profile changes through the one account manager against a simulated
 * phone, whose host answers and service replies a test can replace. Before each test the account
 * is signed out, and a fresh list starts to record the login changes that are announced. Several
 * tests hold a reply back with a Completer, let something else happen and then release it, to show
 * that a late answer does not overwrite newer state.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { accountEvents } from "@/channels/account";
import { secGuardChannel } from "@/channels/sec_guard";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { AccountOperationResult } from "@/common/model/account_operation_response";
import { NotificationCenter } from "@/common/util/notification_center";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
const { success, fail } = AccountOperationResult;
const channel = "com.qz.mirelo/account_plugin_method";
let phone: Phone;
let logins: unknown[];
let isStarted = false;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  // The manager outlives a test, and a second start would add its event listeners again.
  if (!isStarted) account.initUserAccount();
  isStarted = true;
  await account.loginStatusReady.promise;
  // Signing out comes before the observer is added, so that this change does not get into the
  // list.
  await account.logout();
  await settle();
  logins = [];
  NotificationCenter.instance.removeObserver(logins);
  // The observer keeps this test's own array; if it went through the shared variable, one from an
  // earlier test would write into the list of a later one.
  const log = logins;
  NotificationCenter.instance.addObserverForName("loginStatusChange", ({ data }) => {
    log.push(data);
  });
});

/**
 * Gives work that was started without being awaited time to finish, such as the notice of a login
 * change.
 */
const settle = () => wait(20);
const signIn = () => account.loginWithAuthCode("+86", "13900001111", "1234", "test");
/**
 * Whole calls are turned into text, so that a number is found however deep it sits in the
 * arguments.
 */
const logLines = () => JSON.stringify(phone.calls.filter((call) => call.channel === "alog"));

test("signs in by code, remembers the number and keeps it out of the log", async () => {
  const sent = { forLogin: true, areaCode: "+86", phoneNum: "13900001111", enterFrom: "test" };
  expect(await account.sendAuthCode(sent)).toEqual({ code: success });
  const wrong = await account.loginWithAuthCode("+86", "13900001111", "9999", "test");
  expect(wrong).toMatchObject({ code: fail, errorReason: "passport_error" });

  expect((await signIn()).code).toBe(success);
  expect([account.isLogin, account.user?.nickname]).toEqual([true, "用户1111"]);
  expect(await account.getLastLoginPhoneNum()).toBe("13900001111");
  await settle();
  // The number can be read back, yet must not lie in the web storage as plain text.
  expect(JSON.stringify(localStorage)).not.toContain("13900001111");
  expect(logins).toEqual([true]);
  expect(logLines()).not.toMatch(/13900001111|1234/);
});

test("a code that risk control holds back is sent once the learner passes a check", async () => {
  const held = { code: 1, errorMsg: "操作频繁", errorCode: 1105 };
  // One held reply for each send. The first send ends at the failed check; the second passes it
  // and gets code 0 for the repeated request.
  const replies = [held, held, { code: 0 }];
  phone.answer(channel, "sendLoginAuthCode", () => replies.shift());
  const send = () =>
    account.sendAuthCode({
      forLogin: true,
      areaCode: "+86",
      phoneNum: "13900001111",
      enterFrom: "test",
    });
  phone.answer(secGuardChannel.name, "showVerificationView", false);
  expect(await send()).toMatchObject({ code: fail, errorMsg: "操作频繁" });
  phone.answer(secGuardChannel.name, "showVerificationView", true);
  expect(await send()).toEqual({ code: success });
});

test("the number of a sign-in by code is not that of whoever signs in without one", async () => {
  await signIn();
  await account.logout();
  await account.oneKeyLogin();
  // Without a number from the host the fallback gives an empty string, so a stored number that had
  // survived the second sign-in would show up here.
  phone.answer(channel, "getUserPhoneNum", null);
  expect(await account.getLastLoginPhoneNum()).toBe("");
});

test("signs in with one key to an account with a history, and out again", async () => {
  expect(await account.oneKeyLogin()).toBe(true);
  expect([account.user?.balance, account.isPaid]).toEqual([12_850, true]);
  // The sign-in does not wait for the courses, hence the poll.
  await expect.poll(() => account.user?.boughtCourses?.length).toBe(2);
  expect(await account.logout()).toBe(true);
  expect([account.isLogin, account.user]).toEqual([false, null]);
  // A record left behind could be loaded at the next start for whoever is signed in then.
  expect((await Preferences.instance()).containsKey("user")).toBe(false);
  await settle();
  expect(logins).toEqual([true, false]);
});

test("a sign-in whose profile cannot be had ends after three attempts, signed out", async () => {
  phone.respond("GET /qz_user/v1/profile", {
    body: { code: 0, data: { profile: { gender: 1, nick_name: 5 } } },
  });
  expect(await signIn()).toMatchObject({ code: fail, errorReason: "profile_error" });
  expect(phone.requests.filter((request) => request.path.endsWith("/profile"))).toHaveLength(3);
  // isLoginAsync asks the host too and would set isLogin if a session were left there, so its
  // false shows that the host has been signed out as well.
  expect([account.isLogin, await account.isLoginAsync()]).toEqual([false, false]);
});

test("a service that stumbles for a moment costs no sign-in", async () => {
  // For half a second the service answers 502, then as usual. The sign-in succeeds only if its
  // attempts are spread over more than that time.
  const end = performance.now() + 500;
  phone.respond("GET /qz_user/v1/profile", (_, real) =>
    performance.now() < end ? { status: 502 } : real(),
  );
  expect((await signIn()).code).toBe(success);
});

test("friends are told of a sign-out while the service still knows who leaves", async () => {
  await signIn();
  // Drops the requests of the sign-in, so that the list of states starts with the sign-out.
  phone.requests.length = 0;
  const states = () =>
    phone.requests
      .filter(({ path }) => path === "/qz_rtc/v1/online_status")
      .map(({ body }) => body);
  // The check runs at the moment the host is asked to sign out, which proves that the status
  // request went out before. After the refusal a second status has to take the first one back.
  const refuse = phone.answer(channel, "logout", () => {
    expect(states()).toEqual([{ status: "1" }]);
    return false;
  });
  expect(await account.logout()).toBe(false);
  await expect.poll(states).toEqual([{ status: "1" }, { status: "0" }]);
  refuse();
  // This request stays unanswered for good; a sign-out that waited for it without a limit would
  // hang here.
  phone.respond("POST /qz_rtc/v1/online_status", () => new Promise(() => {}));
  expect(await account.logout()).toBe(true);
});

test("a profile that comes after the sign-out changes nothing", async () => {
  await signIn();
  const late = new Completer<{ body: unknown }>();
  phone.respond("GET /qz_user/v1/profile", () => late.promise);
  const fetched = account.getUserProfile();
  await settle();
  await account.logout();
  late.complete({ body: { code: 0, data: { profile: { user_id: 7, nick_name: "old" } } } });
  expect(await fetched).toBe("未登录");
  expect([account.user, account.isLogin]).toEqual([null, false]);
});

test("a session that expires ends the sign-in once", async () => {
  await signIn();
  // An event whose args are false is ignored, while the ones below, without args, end the session.
  phone.emit(accountEvents, { method: "session_expired_event", args: false });
  await settle();
  expect(account.isLogin).toBe(true);
  phone.emit(accountEvents, { method: "session_expired_event" });
  phone.emit(accountEvents, { method: "session_expired_event" });
  await expect.poll(() => account.isLogin).toBe(false);
  await settle();
  // Two events came, but the sign-out is announced once.
  expect(logins).toEqual([true, false]);
});

test("an answer about the sign-in from before it does not undo it", async () => {
  const late = new Completer<boolean>();
  phone.answer(channel, "isLogin", () => late.promise);
  const asked = account.isLoginAsync();
  await signIn();
  late.complete(false);
  // The host's false differs from isLogin, which is true by now. As isLogin was false when the
  // question went out, the answer is dropped and the present state returned.
  expect(await asked).toBe(true);
  expect(account.isLogin).toBe(true);
});

test("a session that expires during the sign-in ends it", async () => {
  const late = new Completer<{ body: unknown }>();
  const asked = new Completer();
  phone.respond("GET /qz_user/v1/profile", () => {
    asked.complete();
    return late.promise;
  });
  const signedIn = signIn();
  // Waits until the profile has been requested, so that the expiry falls into the middle of the
  // sign-in and not before it.
  await asked.promise;
  phone.emit(accountEvents, { method: "session_expired_event" });
  await settle();
  late.complete({ body: { code: 0, data: { profile: { user_id: 7 } } } });
  expect(await signedIn).toMatchObject({ code: fail, errorReason: "profile_error" });
  expect([account.isLogin, account.user]).toEqual([false, null]);
});

test.each([
  ["logout", () => account.logout(), true],
  ["oneKeyLogin", () => account.oneKeyLogin(), { code: 1 }],
])("an answer to %s that comes after another sign-in leaves that alone", async (...args) => {
  // A row names the host method whose answer is held back, the call that waits for it, and the
  // answer that is released once the other sign-in is complete.
  const [method, call, answer] = args;
  const late = new Completer<unknown>();
  phone.answer(channel, method, () => late.promise);
  const called = call();
  await signIn();
  late.complete(answer);
  await called;
  expect([account.isLogin, account.user?.nickname]).toEqual([true, "用户1111"]);
});

test("who signs in after somebody else gets nothing of theirs", async () => {
  await account.oneKeyLogin();
  await expect.poll(() => account.user?.boughtCourses?.length).toBe(2);
  // The courses of the second account do not arrive, so courses found on the record could only be
  // left over from the first.
  phone.respond("GET /qz_user/v1/bought_course", () => new Promise(() => {}));
  await signIn();
  expect(account.user).toMatchObject({ nickname: "用户1111", balance: 0 });
  expect(account.user?.boughtCourses).toBeUndefined();
  await settle();
  // The change of account is announced as a sign-out between the two sign-ins.
  expect(logins).toEqual([true, false, true]);
});

test("new balance and new courses that come together are both kept", async () => {
  await signIn();
  // The sign-in's own request for courses has to be over first, or its empty list could arrive
  // after the new one.
  await expect.poll(() => account.user?.boughtCourses).toEqual([]);
  const info = ["11", "12", "13"].map((id) => ({ id, course: { name: "English" } }));
  phone.respond("GET /qz_pay/v1/balance", { body: { code: 0, data: { balance: 300 } } });
  phone.respond("GET /qz_user/v1/bought_course", { body: { code: 0, data: { info } } });
  // If either update wrote back a whole record read before its request, the later one would undo
  // the other: 300 or the three courses would be missing.
  await Promise.all([account.getUserBalance(), account.getUserBoughtCourses()]);
  await settle();
  expect([account.user?.balance, account.user?.boughtCourses?.length]).toEqual([300, 3]);
});

test("a damaged balance is a failure and no empty purse", async () => {
  await account.oneKeyLogin();
  phone.respond("GET /qz_pay/v1/balance", { body: { code: 0, data: { balance: "?" } } });
  expect(await account.getUserBalance()).toBe("返回数据异常");
  expect(account.user?.balance).toBe(12_850);
});

test("a profile edit is sent as the service wants it, and comes back", async () => {
  await signIn();
  const changes = { signature: "hello & bye", pictures: ["https://a/1", "https://a/2"] };
  const saved = await account.updateUserProfile({ ...changes, forChange: true });
  expect(saved).toMatchObject({ signature: "hello & bye" });
  const sent = phone.requests.findLast((request) => request.path.endsWith("/update_profile"));
  // The pictures travel as one string of JSON with a space after the comma, which JSON.stringify
  // would not put there, so the exact text matters.
  expect(sent?.body).toEqual({
    signature: "hello & bye",
    pictures: '["https://a/1", "https://a/2"]',
    scene: "0",
  });
});

test("a profile edit whose reply gets lost is saved all the same, and once", async () => {
  await signIn();
  // With these two faked, the wait for the lost reply passes at once.
  vi.useFakeTimers({ toFake: ["setTimeout", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  const path = "/qz_user/v1/update_profile";
  const ids: unknown[] = [];
  phone.respond(`POST ${path}`, async ({ headers }, real) => {
    const reply = await real();
    // push returns the new length: 1 for the first request, whose reply is withheld although the
    // edit is saved, and 2 for the repeat, which gets its reply.
    return ids.push(headers["x-request-id"]) > 1 ? reply : new Promise<never>(() => {});
  });
  const saved = account.updateUserProfile({ nickname: "小麦", forChange: true });
  await vi.advanceTimersByTimeAsync(6000);
  expect(await saved).toMatchObject({ nickname: "小麦" });
  // Both requests carry the same id, by which a repeat can be told from a second edit.
  expect(ids).toEqual([expect.any(String), ids[0]]);
});

test("a profile edit that was saved shows, although the service says that it failed", async () => {
  await signIn();
  phone.respond("POST /qz_user/v1/update_profile", async (_, real) => {
    // The edit goes through before the 504 is returned, so the call reports an error for something
    // that was saved. The name turns up afterwards, hence the poll below.
    await real();
    return { status: 504 };
  });
  const saved = account.updateUserProfile({ nickname: "小麦", forChange: true });
  expect(await saved).toBe("网络请求错误");
  await expect.poll(() => account.user?.nickname).toBe("小麦");
});

test("a reply that has been overtaken brings no old name and no old balance back", async () => {
  await signIn();
  await expect.poll(() => account.user?.boughtCourses).toEqual([]);
  const late = new Completer();
  const stop = phone.respond("GET /qz_user/v1/profile", async (_, real) => {
    // The reply is fetched first and held afterwards, so it contains the name from before the
    // edit.
    const reply = await real();
    await late.promise;
    return reply;
  });
  const refresh = account.getUserProfile();
  await settle();
  // Later profile requests get the usual reply again; the one under way stays held.
  stop();
  phone.respond("GET /qz_pay/v1/balance", { body: { code: 0, data: { balance: 500 } } });
  expect(await account.getUserBalance()).toMatchObject({ balance: 500 });
  await account.updateUserProfile({ nickname: "小米", forChange: true });
  await account.getUserBalance();
  late.complete();
  await refresh;
  expect(account.user).toMatchObject({ nickname: "小米", balance: 500 });
});

test("a saved change shows also when the new record cannot be had, and stays", async () => {
  await signIn();
  const late = new Completer();
  phone.respond("GET /qz_user/v1/profile", async (_, real) => {
    const reply = await real();
    await late.promise;
    return reply;
  });
  const refresh = account.getUserProfile();
  await settle();
  // From here on the profile cannot be read, so the saved record has to be put together from the
  // present one and the changes.
  phone.respond("GET /qz_user/v1/profile", { status: 502 });
  const saved = await account.updateUserProfile({ nickname: "小麦", forChange: true });
  expect(saved).toMatchObject({ nickname: "小麦", userId: account.user?.userId });
  // The held reply still has the old name and must not replace the saved one.
  late.complete();
  await refresh;
  expect(account.user?.nickname).toBe("小麦");
});
