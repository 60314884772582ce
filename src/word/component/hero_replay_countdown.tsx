/*
 * Lays the title, the subtitle and a running count-down over the card's background, and passes
 * onCompleted on to the count-down, which decides when to call it.
 */
import { white } from "@/common/constant/colors";
import { screenHeight } from "@/common/util/ui_utils";
import { Box, Column } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { HeroCountDown } from "@/word/component/hero_count_down";
import { type HeroCardSize, HeroOngoingBg } from "@/word/component/hero_ongoing_bg";

interface HeroReplayCountdownProps extends HeroCardSize {
  title: string;
  subtitle: string;
  onCompleted: () => void;
}

/** The last seconds before a replay goes on. */
export function HeroReplayCountdown(props: HeroReplayCountdownProps) {
  const { title, subtitle, onCompleted, width, height } = props;
  // The gap above the subtitle follows the card: a height of 320 gives 40, within limits of 12 and
  // 60. The gap below it follows the screen: 32 at a height of 667, 52 at 767, and 10 at the
  // least.
  return (
    <div className="fill">
      <HeroOngoingBg width={width} height={height} />
      <Column height="100%" padding={{ top: 10, bottom: 12 }}>
        <Text size={14} color={white}>
          回放
        </Text>
        <Box height={Math.min(60, Math.max(height - 280, 12))} />
        <Text size={24} weight={600} color={white}>
          {subtitle}
        </Text>
        <Box height={Math.max(32 + (screenHeight() - 667) / 5, 10)} />
        <HeroCountDown digitHeight={126} onCompleted={onCompleted} />
        <Box flex={1} />
        <Text size={12} color={0xccffffff}>
          {title}
        </Text>
      </Column>
    </div>
  );
}
