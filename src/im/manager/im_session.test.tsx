import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { imChannel, imEvents } from "@/channels/im";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { NotificationCenter } from "@/common/util/notification_center";
import { IMManager } from "@/im/manager/im_manager";
import { IMClient } from "@/packages/zr_im/im_client";
import { Preferences } from "@/toolkit/preferences";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

vi.mock("@/toolkit/timer", { spy: true });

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

/** The pauses of one length, which take no time in this test. */
function pausesOf(length: number): () => number {
  const pause = vi.mocked(wait).mockResolvedValue(undefined);
  onTestFinished(() => void pause.mockRestore());
  return () => pause.mock.calls.filter(([time]) => time === length).length;
}

test("a token is asked for eight times, and a later sign-in begins anew", async () => {
  const pauses = pausesOf(600);
  const answerAgain = phone.respond(`GET ${tokenPath}`, { body: { code: 0, data: { other: 1 } } });
  await account.oneKeyLogin();
  await expect.poll(() => [tokenRequests(), pauses()]).toEqual([8, 7]);
  expect(await manager.login()).toBe(false);
  expect([tokenRequests(), pauses()]).toEqual([16, 14]);
  answerAgain();
  expect(await manager.login()).toBe(true);
});

test("a sign-in that fails by an error is tried five times", async () => {
  const pauses = pausesOf(1000);
  const answerAgain = phone.answer(imChannel.name, "login", () => {
    throw { code: "im", message: "no network" };
  });
  await account.oneKeyLogin();
  await expect.poll(() => [callsOf("login").length, pauses()]).toEqual([5, 4]);
  answerAgain();
  expect(await manager.login()).toBe(true);
});

test("the host gets a new token when it asks for one", async () => {
  const userId = await signIn();
  for (const event of [null, { method: "im_event_other", args: "secret" }]) {
    phone.emit(imEvents, event as never);
  }
  phone.emit(imEvents, { method: "im_event_token_invalid" });
  await expect.poll(() => callsOf("renewToken")).toHaveLength(1);
  expect(callsOf("renewToken")[0]?.args).toEqual({ token: `im-${userId}` });
  expect(JSON.stringify(phone.calls.filter(({ channel }) => channel === "alog"))).not.toContain(
    "secret",
  );
});
