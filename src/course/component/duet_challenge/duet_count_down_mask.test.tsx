import { beforeAll, beforeEach, expect, test } from "vitest";
import { DuetCountDownMask } from "@/course/component/duet_challenge/duet_count_down_mask";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../../demo/phone/phone";

let phone: Phone;
beforeAll(async () => {
  phone = await startPhone({ frame: false });
});
beforeEach(() => {
  phone.calls.length = 0;
});

const soundCount = () =>
  phone.calls.filter(({ args }) => JSON.stringify(args ?? null).includes("hero_count_down.mp3"))
    .length;

test.for([true, false])(
  "the mask shows 3, 2 and 1 with a sound each, then nothing (moving: %s)",
  async (useAnim) => {
    const key = new ViewKey<DuetCountDownMask>();
    const { screen } = await showApp(<DuetCountDownMask viewKey={key} useAnim={useAnim} />);
    const shown = [screen.textContent];
    const observer = new MutationObserver(() => shown.push(screen.textContent));
    observer.observe(screen, { childList: true, characterData: true, subtree: true });
    const start = performance.now();
    await key.state?.startCountDown();
    expect(performance.now() - start).toBeGreaterThan(2900);
    await expect.poll(() => shown).toEqual(["", "3", "2", "1", ""]);
    observer.disconnect();
    expect(soundCount()).toBe(3);
  },
);

test("the count ends without another sound when the mask goes", async () => {
  const key = new ViewKey<DuetCountDownMask>();
  const app = await showApp(<DuetCountDownMask viewKey={key} />);
  const count = key.state?.startCountDown();
  await expect.poll(soundCount).toBe(2);
  app.close();
  await count;
  expect(soundCount()).toBe(2);
});
