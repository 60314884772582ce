import type { ReactNode } from "react";
import { expect, test } from "vitest";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { State, ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";
import { drag, sleep } from "@/toolkit/testing_touch";

class List extends State<{ children: () => ReactNode }> {
  readonly scroll = new ViewKey<ScrollView>();
  ends = 0;

  protected build(): ReactNode {
    return (
      <ScrollView viewKey={this.scroll} height="100%" onReachEnd={() => this.ends++}>
        {this.props.children()}
      </ScrollView>
    );
  }
}

async function showList(children: () => ReactNode) {
  const key = new ViewKey<List>();
  const { screen } = await showApp(<List viewKey={key}>{children}</List>);
  const list = key.state;
  const scroll = list?.scroll.state;
  if (!list || !scroll) throw new Error("There is no list");
  const shown = () => [...screen.querySelectorAll(".list-row")].map((row) => row.textContent);
  const topOf = (text: string) => {
    const row = [...screen.querySelectorAll(".list-row")].find((each) => each.textContent === text);
    return Math.round(row?.getBoundingClientRect().top ?? NaN);
  };
  const settle = async () => {
    for (let frame = 0; frame < 6; frame++) await nextFrame();
  };
  await settle();
  return { list, scroll, shown, topOf, settle };
}

test("only rows near the view are built", async () => {
  const { scroll, shown, topOf, settle } = await showList(() => (
    <ListRows count={1000} itemExtent={50} itemBuilder={(row) => `row ${row}`} />
  ));
  expect(shown()).toContain("row 0");
  expect(shown().length).toBeLessThan(60);
  expect(scroll.maxOffset).toBe(50_000 - 844);
  scroll.jumpTo(25_000);
  await settle();
  expect(topOf("row 500")).toBe(0);
  expect(shown().length).toBeLessThan(90);
});

test("a jump ends a running fling", async () => {
  const { scroll } = await showList(() => (
    <ListRows count={1000} itemExtent={50} itemBuilder={(row) => row} />
  ));
  await drag([200, 700], [200, 300], { duration: 60 });
  await sleep(50);
  expect(scroll.offset).toBeGreaterThan(0);
  scroll.jumpTo(20_000);
  await sleep(300);
  expect(scroll.offset).toBe(20_000);
  await drag([200, 500], [200, 400], { rest: 100 });
  expect(scroll.offset).toBeGreaterThan(20_000);
});

test("rows of unknown height come in above the view without moving what is seen", async () => {
  const heightOf = (row: number) => 30 + ((row * 37) % 200);
  const { scroll, topOf, settle } = await showList(() => (
    <ListRows
      count={500}
      itemBuilder={(row) => <div style={{ height: heightOf(row) }}>{`row ${row}`}</div>}
    />
  ));
  scroll.jumpTo(16_000);
  await settle();
  const seen = document.elementFromPoint(200, 400)?.textContent ?? "";
  let top = topOf(seen);
  for (let step = 0; step < 40; step++) {
    const element = document.querySelector(".scroll-view");
    element?.scrollBy(0, -10);
    await nextFrame();
    await nextFrame();
    expect(topOf(seen)).toBe((top += 10));
  }
});

test("a row keeps its state by the key of its view when others come before it", async () => {
  let nextId = 0;
  class Row extends State<{ name: string }> {
    private readonly id = nextId++;
    protected build(): ReactNode {
      return `${this.props.name}${this.id}`;
    }
  }
  const names = ["a", "b"];
  const { list, shown, settle } = await showList(() => (
    <ListRows
      count={names.length}
      itemBuilder={(row) => <Row key={names[row]} name={names[row] ?? ""} />}
    />
  ));
  const before = shown();
  list.setState(() => names.unshift("new"));
  await settle();
  expect(shown().slice(1)).toEqual(before);
});

test("rows that another part of the list no longer pushes out of sight appear", async () => {
  let count = 1000;
  const { list, shown, settle } = await showList(() => [
    <ListRows key={1} count={count} itemExtent={50} itemBuilder={(row) => `first ${row}`} />,
    <ListRows key={2} count={20} itemExtent={50} itemBuilder={(row) => `second ${row}`} />,
  ]);
  expect(shown()).not.toContain("second 0");
  list.setState(() => (count = 2));
  await settle();
  expect(shown()).toEqual(expect.arrayContaining(["first 1", "second 0", "second 19"]));
});

test("the end of the list is told once, and again when the list has grown", async () => {
  let count = 40;
  const { list, scroll, settle } = await showList(() => (
    <ListRows count={count} itemExtent={50} itemBuilder={(row) => row} />
  ));
  expect(list.ends).toBe(0);
  scroll.jumpTo(scroll.maxOffset);
  await settle();
  expect(list.ends).toBe(1);
  list.setState(() => (count = 80));
  await settle();
  expect(list.ends).toBe(1);
  scroll.jumpTo(scroll.maxOffset);
  await settle();
  expect(list.ends).toBe(2);
});
