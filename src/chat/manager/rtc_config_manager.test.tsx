import { beforeEach, expect, test } from "vitest";
import { learningValueConfig } from "@/chat/manager/learning_value_config_manager";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { RtcConfig } from "@/chat/model/rtc_config";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const manager = RTCConfigManager.instance;
const route = "GET /qz_rtc/v1/config";
const sections = { offline_match: {}, chat: {}, online_match: {} };

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  (await Preferences.instance()).remove("rtc_config");
  manager.rtcConfig = undefined;
});

const requestCount = () => phone.requests.filter(({ path }) => path === "/qz_rtc/v1/config").length;

test("all who ask at once share one request", async () => {
  const [first, second] = await Promise.all([manager.getRtcConfig(), manager.getRtcConfig()]);
  expect(first?.levelMap.get(1)).toBe("小白");
  expect(second).toBe(first);
  expect(requestCount()).toBe(1);
});

test("an unusable answer is asked for three times, and again at the next call", async () => {
  phone.respond(route, { body: { code: 0, msg: "success", data: { offline_match: {} } } });
  expect(await manager.getRtcConfig()).toBeUndefined();
  expect(requestCount()).toBe(3);
  phone.respond(route, { body: { code: 0, msg: "success", data: sections } });
  expect(await manager.getRtcConfig()).toMatchObject({ freeChatTime: 120_000 });
});

test("who asks while a request fails gets a request of their own", async () => {
  let next: Promise<unknown> | undefined;
  phone.respond(route, () => {
    next ??= manager.getRtcConfig();
    return { body: { code: 0, data: requestCount() > 3 ? sections : {} } };
  });
  expect(await manager.getRtcConfig()).toBeUndefined();
  expect(await next).toMatchObject({ queryCycle: 2500 });
});

test("without the service the last known config counts", async () => {
  const text = JSON.stringify({ ...sections, chat: { free_chat_time: 7 } });
  await (await Preferences.instance()).setString("rtc_config", text);
  phone.respond(route, { body: { code: 1001, msg: "no" } });
  expect((await manager.getRtcConfig())?.freeChatTime).toBe(7);
});

test("a config leaves out what cannot be shown", () => {
  const config = RtcConfig.fromJson({
    ...sections,
    level_config: [{ level: 1, level_title: "A" }, { level: 2 }, 5],
    finish_buttons_game: [{ type: 6 }, { type: 0 }, { type: 12 }],
  });
  expect([...config.levelMap]).toEqual([[1, "A"]]);
  expect(config.finishButtonsGame).toEqual([]);
  expect(RtcConfig.fromJson(sections).finishButtonsGame).toHaveLength(6);
});

test("of the scores and states an answer that cannot be read replaces nothing", async () => {
  const path = "GET /qz_study/v1/config";
  const study_topic_info = [{ Status: 2, text: "已掌握" }];
  phone.respond(path, { body: { code: 0, data: { study_topic_info } } });
  await learningValueConfig.fetch();
  phone.respond(path, { body: { code: 0, data: { study_topic_info: "none" } } });
  await learningValueConfig.fetch();
  expect(learningValueConfig.value?.practicedTopicInfo).toEqual([{ status: 2, text: "已掌握" }]);
  expect((await Preferences.instance()).getString("learning_value_config")).toContain("已掌握");
});
