import type { CSSProperties } from "react";
import { css } from "@/toolkit/color";

export type Edges =
  | number
  | {
      horizontal?: number;
      vertical?: number;
      top?: number;
      right?: number;
      bottom?: number;
      left?: number;
    };

/** Lengths are logical pixels, or texts such as "50%". Colours are 0xAARRGGBB. */
export interface BoxStyle {
  width?: number | string | undefined;
  height?: number | string | undefined;
  minWidth?: number | string | undefined;
  minHeight?: number | string | undefined;
  maxWidth?: number | string | undefined;
  maxHeight?: number | string | undefined;
  /** The share of the room that is left in the row or column around the box. */
  flex?: number | undefined;
  padding?: Edges | undefined;
  margin?: Edges | undefined;
  color?: number | undefined;
  /** A CSS gradient or picture behind the content. */
  background?: string | undefined;
  /** All corners, or top left, top right, bottom right, bottom left. */
  radius?: number | readonly [number, number, number, number] | undefined;
  border?: { width: number; color: number } | undefined;
  shadow?: { color: number; blur: number; x?: number; y?: number } | undefined;
  opacity?: number | undefined;
  /** Cuts off what stands out of the box. */
  clip?: boolean | undefined;
  /** Any of these four places the box within the stack around it. */
  left?: number | string | undefined;
  top?: number | string | undefined;
  right?: number | string | undefined;
  bottom?: number | string | undefined;
}

/** Splits a primitive's arguments into its style and the rest. */
export function boxStyle(style: BoxStyle): CSSProperties {
  const result: CSSProperties = {};
  for (const name of plain) {
    if (style[name] !== undefined) result[name] = style[name];
  }
  const { flex, padding, margin, color, background, radius, border, shadow, clip } = style;
  if (flex !== undefined) {
    result.flex = `${flex} ${flex} 0`;
    result.minWidth ??= 0;
    result.minHeight ??= 0;
  }
  if (padding !== undefined) result.padding = edges(padding);
  if (margin !== undefined) result.margin = edges(margin);
  if (color !== undefined) result.backgroundColor = css(color);
  if (background !== undefined) result.backgroundImage = background;
  if (radius !== undefined) {
    result.borderRadius = typeof radius === "number" ? radius : radius.map(px).join(" ");
  }
  if (border) result.border = `${px(border.width)} solid ${css(border.color)}`;
  if (shadow) {
    result.boxShadow = `${px(shadow.x ?? 0)} ${px(shadow.y ?? 0)} ${px(shadow.blur)} ${css(shadow.color)}`;
  }
  if (clip) result.overflow = "hidden";
  if (sides.some((side) => style[side] !== undefined)) result.position = "absolute";
  return result;
}

const sides = ["left", "top", "right", "bottom"] as const;
const plain = [
  "width",
  "height",
  "minWidth",
  "minHeight",
  "maxWidth",
  "maxHeight",
  "opacity",
  ...sides,
] as const;

const px = (length: number) => `${length}px`;

function edges(value: Edges): string | number {
  if (typeof value === "number") return value;
  const { horizontal = 0, vertical = 0 } = value;
  const { top = vertical, right = horizontal, bottom = vertical, left = horizontal } = value;
  return [top, right, bottom, left].map(px).join(" ");
}
