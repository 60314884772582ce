/*
 * Mounts row lists in a scroll view and checks which rows get built and where they stand, to the
 * pixel. `showList` wraps the content a test passes and hands back the states of list and scroll
 * view, together with functions that read the rows from the document. A test then scrolls, or
 * reassigns its own variables inside `list.setState`, which has the content function called again
 * with the new values. Frames must pass before places are read, because building, laying out and
 * moving follow one another.
 */
import type { ReactNode } from "react";
import { expect, test } from "vitest";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { State, ViewKey } from "@/toolkit/state";
import { holdFrames, nextFrame, showApp } from "@/toolkit/testing";
import { drag, tapAt } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";

interface ListProps {
  fromEnd: boolean;
  /**
   * A function and not finished nodes: each build calls it again, so it picks up variables that
   * the test has changed since.
   */
  children: () => ReactNode;
}

class List extends State<ListProps> {
  readonly scroll = new ViewKey<ScrollView>();
  ends = 0;

  protected build(): ReactNode {
    const { fromEnd, children } = this.props;
    return (
      <ScrollView
        viewKey={this.scroll}
        fromEnd={fromEnd}
        height="100%"
        onReachEnd={() => this.ends++}
      >
        {children()}
      </ScrollView>
    );
  }
}

/**
 * Expected places are worked out from this, so it must equal the height of the screen that the app
 * is shown in.
 */
const viewHeight = 844;

async function showList(children: () => ReactNode, { fromEnd = false } = {}) {
  const key = new ViewKey<List>();
  const { screen } = await showApp(
    <List viewKey={key} fromEnd={fromEnd}>
      {children}
    </List>,
  );
  const list = key.state;
  const scroll = list?.scroll.state;
  if (!list || !scroll) throw new Error("There is no list");
  // Looked up anew at each call, because rows enter and leave the document while the list scrolls.
  const rows = () => [...screen.querySelectorAll(".list-row")];
  // Gives undefined for a row that is not built, so a comparison with a place fails instead of
  // passing by chance.
  const placeOf = (text: string) => {
    const rect = rows()
      .find((row) => row.textContent === text)
      ?.getBoundingClientRect();
    return rect && { top: Math.round(rect.top), bottom: Math.round(rect.bottom) };
  };
  return {
    list,
    scroll,
    shown: () => rows().map((row) => row.textContent),
    placeOf,
    /** The rows in view and where they stand. */
    seen: () =>
      rows()
        .map((row) => [row.textContent, placeOf(row.textContent ?? "")] as const)
        .filter(([, place]) => place && place.bottom > 0 && place.top < viewHeight),
    // A view that has changed is built, then laid out, then perhaps followed.
    settle: async () => {
      for (let frame = 0; frame < 3; frame++) await nextFrame();
    },
  };
}

/**
 * `end` is left out: `numbers(-1, 3001)` runs from -1 to 3000.
 */
const numbers = (first: number, end: number) =>
  Array.from({ length: end - first }, (_, index) => first + index);
/**
 * A row's number is its key, so it stays the same row whatever index it gets when others come
 * before it.
 */
const self = (row: number) => row;
const text = (row: number) => `row ${row}`;
/**
 * Heights run from 30 to 229 and seldom match the 80 that the list assumes for unmeasured rows:
 * row 1 gets 67, row 2 gets 104. `Math.abs` keeps the remainder from going negative; row -20 would
 * otherwise get -110 instead of 170.
 */
const mixed = (row: number) => (
  <div style={{ height: 30 + ((Math.abs(row) * 37) % 200) }}>{text(row)}</div>
);

test("only rows near the view are built", async () => {
  const { scroll, shown, placeOf, settle } = await showList(() => (
    <ListRows items={numbers(0, 1000)} keyOf={self} itemExtent={50} itemBuilder={text} />
  ));
  expect(shown()).toContain("row 0");
  // Even at the full margin of 2000 the rows reach down to 500 + 844 + 2000 = 3344 pixels, which
  // is 67 rows of 50.
  expect(shown().length).toBeLessThan(70);
  expect(scroll.maxOffset).toBe(50_000 - viewHeight);
  scroll.jumpTo(25_000);
  await settle();
  expect(placeOf("row 500")?.top).toBe(0);
  expect(shown().length).toBeLessThan(100);
});

