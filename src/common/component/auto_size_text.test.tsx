import narrowFace from "@fontsource/barlow-condensed/files/barlow-condensed-latin-700-normal.woff2?url";
import { expect, onTestFinished, test } from "vitest";
import {
  AutoSizeText,
  countFitTextSize,
  measureTextWidth,
} from "@/common/component/auto_size_text";
import { Box } from "@/toolkit/layout";
import { nextFrame, showApp } from "@/toolkit/testing";

test("the size goes down in steps of one until the text is narrower than its place", () => {
  const text = "a few words";
  const sizes = { maxFontSize: 16.5, minFontSize: 12 };
  const fit = (widgetWidth: number) => countFitTextSize(text, { ...sizes, widgetWidth });
  expect(fit(Infinity)).toBe(16.5);
  expect(fit(measureTextWidth(text, 14.5))).toBe(13.5);
  expect(fit(measureTextWidth(text, 12.5))).toBe(12);
});

test("a text is fitted again when its face arrives late", async () => {
  const { screen } = await showApp(
    <Box width={78}>
      <AutoSizeText maxFontSize={32} minFontSize={12} maxLines={1} style={{ family: "Late" }}>
        1234567
      </AutoSizeText>
    </Box>,
  );
  await nextFrame();
  await nextFrame();
  const shownSize = () => {
    const text = screen.querySelector(".text");
    return text ? parseFloat(getComputedStyle(text).fontSize) : 0;
  };
  const before = shownSize();
  const face = new FontFace("Late", `url(${narrowFace})`);
  document.fonts.add(face);
  onTestFinished(() => void document.fonts.delete(face));
  await expect.poll(() => shownSize()).toBeGreaterThan(before);
});
