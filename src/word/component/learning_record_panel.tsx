import { dark, grey } from "@/common/constant/colors";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { Box, Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Span, Text } from "@/toolkit/text";
import type { WordLearningRecord } from "@/word/model/word_learning_record";

interface LearningRecordPanelProps {
  /** Undefined until it is known. */
  record: WordLearningRecord | undefined;
}

/** How many words the learner has learnt today and in all. A tap shows them. */
export function LearningRecordPanel({ record }: LearningRecordPanelProps) {
  return (
    <Row main="evenly">
      <Section label="今日完成" count={record?.todayLearntCnt} />
      <Box width={1} height={25} color={0x99000000} />
      <Section
        label="累计完成"
        count={record?.hasLearntCnt}
        suffix={record && `/${record.totalCnt}`}
      />
    </Row>
  );
}

interface SectionProps {
  label: string;
  count: number | undefined;
  suffix?: string | undefined;
}

function Section(props: SectionProps) {
  const { label, count, suffix } = props;
  return (
    <Tap flex={1} onTap={() => void openPage(pages.WordRecordListPage({}))}>
      <Column>
        <Text size={24} weight={600} color={dark} family="DINCondensed">
          {count ?? "-"}
          <Span size={12} color={0x99202020}>
            {suffix}
          </Span>
        </Text>
        <Text size={12} color={grey}>
          {label}
        </Text>
      </Column>
    </Tap>
  );
}
