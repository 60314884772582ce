/*
 * Draws a small badge of fixed size with the kind of a lesson on it. Text, colour and gradient
 * come together from one of two constants, so they cannot be mixed up.
 */
import { AsyncText } from "@/common/component/async_text";
import type { LessonContent } from "@/common/model/course_detail";
import { Box } from "@/toolkit/layout";

const video = {
  text: "视频课",
  color: 0xff291b00,
  background: "linear-gradient(176deg, #ffed79 57%, #f3d416 98%)",
};
const interactive = {
  text: "AI互动课",
  color: 0xffffffff,
  background: "linear-gradient(290deg, #0518d9 3%, #545eff 45%)",
};

/** Says on a lesson's picture what kind of lesson it is. */
export function LessonTagWidget({ lesson }: { lesson: LessonContent }) {
  // There is no third look: whatever is not a pure video lesson is shown as interactive.
  const { text, color, background } = lesson.isPureVideoLesson ? video : interactive;
  return (
    <Box width={53} height={17} radius={[3, 0, 3, 0]} background={background} align="center">
      <AsyncText data={text} style={{ size: 11, color }} />
    </Box>
  );
}
