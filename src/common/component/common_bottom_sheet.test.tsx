/*
 * Drives sheets with simulated touches to check who gets the finger: the sheet, which a drag pulls
 * down, or the list inside it, which scrolls. One helper shows a sheet of known measures and
 * returns functions that read how far it is open, from 0 to 1, and how far its list is scrolled.
 * Further tests cover how a sheet closes and how it behaves when a second one was shown above it.
 */
import { beforeAll, expect, test } from "vitest";
import { showCommonModalBottomSheet } from "@/common/component/common_bottom_sheet";
import { TopDraggableScrollView } from "@/common/component/top_draggable_scroll_view";
import { NotificationCenter } from "@/common/util/notification_center";
import { ShowOwner } from "@/common/util/show_owner";
import { Box, Column } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { showApp } from "@/toolkit/testing";
import { drag, lift, tapAt } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { ViewContext } from "@/toolkit/view_context";
import { startPhone } from "../../../demo/phone/phone";

beforeAll(() => startPhone({ frame: false }));

/** A sheet of 600 pixels that is filled by a list under a head of 100. */
async function showSheet({
  owner,
  isMarked = true,
}: { owner?: ShowOwner; isMarked?: boolean } = {}) {
  const { navigator, overlay } = await showApp("home");
  const list = new ViewKey<ScrollView>();
  const taps: number[] = [];
  const rows = Array.from({ length: 40 }, (_, index) => (
    <Tap key={index} height={50} onTap={() => taps.push(index)} />
  ));
  const scrollView = (
    <ScrollView viewKey={list} flex={1}>
      {rows}
    </ScrollView>
  );
  // On a screen 844 high the sheet begins at 244 and its list at 344. The drags below rely on
  // this: those from 270 start on the head, those from 400 or more on the list.
  const closed = showCommonModalBottomSheet<string>({
    context: new ViewContext({ navigator, overlay }),
    name: "Missions",
    heightRatio: 600 / 844,
    fill: true,
    owner,
    builder: () => (
      <Column height="100%" cross="stretch">
        <Box height={100} />
        {isMarked ? <TopDraggableScrollView>{scrollView}</TopDraggableScrollView> : scrollView}
      </Column>
    ),
  });
  // Until the sheet has risen fully, a touch would meet it at another height.
  await expect.poll(() => navigator.top?.animation.status).toBe("completed");
  const open = () => navigator.top?.animation.value ?? 0;
  // The -1 tells a missing list from one at its top.
  return { navigator, closed, taps, open, offset: () => list.state?.offset ?? -1 };
}

test("the sheet follows the finger that pulls its list down at the top", async () => {
  const { open, offset } = await showSheet();
  // The finger stays down, so the sheet is measured before a release can move it.
  await drag([200, 400], [200, 550], { rest: 150, hold: true });
  // 150 of 600 pixels is a quarter, which leaves about 0.75 open.
  expect(open()).toBeGreaterThan(0.7);
  expect(open()).toBeLessThan(0.85);
  expect(offset()).toBe(0);

  await lift();
  await expect.poll(open).toBe(1);
  await drag([200, 700], [200, 500], { rest: 150 });
  // The browser leaves out the beginning.
  expect(offset()).toBeGreaterThan(100);
  expect(open()).toBe(1);
});

test("a list that is not at its top keeps the finger", async () => {
  const { open, offset } = await showSheet();
  await drag([200, 700], [200, 600], { rest: 150 });
  // The list was scrolled by 100 at most, so this drag of 300 goes well past its top. The sheet
  // still stays, because the list was not at its top when the drag began.
  await drag([200, 400], [200, 700], { rest: 150, hold: true });
  expect(offset()).toBe(0);
  expect(open()).toBe(1);
  await lift();
});

test("a list that is not marked keeps the finger also at its top", async () => {
  const { open } = await showSheet({ isMarked: false });
  await drag([200, 400], [200, 700], { rest: 150, hold: true });
  expect(open()).toBe(1);
  await lift();
  // On the head the sheet does follow: 130 of 600 pixels leave about 0.78 open.
  await drag([200, 270], [200, 400], { rest: 150, hold: true });
  expect(open()).toBeLessThan(0.85);
  await lift();
});

test("a list still moves its sheet after another sheet was shown", async () => {
  const { navigator, open } = await showSheet();
  const context = new ViewContext({ navigator });
  void showCommonModalBottomSheet({ context, name: "Second", builder: () => "second" });
  await expect.poll(() => navigator.top?.animation.status).toBe("completed");
  navigator.pop();
  // The second sheet has to be gone before the list under it can be touched.
  await expect.poll(() => navigator.isLeaving).toBe(false);
  await drag([200, 400], [200, 550], { hold: true });
  expect(open()).toBeLessThan(0.85);
  await lift();
});

test("a fling closes the sheet without a value, and a slow release does not", async () => {
  const { closed, open, navigator } = await showSheet();
  // This pulls the sheet down by 530 of its 600 pixels, but the rest before the release takes the
  // speed away, so it opens again.
  await drag([200, 270], [200, 800], { duration: 400, rest: 200 });
  await expect.poll(open).toBe(1);
  // The first route and the sheet.
  expect(navigator.routes).toHaveLength(2);

  // Listens before the fling, so that the notification cannot be missed.
  const ended = new Promise<void>((resolve) => {
    const subscription = NotificationCenter.instance.addObserverForName(
      "bottomSheetGestureEnd",
      () => {
        subscription.cancel();
        resolve();
      },
    );
  });
  // Shorter than the drag before, but released at speed, which is what closes the sheet.
  await drag([200, 270], [200, 500], { duration: 120 });
  expect(await closed).toBeNull();
  await ended;
});

test("a tap stops a flung list and does nothing else", async () => {
  const { taps, offset } = await showSheet();
  await drag([200, 750], [200, 450], { duration: 100 });
  // Lands while the list is still moving, so it stops the list and no row counts it.
  await tapAt([200, 600]);
  const stopped = offset();
  await wait(100);
  expect(offset()).toBe(stopped);
  expect(taps).toEqual([]);
  // The list is at rest now, and the same tap reaches a row.
  await tapAt([200, 600]);
  expect(taps).toHaveLength(1);
});

test("its owner closes the sheet under another route", async () => {
  const owner = new ShowOwner();
  const { navigator, closed } = await showSheet({ owner });
  const context = new ViewContext({ navigator });
  void showCommonModalBottomSheet({ context, name: "Second", builder: () => "second" });
  // Only the first sheet was given this owner, so the second one stays open above it.
  owner.closeAll();
  expect(await closed).toBeNull();
  expect(navigator.routes).toHaveLength(2);
});
