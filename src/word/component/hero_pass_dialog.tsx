/*
 * Draws the winner's card: a trophy rising above the upper edge, the result lines, and a divider
 * leading to the share buttons. The shared card puts one picture behind itself and one in front,
 * which lets the trophy overlap it.
 */
import { light, pale } from "@/common/constant/colors";
import { Image } from "@/toolkit/image";
import { Box, Row } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { ResultCard, ResultLines, ResultTitle } from "@/word/component/hero_dialog_parts";
import { WordHeroShareWidget } from "@/word/component/word_hero_share_widget";
import { heroPicture } from "@/word/util/hero_picture";

interface HeroPassDialogProps {
  /**
   * Serves the share widget alone; the result lines do without it.
   */
  eventId: number;
  passNum: number | undefined;
  reward: number | undefined;
}

/** Tells a hero what she has won. */
export function HeroPassDialog({ eventId, passNum, reward }: HeroPassDialogProps) {
  // Both pictures use the same top of -111, so the trophy and its backdrop have to be moved
  // together. The two divider lines flex and take up whatever width the caption leaves.
  return (
    <ResultCard
      height={342}
      top={88}
      side={60}
      back={
        <Box left={0} right={0} top={-111} align="top">
          <Image name={heroPicture("hero_trophy_bg")} width={326} height={248} />
        </Box>
      }
      front={
        <Box left={0} right={0} top={-111} align="top">
          <Image name={heroPicture("hero_trophy")} width={201} height={222} />
        </Box>
      }
    >
      <ResultTitle>闯关成功</ResultTitle>
      <Box height={16} />
      <ResultLines count={passNum} passed="人通关" reward={reward} share={["赢得", "奖金"]} />
      <Row gap={10} padding={{ top: 21, bottom: 17 }}>
        <Box flex={1} height={1} color={pale} />
        <Text size={14} color={light}>
          分享炫耀一下
        </Text>
        <Box flex={1} height={1} color={pale} />
      </Row>
      <WordHeroShareWidget enterFrom="success" eventId={eventId} autoPop={false} />
    </ResultCard>
  );
}
