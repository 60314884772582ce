import { expect, test } from "vitest";
import { DuetRecordEffect } from "@/course/component/duet_challenge/duet_record_effect";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";

test("the ring tells the time that is left down to 0, and then the bars stand still", async () => {
  const told: number[] = [];
  const { screen } = await showApp(
    <DuetRecordEffect duration={300} progressCallback={(remaining) => told.push(remaining)} />,
  );
  await expect.poll(() => told.at(-1)).toBe(0);
  expect(told[0]).toBe(1);
  expect(told).toEqual([...told].sort((a, b) => b - a));
  const stopped = screen.innerHTML;
  await wait(100);
  expect(screen.innerHTML).toBe(stopped);
});

test("a paused ring keeps its length and says nothing more", async () => {
  const key = new ViewKey<DuetRecordEffect>();
  const told: number[] = [];
  const { screen } = await showApp(
    <DuetRecordEffect
      viewKey={key}
      duration={5000}
      progressCallback={(remaining) => told.push(remaining)}
    />,
  );
  await expect.poll(() => told.length).toBeGreaterThan(3);
  key.state?.pause();
  const count = told.length;
  const paused = screen.innerHTML;
  await wait(100);
  expect(told).toHaveLength(count);
  expect(screen.innerHTML).toBe(paused);
});
