import { expect, test } from "vitest";
import { Live } from "@/toolkit/live";
import { Pager } from "@/toolkit/pager";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { SwipeRow } from "@/toolkit/swipe_row";
import { Tap } from "@/toolkit/tap";
import { showApp } from "@/toolkit/testing";
import { drag, swipeWhileBusy, tapAt } from "@/toolkit/testing_touch";

/** Rows of 100 px in a list in a pager. */
async function showRows() {
  const log: string[] = [];
  const pager = new ViewKey<Pager>();
  const open = new Live<SwipeRow | undefined>(undefined);
  const rows = ["0", "1", "2"].map((name) => (
    <SwipeRow
      key={name}
      open={open}
      width={80}
      actions={<Tap height="100%" color={0xffff6363} onTap={() => log.push(`delete ${name}`)} />}
    >
      <Tap height={100} color={0xffffffff} onTap={() => log.push(`open ${name}`)}>
        {name}
      </Tap>
    </SwipeRow>
  ));
  const { screen } = await showApp(
    <Pager viewKey={pager} itemBuilder={() => <ScrollView height="100%">{rows}</ScrollView>} />,
  );
  const lefts = () =>
    [...screen.querySelectorAll(".tap")]
      .filter(({ textContent }) => textContent)
      .map((row) => row.getBoundingClientRect().left);
  return { log, lefts, pager };
}

test("one row at a time can be swiped open, and the next swipe turns the page", async () => {
  const { lefts, pager } = await showRows();
  await drag([300, 50], [240, 50]);
  await expect.poll(lefts).toEqual([-80, 0, 0]);
  await swipeWhileBusy([300, 150], [240, 150]);
  await expect.poll(lefts).toEqual([0, -80, 0]);
  expect(pager.state?.page).toBe(0);
  await drag([300, 150], [200, 150]);
  await expect.poll(() => pager.state?.page).toBe(1);
});

test("an open row is closed by a tap, which only its actions answer", async () => {
  const { log, lefts } = await showRows();
  for (const [x, answer] of [
    [100, []],
    [350, ["delete 0"]],
  ] as const) {
    await drag([300, 50], [240, 50]);
    await expect.poll(lefts).toEqual([-80, 0, 0]);
    await tapAt([x, 50]);
    await expect.poll(lefts).toEqual([0, 0, 0]);
    expect(log).toEqual(answer);
  }
  await tapAt([100, 50]);
  await expect.poll(() => log).toEqual(["delete 0", "open 0"]);
});
