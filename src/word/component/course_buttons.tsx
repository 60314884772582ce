/*
 * Offers two buttons below a course's video, one leading to its lesson and one to the course. Both
 * hand on the same `enterFrom`, and both get their looks from `CourseButton`.
 */
import { AsyncText } from "@/common/component/async_text";
import { gotoClassOrChallengePageIfNeeded, gotoCourseDetailPage } from "@/course/util/tools";
import { Box, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import type { VideoFeed } from "@/word/model/video_feed";

const enterFrom = "feed";
const height = 42.5;

/** The ways from a course's video to the course. */
export function CourseButtons({ feed }: { feed: VideoFeed }) {
  const { lessonId, courseId } = feed;
  // Without a lesson neither button is shown, even if the course is known. A missing `courseId`
  // alone leaves both standing, but a tap on the second then does nothing.
  if (!lessonId) return null;
  return (
    <Row main="center" gap={29} padding={{ top: 13 }}>
      <CourseButton
        text="试听本课"
        onTap={() => void gotoClassOrChallengePageIfNeeded(lessonId, enterFrom)}
      />
      <CourseButton
        text="查看课程"
        onTap={() => courseId && void gotoCourseDetailPage(courseId, { enterFrom })}
      />
    </Row>
  );
}

/**
 * A radius of half the height, 21.25, makes the ends round.
 */
function CourseButton({ text, onTap }: { text: string; onTap: () => void }) {
  return (
    <Tap onTap={onTap} minWidth={158} height={height} radius={height / 2} color={0xffffffff}>
      <Box height="100%" align="center">
        <AsyncText data={text} style={{ color: 0xff000000, size: 16 }} />
      </Box>
    </Tap>
  );
}
