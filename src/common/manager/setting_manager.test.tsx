/*
 * Checks how the remote settings are fetched, stored and read on each system. Every
 * `startSettings` makes a separate manager, as a new start of the app would, while the preferences
 * carry on from one to the next and so play the part of the phone's storage. Most tests answer the
 * settings request, let the fetch run to its end and then compare the getters. The cases cover the
 * time before the reply, failed replies, damaged storage and the first request of an installation.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { accountChannel } from "@/channels/account";
import { SettingManager } from "@/common/manager/setting_manager";
import { DIDListenerPlugin } from "@/common/plugin/did_listener_plugin";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const path = "/service/settings/v2/";
let phone: Phone;
let preferences: Preferences;

async function useSystem(system: "android" | "ios"): Promise<void> {
  phone.platform = system;
  await platform.start(async () => false);
}

/** The settings as a new start of the app makes them. */
const startSettings = (): SettingManager => Reflect.construct(SettingManager, []);

const respond = (app: unknown, message = "success") =>
  phone.respond(`GET ${path}`, { body: { message, data: { app } } });
const requests = () => phone.requests.filter((request) => request.path === path);

/**
 * `fetchSetting` ends as soon as the stored settings are loaded, so the completer has to be
 * awaited as well before the service's reply can be seen.
 */
async function fetchAll(settings: SettingManager): Promise<void> {
  await settings.fetchSetting();
  await settings.fetchCompleter?.promise;
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await useSystem("android");
  preferences = await Preferences.instance();
  preferences.clear();
  // Marks the installation as known; otherwise every fetch would first wait for the phone's id.
  await preferences.setBool("qz_settings_first_installation", false);
});
// `platform` outlives a single test, so one that ends as an iPhone is turned back here.
afterEach(() => useSystem("android"));

test("the settings of the last start hold until those of the service are there", async () => {
  respond({ common_config: { reconnect_WS: "true" }, qz_iap_config: { PaySDK: "MVPay" } });
  await fetchAll(startSettings());

  // The reply is held back to leave a gap in which only the settings of the first start can be
  // seen.
  const reply = new Completer<{ body: unknown }>();
  phone.respond(`GET ${path}`, () => reply.promise);
  const settings = startSettings();
  await settings.fetchSetting();
  expect([settings.reconnectWSEnable, settings.useMVPay]).toEqual([true, true]);

  const fetching = settings.fetchCompleter;
  await settings.fetchSetting();
  // A second call during a fetch joins the first: the completer stays the same and no further
  // request goes out.
  expect(settings.fetchCompleter).toBe(fetching);
  const app = { common_config: { reconnect_WS: "false", launch_in_word_tab: "yes" } };
  reply.complete({ body: { message: "success", data: { app } } });
  await fetching?.promise;
  expect(settings.fetchCompleter).toBeUndefined();
  // `useMVPay` falls back to false because the new reply has no `qz_iap_config`. A reply replaces
  // the old settings as a whole and is not merged into them.
  expect([settings.reconnectWSEnable, settings.useMVPay]).toEqual([false, false]);
  // `launchInWordTab` loads the stored settings itself, so it has an answer in a manager that
  // never fetched.
  expect(await startSettings().launchInWordTab()).toBe(true);

  // One request for each of the two managers that fetched. Neither the repeated call nor the third
  // manager adds one.
  expect(requests()).toHaveLength(2);
  expect(requests()[0]?.query).toEqual({ app: "1" });
  const handedOn = phone.calls.findLast((call) => call.method === "updateOneKeyLoginSettings");
  expect(handedOn).toMatchObject({
    channel: accountChannel.name,
    args: { settings: JSON.stringify(app) },
  });
});

// The replies fail at different points: the request, the message and the shape of the data. An
// empty array does not pass for a map of groups.
test.each([
  ["no network", { status: 600 }],
  ["another message", { body: { message: "fail", data: { app: {} } } }],
  ["no groups", { body: { message: "success", data: { app: [] } } }],
  ["no JSON", { body: "<html>" }],
])("%s changes no setting, and the next fetch can begin", async (_, reply) => {
  respond({ common_config: { reconnect_WS: "true" } });
  const settings = startSettings();
  await fetchAll(settings);
  phone.respond(`GET ${path}`, reply);
  await fetchAll(settings);
  // The completer is removed after a failure too; if it stayed, every later `fetchSetting` would
  // return at once.
  expect(settings.fetchCompleter).toBeUndefined();
  expect(settings.reconnectWSEnable).toBe(true);
  expect(preferences.getString("qz_settings")).toContain("reconnect_WS");
});

