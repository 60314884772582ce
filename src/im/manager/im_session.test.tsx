import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { imChannel, imEvents } from "@/channels/im";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { NotificationCenter } from "@/common/util/notification_center";
import { IMManager } from "@/im/manager/im_manager";
import { IMClient } from "@/packages/zr_im/im_client";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const guest = "90000001";
const tokenPath = "/qz_rtc/v1/im_token";
const account = UserAccountManager.instance;
const told: unknown[] = [];
let phone: Phone;
let manager: IMManager;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  const preferences = await Preferences.instance();
  preferences.clear();
  // Otherwise the settings wait for the phone's id.
  await preferences.setBool("qz_settings_first_installation", false);
  if (!manager) {
    manager = IMManager.instance;
    manager.listenAccountState();
    const center = NotificationCenter.instance;
    center.addObserverWithName(told, "imLoginStatusChange", ({ data }) => told.push(data));
    account.initUserAccount();
  }
  await manager.login();
  told.length = phone.calls.length = phone.requests.length = 0;
});

afterEach(async () => {
  await account.logout();
  await vi.waitUntil(() => manager.isLogin && IMClient.userId === guest);
});

const callsOf = (method: string) =>
  phone.calls.filter((call) => call.channel === imChannel.name && call.method === method);
const tokenRequests = () => phone.requests.filter(({ path }) => path === tokenPath).length;

async function signIn(): Promise<string> {
  await account.oneKeyLogin();
  const userId = account.user?.userId ?? "";
  await expect.poll(() => [manager.isLogin, IMClient.userId]).toEqual([true, userId]);
  return userId;
}

test("a learner does not wait for a reply that a guest lost", async () => {
  const answerAgain = phone.respond("GET /qz_rtc/v1/im_uid", () => new Promise(() => {}));
  const userId = await signIn();
  await account.logout();
  await expect.poll(() => phone.requests.at(-1)?.path).toBe("/qz_rtc/v1/im_uid");
  answerAgain();
  expect(await signIn()).toBe(userId);
});

test("the session follows the account, and the token of the last time serves again", async () => {
  expect(IMClient.userId).toBe(guest);
  const userId = await signIn();
  expect(told).toEqual([false, true]);
  const entry = () => localStorage.getItem(`preferences.QZ_IM_TOKEN_${userId}`);
  await expect.poll(entry).toMatch(/^aes:/);

  await account.logout();
  await expect.poll(() => IMClient.userId).toBe(guest);
  const requests = tokenRequests();
  await signIn();
  expect(tokenRequests()).toBe(requests);
});

test("a stored token that is refused is replaced by a new one", async () => {
  await account.oneKeyLogin();
  const userId = account.user?.userId ?? "";
  await account.logout();
  await expect.poll(() => IMClient.userId).toBe(guest);
  const preferences = await Preferences.instance();
  await preferences.setString(`QZ_IM_TOKEN_${userId}`, "old");
  await signIn();
  expect(preferences.getString(`QZ_IM_TOKEN_${userId}`)).toBe(`im-${userId}`);
});

test("a token that comes after the account has changed signs nobody in", async () => {
  let answerToken = () => {};
  const held = new Promise<void>((resolve) => (answerToken = resolve));
  const answerAtOnce = phone.respond(`GET ${tokenPath}`, async (_, real) => {
    const reply = await real();
    await held;
    return reply;
  });
  await account.oneKeyLogin();
  const userId = account.user?.userId ?? "";
  await expect.poll(() => IMClient.userId).toBe(userId);
  await expect.poll(tokenRequests).toBeGreaterThan(0);
  await account.logout();
  answerAtOnce();
  answerToken();
  await expect.poll(() => [manager.isLogin, IMClient.userId]).toEqual([true, guest]);
  expect(callsOf("login").map(({ args }) => (args as { userId: string }).userId)).not.toContain(
    userId,
  );
  expect(told).toEqual([false, true]);
  expect((await Preferences.instance()).getString(`QZ_IM_TOKEN_${userId}`)).toBeUndefined();
});

test.each([
  ["refuses", () => false],
  [
    "fails",
    () => {
      throw { code: "im" };
    },
  ],
])("nobody gets the session of another user whose end the host %s", async (_, answer) => {
  const answerAgain = phone.answer(imChannel.name, "logout", answer);
  const userId = await signIn();
  answerAgain();
  expect(callsOf("login").at(-1)?.args).toEqual({ userId, token: `im-${userId}` });
  expect(told).toEqual([false, true]);
});

test("a session is over at once, however long the messenger takes to end it", async () => {
  const userId = await signIn();
  const heard: unknown[] = [];
  onTestFinished(manager.addMessageListener((messages) => heard.push(messages)));
  const end = new Completer();
  phone.answer(imChannel.name, "logout", (_, real) => end.promise.then(real));
  await account.logout();
  await vi.waitUntil(() => callsOf("logout").length === 2);
  expect([manager.isLogin, told]).toEqual([false, [false, true, false]]);
  phone.line.push("messages", userId, [{ sender: 9, msgType: 20001 }]);
  const conversationId = `0:1:9:${userId}`;
  await expect(manager.sendMessage(conversationId, { text: "Hi!" })).rejects.toThrow("Nobody");
  end.complete();
  await vi.waitUntil(() => manager.isLogin);
  expect(heard).toEqual([]);
});

