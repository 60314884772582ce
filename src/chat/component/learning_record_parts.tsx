/*
 * Supplies the building blocks for lists of learning records: a section header, a topic row, a
 * small grid of words and a sentence row. None of them holds state or navigates: what they show
 * comes in as props, and a tap goes back to the parent. The header knows nothing of the list below
 * it, so the parent has to pass a count that fits.
 */
import { TopicStarLabel } from "@/chat/component/topic/topic_star_label";
import type { ChatTopic } from "@/chat/model/chat_topic";
import { CustomizedCollectionWidget } from "@/common/component/customized_collection_widget";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { dark, grey, pale, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { buildSubtitleTextSpan } from "@/course/util/subtitle_utils";
import { Image } from "@/toolkit/image";
import { Box, Column, Hairline, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Span, Text } from "@/toolkit/text";
import type { WordSentence } from "@/word/model/review_item";

// The sections of the learning records.

const card = 0xfff7f7f7;
/**
 * Two full rows in the two columns of `WordGrid`.
 */
const mostWords = 4;

interface RecordHeaderProps {
  title: string;
  count: number;
  /** Shows all of them. */
  onTap?: () => void;
}

/**
 * A count of 0 leaves the number out, and without `onTap` there is no 查看全部, so an empty or
 * complete section can show its title alone.
 */
export function RecordHeader({ title, count, onTap }: RecordHeaderProps) {
  return (
    <Row main="between" cross="end" padding={{ horizontal: 16, top: 28, bottom: 14 }}>
      <Row cross="end" gap={8}>
        <Stack>
          <Box right={0} bottom={2} width={36} height={8} color={yellow} />
          <Stack>
            <Text size={20} weight={600} color={dark}>
              {title}
            </Text>
          </Stack>
        </Stack>
        {count > 0 && (
          <Text size={16} color={grey} family="DINAlternate">
            {count}
          </Text>
        )}
      </Row>
      {onTap && (
        <Tap onTap={onTap}>
          <Row gap={4}>
            <Text size={13} color={grey}>
              查看全部
            </Text>
            <Image name="images/ic_arrow_next.png" width={6} tint={grey} />
          </Row>
        </Tap>
      )}
    </Row>
  );
}

/**
 * A topic without a dialogue count reads 0. The em space is written as an escape because it keeps
 * its width in the page, where a run of plain spaces would collapse. Name and details are held to
 * one line each to fit the fixed height of 76.
 */
export function TopicRow({ topic, onTap }: { topic: ChatTopic; onTap: () => void }) {
  return (
    <Tap radius={8} color={card} onTap={onTap}>
      <Row height={76} gap={12} padding={{ horizontal: 16 }}>
        <QZCircleAvatar radius={22} avatarUrl={topic.imageUrl} />
        <Column flex={1} cross="start" gap={4}>
          <Text size={16} weight={QZFonts.medium} color={dark} maxLines={1}>
            {topic.name}
          </Text>
          <Text size={12} color={grey} maxLines={1}>
            难度：{topic.levelDesc}
            {"\u2003"}句子：{topic.dialogueCount ?? 0}
          </Text>
        </Column>
        <TopicStarLabel star={topic.star} />
      </Row>
    </Tap>
  );
}

interface WordGridProps {
  words: readonly WordSentence[];
  onTap: (index: number) => void;
}

/** The first few words. */
export function WordGrid({ words, onTap }: WordGridProps) {
  // With 7 words it shows 4, with 3 it shows 3, and with none the grid is empty. The cells are
  // taken from the front, so the index given to `onTap` is also valid in the full `words`.
  return (
    <CustomizedCollectionWidget
      itemCount={Math.min(words.length, mostWords)}
      crossAxisCount={2}
      mainAxisSpacing={12}
      crossAxisSpacing={12}
      contentPadding={{ horizontal: 16 }}
      itemBuilder={(index) => (
        <Tap radius={8} color={card} onTap={() => onTap(index)}>
          <Box height={48} padding={{ horizontal: 8 }} align="center">
            <Text size={19} weight={600} color={dark} family={QZFonts.Avenir_Medium} maxLines={1}>
              {words[index]?.eng}
            </Text>
          </Box>
        </Tap>
      )}
    />
  );
}

export function SentenceRow({ sentence, onTap }: { sentence: WordSentence; onTap: () => void }) {
  const { eng, ch, wordIndex, score } = sentence;
  // The second style passed along with `wordIndex` differs in its colour alone, so the marked part
  // keeps the size and weight of the rest.
  const style = { size: 17, weight: 600, family: QZFonts.Avenir_Medium, color: dark };
  // The score is kept in one piece by `nowrap`, so a line break cannot split （85分）. The test is
  // against undefined, so 0 is shown as well.
  return (
    <Tap width="100%" onTap={onTap}>
      <Box padding={{ horizontal: 16, top: 14 }}>
        <Text>
          {buildSubtitleTextSpan(eng, wordIndex, style, { ...style, color: 0xffec6062 })}
          {score !== undefined && (
            <span style={{ whiteSpace: "nowrap" }}>
              <Span size={15} color={grey}>
                （{score}分）
              </Span>
            </span>
          )}
        </Text>
        <Text size={14} color={grey}>
          {ch}
        </Text>
        <Hairline color={pale} margin={{ top: 14 }} />
      </Box>
    </Tap>
  );
}
