import { dark, grey, pale } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Image } from "@/toolkit/image";
import { Box, Column, Hairline, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { WordSoundButton } from "@/word/component/word_sound_button";
import type { WordItem } from "@/word/model/word_card";

interface WordCellProps {
  word: WordItem;
  /** Takes back that the word is mastered; the button is there only with it. */
  revertAction?: (() => void) | undefined;
  onTap: () => void;
}

/** A row of a word list, with a line above it. */
export function WordCell({ word, revertAction, onTap }: WordCellProps) {
  return (
    <Tap width="100%" color={0xffffffff} onTap={onTap}>
      <Column height={76.5} cross="stretch" padding={{ horizontal: 20 }}>
        <Hairline color={pale} />
        <Row gap={12} margin={{ top: 13 }}>
          <Box flex={1}>
            <Text family={QZFonts.Avenir_Heavy} size={18} color={dark} maxLines={1}>
              {word.vocabulary ?? ""}
            </Text>
          </Box>
          {revertAction && (
            <Tap label="撤回已掌握" onTap={revertAction}>
              <Image name="images/word_feed/ic_revert.png" width={28} height={28} />
            </Tap>
          )}
          <WordSoundButton word={word} size={28} />
        </Row>
        <Text size={12} color={grey} maxLines={1}>
          {word.basicExplains[0] ?? ""}
        </Text>
      </Column>
    </Tap>
  );
}
