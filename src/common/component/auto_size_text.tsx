/*
 * Finds the largest font size at which a text fits its box on one line, and shows the text at that
 * size. The size is written straight to the box's element and inherited by the text inside, so a
 * fit needs no new render. Fitting happens before the first paint, after a resize of the box and
 * when a named font has loaded.
 */
import { useLayoutEffect, useRef } from "react";
import { afterFrame } from "@/toolkit/frame";
import { Box } from "@/toolkit/layout";
import { measureText } from "@/toolkit/measure";
import { Text, type TextStyle } from "@/toolkit/text";

export function measureTextWidth(text: string, fontSize: number, fontFamily?: string): number {
  // A space is measured as a 0, which is wider in most faces, so the result errs towards a smaller
  // size.
  return measureText(text.replaceAll(" ", "0"), { size: fontSize, family: fontFamily }).width;
}

/** The largest size at which a text stays on one line; the smallest one when none does. */
export function countFitTextSize(
  text: string,
  options: {
    fontFamily?: string | undefined;
    maxFontSize: number;
    minFontSize: number;
    widgetWidth: number;
  },
): number {
  const { fontFamily, maxFontSize, minFontSize, widgetWidth } = options;
  // From 16 down to 12 this tries 16, 15, 14 and 13. The minimum is returned unmeasured, so the
  // text may still be too wide at it.
  for (let size = maxFontSize; size > minFontSize; size--) {
    if (measureTextWidth(text, size, fontFamily) < widgetWidth) return size;
  }
  return minFontSize;
}

interface AutoSizeTextProps {
  children: string;
  maxLines?: number;
  style?: TextStyle;
  textAlign?: "left" | "center" | "right";
  maxFontSize?: number;
  minFontSize?: number;
}

/** A text as large as its place allows. */
export function AutoSizeText(props: AutoSizeTextProps) {
  const { children: text, maxLines = 2, style = { color: 0xff000000 }, textAlign } = props;
  const { maxFontSize = 16, minFontSize = 12 } = props;
  const box = useRef<HTMLDivElement>(null);
  const { family: fontFamily } = style;
  useLayoutEffect(() => {
    const element = box.current;
    if (!element) return;
    const fit = () => {
      const widgetWidth = parseFloat(getComputedStyle(element).width);
      const size = countFitTextSize(text, { fontFamily, maxFontSize, minFontSize, widgetWidth });
      element.style.fontSize = `${size}px`;
    };
    fit();
    // Put off with afterFrame, because changing the layout inside the observer's callback can set
    // off another resize at once.
    const resizes = new ResizeObserver(() => afterFrame(fit));
    resizes.observe(element);
    // Faces are fetched when first shown, and have widths of their own.
    if (fontFamily) void document.fonts.load(`16px "${fontFamily}"`).then(fit, () => {});
    return () => resizes.disconnect();
  }, [text, fontFamily, maxFontSize, minFontSize]);
  const isLine = maxLines === 1;
  return (
    <Box ref={box} width="100%" align={isLine ? textAlign : undefined}>
      <Text {...style} size={undefined} align={isLine ? undefined : textAlign} maxLines={maxLines}>
        {text}
      </Text>
    </Box>
  );
}
