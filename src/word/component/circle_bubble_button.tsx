/*
 * Lays an icon centred over a bubble picture of 32 by 32 and makes the whole a labelled button.
 */
import { Image } from "@/toolkit/image";
import { Box, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { heroPicture } from "@/word/util/hero_picture";

interface CircleBubbleButtonProps {
  /**
   * A complete picture name: unlike the bubble's own, it doesn't go through `heroPicture`.
   */
  icon: string;
  /**
   * Just the width is set, so the height is left to the picture.
   */
  iconWidth: number;
  /** What the icon says. */
  label: string;
  onTap?: () => void;
}

/** An icon on a round bubble. */
export function CircleBubbleButton({ icon, iconWidth, label, onTap }: CircleBubbleButtonProps) {
  return (
    <Tap label={label} onTap={onTap}>
      <Stack width={32} height={32}>
        <Image name={heroPicture("ic_circle_bubble")} width={32} height={32} fit="cover" />
        <Box left={0} top={0} width={32} height={32} align="center">
          <Image name={icon} width={iconWidth} />
        </Box>
      </Stack>
    </Tap>
  );
}
