import { white } from "@/common/constant/colors";
import { Box, Column, Hairline } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";
import type { WordItem } from "@/word/model/word_card";

const quiet = 0x99ffffff;

/** The meanings of a word and its example, as high as its place allows. */
export function WordExamplePanel({ wordItem }: { wordItem: WordItem }) {
  const { basicExplains, exampleEnglish, exampleChinese } = wordItem;
  return (
    <Column cross="stretch" maxHeight="100%">
      <div style={{ flex: "0 1 auto", minHeight: 0, display: "flex" }}>
        <ScrollView flex={1}>
          <Column cross="start" padding={{ bottom: 18 }}>
            <Box margin={{ bottom: 12 }}>
              <Text size={14} color={quiet}>
                含义
              </Text>
            </Box>
            {basicExplains.map((meaning, index) => (
              <Text key={index} size={16} color={white}>
                {meaning.trim()}
              </Text>
            ))}
          </Column>
        </ScrollView>
      </div>
      <Hairline color={0x1affffff} margin={{ bottom: 18 }} />
      <Text size={14} color={quiet}>
        例句
      </Text>
      <Column cross="start" gap={3} margin={{ top: 12 }}>
        <Text size={17} color={white}>
          {exampleEnglish?.trim()}
        </Text>
        <Text size={16} color={white}>
          {exampleChinese?.trim()}
        </Text>
      </Column>
    </Column>
  );
}
