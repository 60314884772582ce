import { expect, test } from "vitest";
import { SectionListView } from "@/common/component/section_list_view";
import type { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";

const counts = [2, 0, 100, 1];
const sections = {
  numberOfSections: counts.length,
  numberOfRowsInSection: (section: number) => counts[section] ?? 0,
  headerBuilder: (section: number) => <div style={{ height: 30 }}>{`[${section}]`}</div>,
  itemBuilder: (section: number, row: number) => `${section}-${row} `,
  itemExtent: 50,
};

test("sections without rows are left out unless they are asked for", async () => {
  const { screen } = await showApp(<SectionListView {...sections} />);
  expect(screen.textContent).toMatch(/^\[0\]0-0 0-1 \[2\]2-0 /);
  const all = await showApp(<SectionListView {...sections} ignoreEmptySection={false} />);
  expect(all.screen.textContent).toMatch(/^\[0\]0-0 0-1 \[1\]\[2\]2-0 /);
});

test("the header of a section stays at the top until the next one pushes it out", async () => {
  const key = new ViewKey<ScrollView>();
  await showApp(<SectionListView {...sections} scrollController={key} />);
  const topText = () => document.elementFromPoint(10, 5)?.textContent;
  key.state?.jumpTo(1000);
  await expect.poll(topText).toBe("[2]");
  key.state?.jumpTo(120);
  await expect.poll(topText).toBe("[0]");
});

test("the footer asks for more rows, but not while they are being loaded", async () => {
  let asked = 0;
  const footer = { hasMore: true, loadMore: () => asked++ };
  const tapFooter = (screen: HTMLElement) =>
    [...screen.querySelectorAll<HTMLElement>('[role="button"]')].at(-1)?.click();
  const idle = await showApp(<SectionListView {...sections} {...footer} />);
  expect(idle.screen.textContent).toMatch(/点击加载更多$/);
  tapFooter(idle.screen);
  expect(asked).toBe(1);
  const loading = await showApp(<SectionListView {...sections} {...footer} isLoadingMore />);
  tapFooter(loading.screen);
  expect(asked).toBe(1);
});
