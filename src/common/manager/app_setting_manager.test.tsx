import { beforeEach, expect, test } from "vitest";
import { deviceChannel } from "@/channels/device";
import {
  AppSettingManager,
  showDisableClipboardDetectDialog,
} from "@/common/manager/app_setting_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { HostError } from "@/toolkit/channel";
import { Completer } from "@/toolkit/completer";
import { Preferences } from "@/toolkit/preferences";
import type { ScriptedReply } from "../../../demo/phone/http";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const getPath = "/qz_user/v1/get_device_preference";
const updatePath = "/qz_user/v1/update_device_preference";
const pushPath = "/qz_user/v1/msg_push";
let phone: Phone;
let preferences: Preferences;

/** The switches as a new start of the app makes them. */
const startSettings = (): AppSettingManager => Reflect.construct(AppSettingManager, []);

const respond = (data: unknown) => phone.respond(`GET ${getPath}`, { body: { code: 0, data } });
const sent = (path: string) => phone.requests.filter((request) => request.path === path);

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  phone.answer(deviceChannel.name, "isNotificationEnabled", true);
  preferences = await Preferences.instance();
  preferences.clear();
});

test("a new installation wants push, reads the clipboard and saves mobile data", async () => {
  const settings = startSettings();
  expect(settings.enablePushNotification).toBeUndefined();
  respond({ theme: "dark" });
  await settings.getSettings({ fetchRemote: true });
  expect(settings).toMatchObject({
    enablePushNotification: true,
    autoPlayViaWWAN: false,
    isClipboardOpen: true,
    dovraEnabled: false,
  });
  expect(settings.loadCompleter.isCompleted).toBe(true);
  expect(preferences.containsKey("clipboardDetectEnable")).toBe(false);
});

test("push waits for the phone's permission, without forgetting the learner's wish", async () => {
  const settings = startSettings();
  await settings.updateSettings({ enablePushNotification: true });
  phone.answer(deviceChannel.name, "isNotificationEnabled", false);
  await settings.getSettings();
  expect(settings.enablePushNotification).toBe(false);
  phone.answer(deviceChannel.name, "isNotificationEnabled", true);
  await settings.getSettings();
  expect(settings.enablePushNotification).toBe(true);
});

test("a phone that cannot say whether it permits push holds up no other switch", async () => {
  const refuse = () => Promise.reject(new HostError({ code: "broken" }));
  phone.answer(deviceChannel.name, "isNotificationEnabled", refuse);
  const settings = startSettings();
  await settings.getSettings();
  expect(settings).toMatchObject({ enablePushNotification: false, isClipboardOpen: true });
  expect(settings.loadCompleter.isCompleted).toBe(true);
});

test("the service hears of a change of push only", async () => {
  const settings = startSettings();
  expect(await settings.updateSettings({})).toBe(true);
  expect(await settings.updateSettings({ enablePushNotification: false })).toBe(true);
  expect(await settings.updateSettings({ enablePushNotification: false })).toBeUndefined();
  await expect.poll(() => sent(pushPath)).toHaveLength(1);
  expect(sent(pushPath)[0]).toMatchObject({ query: { is_open: "0" }, body: { is_open: "0" } });
});

test("the clipboard switch goes to the service with all that it had sent", async () => {
  respond({ is_clipboard_open: true, theme: "dark" });
  const settings = startSettings();
  await settings.getSettings({ fetchRemote: true });
  expect(await settings.updateSettings({ clipboardDetectEnable: false })).toBe(true);
  expect(sent(updatePath)[0]?.body).toEqual({ is_clipboard_open: "false", theme: "dark" });
  expect(settings.isClipboardOpen).toBe(false);

  // The service's own copy, which an installation on the same phone finds again.
  phone.responses.clear();
  preferences.clear();
  const again = startSettings();
  await again.getSettings({ fetchRemote: true });
  expect(again.isClipboardOpen).toBe(false);
  expect(await again.updateSettings({ clipboardDetectEnable: true })).toBe(true);
});

