import type { ReactNode } from "react";
import type { Edges } from "@/toolkit/box_style";
import { css } from "@/toolkit/color";
import { Box, Stack } from "@/toolkit/layout";
import { Text, type TextStyle } from "@/toolkit/text";

interface ArrowBubbleProps {
  bubbleWidth: number;
  bubbleHeight: number;
  bubbleRadius: number;
  arrowWidth: number;
  arrowHeight: number;
  /** From the bubble's left edge to that of the arrow; there is no arrow below 0. */
  arrowOffset: number;
  color: number;
  text?: string;
  textStyle?: TextStyle;
  /** Around the text. */
  padding?: Edges;
  /** Shown in place of the text. */
  content?: ReactNode;
  /** Whether the arrow is below the bubble, and not above it. */
  arrowDown?: boolean;
}

/** A bubble that points at something. */
export function ArrowBubble(props: ArrowBubbleProps) {
  const { bubbleWidth, bubbleHeight, bubbleRadius, arrowHeight, arrowOffset, color } = props;
  const { text, textStyle, padding, content, arrowDown = true } = props;
  return (
    <Stack width={bubbleWidth} height={bubbleHeight + arrowHeight}>
      {arrowOffset >= 0 && <Arrow {...props} arrowDown={arrowDown} />}
      <Box
        left={0}
        top={arrowDown ? 0 : arrowHeight}
        width={bubbleWidth}
        height={bubbleHeight}
        radius={bubbleRadius}
        color={color}
        align="center"
      >
        {content ??
          (text !== undefined && (
            <Box padding={padding}>
              <Text {...textStyle}>{text}</Text>
            </Box>
          ))}
      </Box>
    </Stack>
  );
}

/** One pixel higher than it looks, so that no seam shows between arrow and bubble. */
function Arrow({ arrowWidth: w, arrowHeight, arrowOffset, color, arrowDown }: ArrowBubbleProps) {
  const h = arrowHeight + 1;
  const tip = arrowDown ? h - 1.5 : 1.5;
  const [base, first, second] = arrowDown ? [0, 1.5, -1.5] : [h, -1.5, 1.5];
  const [from, to] = arrowDown ? [w, 0] : [0, w];
  const path = `M${from} ${base}L${w / 2 + first} ${tip}A2 2 0 0 1 ${w / 2 + second} ${tip}L${to} ${base}Z`;
  return (
    <svg
      width={w}
      height={h}
      style={{ position: "absolute", left: arrowOffset, [arrowDown ? "bottom" : "top"]: 0 }}
    >
      <path d={path} fill={css(color)} />
    </svg>
  );
}

interface ArrowBorderProps {
  width: number;
  height: number;
  /** The middle of the pointer. */
  arrowOffset: number;
  color: number;
  noArrow?: boolean;
}

/** A rounded panel, 30 narrower on each side than its place, with a pointer below it. */
export function ArrowBorder(props: ArrowBorderProps) {
  const { width, height, arrowOffset, color, noArrow = false } = props;
  const right = width - 30;
  const bottom = height - 13;
  const pointer = [
    `L${arrowOffset + 10.5} ${bottom}L${arrowOffset + 2} ${height - 2}`,
    `A2 2 0 0 1 ${arrowOffset - 2} ${height - 2}L${arrowOffset - 10.5} ${bottom}`,
  ];
  const path = [
    `M42 1H${right - 12}A12 12 0 0 1 ${right} 13V${bottom - 12}A12 12 0 0 1 ${right - 12} ${bottom}`,
    ...(noArrow ? [] : pointer),
    `H42A12 12 0 0 1 30 ${bottom - 12}V13A12 12 0 0 1 42 1Z`,
  ];
  return (
    <svg width={width} height={height} style={{ display: "block" }}>
      <path d={path.join("")} fill={css(color)} />
    </svg>
  );
}
