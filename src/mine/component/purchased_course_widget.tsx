/*
 * Draws the card of an owned course and prepares the page with its lessons. Neither part
 * navigates: the card calls onPressed, and lessonsPageOf only returns a page, so the caller joins
 * the two. Course, teacher and counts may each be missing.
 */
import { dark, grey, pale } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import type { CourseInfo } from "@/common/model/course_info";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { pages } from "@/pages";
import { Box, Column, Row } from "@/toolkit/layout";
import type { PageView } from "@/toolkit/page";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface PurchasedCourseWidgetProps {
  courseInfo: CourseInfo;
  backgroundColor?: number;
  /**
   * Left out, the cover is drawn without a border.
   */
  needImageBorder?: boolean;
  onPressed: () => void;
}

/** A course that the learner owns. */
export function PurchasedCourseWidget(props: PurchasedCourseWidgetProps) {
  const { courseInfo, backgroundColor = 0xffffffff, needImageBorder, onPressed } = props;
  const { course, countInfo } = courseInfo;
  // Missing counts read as one lesson and no extras: "1节课". With 12 lessons and 3 pure videos the
  // line is "12节课+3节福利课"; with 0 videos the second half is dropped.
  const { lessons = 1, pureVideoLessons = 0 } = countInfo ?? {};
  // Progress such as "挑战进度 4/10" needs a total other than 0 and a course without noRedPacket, so
  // missing counts hide it.
  const { challengeComplete = 0, challengeLessons = 0 } = countInfo ?? {};
  return (
    <Tap label={course?.name} color={backgroundColor} onTap={onPressed}>
      <Row gap={12}>
        <Box
          width={90}
          height={120}
          radius={3}
          border={needImageBorder ? { width: 0.5, color: pale } : undefined}
          clip
        >
          <AdvancedImage
            url={course?.coverImage}
            width={90}
            height={120}
            fit="cover"
            useNativeDecode={SettingManager.instance.useNativeImageDecoder}
          />
        </Box>
        <Column flex={1} cross="stretch" gap={11}>
          <Text size={15} color={dark}>
            {course?.name}
          </Text>
          <Row main="between">
            <Text size={12} color={grey}>
              {`${lessons}节课${pureVideoLessons > 0 ? `+${pureVideoLessons}节福利课` : ""}`}
            </Text>
            {!course?.noRedPacket && challengeLessons !== 0 && (
              <Text size={12} color={grey}>
                {`挑战进度 ${challengeComplete}/${challengeLessons}`}
              </Text>
            )}
          </Row>
        </Column>
      </Row>
    </Tap>
  );
}

/** The lessons of a course that the learner owns. */
export function lessonsPageOf({ course, teacher }: CourseInfo, enterFrom: string): PageView {
  // The status is fixed as paid, so this suits owned courses only; one merely on offer would be
  // reported wrongly.
  return pages.AllLessonsContentPage({
    courseID: course?.id ?? "",
    enterFrom,
    extMap: {
      course_id: course?.id,
      course_name: course?.name,
      status: "paid",
      teacher_id: teacher?.id,
      teacher_name: teacher?.name,
    },
  });
}
