import { CustomizedButton } from "@/common/component/customized_button";
import { white } from "@/common/constant/colors";
import { homeKey } from "@/common/util/home_key";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { WordBackground } from "@/word/component/word_background";

const wordTabIndex = 1;

/** Stands where words to review would be. */
export function NoReviewWordPage() {
  const goAndStudy = () => {
    homeKey.context?.navigator.popUntil((route) => route.isFirst);
    void homeKey.state?.changeSelectedIndex(wordTabIndex);
  };
  return (
    <Stack height="100%">
      <WordBackground />
      <Column height="100%" main="center" gap={30} padding={{ horizontal: 30 }}>
        <Text size={16} weight={700} color={white} align="center">
          还没有待复习的单词，先去学习吧
        </Text>
        <Box width="100%" padding={{ horizontal: 22 }}>
          <CustomizedButton.mainYellowStyle title="马上学习" onTap={goAndStudy} />
        </Box>
      </Column>
    </Stack>
  );
}
