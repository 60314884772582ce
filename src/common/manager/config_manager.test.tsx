/*
 * Follows the config through a first start, a later start without network and replies with gaps.
 * Each start is a new ConfigManager, and the preferences are all that it shares with the one
 * before, so what a second manager knows without network must have come from the cache. The
 * preferences are cleared before each test.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { ConfigManager } from "@/common/manager/config_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { downloadFirstLessonResource } from "@/common/util/upper_services";
import { Preferences } from "@/toolkit/preferences";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const path = "/qz_course/v1/course_config";
let phone: Phone;
let preferences: Preferences;

/** The config as a new start of the app makes it. */
const startConfig = (): ConfigManager => Reflect.construct(ConfigManager, []);

const respond = (data: unknown) => phone.respond(`GET ${path}`, { body: { code: 0, data } });
const requests = () => phone.requests.filter((request) => request.path === path).length;

async function fetched(data: unknown): Promise<ConfigManager> {
  respond(data);
  const manager = startConfig();
  await manager.fetchConfig();
  // fetchConfig ends before the service has answered, so the arrival of the reply has to be
  // polled.
  await expect.poll(() => manager.config).toBeDefined();
  return manager;
}

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  preferences = await Preferences.instance();
  preferences.clear();
});

test("without network and config every screen has something to show", async () => {
  phone.network("none");
  // The JSON breaks off, so parsing fails and the config stays undefined, as if nothing had been
  // cached.
  await preferences.setString("qz_config", '{"report_reason": ');
  const manager = startConfig();
  await manager.fetchConfig();
  expect(await manager.getDownloadChannelConfig("official")).toBeUndefined();
  expect(manager.reportReasons()).toHaveLength(6);
  expect("看@Tivvo_12 这个".replace(new RegExp(manager.feedVideoRegex()[0]!), "")).toBe("看这个");
  expect(manager.bonusRules()).toHaveLength(2);
  expect(manager.getChallengeStaticImage()).toBeUndefined();
  // Without a config the scholarship covers half the price: 500 of 1000, although 800 is there.
  expect(manager.calculateDeductionScholarship(1000, 800, 0)).toBe(500);
});

test("the service's config counts, also at the next start without network", async () => {
  const download = vi.fn<(resources: unknown[]) => Promise<void>>(async () => {});
  // The download is filled in from outside, so a spy can take its place and record the list that
  // it gets.
  downloadFirstLessonResource.fill(download);
  await fetched({
    report_reason: ["垃圾广告"],
    red_packet_text: { rules: ["一节课一个红包"] },
    deduction_rule: { limit_type: "rate", rate: 0.3 },
    download_channel: { official: { avatar: "https://a/1.png", lesson_id: 1101 } },
    pre_download_resources: ["https://a/1.zip"],
  });
  expect(download.mock.calls).toEqual([[["https://a/1.zip"]]]);

  phone.network("none");
  const manager = startConfig();
  await manager.fetchConfig();
  expect(manager.reportReasons()).toEqual(["垃圾广告"]);
  expect(manager.bonusRules()).toEqual(["一节课一个红包"]);
  // Once there is a config, a missing title pattern means that nothing is cut; the app's own
  // pattern counts only without a config.
  expect(manager.feedVideoRegex()).toEqual([]);
  // 0.3 of 999 is 299.7, which is cut to 299 and lies within the scholarship of 1000.
  expect(manager.calculateDeductionScholarship(999, 1000, 0)).toBe(299);
  const before = requests();
  expect(await manager.getDownloadChannelConfig("official")).toEqual({
    avatar: "https://a/1.png",
    lessonId: "1101",
  });
  expect(await manager.getDownloadChannelConfig("other")).toBeUndefined();
  // With a config loaded, an unknown channel is answered from memory and sends no request.
  expect(requests()).toBe(before);
});

test("an empty list of reasons, or an unknown deduction rule, leaves the app's own", async () => {
  const manager = await fetched({ report_reason: [], deduction_rule: { limit_type: "half" } });
  expect(manager.reportReasons()).toHaveLength(6);
  expect(manager.calculateDeductionScholarship(1200, 1000, 0)).toBe(600);
});

test("a reply without data keeps the config", async () => {
  const manager = await fetched({ report_reason: ["垃圾广告"] });
  respond(null);
  await manager.fetchConfig();
  await expect.poll(requests).toBe(2);
  // An ignored reply leaves no sign to poll for, so a short wait gives it time to do harm.
  await wait(20);
  expect(manager.reportReasons()).toEqual(["垃圾广告"]);
});

test("the pictures of a challenge show no reward while the store reviews the app", async () => {
  const images = { opening: "A", reward: "B", plain: "C", review: "D" };
  const manager = await fetched({ challenge_static_images: images });
  const pictures = () =>
    [{ opening: true }, { hasRed: true }, { hasRed: false }].map((options) =>
      manager.getChallengeStaticImage(options),
    );
  expect(pictures()).toEqual(["A", "B", "C"]);
  const review = vi.spyOn(SettingManager.instance, "reviewModeEnabled", "get");
  review.mockReturnValue(true);
  // Under review the opening has a picture of its own, and hasRed makes no difference: both other
  // cases show the plain one.
  expect(pictures()).toEqual(["D", "C", "C"]);
  review.mockRestore();
});
