import { DashedLine } from "@/common/component/dashed_line";
import { dark, grey, white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Box, Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { WordSoundButton } from "@/word/component/word_sound_button";
import type { WordItem } from "@/word/model/word_card";

const red = 0xffff4d4f;
const green = 0xff34c38f;

/** A row of the mistakes notebook, with a band above it. */
export function MistakesWordCell({ word, onTap }: { word: WordItem; onTap: () => void }) {
  const { incorrectTimes, unknownTimes } = word;
  return (
    <>
      <Box height={8} color={0xfff5f5f5} />
      <Tap width="100%" color={white} onTap={onTap}>
        <Row height={98} padding={{ left: 20 }}>
          <Column flex={1} cross="start" gap={4} padding={{ right: 12 }}>
            <Row gap={8}>
              <Text family={QZFonts.Avenir_Heavy} size={25} color={dark} maxLines={1}>
                {word.vocabulary ?? ""}
              </Text>
              <WordSoundButton word={word} size={23} />
            </Row>
            <Text size={14} color={grey} maxLines={2}>
              {word.basicExplains[0] ?? ""}
            </Text>
          </Column>
          <DashedLine totalLength={84} dashLength={3} dashPadding={3} />
          <Column width={95} cross="start" gap={6} padding={{ left: 14 }}>
            <Text size={14} weight={QZFonts.medium} color={dark}>
              错过{incorrectTimes + unknownTimes}
            </Text>
            <MistakeCount label="选错" color={red} count={incorrectTimes} />
            <MistakeCount label="看视频" color={green} count={unknownTimes} />
          </Column>
        </Row>
      </Tap>
    </>
  );
}

function MistakeCount({ label, color, count }: { label: string; color: number; count: number }) {
  return (
    <Row gap={4}>
      <Box width={4} height={4} radius={2} color={color} />
      <Text size={12} color={grey}>
        {label}
      </Text>
      <Text size={12} color={dark}>
        {count}
      </Text>
    </Row>
  );
}
