/*
 * Pins down how colour numbers become CSS text and take another opacity.
 */
import { expect, test } from "vitest";
import { css, withOpacity } from "@/toolkit/color";

test("a colour becomes CSS with its opacity last", () => {
  expect(css(0xfffde234)).toBe("#fde234ff");
  expect(css(0x99000001)).toBe("#00000199");
});

test("a colour without opacity bits is transparent", () => {
  // Padded to eight digits this is 00202020, so the opacity reads as 00.
  expect(css(0x202020)).toBe("#20202000");
});

test("an opacity replaces the one that the colour had", () => {
  // 0.5 * 255 = 127.5 rounds to 128, which is 0x80.
  expect(withOpacity(0xff2d4ef5, 0.5)).toBe(0x802d4ef5);
  expect(withOpacity(0x002d4ef5, 1)).toBe(0xff2d4ef5);
});

test("an opacity beyond its range counts as the nearest one", () => {
  expect(withOpacity(0xff2d4ef5, 1.02)).toBe(0xff2d4ef5);
  expect(withOpacity(0xff2d4ef5, -0.02)).toBe(0x002d4ef5);
});