test("what the service could not be told is kept and told at the next load", async () => {
  respond({ is_clipboard_open: true, theme: "dark" });
  phone.respond(`POST ${updatePath}`, { status: 500 });
  phone.respond(`POST ${pushPath}`, { body: { code: 1 } });
  const settings = startSettings();
  await settings.updateSettings({ enablePushNotification: false });
  expect(await settings.updateSettings({ clipboardDetectEnable: false })).toBe(false);
  await expect.poll(() => sent(pushPath)).toHaveLength(1);

  phone.responses.clear();
  respond({ is_clipboard_open: true, theme: "dark" });
  const next = startSettings();
  await next.getSettings({ fetchRemote: true });
  expect(next).toMatchObject({ enablePushNotification: false, isClipboardOpen: false });
  expect(sent(updatePath).at(-1)?.body).toEqual({ is_clipboard_open: "false", theme: "dark" });
  await expect.poll(() => sent(pushPath).map(({ query }) => query.is_open)).toEqual(["0", "0"]);

  await next.getSettings({ fetchRemote: true });
  expect([sent(updatePath).length, sent(pushPath).length]).toEqual([2, 2]);
});

test("what was chosen without a network is told as soon as there is one", async () => {
  phone.network("none");
  const settings = startSettings();
  await settings.getSettings({ fetchRemote: true });
  await settings.updateSettings({ enablePushNotification: false });
  await settings.updateSettings({ clipboardDetectEnable: false });
  phone.requests.length = 0;
  phone.network("wifi");
  await expect.poll(() => sent(pushPath).at(-1)?.query).toMatchObject({ is_open: "0" });
  await expect
    .poll(() => sent(updatePath).at(-1)?.body)
    .toMatchObject({ is_clipboard_open: "false" });
});

test("a load that is still under way does not turn a switch back", async () => {
  const reply = new Completer<ScriptedReply>();
  phone.respond(`GET ${getPath}`, () => reply.promise);
  const settings = startSettings();
  const loaded = settings.getSettings({ fetchRemote: true });
  await expect.poll(() => sent(getPath)).toHaveLength(1);
  await settings.updateSettings({ enablePushNotification: false });
  const isStored = settings.updateSettings({ clipboardDetectEnable: false });
  reply.complete({ body: { code: 0, data: { is_clipboard_open: true } } });
  await loaded;
  expect(await isStored).toBe(true);
  expect(settings).toMatchObject({ enablePushNotification: false, isClipboardOpen: false });
  expect(sent(updatePath).map(({ body }) => body)).toEqual([{ is_clipboard_open: "false" }]);
});

test("a switch that is used twice quickly ends as the learner left it", async () => {
  const first = new Completer<ScriptedReply>();
  const replies = [first.promise, { body: { code: 0 } }];
  phone.respond(`POST ${updatePath}`, () => replies.shift() ?? { status: 500 });
  respond({});
  const settings = startSettings();
  const off = settings.updateSettings({ clipboardDetectEnable: false });
  await expect.poll(() => sent(updatePath)).toHaveLength(1);
  const on = settings.updateSettings({ clipboardDetectEnable: true });
  first.complete({ body: { code: 0 } });
  expect(await Promise.all([off, on])).toEqual([true, true]);
  expect(sent(updatePath).map(({ body }) => body)).toEqual([
    { is_clipboard_open: "false" },
    { is_clipboard_open: "true" },
  ]);
});

test("without network the switches load and change on the phone", async () => {
  phone.network("none");
  const settings = startSettings();
  await settings.getSettings({ fetchRemote: true });
  expect(settings.isClipboardOpen).toBe(true);
  expect(await settings.updateSettings({ clipboardDetectEnable: false })).toBe(false);
  expect(await settings.updateSettings({ autoPlayViaWWAN: true })).toBe(true);
  expect(await settings.switchDovra(true)).toBe(true);

  const next = startSettings();
  await next.getSettings();
  expect(next).toMatchObject({ isClipboardOpen: false, autoPlayViaWWAN: true, dovraEnabled: true });
});

test.each([
  ["确认关闭", true],
  ["暂不关闭", false],
  [null, false],
])("the clipboard is given up only on purpose: %o means %o", async (answer, expected) => {
  const { screen, navigator } = await showHome();
  const isGivenUp = showDisableClipboardDetectDialog();
  await expect.poll(() => screen.textContent).toContain("关闭剪贴板读取");
  if (answer) buttonOf(screen, answer).click();
  else navigator.pop();
  expect(await isGivenUp).toBe(expected);
});
