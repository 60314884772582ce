/*
 * Shows the lessons of a course as a row of cards that scrolls sideways and brings the learner's
 * current lesson into view. The current lesson starts from the prop; when that is missing, or when
 * another course detail arrives, it is asked from ClassProgressManager and then kept in a field.
 * That field drives both the scroll position and the marking of the card. A tap on a card either
 * shows a toast or opens the lesson, and the cards are drawn from the lesson together with its
 * entry in lessonsStatus.
 */
import { createRef, type ReactNode } from "react";
import { LessonTagWidget } from "@/common/component/lesson_tag_widget";
import { QZToast } from "@/common/component/toast";
import { pale } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import type { CourseDetail, LessonContent } from "@/common/model/course_detail";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { isChallengePassed, lessonStatusText } from "@/course/util/lesson_status_text";
import { gotoClassOrChallengePageIfNeeded, inProduction } from "@/course/util/tools";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import "@/course/component/detail/lesson_horizontal_list.css";

/**
 * Exported because the page reserves the same height before the strip is mounted. It includes the
 * 2.5 above each card, so the card itself is 200 high.
 */
export const stripHeight = 202.5;
/**
 * The full step from one card to the next, margins included: 6.5 and 2.5 at the sides leave 150
 * for the picture. The scroll position is computed from it, so the style sheet must not add gaps
 * between the cards.
 */
const cardWidth = 159;

interface LessonHorizontalListProps {
  courseDetail: CourseDetail | undefined;
  /** The lesson that the learner is at, when it is known. */
  studyLessonId: string | undefined;
}

/** The lessons of a course side by side, opened at the one that the learner is at. */
export class LessonHorizontalList extends State<LessonHorizontalListProps> {
  private readonly strip = createRef<HTMLDivElement>();
  /**
   * A copy taken once at creation. From then on only updateCurrentStudyLesson changes it, so a new
   * value of the prop alone has no effect.
   */
  private studyLessonId = this.props.studyLessonId;

  private get lessons(): readonly LessonContent[] {
    return this.props.courseDetail?.lessons ?? [];
  }

  /**
   * With a known lesson the strip jumps there at once, so that it appears already in place.
   * Otherwise the answer comes later, when the strip may already be seen, and the move is smooth.
   */
  override componentDidMount(): void {
    super.componentDidMount();
    if (this.studyLessonId === undefined) void this.updateCurrentStudyLesson();
    else this.scrollToCurrentLesson("instant");
  }

  /**
   * Compared by identity: a new detail object asks for the progress again, even for the same
   * course. This also covers a strip that was mounted before its detail had come, since the first
   * request then ended without a course id.
   */
  protected override didUpdateWidget(old: LessonHorizontalListProps): void {
    if (old.courseDetail !== this.props.courseDetail) void this.updateCurrentStudyLesson();
  }

  private async updateCurrentStudyLesson(): Promise<void> {
    const courseId = this.props.courseDetail?.course?.id;
    if (courseId === undefined) return;
    // The answer replaces the earlier lesson even when that one came from the prop.
    const current = await ClassProgressManager.instance.getCourseProgress(courseId);
    this.setState(() => (this.studyLessonId = current));
    // Has to follow the assignment above, because the scroll looks up the lesson by this field.
    this.scrollToCurrentLesson("smooth");
  }

  /** The lesson before it stays in view. */
  private scrollToCurrentLesson(behavior: ScrollBehavior): void {
    // No match, as with a course whose lessons are not there yet, leaves the strip where it is.
    const index = this.lessons.findIndex(({ id }) => id === this.studyLessonId);
    if (index < 0) return;
    // The fifth lesson has index 4, so the strip moves to 3 * 159 = 477 and the fourth card stands
    // at the left edge. Math.max keeps the first lesson at 0 instead of -159.
    this.strip.current?.scrollTo({ left: Math.max(index - 1, 0) * cardWidth, behavior });
  }

  private tap(lesson: LessonContent): void {
    // The production check comes first, so such a lesson never opens, even when it has an id. A
    // finished lesson without an id does nothing.
    if (lesson.isInProduction) {
      QZToast.showToast(inProduction);
    } else if (lesson.id) {
      const { courseDetail: course } = this.props;
      void gotoClassOrChallengePageIfNeeded(lesson.id, "course_detail_card", { course, lesson });
    }
  }

