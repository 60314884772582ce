import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { Tap } from "@/toolkit/tap";
import { Span, Text } from "@/toolkit/text";
import type { WrongWordsReview } from "@/word/model/word_review";

interface MistakesReviewFinishPageProps {
  wrongWordsReview: WrongWordsReview;
  onReviewButtonTap: () => void;
}

/** Ends a round of the mistakes review, as a page of its feed. */
export function MistakesReviewFinishPage(props: MistakesReviewFinishPageProps) {
  const { wrongWordsReview, onReviewButtonTap } = props;
  const { incorrectWords } = wrongWordsReview;
  const headline = (
    <Text size={24} weight={700} color={white}>
      恭喜复习了 <Span family={QZFonts.Avenir_Heavy}>{wrongWordsReview.totalCnt}</Span> 个单词
    </Text>
  );
  const button = (
    <Tap width={243} height={50} radius={25} color={0xfffde230} onTap={onReviewButtonTap}>
      <Box height="100%" align="center">
        <Text size={16} weight={QZFonts.medium} color={0xff000000}>
          继续复习
        </Text>
      </Box>
    </Tap>
  );
  if (incorrectWords.length > 0) {
    return (
      <Column height="100%">
        <Box flex={5} />
        {headline}
        <Text size={17} color={0xccffffff}>
          以下 {incorrectWords.length} 个单词没有一次选对
        </Text>
        <WordRows review={wrongWordsReview} />
        {button}
        <Box flex={2} />
      </Column>
    );
  }
  return (
    <Stack height="100%">
      <Column height="100%">
        <Box flex={2} />
        <Image name="images/word_feed/ic_great_gesture.png" width={120} height={120} />
        {headline}
        <Text size={17} color={white}>
          全部一次选对，厉害了～
        </Text>
        <Box flex={3} />
      </Column>
      <Column left={0} right={0} bottom={42}>
        {button}
      </Column>
    </Stack>
  );
}

const fading = "linear-gradient(transparent 10px, #000 24px 45%, transparent 50%)";

function WordRows({ review }: { review: WrongWordsReview }): ReactNode {
  const { incorrectWords, basicMap } = review;
  return (
    <Stack flex={20} width="100%">
      <div className="fill" style={{ mask: fading, WebkitMask: fading, containerType: "size" }}>
        <ScrollView height="100%">
          <ListRows
            items={incorrectWords}
            keyOf={(_, index) => index}
            itemBuilder={(word) => (
              <Column padding={{ horizontal: 32, top: 20 }} gap={4}>
                <Text size={24} color={white} family={QZFonts.Avenir_Heavy}>
                  {word}
                </Text>
                <Text size={14} color={0x99ffffff} align="center" maxLines={2}>
                  {basicMap.get(word)?.explainInOneLine}
                </Text>
              </Column>
            )}
          />
          {/* So that the last words come out of the fade. */}
          <Box height="55cqh" />
        </ScrollView>
      </div>
    </Stack>
  );
}
