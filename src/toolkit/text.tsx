import type { CSSProperties, ReactNode } from "react";
import { css } from "@/toolkit/color";

export interface TextStyle {
  size?: number | undefined;
  weight?: number | undefined;
  color?: number | undefined;
  family?: string | undefined;
  /** The height of a line as a multiple of the size. */
  lineHeight?: number | undefined;
  letterSpacing?: number | undefined;
  decoration?: "underline" | "line-through" | undefined;
}

/** The faces of all texts that ask for no other. */
export const textFamilies =
  '"PingFang SC", "Heiti SC", "Noto Sans CJK SC", "Microsoft YaHei", sans-serif';

interface TextProps extends TextStyle {
  align?: "left" | "center" | "right" | undefined;
  /** Cuts longer text off with "…". */
  maxLines?: number | undefined;
  children?: ReactNode;
}

export function textStyle(style: TextStyle): CSSProperties {
  const { size, weight, color, family, lineHeight, letterSpacing, decoration } = style;
  const result: CSSProperties = {};
  if (size !== undefined) result.fontSize = `calc(${size}px * var(--text-scale, 1))`;
  if (weight !== undefined) result.fontWeight = weight;
  if (color !== undefined) result.color = css(color);
  if (family !== undefined) result.fontFamily = `"${family}", var(--font)`;
  if (lineHeight !== undefined) result.lineHeight = lineHeight;
  if (letterSpacing !== undefined) result.letterSpacing = letterSpacing;
  if (decoration !== undefined) result.textDecoration = decoration;
  return result;
}

export function Text({ align, maxLines, children, ...style }: TextProps) {
  const placed = textStyle(style);
  if (align) placed.textAlign = align;
  if (maxLines) placed.WebkitLineClamp = maxLines;
  return (
    <div className={maxLines ? "text clamped" : "text"} style={placed}>
      {children}
    </div>
  );
}

/** Words of another look inside a `Text`. */
export function Span({ children, ...style }: TextStyle & { children?: ReactNode }) {
  return <span style={textStyle(style)}>{children}</span>;
}