  protected build(): ReactNode {
    return (
      <div ref={this.strip} className="lesson-strip" style={{ height: stripHeight }}>
        {this.lessons.map((lesson, index) => (
          <Tap
            key={lesson.id ?? index}
            label={lesson.name}
            width={cardWidth}
            height={stripHeight}
            onTap={() => this.tap(lesson)}
          >
            {this.buildCard(lesson)}
          </Tap>
        ))}
      </div>
    );
  }

  /**
   * The inner stack clips its content to the rounded corners. The free mark and the badge of a
   * passed challenge are drawn in the outer one instead, so that they can reach over the card's
   * edge and are not cut off.
   */
  private buildCard(lesson: LessonContent): ReactNode {
    const { courseDetail } = this.props;
    const status = courseDetail?.lessonsStatus?.get(lesson.id ?? "");
    const isComing = lesson.isInProduction;
    // A lesson still in production is darkened evenly behind its mark in the middle. The others
    // darken only from half way down, where the white name and the status label stand, and leave
    // the upper part of the picture clear.
    const shade = isComing
      ? "linear-gradient(#00000066, #00000066)"
      : "linear-gradient(transparent 50%, #00000080 99%)";
    // Decides between two marks in the same corner: a passed challenge gets the badge and loses
    // the type tag. A lesson without a challenge never counts as passed here, whatever its status
    // says.
    const isPassed = lesson.hasChallenge && isChallengePassed(status);
    return (
      <Stack height={stripHeight}>
        <Stack
          margin={{ left: 6.5, top: 2.5, right: 2.5 }}
          height={stripHeight - 2.5}
          radius={12}
          border={{ width: 0.5, color: pale }}
          clip
        >
          <AdvancedImage
            url={lesson.coverImage}
            width="100%"
            height="100%"
            fit="cover"
            useNativeDecode={SettingManager.instance.useNativeImageDecoder}
          />
          <Box left={0} top={0} width="100%" height="100%" background={shade} />
          {isComing && <ComingMark />}
          <Box left={8} right={8} top={148}>
            <Text size={13} color={0xffffffff} maxLines={2}>
              {lesson.name}
            </Text>
          </Box>
          {!isComing && (
            <StatusLabel
              text={lessonStatusText(lesson, status, lesson.id === this.studyLessonId)?.text}
              isLearning={lesson.id === this.studyLessonId}
            />
          )}
          {courseDetail?.hasFeedbackAndVideoLesson && lesson.showsTypeTag && !isPassed && (
            <Box left={-0.5} top={-0.5}>
              <LessonTagWidget lesson={lesson} />
            </Box>
          )}
        </Stack>
        {!isComing && courseDetail && !courseDetail.hasBought && lesson.free && (
          <Box right={0} top={0}>
            <Image name="images/ic_lesson_free.png" width={47} height={47} />
          </Box>
        )}
        {isPassed && (
          <Box left={0} top={4.5}>
            <Image name="images/class/label_challenge_success.png" height={32} />
          </Box>
        )}
      </Stack>
    );
  }
}

function ComingMark() {
  return (
    <Column left={0} top={0} width="100%" height="100%" main="center" gap={8}>
      <Image name="images/ic_lesson_recording.png" width={34} height={20} />
      <Text size={15} color={0xffffffff}>
        制作中
      </Text>
    </Column>
  );
}

/** A passed challenge has a badge of its own. */
function StatusLabel({ text, isLearning }: { text: string | undefined; isLearning: boolean }) {
  // The test is on the wording that lessonStatusText returns, so a change of that text there must
  // be repeated here, or the card would show its success twice.
  if (!text || text.includes("挑战成功")) return null;
  // The colour is part of the picture's file name, so a new colour needs a picture of its own.
  const color = isLearning ? "orange" : "blue";
  return (
    <Stack left={8} top={126} height={18}>
      <Box left={0} top={0} width="100%" height="100%">
        <Image name={`images/class/bg_label_${color}.png`} width="100%" height={18} fit="fill" />
      </Box>
      <Box height={18} padding={{ horizontal: 6 }} align="center">
        <Text size={11} color={0xffffffff}>
          {text}
        </Text>
      </Box>
    </Stack>
  );
}
