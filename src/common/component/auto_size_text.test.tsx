/*
 * Checks the search for a font size against widths measured by the same function, and that a shown
 * text is fitted again once its font has loaded.
 */
import narrowFace from "@fontsource/barlow-condensed/files/barlow-condensed-latin-700-normal.woff2?url";
import { expect, onTestFinished, test } from "vitest";
import {
  AutoSizeText,
  countFitTextSize,
  measureTextWidth,
} from "@/common/component/auto_size_text";
import { Box } from "@/toolkit/layout";
import { showApp } from "@/toolkit/testing";

test("the size goes down in steps of one until the text is narrower than its place", () => {
  const text = "a few words";
  const sizes = { maxFontSize: 16.5, minFontSize: 12 };
  const fit = (widgetWidth: number) => countFitTextSize(text, { ...sizes, widgetWidth });
  expect(fit(Infinity)).toBe(16.5);
  // A width equal to the place does not fit, so 14.5 fails and 13.5 is taken.
  expect(fit(measureTextWidth(text, 14.5))).toBe(13.5);
  // Here 12.5 fails as well, and the next step would be below the minimum, which is returned
  // instead.
  expect(fit(measureTextWidth(text, 12.5))).toBe(12);
});

test("a text is fitted again when its face arrives late", async () => {
  const text = "1234567";
  const sizes = { maxFontSize: 32, minFontSize: 12 };
  const fit = () => countFitTextSize(text, { ...sizes, fontFamily: "Late", widgetWidth: 78 });
  // Measured with a fallback face, as Late is not registered yet.
  const before = fit();
  const face = new FontFace("Late", `url(${narrowFace})`);
  document.fonts.add(face);
  onTestFinished(() => void document.fonts.delete(face));
  const { screen } = await showApp(
    <Box width={78}>
      <AutoSizeText {...sizes} maxLines={1} style={{ family: "Late" }}>
        {text}
      </AutoSizeText>
    </Box>,
  );
  // Showing the text is what starts the fetch; the test only waits for it.
  await face.loaded;
  expect(fit()).toBeGreaterThan(before);
  const shownSize = () => {
    const view = screen.querySelector(".text");
    return view && parseFloat(getComputedStyle(view).fontSize);
  };
  await expect.poll(shownSize).toBe(fit());
});
