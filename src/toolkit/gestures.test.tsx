/*
 * Plays drags and taps on views that are really shown, and looks at where pages, lists and rows
 * end up. Views settle some time after the finger has left, so most outcomes are polled until they
 * hold. Within a test each gesture starts from the state that the one before has left, so their
 * order matters.
 */
import { expect, test } from "vitest";
import { recogniseDrags } from "@/toolkit/drag";
import { Box, Column } from "@/toolkit/layout";
import { Live } from "@/toolkit/live";
import { Pager } from "@/toolkit/pager";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { SwipeRow } from "@/toolkit/swipe_row";
import { Tap } from "@/toolkit/tap";
import { showApp } from "@/toolkit/testing";
import { drag, sleep, swipeWhileBusy, tapAt } from "@/toolkit/testing_touch";

test("a swipe turns the page also when the phone hears of it late, as one move", async () => {
  const pager = new ViewKey<Pager>();
  await showApp(<Pager viewKey={pager} itemBuilder={(index) => index} />);
  await drag([300, 400], [200, 400], { duration: 16 });
  await expect.poll(() => pager.state?.page).toBe(1);
  // The page must go from 1 to exactly 2: touches that are heard of late, all at once, may neither
  // be lost nor turn two pages.
  await swipeWhileBusy([300, 400], [200, 400], 150);
  await expect.poll(() => pager.state?.page).toBe(2);
});

test("list, pager and pager around them: each drag goes to the one that has a way", async () => {
  const outer = new ViewKey<Pager>();
  const inner = new ViewKey<Pager>();
  const list = new ViewKey<ScrollView>();
  const buildList = () => (
    <ScrollView viewKey={list} height="100%">
      <Box height={1500} />
    </ScrollView>
  );
  // Every inner page builds its list under the same key `list`, so `places` tells of one list at a
  // time.
  const buildInner = () => <Pager viewKey={inner} itemCount={2} itemBuilder={buildList} />;
  await showApp(<Pager viewKey={outer} axis="y" itemBuilder={buildInner} />);
  // Read anew at each poll: the outer page, the inner page, and whether the list has left its top.
  const places = () => [outer.state?.page, inner.state?.page, (list.state?.offset ?? 0) > 0];

  // The list is at its top and cannot follow a finger that goes down, so the drag falls to the
  // outer pager on the same axis, which turns back to -1.
  await drag([200, 300], [200, 500]);
  await expect.poll(places).toEqual([-1, 0, false]);
  // Now the finger goes up and the list has content left below, so it scrolls and the outer pager
  // stays at -1.
  await drag([200, 600], [200, 300], { rest: 150 });
  await expect.poll(places).toEqual([-1, 0, true]);
  await drag([300, 400], [100, 400]);
  await expect.poll(places).toEqual([-1, 1, false]);
});

test("a card is dragged along both axes, also when what was touched is built anew", async () => {
  const way = { x: 0, y: 0 };
  let released: { x: number; y: number } | undefined;
  const { screen } = await showApp(<div style={{ height: 300, touchAction: "none" }} />);
  const card = screen.querySelector<HTMLElement>("[style*=touch-action]")!;
  card.innerHTML = "<div style='height: 300px'></div>";
  recogniseDrags(card, {
    axis: "both",
    // Takes the touched element out of the page as the drag begins; the moves after that must
    // still reach `onUpdate`.
    onStart: () => (card.innerHTML = ""),
    onUpdate: ({ x, y }) => {
      way.x += x;
      way.y += y;
    },
    onEnd: (velocity) => (released = velocity),
  });
  await drag([100, 100], [200, 150], { duration: 100 });
  await expect.poll(() => released).toBeDefined();
  // Without the first 8 pixels.
  expect([way.x, way.y].map(Math.round)).toEqual([92, 46]);
  expect(released?.x).toBeGreaterThan(500);
});

test("one row at a time is swiped open, and the next tap closes it", async () => {
  const taps: string[] = [];
  // Shared by both rows: this is how opening one closes the other.
  const open = new Live<SwipeRow | undefined>(undefined);
  const row = (name: string) => (
    <SwipeRow
      open={open}
      width={80}
      actions={
        <Tap height={100} label={`delete ${name}`} onTap={() => taps.push(`delete ${name}`)} />
      }
    >
      <Tap height={100} color={0xffffffff} onTap={() => taps.push(name)} />
    </SwipeRow>
  );
  const { screen } = await showApp(
    <Column cross="stretch">
      {row("a")}
      {row("b")}
    </Column>,
  );
  // The left edges of the rows' fronts. The delete buttons are left out by their label; 0 is a
  // closed row, and -80 one that is open by its `width`.
  const edges = () =>
    [...screen.querySelectorAll<HTMLElement>("[role=button]:not([aria-label])")].map(
      (each) => each.getBoundingClientRect().left,
    );
  await drag([300, 50], [200, 50]);
  await expect.poll(edges).toEqual([-80, 0]);
  await drag([300, 150], [200, 150]);
  await expect.poll(edges).toEqual([0, -80]);
  await tapAt([100, 150]);
  await expect.poll(edges).toEqual([0, 0]);
  // The tap on the open row was used up by closing it, so neither its front nor its action has
  // run.
  expect(taps).toEqual([]);
  await drag([300, 50], [200, 50]);
  await expect.poll(edges).toEqual([-80, 0]);
  // Far enough to the right to hit the action that the front of row a has uncovered.
  await tapAt([370, 50]);
  expect(taps).toEqual(["delete a"]);
});

test("a tap right after the page has scrolled by itself counts", async () => {
  let taps = 0;
  const { screen } = await showApp(
    <ScrollView height="100%">
      <Tap height={3000} onTap={() => taps++} />
    </ScrollView>,
  );
  await drag([200, 600], [200, 300], { duration: 60 });
  await sleep(50);
  // The quick drag leaves the list still moving, so this tap does not count as one on the content.
  await tapAt([200, 400]);
  expect(taps).toBe(0);
  // Here a script moves the list and no finger has flung it, so a tap during the movement must
  // count.
  screen.querySelector(".scroll-view")?.scrollTo({ top: 0, behavior: "smooth" });
  await sleep(50);
  await tapAt([200, 400]);
  expect(taps).toBe(1);
});
