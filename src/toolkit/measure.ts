/*
 * Takes measurements in pixels: where an element stands relative to its nearest `.app` ancestor,
 * and how large one line of text is, by a canvas that the calls share.
 */
import type { Size } from "@/toolkit/screen";
import { textFamilies, type TextStyle } from "@/toolkit/text";

export interface Rect extends Size {
  left: number;
  top: number;
}

/** Where a view stands on the app's screen, transforms included. */
export function rectOf(element: Element): Rect {
  const { left, top, width, height } = element.getBoundingClientRect();
  const screen = element.closest(".app")?.getBoundingClientRect();
  return { left: left - (screen?.left ?? 0), top: top - (screen?.top ?? 0), width, height };
}

let canvas: CanvasRenderingContext2D | null | undefined;

/** The size of a text on one line. */
export function measureText(text: string, style: TextStyle): Size {
  const { size = 14, weight = 400, family, lineHeight = 1.4, letterSpacing = 0 } = style;
  canvas ??= document.createElement("canvas").getContext("2d");
  if (!canvas) return { width: 0, height: 0 };
  const families = family ? `"${family}", ${textFamilies}` : textFamilies;
  canvas.font = `${weight} ${size}px ${families}`;
  // Spacing counts once per code point, after the last one too: three letters with a spacing of 2
  // add 6.
  const width = canvas.measureText(text).width + letterSpacing * [...text].length;
  return { width, height: size * lineHeight };
}
