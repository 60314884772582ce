import { useLayoutEffect, useRef } from "react";
import { measureText } from "@/toolkit/measure";
import { Text, type TextStyle } from "@/toolkit/text";

/** The width of a text on one line. */
export function measureTextWidth(text: string, fontSize: number, fontFamily?: string): number {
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
      const widgetWidth = element.clientWidth;
      const size = countFitTextSize(text, { fontFamily, maxFontSize, minFontSize, widgetWidth });
      element.style.fontSize = `${size}px`;
    };
    fit();
    const resizes = new ResizeObserver(fit);
    resizes.observe(element);
    return () => resizes.disconnect();
  }, [text, fontFamily, maxFontSize, minFontSize]);
  return (
    <div ref={box} style={{ width: "100%" }}>
      <Text {...style} size={undefined} align={textAlign} maxLines={maxLines}>
        {text}
      </Text>
    </div>
  );
}
