import type { ReactNode } from "react";
import { dark } from "@/common/constant/colors";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { yuan } from "@/common/util/number_text";
import type { ShowOwner } from "@/common/util/show_owner";
import { screenWidth } from "@/common/util/ui_utils";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Span, Text } from "@/toolkit/text";
import { useViewContext, type ViewContext } from "@/toolkit/view_context";
import { CircleBubbleButton } from "@/word/component/circle_bubble_button";
import { HeroDialogBackground } from "@/word/component/hero_dialog_background";
import { heroPicture } from "@/word/util/hero_picture";

// What the dialogs of the live quiz share.

/** Nearly hides the page below. */
export const heroBarrierColor = 0xe60e0720;
export const accentRed = 0xffff4a4f;

/** Is over when the dialog has been closed. */
export function showHeroDialog(context: ViewContext, owner: ShowOwner, child: ReactNode) {
  const barrier = { barrierColor: heroBarrierColor, barrierDismissible: false };
  return showCommonDialog({ context, owner, child, ...barrier });
}

interface ResultCardProps {
  height: number;
  /** Behind and before the card. */
  back?: ReactNode;
  front: ReactNode;
  /** From the card's top to its content. */
  top: number;
  /** Left and right of the content. */
  side: number;
  children: ReactNode;
}

/** The card of a result, with its way out above it. */
export function ResultCard({ height, back, front, top, side, children }: ResultCardProps) {
  const { route } = useViewContext();
  return (
    <Stack width={screenWidth()} height={height}>
      {back}
      <HeroDialogBackground height={height} />
      {front}
      <Column left={side} right={side} top={top} cross="stretch">
        {children}
      </Column>
      <Box right={24} top={-44}>
        <CircleBubbleButton
          icon={heroPicture("ic_error")}
          iconWidth={20}
          label="关闭"
          onTap={() => route?.close()}
        />
      </Box>
    </Stack>
  );
}

export function ResultTitle({ children }: { children: string }) {
  return (
    <Text size={24} weight={600} letterSpacing={2} color={dark} align="center">
      {children}
    </Text>
  );
}

const number = { color: accentRed, family: "DINAlternate" };

/** How many have passed, and what each of them gets: whatever is known of it. */
export function ResultLines(props: {
  count: number | undefined;
  passed: string;
  reward: number | undefined;
  share: readonly [string, string];
}) {
  const { count, passed, reward, share } = props;
  return (
    <Text size={20} weight={600} letterSpacing={1.67} color={dark} align="center">
      {count !== undefined && (
        <>
          <Span {...number}>{count}</Span>
          {passed}
          <br />
        </>
      )}
      {reward !== undefined && (
        <>
          {share[0]}
          <Span color={accentRed}>¥</Span>
          <Span {...number}>{yuan(reward)}</Span>
          {share[1]}
        </>
      )}
    </Text>
  );
}
