/*
 * Moves pagers by simulated drags and by their own methods, and checks which pages are built,
 * where the pager comes to rest and what it reports. In `showPager` each page enters its index in
 * a set when it is built and takes it out when disposed, so the set tells what is mounted at the
 * moment. The last two tests set up pagers of their own, for nesting and for the order of events.
 */
import type { ReactNode } from "react";
import { expect, test } from "vitest";
import { Pager } from "@/toolkit/pager";
import { State, ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { drag, lift } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";

interface Options {
  itemCount?: number;
  locked?: boolean;
  keep?: number;
  keepsBuilt?: boolean;
}

async function showPager(options: Options = {}) {
  const built = new Set<number>();
  const changes: number[] = [];
  class Page extends State<{ index: number }> {
    protected override initState(): void {
      built.add(this.props.index);
    }
    protected override dispose(): void {
      built.delete(this.props.index);
    }
    protected build(): ReactNode {
      return this.props.index;
    }
  }
  const key = new ViewKey<Pager>();
  await showApp(
    <Pager
      {...options}
      viewKey={key}
      itemBuilder={(index) => <Page index={index} />}
      onPageChanged={(index) => changes.push(index)}
    />,
  );
  const pager = key.state;
  if (!pager) throw new Error("There is no pager");
  // `built` is a function so that it can be polled. It sorts by number, as the order of building
  // does not matter here.
  return { pager, changes, built: () => [...built].sort((a, b) => a - b) };
}

/**
 * Its speed turns the page: the same 100 pixels with a rest before the release lead back, as a
 * test below shows.
 */
const swipeOn = () => drag([300, 400], [200, 400], { duration: 60 });

test("only pages in sight are built, and the neighbours that are kept", async () => {
  const { pager, built } = await showPager({ itemCount: 5 });
  expect(built()).toEqual([0]);
  await drag([300, 400], [200, 400], { hold: true });
  await expect.poll(built).toEqual([0, 1]);
  await lift();
  pager.jumpToPage(3);
  await expect.poll(built).toEqual([3]);

  const kept = await showPager({ keep: 1 });
  // Without an `itemCount` the pages also run below zero.
  expect(kept.built()).toEqual([-1, 0, 1]);
});

test("pages that have been seen stay where that is wanted", async () => {
  const { pager, built } = await showPager({ itemCount: 7, keep: 1, keepsBuilt: true });
  pager.jumpToPage(4);
  // 0 and 1 come from the start, 3 to 5 from the jump. Page 2 was passed over and never built.
  await expect.poll(built).toEqual([0, 1, 3, 4, 5]);
  pager.jumpToPage(0);
  // A poll would pass at once, as nothing is to change. The wait gives pages time to be dropped by
  // mistake.
  await wait(50);
  expect(built()).toEqual([0, 1, 3, 4, 5]);
});

test("each of several quick swipes turns one page", async () => {
  const { pager, changes } = await showPager({ itemCount: 4 });
  for (let count = 0; count < 3; count++) await swipeOn();
  await expect.poll(() => pager.page).toBe(3);
  expect(changes).toEqual([1, 2, 3]);
  // Page 3 is the last of four, so this swipe has nowhere to go.
  await swipeOn();
  await wait(300);
  expect(pager.page).toBe(3);
});

test("a slow release returns to the nearest page", async () => {
  const { pager } = await showPager();
  await drag([300, 400], [200, 400], { rest: 200 });
  await expect.poll(() => pager.page).toBe(0);
  await drag([350, 400], [100, 400], { rest: 200 });
  await expect.poll(() => pager.page).toBe(1);
});

test("a locked pager obeys only the code", async () => {
  const { pager } = await showPager({ locked: true });
  await swipeOn();
  expect(pager.page).toBe(0);
  await pager.animateToPage(2, { duration: 100 });
  expect(pager.page).toBe(2);
});

test("the inner of two pagers takes the finger until it is bound for its end", async () => {
  const inner = new ViewKey<Pager>();
  const outer = new ViewKey<Pager>();
  const buildInner = () => <Pager viewKey={inner} itemCount={2} itemBuilder={(index) => index} />;
  await showApp(<Pager viewKey={outer} keep={1} itemBuilder={buildInner} />);
  await swipeOn();
  expect(outer.state?.page).toBe(0);
  // The inner pager now stands on its last page, so the same swipe moves the outer one.
  await swipeOn();
  await expect.poll(() => outer.state?.page).toBe(1);
});

test("the page that a release is bound for is in front, and neighbours wait for the rest", async () => {
  const log: string[] = [];
  class Film extends State<{ name: string }> {
    protected override initState(): void {
      log.push(`build ${this.props.name}`);
    }
    protected override frontChanged(isFront: boolean): void {
      log.push(`${isFront ? "start" : "rest"} ${this.props.name}`);
    }
    protected build(): ReactNode {
      return this.props.name;
    }
  }
  let names = ["a", "b", "c", "d"];
  class Feed extends State {
    protected build(): ReactNode {
      return (
        <Pager
          itemCount={names.length}
          keep={1}
          keyOf={(index) => names[index] ?? ""}
          itemBuilder={(index) => <Film name={names[index] ?? ""} />}
          onRest={(index) => log.push(`at ${names[index]}`)}
        />
      );
    }
  }
  const key = new ViewKey<Feed>();
  await showApp(<Feed viewKey={key} />);
  // `splice` empties the log, so each check sees only what is new. Being in front from the
  // beginning is not reported.
  expect(log.splice(0)).toEqual(["build a", "build b"]);

  await drag([350, 400], [100, 400], { hold: true });
  expect(log.splice(0)).toEqual([]);
  await lift();
  // `b` is in front as soon as the finger lifts, but `c` is built only after the pager has come to
  // rest.
  await expect.poll(() => log).toEqual(["rest a", "start b", "at b", "build c"]);
  log.length = 0;

  // The pager keeps its place, and each film what it is.
  key.state?.setState(() => (names = ["new", ...names]));
  // Index 1 now holds `a`, which moves to the front without being built again, because `keyOf`
  // ties each film to its name.
  await expect.poll(() => log).toEqual(["build new", "start a", "rest b"]);
});
