import { beforeEach, expect, test, vi } from "vitest";
import { QZToast } from "@/common/component/toast";
import { setLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { Completer } from "@/toolkit/completer";
import { WordHeroManager } from "@/word/manager/word_hero_manager";
import { isSelfResurrectionCardToken } from "@/word/util/resurrection_card_token";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const manager = WordHeroManager.instance;
const notifications = NotificationCenter.instance;

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  setLearner("anna");
  manager.heroEvents = [];
});

test("the app learns at its start whether an event comes, also without a network", async () => {
  const told: unknown[] = [];
  const follow = notifications.addObserverForName("heroEventsFetched", ({ data }) => {
    told.push(data);
  });
  phone.network("none");
  await manager.fetchWordHeroEvents();
  await manager.eventsReadyCompleter.promise;
  phone.network("wifi");
  await expect.poll(() => told).toEqual([false, true]);
  follow.cancel();
  expect(manager.getEventsAfter().length).toBeGreaterThan(1);
  await expect.poll(() => manager.replayInfo).toBeDefined();
});

test("a schedule whose request has failed comes by itself", async () => {
  const release = phone.respond("GET /qz_word/v1/event", () => {
    release();
    return { status: 500 };
  });
  await manager.fetchWordHeroEvents();
  expect(manager.hasEvents).toBe(false);
  await expect.poll(() => manager.hasEvents).toBe(true);
});

test("an app that is back after a while looks for the quiz of that day", async () => {
  notifications.postNotificationWithName("appReturned");
  await expect.poll(() => manager.hasEvents).toBe(true);
});

test("the lobby plays what was fetched ahead, and asks only once for it", async () => {
  manager.getNextInfoIfNeed();
  manager.getNextInfoIfNeed();
  await manager.switch2NextInfo();
  const first = manager.replayInfo;
  phone.network("none");
  await manager.switch2NextInfo();
  expect(manager.replayInfo).toBe(first);
  expect(phone.requests.map(({ path }) => path)).toEqual([
    "/qz_word/v1/event_warm_up",
    "/qz_word/v1/event_warm_up",
  ]);
});

test("the own invitation can be copied, and is known when it comes back", async () => {
  const toast = vi.spyOn(QZToast, "showToast").mockImplementation(() => {});
  const copied: string[] = [];
  phone.answer("platform", "writeClipboard", (args: unknown) => {
    copied.push((args as { text: string }).text);
  });
  await manager.refreshData();
  await manager.copyInvitationCodeToClipboard();
  expect(copied[0]).toMatch(
    /^送你一张vuva复活卡【[\dA-F]{11}】，复制后打开Mirelo英语即可获得：http/,
  );
  expect(toast).toHaveBeenLastCalledWith("复制成功");
  await expect.poll(() => isSelfResurrectionCardToken(copied[0]!)).toBe(true);
  phone.answer("platform", "writeClipboard", () => Promise.reject(new Error("no")));
  await manager.copyInvitationCodeToClipboard();
  expect(toast).toHaveBeenLastCalledWith("复制失败");
});

test("the cards of one learner are never shown to another", async () => {
  await manager.refreshData();
  expect(manager.info?.cardCount).toBeGreaterThan(0);
  const held = new Completer();
  phone.respond("GET /qz_word/v1/card_info", async (_, real) => {
    const reply = await real();
    await held.promise;
    return reply;
  });
  const refreshing = manager.refreshData();
  await expect.poll(() => phone.requests.at(-1)?.path).toBe("/qz_word/v1/card_info");
  const { invitationCode } = manager.info!;
  expect(manager.isEventEntered(7)).toBe(false);
  expect(manager.isEventEntered(7)).toBe(true);
  setLearner("bella");
  expect(manager.info).toBeUndefined();
  held.complete();
  await refreshing;
  expect(manager.info).toBeUndefined();
  expect(manager.isEventEntered(7)).toBe(false);
  expect(await isSelfResurrectionCardToken(`【${invitationCode}】`)).toBe(false);
  setLearner("anna");
  expect(await isSelfResurrectionCardToken(`【${invitationCode}】`)).toBe(true);
});
