/*
 * Draws one row of the list of all lessons: the cover on the left, and on the right the labels,
 * the name and a line on the reward. LessonWidget hands its whole props on to the parts, and each
 * of them decides from the lesson and its status whether it has anything to show. Nothing is kept
 * here; the caller supplies the status and the learner's position and handles the tap.
 */
import type { ReactNode } from "react";
import { LessonTagWidget } from "@/common/component/lesson_tag_widget";
import { dark, grey, pale } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import type { LessonContent, LessonStatus } from "@/common/model/course_detail";
import { LessonInteractType } from "@/common/model/lesson_types";
import { lessonStatusText } from "@/course/util/lesson_status_text";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { withOpacity } from "@/toolkit/color";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Span, Text } from "@/toolkit/text";

interface LessonWidgetProps {
  lesson: LessonContent;
  status: LessonStatus | undefined;
  /** The learner is at this lesson. */
  learning: boolean;
  hasBought: boolean;
  /**
   * Switches off the reward line for lessons with a challenge; welfare lessons keep theirs.
   */
  noRedPacket: boolean;
  /** Whether the kind of lesson is shown. */
  showTag: boolean;
  onTap: () => void;
}

/**
 * Used for both the frame and the picture inside it, so the two must stay the same size.
 */
const coverWidth = 80;
const coverHeight = 106;

/** A lesson in the list of all. */
export function LessonWidget(props: LessonWidgetProps) {
  const { lesson, onTap } = props;
  // A lesson still in production has a grey name and no labels, but the row stays tappable, and
  // the caller has to deal with that tap.
  const isComing = lesson.isInProduction;
  return (
    <Tap highlight={0xffffffff} label={lesson.name} onTap={onTap}>
      <Row padding={{ horizontal: 15, vertical: 9 }} gap={24}>
        <Cover {...props} />
        <Column flex={1} cross="start">
          {!isComing && <Labels {...props} />}
          <Text size={15} color={isComing ? grey : dark}>
            {lesson.name}
          </Text>
          <StatusLine {...props} />
        </Column>
      </Row>
    </Tap>
  );
}

function Cover({ lesson, showTag }: LessonWidgetProps) {
  return (
    <Stack
      width={coverWidth}
      height={coverHeight}
      radius={3}
      border={{ width: 0.5, color: pale }}
      clip
    >
      <AdvancedImage url={lesson.coverImage} width={coverWidth} height={coverHeight} fit="cover" />
      {lesson.isInProduction && (
        <Column left={0} top={0} height="100%" main="center" gap={6} padding={6} color={0x66000000}>
          <Image name="images/ic_lesson_recording.png" width={19} height={10} />
          <Text size={12} color={0xffffffff}>
            制作中
          </Text>
        </Column>
      )}
      {showTag && lesson.showsTypeTag && (
        <Box left={0} top={0}>
          <LessonTagWidget lesson={lesson} />
        </Box>
      )}
    </Stack>
  );
}

function Labels({ lesson, status, learning, hasBought }: LessonWidgetProps) {
  const state = lessonStatusText(lesson, status, learning);
  const isFree = !hasBought && lesson.free;
  // Returns nothing at all when both labels are missing, because an empty row would still take up
  // its 9.5 of bottom padding.
  if (!state && !isFree) return null;
  return (
    <Row gap={9} padding={{ bottom: 9.5 }}>
      {state && <Label color={state.color}>{state.text}</Label>}
      {isFree && <Label color={0xffe82424}>免费</Label>}
    </Row>
  );
}

/**
 * One colour serves twice: in full for the text and at a tenth of its opacity for the background.
 */
function Label({ color, children }: { color: number; children: ReactNode }) {
  return (
    <Box
      height={20}
      padding={{ horizontal: 5 }}
      radius={2}
      color={withOpacity(color, 0.1)}
      align="center"
    >
      <Text size={11} color={color}>
        {children}
      </Text>
    </Box>
  );
}

function StatusLine({ lesson, status, noRedPacket }: LessonWidgetProps) {
  const isComing = lesson.isInProduction;
  const hasMoney = !noRedPacket && lesson.hasChallenge;
  // Comes before the other checks: in review mode only lessons in production can still have this
  // line.
  if (SettingManager.instance.reviewModeEnabled && !isComing) return null;
  // What remains is a challenge whose reward may be shown, or a welfare lesson.
  if (!hasMoney && lesson.interactType !== LessonInteractType.welfare) return null;
  const text = status?.text ?? "";
  // Finds the first amount, with or without decimals, that follows the full-width ￥. The
  // half-width sign does not match, and such a text is shown whole in grey.
  const amount = /￥\d+\.?\d*/.exec(text)?.[0];
  // Without an amount a lesson in production falls back to a fixed promise, and any other shows
  // its text as it is.
  if (!amount) return <Line>{isComing ? "敬请期待" : text}</Line>;
  // The amount was found in this same text, so the split gives at least two parts and after is
  // always a string. "已得￥12.5元" becomes "已得", the dark "￥12.5" and " 元".
  const [before, after] = text.split(amount);
  return (
    <Line>
      {before}
      <Span color={dark}>{amount}</Span>
      {` ${after}`}
    </Line>
  );
}

function Line({ children }: { children: ReactNode }) {
  return (
    <Box padding={{ top: 7 }}>
      <Text size={12} color={grey}>
        {children}
      </Text>
    </Box>
  );
}
