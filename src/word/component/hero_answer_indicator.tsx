/*
 * Draws the round marks that stand in for a player's answer: a verdict, or a note that this player
 * just watches. Both build on `Disc`, which rounds a square box by half its size and centres the
 * content.
 */
import type { ReactNode } from "react";
import { dark, white } from "@/common/constant/colors";
import { Image } from "@/toolkit/image";
import { Box } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { heroPicture } from "@/word/util/hero_picture";

const redGround = "linear-gradient(90deg, #ff678c, #ff4d6b)";
const blueGround = "linear-gradient(90deg, #28c0ff, #3397ff)";
/**
 * One colour at both ends gives a plain ground in the same form as the others, so `Disc` needs a
 * single kind of `background`.
 */
const greyGround = "linear-gradient(#dcdee4, #dcdee4)";

interface DiscProps {
  size?: number;
  background: string;
  children?: ReactNode;
}

function Disc({ size = 60, background, children }: DiscProps) {
  return (
    <Box width={size} height={size} radius={size / 2} background={background} align="center">
      {children}
    </Box>
  );
}

/** The verdict on the player's answer. */
export function HeroAnswerIndicator({ isRight }: { isRight: boolean | undefined }) {
  // No verdict yet is a case of its own and must be told apart from `false`: it leaves an empty
  // grey disc, while `false` gives the red one with the error picture.
  if (isRight === undefined) return <Disc background={greyGround} />;
  const name = heroPicture(isRight ? "ic_right" : "ic_error");
  return (
    <Disc background={isRight ? blueGround : redGround}>
      <Image name={name} width={44} height={44} label={isRight ? "答对了" : "答错了"} />
    </Disc>
  );
}

interface HeroWatchBattleIndicatorProps {
  isRed?: boolean;
  text?: string;
  size?: number;
  fontSize?: number;
}

/** Marks who cannot answer. */
export function HeroWatchBattleIndicator(props: HeroWatchBattleIndicatorProps) {
  // The font doesn't follow the disc: a caller who passes another `size` should choose a
  // `fontSize` to match.
  const { isRed = false, text = "观战", size = 60, fontSize = 18 } = props;
  return (
    <Disc size={size} background={isRed ? redGround : greyGround}>
      <Text size={fontSize} weight={600} color={isRed ? white : dark}>
        {text}
      </Text>
    </Disc>
  );
}
