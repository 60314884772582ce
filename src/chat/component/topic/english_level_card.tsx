import type { EnglishLevel } from "@/chat/model/english_level";
import { dark } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Image } from "@/toolkit/image";
import { Box, Stack } from "@/toolkit/layout";
import { Span, Text } from "@/toolkit/text";

const glowSize = 188;
const badgeWidth = 160;

interface EnglishLevelCardProps {
  englishLevel: EnglishLevel;
  isMyTitle: boolean;
  isCurrent: boolean;
}

/** The numbers of a description stand out. */
function Description({ text }: { text: string }) {
  return (
    <Text size={18} color={dark} align="center">
      {text.split(" ").map((piece, index) => (
        <Span key={index} weight={/^[+-]?\d+$/.test(piece) ? QZFonts.medium : 400}>
          {`${piece} `}
        </Span>
      ))}
    </Text>
  );
}

export function EnglishLevelCard({ englishLevel, isMyTitle, isCurrent }: EnglishLevelCardProps) {
  const { level, levelTitle, descCard } = englishLevel;
  return (
    <Stack height="100%">
      {isCurrent && (
        <Box top={0} left={0} right={0} align="center">
          <Image name={`images/level/light_m${level}.png`} width={glowSize} height={glowSize} />
        </Box>
      )}
      <Box
        top={81}
        left={0}
        right={0}
        radius={16}
        color={0xffffffff}
        padding={{ top: 79, horizontal: 12, bottom: 12 }}
      >
        <Stack height={209} radius={12} color={0xfff5f5f5}>
          <Box top={24} left={0} right={0}>
            <Text size={24} weight={QZFonts.medium} color={dark} align="center">
              {levelTitle}
            </Text>
          </Box>
          <Box top={69} left={0} right={0}>
            <Description text={descCard} />
          </Box>
        </Stack>
      </Box>
      <Box top={27} left={0} right={0} align="center">
        <Image name={`images/level/badge_m${level}.png`} width={badgeWidth} />
      </Box>
      {isMyTitle && (
        <Box top={357} left={0} right={0} align="center">
          <Image name="images/level/my_title.png" height={28} label="我的称号" />
        </Box>
      )}
    </Stack>
  );
}
