/*
 * Checks how the tab bar pairs taps, with a mocked clock so that the gaps between them are exact.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { NotificationCenter } from "@/common/util/notification_center";
import { CustomizedTabBar } from "@/main/component/customized_tab_bar";
import { showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

beforeEach(() => startPhone({ frame: false }));

afterEach(() => vi.restoreAllMocks());

test("two quick taps on the selected tab are a double tap, a tap elsewhere parts them", async () => {
  const doubleTaps: unknown[] = [];
  const taps: number[] = [];
  const center = NotificationCenter.instance;
  center.addObserverForName("tabBarItemDoubleTap", ({ data }) => void doubleTaps.push(data));
  const names = ["a", "b"];
  const bar = <CustomizedTabBar itemNames={names} badges={[]} onTap={(tab) => taps.push(tab)} />;
  const { screen } = await showApp(bar);
  // The clock is set before the click, because the bar reads it while it handles the tap.
  const tapAt = (time: number, tab = 0) => {
    vi.spyOn(performance, "now").mockReturnValue(time);
    screen.querySelectorAll<HTMLElement>("[role=tab]")[tab]?.click();
  };

  // 501 ms is one too many for a pair. The tap on tab 1 at 700 then clears the waiting 501, so 800
  // starts afresh and 1300, exactly 500 later, completes the pair.
  tapAt(0);
  tapAt(501);
  tapAt(700, 1);
  tapAt(800);
  await wait(0);
  expect([doubleTaps, taps]).toEqual([[], [1]]);
  tapAt(1300);
  await wait(0);
  expect(doubleTaps).toEqual([0]);
  // What comes too late for a pair begins the next one.
  for (const time of [2000, 3000, 3200]) tapAt(time);
  await wait(0);
  expect(doubleTaps).toEqual([0, 0]);
});
