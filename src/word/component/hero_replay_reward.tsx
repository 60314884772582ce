/*
 * Shows a trophy with the number of players who passed and the prize money, both taken from the
 * event passed in.
 */
import { dark } from "@/common/constant/colors";
import { Image } from "@/toolkit/image";
import { Column } from "@/toolkit/layout";
import { Span, Text } from "@/toolkit/text";
import { accentRed } from "@/word/component/hero_dialog_parts";
import type { HistoryEvent } from "@/word/model/hero_event";
import { heroPicture } from "@/word/util/hero_picture";

/** How a past event has ended. */
export function HeroReplayReward({ historyEvent }: { historyEvent: HistoryEvent }) {
  const { passedCnt, reward } = historyEvent;
  // The reward is counted in hundredths of a yuan. Whole amounts get one decimal, so 50000 is
  // shown as 500.0, while others are printed as they are, so 12345 is shown as 123.45.
  const yuan = reward / 100;
  return (
    <Column height="100%" main="center">
      <Image name={heroPicture("hero_trophy")} height={128} />
      <Text size={20} weight={600} color={dark} align="center">
        <Span family="DINAlternate" weight={700}>
          {passedCnt}
        </Span>
        {"人通关\n赢得"}
        <Span color={accentRed}>￥</Span>
        <Span family="DINAlternate" weight={700} color={accentRed}>
          {Number.isInteger(yuan) ? yuan.toFixed(1) : yuan}
        </Span>
        奖金
      </Text>
    </Column>
  );
}