test("a jump ends a running fling", async () => {
  const { scroll } = await showList(() => (
    <ListRows items={numbers(0, 1000)} keyOf={self} itemExtent={50} itemBuilder={text} />
  ));
  await drag([200, 700], [200, 300], { duration: 60 });
  await expect.poll(() => scroll.offset).toBeGreaterThan(300);
  scroll.jumpTo(20_000);
  // Time enough for a fling that was still running to move the list off the exact offset checked
  // next.
  await wait(300);
  expect(scroll.offset).toBe(20_000);
  await drag([200, 500], [200, 400], { rest: 100 });
  await expect.poll(() => scroll.offset).toBeGreaterThan(20_000);
});

test("a glide shows the end of its way, and a finger stops it", async () => {
  const { scroll, placeOf } = await showList(() => (
    <ListRows items={numbers(0, 1000)} keyOf={self} itemExtent={50} itemBuilder={text} />
  ));
  const pass = holdFrames();
  scroll.glideTo(20_000, { duration: 100 });
  await pass(50);
  // Half the time is over, yet the offset already lies within one view height of the goal: the way
  // there is not travelled row by row.
  expect(scroll.offset).toBeGreaterThan(20_000 - viewHeight);
  expect(scroll.offset).toBeLessThan(20_000);
  await pass(100);
  expect(placeOf("row 400")?.top).toBe(0);

  scroll.glideTo(0, { duration: 1000 });
  await pass(500);
  await tapAt([200, 400]);
  const { offset } = scroll;
  // The glide would have ended at 0 within this time, so an unchanged offset shows that the tap
  // stopped it.
  await pass(500);
  expect(scroll.offset).toBe(offset);
});

test("rows of unknown height come in above the view without moving what is seen", async () => {
  const { scroll, placeOf, settle } = await showList(() => (
    <ListRows items={numbers(0, 500)} keyOf={self} itemBuilder={mixed} />
  ));
  scroll.jumpTo(16_000);
  await settle();
  // The element at this point holds the row's whole text, which is what `placeOf` compares.
  const seen = document.elementFromPoint(200, 400)?.textContent ?? "";
  // Should no row be found, NaN makes the first comparison in the loop fail.
  let top = placeOf(seen)?.top ?? NaN;
  for (let step = 0; step < 40; step++) {
    document.querySelector(".scroll-view")?.scrollBy(0, -10);
    await nextFrame();
    await nextFrame();
    // `top` is summed up from the first place and not read again, so small errors cannot add up
    // unnoticed over the 40 steps.
    expect(placeOf(seen)?.top).toBe((top += 10));
  }
});

test.for([{ fromEnd: false }, { fromEnd: true }])(
  "what is read stays in view, unbuilt, when rows come in before and after it: %o",
  async (options) => {
    const listKey = new ViewKey<ListRows<number>>();
    let items = numbers(0, 1000);
    const built: number[] = [];
    // Made once, outside the content function: with a new function at each build every row would
    // be built again, and `built` would prove nothing.
    const itemBuilder = (row: number) => {
      built.push(row);
      return mixed(row);
    };
    const { list, scroll, seen, placeOf, settle } = await showList(
      () => <ListRows viewKey={listKey} {...{ items, itemBuilder }} keyOf={self} />,
      options,
    );
    listKey.state?.showRow(500);
    await settle();
    // A list from the end begins at the lower edge, so there the row's bottom is what has to meet
    // the view.
    const edge = options.fromEnd ? { bottom: viewHeight } : { top: 0 };
    expect(placeOf("row 500")).toMatchObject(edge);

    const before = seen();
    // Cuts off "row " to get back the number that `itemBuilder` records.
    const inView = before.map(([name]) => Number(name?.slice(4)));
    // First 20 rows come in before, then 20 after, then 40 go at either end. Row 500 and its
    // neighbours are in all three.
    for (const changed of [numbers(-20, 1000), numbers(-20, 1020), numbers(20, 980)]) {
      built.length = 0;
      list.setState(() => (items = changed));
      // One frame only: the rows may not stand elsewhere even for a moment.
      await nextFrame();
      expect(seen()).toEqual(before);
      // Rows outside the view may be built here, those in view may not.
      expect(built.filter((row) => inView.includes(row))).toEqual([]);
    }

    // Who is at the start sees what is new there.
    scroll.jumpTo(0);
    await settle();
    list.setState(() => (items = numbers(0, 1000)));
    await nextFrame();
    expect(seen().map(([name]) => name)).toContain(options.fromEnd ? "row 999" : "row 0");
    expect(scroll.offset).toBe(0);
  },
);

