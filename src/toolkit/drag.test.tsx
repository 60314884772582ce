/*
 * Drives simulated fingers over nested pagers, lists, taps and long presses to check who gets a
 * touch. A test shows a small app, sends it touches and reads page numbers, scroll offsets or
 * counters that the callbacks change. The recogniser keeps its finger and the last fling in module
 * variables, so what one touch leaves behind can decide how the next one counts.
 */
import type { ReactNode } from "react";
import { expect, onTestFinished, test, vi } from "vitest";
import { recogniseDrags } from "@/toolkit/drag";
import { Image } from "@/toolkit/image";
import { Box } from "@/toolkit/layout";
import { LongPress } from "@/toolkit/long_press";
import { Pager } from "@/toolkit/pager";
import { ScrollView } from "@/toolkit/scroll_view";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { holdFrames, showApp } from "@/toolkit/testing";
import { drag, lift, swipeWhileBusy, tapAt } from "@/toolkit/testing_touch";
import { Timer, wait } from "@/toolkit/timer";

/** Pages to turn up and down; in each, pages side by side; in each, a list; in it, a small list. */
async function showNest() {
  const feed = new ViewKey<Pager>();
  const side = new ViewKey<Pager>();
  const buildList = (): ReactNode => (
    <ScrollView height="100%">
      <ScrollView height={200}>
        <Box height={400} />
      </ScrollView>
      <Box height={1300} />
    </ScrollView>
  );
  const buildSide = (): ReactNode => (
    <Pager viewKey={side} initialPage={1} itemCount={3} itemBuilder={buildList} />
  );
  const { screen } = await showApp(
    <Pager viewKey={feed} axis="y" initialPage={1} itemBuilder={buildSide} />,
  );
  // Document order puts a list before the one inside it, so the second match is the small list.
  const [list, inner] = screen.querySelectorAll(".scroll-view");
  if (!list || !inner) throw new Error("There are no lists");
  const places = (): Record<string, number | undefined> => ({
    "the feed": feed.state?.page,
    "the side pages": side.state?.page,
    "the list": list.scrollTop,
    "the small list": inner.scrollTop,
  });
  return { list, inner, places };
}

interface Way {
  way: string;
  from: [number, number];
  to: [number, number];
  listAt?: number;
  innerAt?: number;
  moved: string;
}

// The touched views are asked from the inside out. The list holds 200 + 1300 = 1500 px and ends at
// 656 on a screen 844 px high; the small one ends at 400 - 200 = 200. At its end a list has no
// room for a finger going up, at 0 none for one going down, and the next view outwards is asked.
test.each<Way>([
  { way: "to the left", from: [300, 500], to: [150, 480], moved: "the side pages" },
  { way: "up in a list", from: [200, 700], to: [200, 500], moved: "the list" },
  { way: "down at the top of a list", from: [200, 500], to: [200, 700], moved: "the feed" },
  {
    way: "up at the end of a list",
    listAt: 656,
    from: [200, 700],
    to: [200, 500],
    moved: "the feed",
  },
  { way: "up in a small list in a list", from: [200, 180], to: [200, 80], moved: "the small list" },
  {
    way: "up at the end of that one",
    innerAt: 200,
    from: [200, 180],
    to: [200, 80],
    moved: "the list",
  },
])("a finger that goes $way moves $moved alone", async (row) => {
  const { list, inner, places } = await showNest();
  list.scrollTop = row.listAt ?? 0;
  inner.scrollTop = row.innerAt ?? 0;
  const before = places();
  await drag(row.from, row.to, { rest: 150, hold: true });
  const after = places();
  await lift();
  expect(Object.keys(after).filter((name) => after[name] !== before[name])).toEqual([row.moved]);
});

test("a card follows the finger on both axes, even when what was touched is built anew", async () => {
  const place = { x: 0, y: 0 };
  class Card extends State {
    private builds = 0;
    /**
     * This must stay the same function from build to build. With a new one React would run the
     * returned cleanup, which takes the running drag away from its recogniser.
     */
    private readonly attach = (element: HTMLDivElement) =>
      recogniseDrags(element, {
        axis: "both",
        onUpdate: ({ x, y }) => {
          place.x += x;
          place.y += y;
          // The new key makes React replace the touched list in the middle of the drag.
          this.setState(() => this.builds++);
        },
        onEnd: () => {},
      });
    protected build(): ReactNode {
      return (
        <div ref={this.attach}>
          <ScrollView key={this.builds} height={800}>
            <Box height={2000} />
          </ScrollView>
        </div>
      );
    }
  }
  await showApp(<Card />);
  // The list stands at its top, so a finger going down is left to the card. The longer way, 200
  // px, loses the slop of 8; the other loses its share, 100 * 8 / 200 = 4.
  await drag([100, 100], [200, 300], { duration: 200 });
  // All but the way that it takes to tell a drag from a tap.
  expect([Math.round(place.x), Math.round(place.y)]).toEqual([96, 192]);
});

test("a release has the speed of the finger's last moments, also on a busy page", async () => {
  const speed = { x: 0, y: 0 };
  const attach = (element: HTMLDivElement) =>
    recogniseDrags(element, {
      axis: "both",
      onUpdate: () => {},
      onEnd: (velocity) => Object.assign(speed, velocity),
    });
  await showApp(<div ref={attach} className="fill" style={{ touchAction: "none" }} />);
  await swipeWhileBusy([100, 100], [160, 130], 100, 200);
  // With -2 digits the speed may be off by less than 50.
  expect(speed.x).toBeCloseTo(1000, -2);
  expect(speed.y).toBeCloseTo(500, -2);
  // A rest of 150 ms outlasts the 100 ms that count for the speed, so no sample is left and the
  // result is exactly 0.
  await drag([100, 100], [300, 200], { rest: 150 });
  expect(speed).toEqual({ x: 0, y: 0 });
});

