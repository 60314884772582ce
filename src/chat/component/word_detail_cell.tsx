import { grey } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Box, Column } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import type { WordSentence } from "@/word/model/review_item";

/** A word with its sound in letters and its first two meanings. */
export function WordDetailCell({ word }: { word: WordSentence }) {
  const { eng, phonetic, basicExplains = [] } = word;
  return (
    <Column padding={{ top: 22 }}>
      <Text family={QZFonts.Avenir_Heavy} size={26} color={0xff0d0d0d}>
        {eng}
      </Text>
      <Box height={22} align="center">
        {phonetic && (
          <Text size={14} color={grey}>
            [{phonetic}]
          </Text>
        )}
      </Box>
      <Box height={66} margin={{ top: 8, horizontal: 16 }} align="center">
        <Text size={16} color={grey} align="center" maxLines={2}>
          {basicExplains.slice(0, 2).join("\n")}
        </Text>
      </Box>
    </Column>
  );
}
