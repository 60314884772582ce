import type { ReactNode } from "react";
import { CloseButtonWidget } from "@/common/component/customized_button";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { StatusView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { loadCourse } from "@/common/manager/course_detail_manager";
import { LessonInteractType, LessonStatusType } from "@/common/model/lesson_types";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { EnterFromType } from "@/common/util/client_ab_test_helper";
import type { PageStatus } from "@/common/util/page_status";
import { isSameRoute } from "@/common/util/route_utils";
import { EnhanceClassWidget } from "@/course/component/class/enhance_class_widget";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { CourseManager } from "@/course/manager/course_manager";
import { checkDuetResource } from "@/course/manager/duet_resource_logic";
import type { Lesson } from "@/course/model/lesson";
import { VideoPosition } from "@/course/model/video";
import type { ClassStart } from "@/course/redux/state/enhance_class_state";
import { lessonRoute, removeChallengeBelow } from "@/course/util/tools";
import { pages } from "@/pages";
import { Box, Stack } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { Timer } from "@/toolkit/timer";

type Part = "class" | "challenge";

interface ClassDetailPageArgs {
  lessonId: string;
  enterFrom: string;
  /** What is shown however far the learner is. */
  directly?: Part | undefined;
}

const moveInTime = 300;

/** Opens a lesson where the learner left it, or its challenge when she has taken the lesson. */
export class ClassDetailPage extends SafeState<ClassDetailPageArgs> {
  private lesson: ClassStart | undefined;
  private status: PageStatus = "loading";
  private isReady = false;
  private part: Part | undefined;

  protected override initState(): void {
    super.initState();
    this.own(
      Timer.once(moveInTime, () => {
        this.isReady = true;
        this.choosePart();
      }),
    );
    void this.load();
  }

  private async load(): Promise<void> {
    this.setState(() => (this.status = "loading"));
    this.lesson = await this.fetch();
    if (this.lesson) this.choosePart();
    else this.setState(() => (this.status = "error"));
  }

  private async fetch(): Promise<ClassStart | undefined> {
    const { lessonId, enterFrom } = this.props;
    const lesson = await CourseManager.instance.getClassDetail(lessonId);
    // Who closes the lesson before it comes has not begun it, and may have signed out.
    if (typeof lesson === "string" || !this.mounted) return undefined;
    const progress = ClassProgressManager.instance;
    const { avatar } = lesson.teacher ?? {};
    if (avatar) void progress.saveLatestChallengeLesson(lessonId, avatar);
    const courseDetail = await loadCourse(lesson.courseId ?? "");
    const position = await positionIn(lesson, enterFrom);
    const isPlayable = lesson.videoForVideoKey(position.videoId)?.vid !== undefined;
    const hasNothing = this.partOf(lesson) === "class" && !isPlayable;
    if (!courseDetail || hasNothing || !this.mounted) return undefined;
    void progress.recordCourseProgress(lesson.courseId, lesson.lessonId);
    return { lesson, courseDetail, position, enterFrom };
  }

  protected override dispose(): void {
    // The lesson whose place this one has taken may have been a landscape one.
    if (!this.part && !isSameRoute(lessonRoute)) void platform.setOrientation("portraitUp");
    super.dispose();
  }

  private partOf({ interactType, hasChallenge, status = 0 }: Lesson): Part {
    const isTaken = hasChallenge && status >= LessonStatusType.classFinished;
    const hasNoClass = interactType === LessonInteractType.noClass;
    return this.props.directly ?? (hasNoClass || isTaken ? "challenge" : "class");
  }

  private choosePart(): void {
    if (!this.lesson || !this.isReady) return;
    const { lessonId, enterFrom } = this.props;
    const { lesson } = this.lesson;
    const part = this.partOf(lesson);
    if (part === "class" && lesson.hasChallenge) void checkDuetResource(lessonId);
    if (part === "challenge" && EnterFromType.fromChallenge(enterFrom)) {
      removeChallengeBelow(this.context.route);
    }
    this.setState(() => (this.part = part));
  }

  private async retry(load: () => void): Promise<void> {
    const status = await ReachabilityPlugin.instance.currentReachabilityStatus();
    if (status !== NetworkStatus.notReachable) load();
    else QZToast.showToast("网络不给力", { duration: QZToast.shortShowDuration });
  }

  protected build(): ReactNode {
    const { lessonId, enterFrom } = this.props;
    if (this.part === "challenge") return pages.DuetChallengePage({ lessonId, enterFrom }).view;
    if (this.part && this.lesson) return <EnhanceClassWidget {...this.lesson} />;
    return (
      <Stack height="100%" color={0xff000000}>
        <StatusView
          status={this.status}
          progressColor={0xfff8e71c}
          load={() => void this.load()}
          failed={({ isBusy, onPressed }) => (
            <Box width="100%" height="100%" color={0xffffffff}>
              {EmptyDataSetWidget.networkError({
                isBusy,
                onPressed: () => void this.retry(onPressed),
              })}
            </Box>
          )}
          build={() => null}
        />
        <Box left={0} top={0}>
          <CloseButtonWidget />
        </Box>
      </Stack>
    );
  }
}

/**
 * A place that the lesson no longer has leads to its start, and so does the end of one that leads on
 * to a challenge.
 */
async function positionIn(lesson: Lesson, enterFrom: string): Promise<VideoPosition> {
  const known = await ClassProgressManager.instance.getLessonProgress(lesson.lessonId);
  const video = lesson.videoForVideoKey(known?.videoId);
  const isAtEnd = lesson.hasChallenge && known?.playCompleted && video?.isLast;
  if (known && video?.vid && !isAtEnd && enterFrom !== "challenge_goback") return known;
  return VideoPosition.fromMap({ video_id: lesson.startVideoIndex, begin_ms: 0 });
}
