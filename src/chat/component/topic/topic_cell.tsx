import type { ReactNode } from "react";
import { LevelDialog } from "@/chat/component/topic/level_dialog";
import { StarWidget, yellowStarGradient } from "@/chat/component/topic/star_widget";
import type { ChatTopic } from "@/chat/model/chat_topic";
import { startMatchWithTopic } from "@/chat/util/chat_tools";
import { CustomizedButton } from "@/common/component/customized_button";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { dark, grey, pale, white, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { showPopup } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Span, Text } from "@/toolkit/text";

interface TopicCellProps {
  topic: ChatTopic;
  /** The learner has studied no other topic since. */
  learningNow: boolean;
  enterFrom: string;
}

/** A practised topic, with the ways to its sentences and into a call. */
export function TopicCell({ topic, learningNow, enterFrom }: TopicCellProps) {
  const showLevels = () =>
    void showPopup({ context: homeKey.context, builder: () => <LevelDialog level={topic.star} /> });
  const titleStyle = { size: 14, weight: QZFonts.medium, color: dark };
  return (
    <Box height={158} color={white} padding={{ left: 24, top: 20, right: 16, bottom: 20 }}>
      <Row height={74} gap={20}>
        <Cover topic={topic} learningNow={learningNow} />
        <Column flex={1} height="100%" main="between" cross="start">
          <Text size={18} weight={QZFonts.medium} color={dark} maxLines={1}>
            {topic.name}
          </Text>
          <Text size={14} color={dark} maxLines={1}>
            难度：{topic.levelDesc}
            {"\u2003"}句子：<Span weight={QZFonts.medium}>{topic.dialogueCount ?? 0}</Span>
          </Text>
          <Tap onTap={showLevels}>
            <Row gap={7}>
              <Text size={14} color={grey} maxLines={1}>
                对话掌握度
              </Text>
              <StarWidget
                filledCount={topic.star}
                starSize={16}
                starGradient={yellowStarGradient}
                emptyStarColor={0x80bdbdbd}
              />
            </Row>
          </Tap>
        </Column>
      </Row>
      <Row gap={12} margin={{ left: 88, top: 12 }}>
        <CustomizedButton
          width={96}
          height={32}
          buttonColor={pale}
          title="查看句子"
          titleStyle={titleStyle}
          onTap={() => void openPage(pages.DialogueDetailPage({ chatTopic: topic, enterFrom }))}
        />
        <CustomizedButton.mainYellowStyle
          width={96}
          height={32}
          title="真人闪聊"
          titleStyle={titleStyle}
          onTap={() => startMatchWithTopic(topic.id, enterFrom)}
        />
      </Row>
    </Box>
  );
}

function Cover({ topic, learningNow }: Pick<TopicCellProps, "topic" | "learningNow">): ReactNode {
  if (!learningNow) return <QZCircleAvatar radius={36} avatarUrl={topic.imageUrl} />;
  return (
    <Stack width={72} height={72}>
      <Box width={72} height={72} radius={36} border={{ width: 1.5, color: yellow }} align="center">
        <QZCircleAvatar radius={32} avatarUrl={topic.imageUrl} />
      </Box>
      <Box
        left={4}
        bottom={-5}
        width={64}
        height={19}
        radius={9.5}
        background="linear-gradient(to left, #ffb217, #ff8316)"
        align="center"
      >
        <Text size={12} weight={QZFonts.medium} color={white}>
          最近学习
        </Text>
      </Box>
    </Stack>
  );
}