test("who signs in while the session before her is still being ended is signed in once", async () => {
  const userId = await signIn();
  const end = new Completer();
  phone.answer(imChannel.name, "logout", (_, real) => end.promise.then(real));
  await account.logout();
  await vi.waitUntil(() => callsOf("logout").length === 2);
  await account.oneKeyLogin();
  end.complete();
  await vi.waitUntil(() => manager.isLogin);
  // Whoever asks to be signed in has to wait for all that goes on.
  expect(await manager.login()).toBe(true);
  expect(callsOf("logout")).toHaveLength(2);
  expect([IMClient.userId, told]).toEqual([userId, [false, true, false, true]]);
});

/**
 * Counts the pauses of these lengths, which take no time in this test. One of `endless` does not end:
 * what follows it cannot come before the test has looked.
 */
function pausesOf(lengths: number[], endless?: number): () => number {
  const start = window.setTimeout.bind(window);
  let count = 0;
  const timers = vi.spyOn(window, "setTimeout");
  timers.mockImplementation(((run: () => void, time?: number) => {
    if (time !== undefined && time === endless) return 0;
    if (!lengths.includes(time ?? 0)) return start(run, time);
    count++;
    return start(run, 0);
  }) as typeof setTimeout);
  onTestFinished(() => timers.mockRestore());
  return () => count;
}

test("a token is asked for eight times, and a later sign-in begins anew", async () => {
  const pauses = pausesOf([600], 1000);
  const answerAgain = phone.respond(`GET ${tokenPath}`, { body: { code: 0, data: { other: 1 } } });
  await account.oneKeyLogin();
  await expect.poll(() => [tokenRequests(), pauses()]).toEqual([8, 7]);
  expect(await manager.login()).toBe(false);
  expect([tokenRequests(), pauses()]).toEqual([16, 14]);
  answerAgain();
  expect(await manager.login()).toBe(true);
});

test.each([
  ["a network", () => phone.network("mobile")],
  [
    "the learner's return",
    () => {
      phone.lifecycle("paused");
      phone.lifecycle("resumed");
    },
  ],
])("a sign-in that fails by an error is tried five times, and again with %s", async (_, come) => {
  await platform.start(async () => false);
  const pauses = pausesOf([1000]);
  const answerAgain = phone.answer(imChannel.name, "login", () => {
    throw { code: "im", message: "no network" };
  });
  await account.oneKeyLogin();
  // Five times with a new token; a second later with the one that is kept, and with another.
  await expect.poll(() => callsOf("login")).toHaveLength(15);
  expect(pauses()).toBeGreaterThanOrEqual(13);
  answerAgain();
  come();
  await vi.waitUntil(() => manager.isLogin);
});

test("who could not be signed in is signed in once the service answers, without doing a thing", async () => {
  pausesOf([600, 1000, 3000]);
  phone.respond(`GET ${tokenPath}`, (_, real) => (tokenRequests() > 20 ? real() : { status: 504 }));
  await account.oneKeyLogin();
  await vi.waitUntil(() => manager.isLogin);
  expect(tokenRequests()).toBe(21);
});

test("a search that waits for the messenger has it try at once, but does not wait for ever", async () => {
  const pauses = pausesOf([600], 1000);
  const answerAgain = phone.respond(`GET ${tokenPath}`, { status: 504 });
  await account.oneKeyLogin();
  await expect.poll(pauses).toBe(7);
  expect(await manager.waitForLogin(50)).toBe(false);
  await expect.poll(pauses).toBe(14);
  answerAgain();
  const start = performance.now();
  expect(await manager.waitForLogin()).toBe(true);
  expect(performance.now() - start).toBeLessThan(1500);
});

test.each(["login", "isLogined"])("one silent %s does not end all messages", async (method) => {
  pausesOf([15_000]);
  const answerAgain = phone.answer(imChannel.name, method, () => {
    answerAgain();
    return new Promise(() => {});
  });
  await account.oneKeyLogin();
  await expect.poll(() => manager.isLogin).toBe(true);
});

test("the host gets a new token when it asks for one, though service and messenger stumble", async () => {
  const userId = await signIn();
  for (const event of [null, { method: "im_event_other", args: "secret" }]) {
    phone.emit(imEvents, event as never);
  }
  pausesOf([600, 1000, 3000]);
  const failures = tokenRequests() + 8;
  phone.respond(`GET ${tokenPath}`, (_, real) =>
    tokenRequests() > failures ? real() : { status: 504 },
  );
  const takeAgain = phone.answer(imChannel.name, "renewToken", () => {
    takeAgain();
    throw { code: "im", message: "no network" };
  });
  phone.emit(imEvents, { method: "im_event_token_invalid" });
  await expect.poll(() => callsOf("renewToken")).toHaveLength(2);
  expect(callsOf("renewToken")[0]?.args).toEqual({ token: `im-${userId}` });
  expect(JSON.stringify(phone.calls.filter(({ channel }) => channel === "alog"))).not.toContain(
    "secret",
  );
});
