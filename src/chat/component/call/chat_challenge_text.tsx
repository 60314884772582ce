/*
 * Two centred lines naming the star and its hint.
 */
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Text } from "@/toolkit/text";

const hints = [
  "英文字幕已打开",
  "只出部分英文提示",
  "英文字幕已关闭",
  "另一角色打开字幕",
  "另一角色打开提示",
  "另一角色关闭字幕",
];

/** Says what a star is about before the dialogue begins. */
export function ChatChallengeText({ star }: { star: number }) {
  // Stars count from 1: star 1 reads entry 0, star 6 entry 5, while 0 or 7 finds nothing and
  // renders nothing.
  const hint = hints[star - 1];
  if (!hint) return null;
  return (
    <Text size={20} weight={QZFonts.medium} color={white} align="center">
      {`「挑战 ${star} 星」`}
      <br />
      {hint}
    </Text>
  );
}
