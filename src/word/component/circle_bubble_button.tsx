import { Image } from "@/toolkit/image";
import { Box, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";

interface CircleBubbleButtonProps {
  icon: string;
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
        <Image name="images/word_hero/ic_circle_bubble.png" width={32} height={32} fit="cover" />
        <Box left={0} top={0} width={32} height={32} align="center">
          <Image name={icon} width={iconWidth} />
        </Box>
      </Stack>
    </Tap>
  );
}
