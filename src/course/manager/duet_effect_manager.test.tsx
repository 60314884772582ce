/*
 * Runs the manager against a simulated phone and judges it by the commands the phone records, by
 * the manager's live values and by what a later camera restores. Before each test the phone and
 * preferences are reset and the lists loaded, because stickers and filters are looked up in those
 * lists. Tests empty `phone.calls` where earlier commands would blur an expectation. From the
 * positions used here, page 0 holds bunny, bear, mask and crown at 0 to 3.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { duetEffectChannel } from "@/channels/duet_effect";
import { duetRecordChannel } from "@/channels/duet_record";
import { rtcChannel } from "@/channels/rtc";
import { nobody, setLearner } from "@/common/util/learner";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let manager: DuetEffectManager;

const effects = duetEffectChannel.name;
const recorder = duetRecordChannel.name;
const call = rtcChannel.name;

/** The effects that a camera was told to show, by the names of their folders. */
const shown = (camera: string) =>
  phone.calls
    .filter(({ channel }) => channel === camera)
    .map(({ method, args }) => `${method} ${(args as { path: string }).path.split("/").at(-1)}`);

const downloads = () => phone.calls.filter(({ method }) => method === "downloadEffect").length;

const filterAt = (category: number) => manager.filterCategoryList.value![category]!.effectList[0]!;

/**
 * A fresh manager has no lists and nothing on the picture, so whatever it shows comes from the
 * preferences, which survive. Emptying the calls first leaves only the commands of the restoring.
 */
async function newCamera(): Promise<void> {
  manager = new DuetEffectManager();
  phone.calls.length = 0;
  await manager.restoreEffectAndFilterIfNeeded();
}

beforeEach(async () => {
  // Undoes the platform spies of the iOS test, which would otherwise leak into later tests.
  vi.restoreAllMocks();
  phone = await startPhone({ frame: false });
  await phone.reset();
  (await Preferences.instance()).clear();
  setLearner(nobody);
  manager = new DuetEffectManager();
  await manager.loadData();
});

test("a sticker is downloaded once, takes the filter's place and comes back", async () => {
  await manager.switchFilter(filterAt(0));
  phone.calls.length = 0;
  expect(await manager.setEffect(0, 3)).toBe(true);
  expect(await manager.setEffect(0, 3)).toBe(true);
  expect(downloads()).toBe(1);
  // Putting on a sticker also sends `switchFilter` with an empty path, hence the trailing space.
  // The second `setEffect` repeats the pair, so only the first two commands are compared.
  expect(shown(recorder).slice(0, 2)).toEqual(["setEffect crown", "switchFilter "]);
  expect(manager.currentFilter.value).toBeUndefined();
  expect(manager.currentEffectIcon).toContain("crown");
  await newCamera();
  expect(shown(recorder)).toContain("setEffect crown");
});

test("a filter takes the sticker's place and comes back", async () => {
  await manager.setEffect(0, 0);
  expect(await manager.switchFilter(filterAt(2))).toBe(true);
  // `switchFilter` does not wait for the sticker to be cleared, so the value may change after it
  // has answered.
  await expect.poll(() => manager.currentEffect.value).toBeUndefined();
  await newCamera();
  expect(shown(recorder)).toContain("switchFilter grey");
  expect(manager.currentFilter.value).toBe(filterAt(2));
});

test("a picture that the learner has cleared stays clear", async () => {
  await manager.setEffect(0, 0);
  await manager.clearEffect();
  await newCamera();
  // The stored sticker id is still there, but `effect_clear` is read first. With nothing on the
  // new manager's picture, not even a clearing command is sent.
  expect(shown(recorder)).toEqual([]);
});

test("strangers see the mask, friends what the learner chose last", async () => {
  manager.isRtcMode = true;
  await manager.setEffect(0, 1);
  phone.calls.length = 0;
  await manager.restoreEffectAndFilter();
  await manager.restoreEffectAndFilter({ restore: true });
  // Drops the empty `switchFilter` that follows each sticker.
  const stickers = shown(call).filter((command) => command.startsWith("setEffect"));
  expect(stickers).toEqual(["setEffect mask", "setEffect bear"]);

  // The mask goes on for strangers without being saved, so the cleared flag still holds; restoring
  // for friends must then take the mask off.
  await manager.clearEffect();
  await manager.restoreEffectAndFilter();
  await manager.restoreEffectAndFilter({ restore: true });
  expect(manager.currentEffect.value).toBeUndefined();
});

