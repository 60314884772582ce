/*
 * Shows a row that leads to the learning records and, below it, two figures that can be tapped.
 * The status number of a figure serves twice: it picks the count out of the map, and it goes along
 * to the page that the tap opens.
 */
import { grey, pale } from "@/common/constant/colors";
import { openPage } from "@/common/util/push_page_route";
import { MenuRow } from "@/mine/component/menu_row";
import { pages } from "@/pages";
import { Box, Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface MineStudyRecordProps {
  /** How many dialogues have been practised, by their status; none until they are known. */
  counts: ReadonlyMap<string, number> | undefined;
}

/** What the learner has practised in calls. */
export function MineStudyRecord({ counts }: MineStudyRecordProps) {
  return (
    <>
      <MenuRow
        title="口语学习记录"
        subtitle="查看"
        icon="learning_record"
        open={() => openPage(pages.LearningRecordPage({ enterFrom: "mine_tab" }))}
      />
      <Row padding={{ bottom: 32 }}>
        <Count label="练过对话" status={-1} counts={counts} />
        <Box width={1} height={25} color={pale} />
        <Count label="已掌握对话" status={2} counts={counts} />
      </Row>
    </>
  );
}

/**
 * The map has text keys, so status 2 is looked up as "2". A map without that key shows 0, while a
 * missing map shows a dash, so unknown is not taken for none.
 */
function Count({
  label,
  status,
  counts,
}: MineStudyRecordProps & { label: string; status: number }) {
  return (
    <Tap flex={1} onTap={() => void openPage(pages.PracticedTopicsPage({ initStatus: status }))}>
      <Column>
        <Text family="DINCondensed" weight={700} size={28}>
          {counts ? (counts.get(String(status)) ?? 0) : "-"}
        </Text>
        <Text size={13} color={grey}>
          {label}
        </Text>
      </Column>
    </Tap>
  );
}