test.each(['{"common_config": ', "[1]", "null"])(
  "settings that were stored as %s hold nothing up",
  async (damaged) => {
    // The first text breaks the parser, while the other two are valid JSON but no map. In both
    // cases loading ends without settings and the fetch still follows.
    await preferences.setString("qz_settings", damaged);
    respond({ common_config: { reconnect_WS: "true" } });
    const settings = startSettings();
    await fetchAll(settings);
    expect(settings.reconnectWSEnable).toBe(true);
  },
);

test("only the first request of an installation waits for the phone's id", async () => {
  // Also removes the mark set in `beforeEach`, which makes this a new installation.
  preferences.clear();
  const idKnown = new Completer();
  const waiting = vi
    .spyOn(DIDListenerPlugin.instance, "waitingForFetchingDid")
    .mockReturnValue(idKnown.promise);
  const settings = startSettings();
  await settings.fetchSetting();
  // Long enough for a request to show up if the code did not wait for the id.
  await wait(30);
  expect(requests()).toHaveLength(0);
  idKnown.complete();
  await settings.fetchCompleter?.promise;
  expect(requests()).toHaveLength(1);

  // The mark was stored after the first wait, so this start sends its request without waiting
  // again.
  await fetchAll(startSettings());
  expect(requests()).toHaveLength(2);
  expect(waiting).toHaveBeenCalledTimes(1);
  waiting.mockRestore();
});

const valuesOf = (settings: SettingManager) => ({
  review: settings.reviewModeEnabled,
  clipboard: settings.clipboardDetectEnable,
  decoder: settings.useNativeImageDecoder,
  calendar: settings.calendarText,
  resolution: [settings.getVideoResolution(), settings.getVideoResolution({ isWifi: false })],
  practice: settings.queryMachinePracticeTime,
  freeMode: settings.topicGameIsFreeMode,
});

const unset = { calendar: undefined, resolution: [2, 2], practice: -1, freeMode: false };

test("without settings each system has its own defaults", async () => {
  const settings = startSettings();
  expect(valuesOf(settings)).toEqual({ ...unset, review: false, clipboard: true, decoder: false });
  await useSystem("ios");
  // Without a value an iPhone counts as under review, since the missing `review_mode_enabled` is
  // taken as 1, while the clipboard needs an explicit "true" there.
  expect(valuesOf(settings)).toEqual({ ...unset, review: true, clipboard: false, decoder: false });
});

test("some settings count on an iPhone only", async () => {
  const tests = {
    plan_calender: { text: "提醒我" },
    video_resolution: { wifi: 4, other: 1 },
    query_machine_practice: { time: 15 },
    topic_game: { mode: 2 },
  };
  respond({
    common_config: { clipboard_detect: "true", native_decode_image: "yes" },
    qz_pay_config: { review_mode_enabled: 1 },
    qz_ab_config: { ab_config: tests },
  });
  const settings = startSettings();
  await fetchAll(settings);
  const set = { calendar: "提醒我", resolution: [4, 1], practice: 15, freeMode: true };
  // On Android the "yes" for the decoder and the 1 for the review mode have no effect, and the
  // clipboard would be on without its "true".
  expect(valuesOf(settings)).toEqual({ ...set, review: false, clipboard: true, decoder: false });
  // The getters ask for the system at each reading, so the same manager gives other values without
  // a new fetch.
  await useSystem("ios");
  expect(valuesOf(settings)).toEqual({ ...set, review: true, clipboard: true, decoder: true });

  respond({
    qz_pay_config: { review_mode_enabled: 0 },
    qz_ab_config: { ab_config: { topic_game: { mode: "2" } } },
  });
  await fetchAll(settings);
  // The mode came as the text "2" this time. Only the number 2 turns the free mode on.
  expect(valuesOf(settings)).toMatchObject({ review: false, freeMode: false });
});
