/*
 * Runs the sticker and filter panels over the home page of a simulated phone, with taps and drags,
 * and compares the marks, the open tab and the manager's values. The manager is one instance
 * shared by all tests, so its lists, choices and mode are cleared before each; every test then
 * opens its panel itself.
 */
import type { ReactNode } from "react";
import { beforeEach, expect, test } from "vitest";
import { page } from "vitest/browser";
import { duetEffectChannel } from "@/channels/duet_effect";
import { showPopup } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { EffectPanel } from "@/course/component/challenge/effect_panel";
import { FilterPanel } from "@/course/component/challenge/filter_panel";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { nextFrame } from "@/toolkit/testing";
import { drag } from "@/toolkit/testing_touch";
import { type Phone, startPhone } from "../../../../demo/phone/phone";

const manager = DuetEffectManager.instance;
let phone: Phone;
let screen: HTMLElement;

/**
 * Exact, because 贴纸1 would otherwise also match 贴纸10 and the like.
 */
const sticker = (name: string) => page.getByRole("checkbox", { name, exact: true });
const openTab = () => screen.querySelector("[role=tab][aria-selected=true]")?.textContent;
const strip = () => screen.querySelector("[aria-checked]")?.parentElement;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  manager.effectCategoryList.value = undefined;
  manager.filterCategoryList.value = undefined;
  manager.currentEffect.value = undefined;
  manager.currentFilter.value = undefined;
  manager.isRtcMode = false;
  ({ screen } = await showHome());
});

const open = (panel: ReactNode) =>
  void showPopup({ context: homeKey.context, builder: () => panel, barrier: false });

/**
 * Opens the panel before the data is loaded, so this also covers how the panel fills itself; the
 * first sticker tells that the list is drawn.
 */
async function openStickers(): Promise<void> {
  open(<EffectPanel />);
  await manager.loadData();
  await expect.element(sticker("贴纸1")).toBeVisible();
}

test("a sticker is marked once it has come, and taken off by another tap", async () => {
  const arrival = new Completer();
  // Holds the download back until `arrival` completes, so that the turning mark can be seen before
  // the sticker is put on.
  phone.answer(duetEffectChannel.name, "downloadEffect", async (_, real) => {
    await arrival.promise;
    return real();
  });
  await openStickers();
  await sticker("贴纸4").click();
  await expect.poll(() => sticker("贴纸4").element().querySelector(".turning")).not.toBeNull();
  arrival.complete();
  await expect.element(sticker("贴纸4")).toBeChecked();
  expect(sticker("贴纸4").element().querySelectorAll("svg, img")).toHaveLength(0);
  await sticker("贴纸4").click();
  await expect.element(sticker("贴纸4")).not.toBeChecked();
});

test("among friends the mask for strangers cannot be put on", async () => {
  // A sticker is barred only in this mode and only if it is the manager's `strangerMask`, which is
  // 贴纸3 here.
  manager.isRtcMode = true;
  await openStickers();
  await sticker("贴纸3").click();
  await expect.poll(() => screen.textContent).toContain("好友之间，坦诚相见~");
  expect(manager.currentEffect.value).toBeUndefined();
});

test("tabs and pages of stickers follow each other", async () => {
  await openStickers();
  await page.getByRole("tab", { name: "眼镜" }).click();
  await expect.poll(() => page.getByRole("checkbox").elements().length).toBe(6);
  await expect.poll(openTab).toBe("眼镜");
  // A drag to the right by 240 turns back one page, and the pager's report moves the tab along.
  await drag([60, 780], [300, 780]);
  await expect.poll(openTab).toBe("帽子");
});

test("the tab follows the strip of filters when a finger moves it", async () => {
  open(<FilterPanel />);
  await page.getByRole("tab", { name: "黑白" }).click();
  // The strip ends before the last category has come to its start.
  await expect.poll(() => strip()?.scrollLeft).toBeGreaterThan(763);
  // The tab is read once after two frames and not polled: a poll would be content with the tab
  // that the tap had marked, and miss a later change by the scrolling strip.
  await nextFrame();
  await nextFrame();
  expect(openTab()).toBe("黑白");
  await drag([60, 800], [330, 800], { rest: 100 });
  await expect.poll(openTab).toBe("胶片");
});

test("another tap on a filter takes it off", async () => {
  open(<FilterPanel />);
  const filter = page.getByRole("checkbox", { name: "蜜桃" });
  await filter.click();
  await expect.element(filter).toBeChecked();
  await filter.click();
  await expect.element(filter).not.toBeChecked();
});
