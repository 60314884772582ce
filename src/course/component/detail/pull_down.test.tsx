/*
 * Drags a real list with a simulated touch and compares how far it has moved with the height of
 * the coloured band.
 */
import { expect, test } from "vitest";
import { PullDown } from "@/course/component/detail/pull_down";
import { Box } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { showApp } from "@/toolkit/testing";
import { drag, lift } from "@/toolkit/testing_touch";

test("a list that is pulled past its top shows a band as high as the pull, and comes back", async () => {
  const { screen } = await showApp(
    <PullDown color={0xfffde234}>
      <ScrollView height="100%">
        <Box height={2000}>top</Box>
      </ScrollView>
    </PullDown>,
  );
  const list = screen.querySelector(".scroll-view");
  const top = () => list?.getBoundingClientRect().top ?? 0;
  // The band is found as an empty element with an inline height in pixels. The tall box in the
  // list has such a height too, but its text keeps it from matching.
  const band = () => screen.querySelector<HTMLElement>("[style*=height][style*=px]:empty");
  const start = top();
  await drag([200, 200], [200, 300], { hold: true });
  // The drag is 100 long and moves the list by half at most, so 30 leaves room for what the
  // recogniser uses up.
  await expect.poll(() => top() - start).toBeGreaterThan(30);
  expect(band()?.offsetHeight).toBeCloseTo(top() - start, 0);
  await lift();
  await expect.poll(top).toBe(start);
});
