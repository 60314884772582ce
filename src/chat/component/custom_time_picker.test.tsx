/*
 * Drives the birthday picker from an opened popup to the value its route is closed with. The cases
 * go through `open`, which pushes the picker and returns helpers that read the wheels, turn them
 * and tap a button. `tap` hands back the promise of the push, so awaiting it gives the chosen
 * date, or undefined. A tap closes the popup, so a case that wants a second answer opens a second
 * picker.
 */
import { beforeAll, expect, test } from "vitest";
import { userEvent } from "vitest/browser";
import { CustomTimePicker } from "@/chat/component/custom_time_picker";
import { buttonOf } from "@/main/testing_home";
import { PopupRoute } from "@/toolkit/route";
import { showApp } from "@/toolkit/testing";
import { drag } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

beforeAll(() => startPhone({ frame: false }));

const now = new Date();
/**
 * Midnight without a time of day, so that it equals the bound the picker itself builds from year,
 * month and day.
 */
const today = new Date(now.getFullYear(), now.getMonth(), now.getDate());

async function open(initialDateTime?: Date) {
  const { navigator, screen } = await showApp("home");
  const builder = () => <CustomTimePicker initialDateTime={initialDateTime} />;
  const chosen = navigator.push(new PopupRoute<Date>({ builder }));
  // The helpers below use `!` on what they find, so the popup must be rendered before they run.
  await expect.poll(() => screen.textContent).toContain("确认");
  const wheel = (name: string) => screen.querySelector<HTMLElement>(`[aria-label="${name}"]`)!;
  return {
    shown: () => ["年", "月", "日"].map((name) => wheel(name).ariaValueText).join(""),
    turn: async (name: string, key: "ArrowUp" | "ArrowDown") => {
      // The key goes to the focused element, so the focus has to come first.
      wheel(name).focus();
      await userEvent.keyboard(`{${key}}`);
    },
    rectOf: (name: string) => wheel(name).getBoundingClientRect(),
    tap: (text: string) => {
      buttonOf(screen, text).click();
      return chosen;
    },
  };
}

test("without a birthday it begins in 1998, and only 确认 answers", async () => {
  const first = await open();
  expect(first.shown()).toBe("1998年8月8日");
  expect(await first.tap("确认")).toEqual(new Date(1998, 7, 8));
  expect(await (await open()).tap("取消")).toBeUndefined();
});

test("a day that the chosen month lacks becomes the month's last", async () => {
  const early = await open(new Date(2001, 0, 31));
  await early.turn("月", "ArrowDown");
  // The short interval catches the month as soon as it changes, when the day wheel may still show
  // 31. The answer must be 28 February even then, so only the month is compared.
  await expect.poll(early.shown, { interval: 5 }).toContain("2月");
  expect(await early.tap("确认")).toEqual(new Date(2001, 1, 28));

  const { shown, turn, tap } = await open(new Date(2001, 0, 31));
  await turn("月", "ArrowDown");
  await expect.poll(shown).toBe("2001年2月28日");
  expect(await tap("确认")).toEqual(new Date(2001, 1, 28));
});

const oldest = new Date(today.getFullYear() - 120, today.getMonth(), today.getDate());
test.each([
  ["in the future", today, "ArrowDown"],
  ["of more than 120 years ago", oldest, "ArrowUp"],
] as const)("a birthday %s is never answered, and the year turns back", async (_, bound, key) => {
  const early = await open(bound);
  const textOfBound = early.shown();
  await early.turn("年", key);
  // Confirming while the year is still out of range answers undefined; once it has turned back,
  // the answer is the bound.
  await expect.poll(early.shown, { interval: 5 }).not.toBe(textOfBound);
  // On a busy machine it is already on its way back.
  expect([undefined, bound]).toContainEqual(await early.tap("确认"));

  const late = await open(bound);
  await late.turn("年", key);
  // The change has to be seen first. Without this step the next poll would pass at once, on the
  // text from before the turn.
  await expect.poll(late.shown, { interval: 5 }).not.toBe(textOfBound);
  await expect.poll(late.shown).toBe(textOfBound);
  expect(await late.tap("确认")).toEqual(bound);
});

test("a finger turns a wheel row by row", async () => {
  const { shown, rectOf, tap } = await open();
  // The sheet has to be in its place.
  await wait(400);
  const { left, top, width } = rectOf("年");
  const x = left + width / 2;
  // The finger moves 170 - 58 = 112 px up, three and a half rows of 32 px, and the year settles
  // three rows on, from 1998 to 2001.
  await drag([x, top + 170], [x, top + 58], { rest: 150 });
  await expect.poll(shown).toBe("2001年8月8日");
  expect(await tap("确认")).toEqual(new Date(2001, 7, 8));
});
