/*
 * Drags a list so that it is flung on, and checks that the first tap only halts it while the next
 * one reaches the content.
 */
import { expect, test } from "vitest";
import { ScrollView } from "@/toolkit/scroll_view";
import { Tap } from "@/toolkit/tap";
import { showApp } from "@/toolkit/testing";
import { drag, tapAt } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { TouchScrollView } from "@/toolkit/touch_scroll_view";

test("a tap stops the flung list and does nothing else", async () => {
  let taps = 0;
  const { screen } = await showApp(
    // It goes on for seconds: a busy machine may be late with the tap.
    <TouchScrollView friction={0.002}>
      <ScrollView height="100%">
        <Tap height={30_000} onTap={() => taps++} />
      </ScrollView>
    </TouchScrollView>,
  );
  const offset = () => screen.querySelector(".scroll-view")?.scrollTop ?? 0;
  await drag([200, 600], [200, 400], { duration: 60 });
  // The finger moves by only 200, so an offset above 300 shows that the fling itself is under way
  // before the tap comes.
  await expect.poll(offset).toBeGreaterThan(300);
  await tapAt([200, 400]);
  const stopped = offset();
  await wait(150);
  expect([offset(), taps]).toEqual([stopped, 0]);
  await tapAt([200, 400]);
  expect(taps).toBe(1);
});