test("quick swipes turn one page each while the page is busy, whatever lies on them", async () => {
  const pager = new ViewKey<Pager>();
  let dragged = 0;
  const attach = (element: HTMLDivElement) =>
    recogniseDrags(element, { axis: "y", onUpdate: () => dragged++, onEnd: () => dragged++ });
  const buildFilm = () => (
    <div className="fill">
      <div ref={attach} style={{ height: 300 }} />
    </div>
  );
  await showApp(<Pager viewKey={pager} axis="y" itemBuilder={buildFilm} />);
  // However late the swipes come, the pages still move.
  const letPass = holdFrames();
  await swipeWhileBusy([200, 700], [200, 500]);
  // This swipe and the next begin in the 300 px strip that has a recogniser of its own. Being
  // further in, it is asked before the pager unless the pager goes first.
  await swipeWhileBusy([200, 250], [200, 100]);
  await swipeWhileBusy([200, 250], [200, 100]);
  await letPass(2000);
  await expect.poll(() => pager.state?.page).toBe(3);
  expect(dragged).toBe(0);
});

test("a finger that drags something presses nothing", async () => {
  let presses = 0;
  const timer = vi.spyOn(Timer, "once");
  // Callers get a timer that stays active and does nothing, while the spy keeps the callback they
  // passed, for the test to run by hand.
  timer.mockReturnValue(Timer.periodic(1_000_000, () => {}));
  onTestFinished(() => timer.mockRestore());
  // A busy machine might take so long before it reports the first move.
  const letTimePass = () => timer.mock.lastCall?.[1]();
  const pager = new ViewKey<Pager>();
  const buildPage = () => (
    <LongPress onLongPress={() => presses++}>
      <div className="fill" />
    </LongPress>
  );
  await showApp(<Pager viewKey={pager} itemBuilder={buildPage} />);
  // 12 px are more than the slop of 8, so the pager already has the finger when the time is up.
  await drag([200, 400], [188, 400], { duration: 32, hold: true });
  letTimePass();
  expect(presses).toBe(0);
  await lift();
  // The same press without a move has to count, or the 0 above would prove nothing.
  await drag([200, 400], [200, 400], { duration: 1, hold: true });
  letTimePass();
  expect(presses).toBe(1);
  await lift();
});

test("a swipe turns the page also when the phone hears of it late, as one move", async () => {
  const pager = new ViewKey<Pager>();
  await showApp(<Pager viewKey={pager} itemBuilder={(index) => index} />);
  // If the whole way comes as one move, that move both decides and updates: the slop ends at 292,
  // and the remaining -92 px go to the pager at once.
  await drag([300, 400], [200, 400], { duration: 16 });
  await expect.poll(() => pager.state?.page).toBe(1);
});

test("a tap right after the page has scrolled by itself counts", async () => {
  let taps = 0;
  const { screen } = await showApp(
    <ScrollView height="100%">
      <Tap height={3000} onTap={() => taps++} />
    </ScrollView>,
  );
  await drag([200, 600], [200, 300], { duration: 60 });
  await wait(50);
  // The list scrolled by itself less than 100 ms ago, so this touch only stops it and its click is
  // dropped.
  await tapAt([200, 400]);
  expect(taps).toBe(0);
  // No touch set off this scrolling, and the tap before has cleared the fling, so the next tap
  // counts although the list moves.
  screen.querySelector(".scroll-view")?.scrollTo({ top: 0, behavior: "smooth" });
  await wait(50);
  await tapAt([200, 400]);
  expect(taps).toBe(1);
});

test("a tap after a flick that moved nothing counts", async () => {
  let taps = 0;
  const buildPage = () => <Tap height="100%" onTap={() => taps++} />;
  await showApp(<Pager axis="y" itemCount={1} itemBuilder={buildPage} />);
  // A single page has no way to go, so this flick leaves no fling behind that could cost the next
  // touch its click.
  await drag([200, 600], [200, 200], { duration: 60 });
  await tapAt([200, 400]);
  await expect.poll(() => taps).toBe(1);
});

test("the thumb of a slider follows the finger", async () => {
  const { screen } = await showApp(<input type="range" style={{ width: 390, height: 40 }} />);
  const slider = screen.querySelector("input")!;
  // The recogniser ignores presses on a range input and leaves them to the browser. On 390 px, 300
  // is about 77 of 100, and 100 about 26.
  await drag([195, 20], [300, 20], { hold: true });
  expect(Number(slider.value)).toBeGreaterThan(70);
  await drag([300, 20], [100, 20]);
  expect(Number(slider.value)).toBeLessThan(30);
});

test("a mouse does not carry a picture away in place of moving its page", async () => {
  const { screen } = await showApp(<Image name="images/ic_next.png" />);
  // The listener sits on the window, so the event has to bubble, and `defaultPrevented` stays
  // false unless it is cancelable.
  const start = new DragEvent("dragstart", { bubbles: true, cancelable: true });
  screen.querySelector("img")?.dispatchEvent(start);
  expect(start.defaultPrevented).toBe(true);
});