test("friends never get the mask for strangers, even if it was chosen in a dubbing", async () => {
  await manager.setEffect(0, 2);
  manager.isRtcMode = true;
  await manager.restoreEffectAndFilter({ restore: true });
  // The saved id is that of the mask, so restoring skips it and falls back to the default, index
  // 0.
  expect(shown(call)).toContain("setEffect bunny");
});

test("a sticker that cannot be had leaves the one before, and the next can be chosen", async () => {
  const { screen } = await showHome();
  await manager.setEffect(0, 0);
  phone.network("none");
  expect(await manager.setEffect(0, 3)).toBe(false);
  await expect.poll(() => screen.textContent).toContain("贴纸资源下载失败");
  phone.answer(effects, "downloadEffect", () => {
    throw { code: "disk" };
  });
  // With `saveFlag` false and the sticker not yet fetched, a `restoreCompleter` is created, which
  // must be ended even when the download fails.
  expect(await manager.setEffect(0, 4, { saveFlag: false })).toBe(false);
  expect(manager.restoreCompleter).toBeUndefined();
  expect(manager.downloadingEffect.value).toBeUndefined();
  expect(manager.currentEffectIcon).toContain("bunny");
  // An unknown position returns before `isSettingEffect` is set, so it cannot block the next
  // choice.
  expect(await manager.setEffect(9, 9)).toBe(false);
  expect(await manager.setEffect(0, 1)).toBe(true);
});

test("a sticker that the camera refuses does not count as shown", async () => {
  phone.answer(recorder, "setEffect", () => {
    throw { code: "camera" };
  });
  // The value and the preference are written only after the camera has accepted the command.
  expect(await manager.setEffect(0, 1)).toBe(false);
  expect(manager.currentEffect.value).toBeUndefined();
  expect((await Preferences.instance()).getString("last_effect")).toBeUndefined();
});

test("the later choice stays, also when a filter before it takes longer", async () => {
  const slow = new Completer();
  phone.answer(effects, "downloadEffect", async (args, real) => {
    // Holds back only the first filter's download, so the second choice overtakes it.
    if ((args as { id: string }).id === filterAt(0).id) await slow.promise;
    return real();
  });
  const first = manager.switchFilter(filterAt(0));
  expect(await manager.switchFilter(filterAt(1))).toBe(true);
  slow.complete();
  expect(await first).toBe(false);
  expect(manager.currentFilter.value).toBe(filterAt(1));

  const second = manager.switchFilter(filterAt(2));
  // This resets `wantedFilter` before the pending switch resumes, so that switch gives up without
  // sending its command.
  expect(await manager.setEffect(0, 0)).toBe(true);
  expect(await second).toBe(false);
  expect(manager.currentEffect.value).toBe(manager.getEffectItem(0, 0));
});

test("a list that did not come is asked for again", async () => {
  // The manager from the setup already has its lists and would not ask again.
  manager = new DuetEffectManager();
  const mend = phone.answer(effects, "getEffectList", () => {
    throw { code: "busy" };
  });
  await manager.restoreEffectAndFilterIfNeeded();
  expect(manager.restoreCompleter).toBeUndefined();
  expect(manager.currentEffectIcon).toBe("");
  mend();
  await manager.restoreEffectAndFilterIfNeeded();
  expect(manager.currentEffectIcon).toContain("bunny");
});

test("on iOS each beauty setting is fetched and put on, also after one that failed", async () => {
  vi.spyOn(platform, "isIOS", "get").mockReturnValue(true);
  vi.spyOn(platform, "isAndroid", "get").mockReturnValue(false);
  // A nonzero `ret` counts as a failed download, and the loop must still go on to the other
  // settings.
  phone.answer(effects, "downloadEffect", (args, real) =>
    (args as { id: string }).id === "smooth" ? { ret: 3, path: "" } : real(),
  );
  // Started together, so `setIOSBeautify` waits for the load already under way.
  await Promise.all([manager.loadBeautifyData(), manager.setIOSBeautify()]);
  expect(shown(recorder)).toContain("setBeautify whiten");
  expect(shown(recorder)).toContain("setBeautify rosy");
});