test("a changed item builds its own row; one that moves to the top leaves the others", async () => {
  let items = numbers(0, 500).map((id) => ({ id, unread: 0 }));
  const built: string[] = [];
  const itemBuilder = ({ id, unread }: { id: number; unread: number }) => {
    built.push(`${id}: ${unread}`);
    return `${id}: ${unread}`;
  };
  const { list, scroll, seen, settle, shown } = await showList(() => (
    <ListRows items={items} keyOf={({ id }) => id} itemExtent={72} itemBuilder={itemBuilder} />
  ));
  // Row 100 begins at 7200, so its upper 10 pixels are out of sight. Here the full margin gives 75
  // rows and the step before it 61; waiting for more than 70 means that no later widening adds to
  // `built`.
  scroll.jumpTo(72 * 100 + 10);
  // While a page opens, more rows are built by and by.
  await expect.poll(() => shown().length).toBeGreaterThan(70);
  await settle();
  built.length = 0;
  // The other items stay the same objects, and by that their rows are known to be unchanged.
  list.setState(
    () => (items = items.map((item) => (item.id === 103 ? { id: 103, unread: 1 } : item))),
  );
  await settle();
  expect(built).toEqual(["103: 1"]);

  // Leaves out row 100, which is about to move to the top. Row 101 keeps its index, so its offset
  // stays 7272 and the view must not follow row 100 upwards.
  const rest = seen().slice(1);
  list.setState(() => (items = [{ id: 100, unread: 1 }, ...items.filter(({ id }) => id !== 100)]));
  await settle();
  expect(seen()).toEqual(expect.arrayContaining(rest));
});

test.for([{ fromEnd: false }, { fromEnd: true }])(
  "a row is shown where the list begins, also one that has only just come: %o",
  async (options) => {
    const listKey = new ViewKey<ListRows<number>>();
    let items = numbers(0, 3000);
    const { list, placeOf, settle } = await showList(
      () => <ListRows viewKey={listKey} items={items} keyOf={self} itemBuilder={mixed} />,
      options,
    );
    const edge = options.fromEnd ? { bottom: viewHeight } : { top: 0 };
    // Far jumps in both directions, landing among rows whose heights are still guessed when the
    // jump begins.
    for (const row of [1500, 20, 2900, 300]) {
      listKey.state?.showRow(row);
      await settle();
      expect(placeOf(text(row))).toMatchObject(edge);
    }
    // The last of them cannot go further than the list.
    const [last, farEdge] = options.fromEnd ? [-1, { top: 0 }] : [3000, { bottom: viewHeight }];
    // The row is asked for before the list has been built with it, so its key has to be remembered
    // until then.
    list.setState(() => (items = numbers(-1, 3001)));
    listKey.state?.showRow(last);
    await settle();
    expect(placeOf(text(last))).toMatchObject(farEdge);
  },
);

test("a short list from the end stands at the top, and begins at its end once it is long", async () => {
  let items = numbers(0, 2);
  const { list, placeOf, settle } = await showList(
    () => <ListRows items={items} keyOf={self} itemBuilder={mixed} />,
    { fromEnd: true },
  );
  // Rows 0 and 1 are 30 and 67 high, 97 together, far less than the view.
  expect(placeOf("row 0")?.top).toBe(0);
  list.setState(() => (items = numbers(0, 3)));
  await nextFrame();
  expect(placeOf("row 0")?.top).toBe(0);
  expect(placeOf("row 2")?.top).toBe(placeOf("row 1")?.bottom);
  list.setState(() => (items = numbers(0, 100)));
  await settle();
  expect(placeOf("row 99")?.bottom).toBe(viewHeight);
});

