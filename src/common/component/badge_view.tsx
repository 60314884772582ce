/*
 * Draws a count as a round badge, and can lay that badge over the corner of another view. Zero
 * gives no badge, a negative count a plain dot, and a count above 99 a wider pill.
 */
import type { ReactNode } from "react";
import { Box, Stack } from "@/toolkit/layout";
import { Text, type TextStyle } from "@/toolkit/text";

const red = 0xffff6363;
const defaultHeight = 18;
const dotSize = 10;
const longWidth = 30;

interface BadgeViewProps {
  /** Nothing for 0, a dot below 0. */
  badgeCount?: number | undefined;
  height?: number;
  badgeColor?: number;
  countTextStyle?: TextStyle;
}

export function BadgeView(props: BadgeViewProps) {
  const { badgeCount = 0, height = defaultHeight, badgeColor = red } = props;
  const { countTextStyle = { color: 0xffffffff, size: 12, weight: 400 } } = props;
  if (badgeCount === 0) return null;
  // The dot keeps its own size and red, whatever height and badgeColor say.
  if (badgeCount < 0) return <Box width={dotSize} height={dotSize} radius={5} color={red} />;
  const isLong = badgeCount > 99;
  return (
    <Box
      width={isLong ? longWidth : height}
      height={height}
      radius={height / 2}
      color={badgeColor}
      align="center"
    >
      <Text {...countTextStyle} lineHeight={1}>
        {isLong ? "99+" : badgeCount}
      </Text>
    </Box>
  );
}

/** A view with a badge over its top right corner. */
export function BadgedWidget(props: { badgeCount?: number | undefined; children: ReactNode }) {
  const { badgeCount = 0, children } = props;
  if (badgeCount === 0) return children;
  // Must agree with the width BadgeView takes at its default height, since the offset is derived
  // from it.
  const width = badgeCount > 99 ? longWidth : defaultHeight;
  // For 5 the badge is 18 wide and right is -15, so it covers 3 pixels of the child; for 100 it is
  // 30 wide and right is -27.
  const place = badgeCount < 0 ? { top: -2, right: -5 } : { top: -7, right: 3 - width };
  return (
    <Stack>
      {children}
      <Box {...place}>
        <BadgeView badgeCount={badgeCount} />
      </Box>
    </Stack>
  );
}
