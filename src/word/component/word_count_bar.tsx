import type { ReactNode } from "react";
import { AnimatedText } from "@/common/component/animated_text";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Image } from "@/toolkit/image";
import { Box, Row, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import type { WordCounter } from "@/word/manager/word_counter";

const height = 32;
/** By how much the button sticks out of the pill. */
const overhang = 27;

interface WordCountBarProps {
  counter: WordCounter;
  textLeft: string;
  textRight: string;
  /** Opens the review; without it there is no button for that. */
  onReview?: (() => void) | undefined;
  reviewText?: string;
}

/** What has been done today or in this round, and how much that is to become. */
export class WordCountBar extends State<WordCountBarProps> {
  protected build(): ReactNode {
    const { counter, textLeft, textRight, onReview, reviewText = "去复习" } = this.props;
    const counts = (
      <Row
        height={height}
        radius={height / 2}
        background="linear-gradient(90deg, #2e00d7, #7400e2 60%)"
        margin={{ right: onReview ? overhang : 0 }}
        padding={{ left: 16, right: onReview ? (reviewText.length - 2) * 8 + 48 : 16 }}
      >
        <Label text={textLeft} />
        <Count count={counter.count1} />
        <Label text={textRight} />
        <Count count={counter.count2} />
      </Row>
    );
    if (!onReview) return counts;
    return (
      <Tap onTap={onReview}>
        <Stack>
          {counts}
          <ReviewButton text={reviewText} />
        </Stack>
      </Tap>
    );
  }
}

function Label({ text }: { text: string }) {
  return (
    <Text size={15} color={0xccffffff}>
      {/* Others take no room at the end of a line. */}
      {text.replaceAll(" ", "\u00a0")}
    </Text>
  );
}

function Count({ count }: { count: number }) {
  const text = String(count);
  return (
    <Box minWidth={text.length > 1 ? 24 : 12}>
      <AnimatedText
        text={text}
        direction="up"
        style={{ size: 22, weight: 700, color: white, family: "DINAlternate" }}
      />
    </Box>
  );
}

function ReviewButton({ text }: { text: string }) {
  return (
    <Row
      right={0}
      top={0}
      height={height}
      radius={height / 2}
      color={0xffffda18}
      padding={{ horizontal: 8 }}
      gap={3}
    >
      <Text size={14} weight={QZFonts.medium} color={0xff22058c}>
        {text}
      </Text>
      <Image name="images/ic_blue_arrow.png" width={6} height={10} />
    </Row>
  );
}
