import type { ReactNode } from "react";
import { Box, Column } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";
import { useViewContext } from "@/toolkit/view_context";
import { HeroOptionButton } from "@/word/component/hero_option_button";

interface HeroQuestionCardProps {
  /** From the top of the safe area to the card. */
  top: number;
  /** On a screen 667 high. */
  height: number;
  head: ReactNode;
  headHeight: number;
  text: string | undefined;
  options: readonly ReactNode[];
}

export const textGrey = 0xff343545;

/** Below the card, and below its last option. */
const margin = 12;

/** A question and its options. On a low screen the question gives up room, so that all are seen. */
export function HeroQuestionCard(props: HeroQuestionCardProps) {
  const { top, height, head, headHeight, text, options } = props;
  const { screen } = useViewContext();
  const { padding } = screen;
  const spare = screen.height - 667;
  const others = headHeight + options.length * HeroOptionButton.getTotalHeight(64) + margin;
  const room = screen.height - padding.top - padding.bottom - top - margin;
  const textHeight = Math.max(Math.min(126 + 0.3 * spare, room - others), 54);
  const cardHeight = Math.max(height + Math.min(spare, 0.3 * spare), others + textHeight);
  return (
    <Column
      cross="stretch"
      height={Math.min(cardHeight, room)}
      margin={{ horizontal: 20 }}
      radius={20}
      color={0xfffcfcff}
      clip
    >
      <Box height={headHeight} align="bottom">
        {head}
      </Box>
      <ScrollView flex={1}>
        <Box height={textHeight} align="center" padding={{ horizontal: 16, bottom: 10 }}>
          {/* A single character on a line of its own reads badly. */}
          <div style={{ textWrap: "balance" }}>
            <Text size={19} weight={700} color={textGrey} align="center" maxLines={3}>
              {text}
            </Text>
          </div>
        </Box>
        <Column cross="stretch" padding={{ bottom: margin }}>
          {options}
        </Column>
      </ScrollView>
    </Column>
  );
}