test("a picture that comes above the view does not move what is seen", async () => {
  const { scroll, placeOf, settle } = await showList(() => (
    <ListRows items={numbers(0, 500)} keyOf={self} itemBuilder={mixed} />
  ));
  scroll.jumpTo(5000);
  await settle();
  const seen = document.elementFromPoint(200, 400)?.textContent ?? "";
  const place = placeOf(seen);
  // The last match in document order is the built row nearest above the view.
  const above = [...document.querySelectorAll<HTMLElement>(".list-row > div")].findLast(
    (row) => row.getBoundingClientRect().bottom < 0,
  );
  // Set on the element itself, past any build, so the list can learn of it only by observing the
  // size.
  if (above) above.style.height = "500px";
  // The frame that shows it ends before the next one begins.
  await new Promise(requestAnimationFrame);
  // Fails too when no row above was found.
  expect(above?.offsetHeight).toBe(500);
  expect(placeOf(seen)).toEqual(place);
});

test("a row keeps its state when others come before it", async () => {
  let nextId = 0;
  class Row extends State<{ name: string }> {
    /**
     * Taken when the view is created: a row that was thrown away and made anew would show another
     * number.
     */
    private readonly id = nextId++;
    protected build(): ReactNode {
      return `${this.props.name}${this.id}`;
    }
  }
  let names = ["a", "b"];
  const { list, shown, settle } = await showList(() => (
    <ListRows items={names} keyOf={(name) => name} itemBuilder={(name) => <Row name={name} />} />
  ));
  const before = shown();
  list.setState(() => (names = ["new", ...names]));
  await settle();
  expect(shown().slice(1)).toEqual(before);
});

test("the end can be reached", async () => {
  const { scroll } = await showList(() => (
    <ListRows items={numbers(0, 500)} keyOf={self} itemBuilder={mixed} />
  ));
  scroll.jumpTo(scroll.maxOffset - 2000);
  // The end moves away on approach, as measured heights, about 130 on average, replace the guessed
  // 80. Hence `maxOffset` is read at each step, and 100 steps of 90 leave room beyond the first
  // 2000.
  for (let step = 0; step < 100 && scroll.offset < scroll.maxOffset; step++) {
    document.querySelector(".scroll-view")?.scrollBy(0, 90);
    await nextFrame();
  }
  expect(scroll.offset).toBe(scroll.maxOffset);
});

test("rows that another part of the list no longer pushes out of sight appear", async () => {
  let count = 1000;
  const { list, shown, settle } = await showList(() => [
    <ListRows key={1} items={numbers(0, count)} keyOf={self} itemExtent={50} itemBuilder={text} />,
    <ListRows key={2} items={numbers(5000, 5020)} keyOf={self} itemBuilder={text} />,
  ]);
  // The first list is 50,000 pixels high, which puts the second far beyond the margin.
  expect(shown()).not.toContain("row 5000");
  list.setState(() => (count = 2));
  await settle();
  expect(shown()).toEqual(expect.arrayContaining(["row 1", "row 5000", "row 5019"]));
});

test("the end of the list is told once, and again when the list has grown", async () => {
  let count = 40;
  const { list, scroll, settle } = await showList(() => (
    <ListRows items={numbers(0, count)} keyOf={self} itemExtent={50} itemBuilder={text} />
  ));
  expect(list.ends).toBe(0);
  scroll.jumpTo(scroll.maxOffset);
  await settle();
  expect(list.ends).toBe(1);
  list.setState(() => (count = 80));
  await settle();
  // Growing moves the end from offset 1156 to 3156, away from the view, so nothing is told until
  // the list is scrolled there.
  expect(list.ends).toBe(1);
  scroll.jumpTo(scroll.maxOffset);
  await settle();
  expect(list.ends).toBe(2);
});
