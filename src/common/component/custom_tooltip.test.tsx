import { beforeAll, expect, test } from "vitest";
import { CustomTooltip } from "@/common/component/custom_tooltip";
import { showApp } from "@/toolkit/testing";
import { drag, tapAt } from "@/toolkit/testing_touch";
import type { Phone } from "../../../demo/phone/phone";
import { startPhone } from "../../../demo/phone/phone";

let phone: Phone;

beforeAll(async () => {
  phone = await startPhone({ frame: false });
});

async function showTooltip() {
  const taps: string[] = [];
  const { overlay } = await showApp(
    <div style={{ padding: "400px 0 0 20px" }}>
      <CustomTooltip message="复制" preferBelow={false} onTap={() => taps.push("copy")}>
        <div style={{ width: 300, height: 60 }} />
      </CustomTooltip>
    </div>,
  );
  const press = () => drag([100, 420], [100, 420], { press: 600, duration: 1 });
  const haptics = () => phone.calls.filter(({ method }) => method === "haptic").length;
  return { taps, press, haptics, isShown: () => overlay.shown.length > 0 };
}

test("a long press shows the bubble once, and a tap on it counts", async () => {
  const { taps, press, haptics, isShown } = await showTooltip();
  const before = haptics();
  await press();
  expect(isShown()).toBe(true);
  expect(haptics()).toBe(before + 1);
  // Its lower edge is 24 above the middle of the text, and it is 32 high. The finger is slow.
  const bubble = [205, 430 - 24 - 16] as const;
  await drag(bubble, bubble, { press: 300, duration: 1 });
  await expect.poll(() => taps).toEqual(["copy"]);
  await expect.poll(isShown).toBe(false);
});

test("the bubble goes by itself, or at the next touch", async () => {
  const { press, isShown, taps } = await showTooltip();
  await press();
  expect(isShown()).toBe(true);
  const shown = performance.now();
  await expect.poll(isShown).toBe(false);
  expect(performance.now() - shown).toBeGreaterThan(1300);
  await press();
  const touched = performance.now();
  await tapAt([200, 700]);
  await expect.poll(isShown).toBe(false);
  expect(performance.now() - touched).toBeLessThan(1400);
  expect(taps).toEqual([]);
});
