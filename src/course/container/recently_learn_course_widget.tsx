import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { dark, grey } from "@/common/constant/colors";
import { CourseDetailManager, loadCourse } from "@/common/manager/course_detail_manager";
import { onQZEvent } from "@/common/util/applog";
import { watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { courseIdOf } from "@/course/manager/course_manager";
import { type KnownLesson, lessonIn } from "@/course/util/find_lesson";
import { gotoClassOrChallengePageIfNeeded } from "@/course/util/tools";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { afterFrame } from "@/toolkit/frame";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import "@/course/container/recently_learn_course_widget.css";

interface RecentlyLearnCourseWidgetProps {
  currentTabIndex: number;
  onClose?: () => void;
}

const height = 60;
const enterFrom = "recently_learning_course";

/** Leads back to the lesson that was opened last. */
export class RecentlyLearnCourseWidget extends SafeState<RecentlyLearnCourseWidgetProps> {
  private shown: KnownLesson | undefined;

  protected override initState(): void {
    super.initState();
    const load = () => void this.loadCurrentLearningCourse();
    NotificationCenter.instance.addObserverWithName(this, "enterFirstHierarchy", load);
    this.observeLoginStatusChange(() => {
      this.setState(() => (this.shown = undefined));
      load();
    });
    if (isShownOn(this.props.currentTabIndex)) load();
  }

  protected override didUpdateWidget(old: Readonly<RecentlyLearnCourseWidgetProps>): void {
    const cameBack = !isShownOn(old.currentTabIndex) && isShownOn(this.props.currentTabIndex);
    if (cameBack && !this.shown) void this.loadCurrentLearningCourse();
  }

  private async loadCurrentLearningCourse(): Promise<void> {
    const isHere = watchLearner();
    const [lessonId] = await ClassProgressManager.instance.getCurrentStudyLessons();
    if (lessonId === undefined) return this.setState(() => (this.shown = undefined));
    if (lessonId === this.shown?.lesson.id) return;
    const next = await findLesson(lessonId);
    if (!next || !this.mounted || !isHere()) return;
    this.setState(() => (this.shown = next));
    afterFrame(() => this.report("show"));
  }

  private report(type: "show" | "click" | "close"): void {
    const { course, teacher } = this.shown?.course ?? {};
    const { lesson } = this.shown ?? {};
    onQZEvent("recently_learning_course", {
      extMap: {
        enter_from: this.props.currentTabIndex === 0 ? "home" : "mine_tab",
        type,
        course_id: course?.id,
        course_name: course?.name,
        lesson_id: lesson?.id,
        lesson_name: lesson?.name,
        teacher_id: teacher?.id,
        teacher_name: teacher?.name,
      },
    });
  }

  private open(lessonId: string | undefined): void {
    this.report("click");
    if (lessonId) void gotoClassOrChallengePageIfNeeded(lessonId, enterFrom);
  }

  private close(): void {
    this.report("close");
    this.props.onClose?.();
  }

  protected build(): ReactNode {
    if (!this.shown) return null;
    const { lesson, course } = this.shown;
    return (
      <div className="recent-lesson">
        <Tap height={height} onTap={() => this.open(lesson.id)}>
          <Row height="100%">
            <AdvancedImage
              url={lesson.coverImage}
              width={height}
              height={height}
              fit="cover"
              alignment="top"
            />
            <Column flex={1} cross="start" gap={4} padding={{ horizontal: 12 }}>
              <Text size={14} color={dark} maxLines={1}>
                {`最近学习：${lesson.name ?? ""}`}
              </Text>
              <Text size={12} color={grey} maxLines={1}>
                {`老师：${course.teacher?.name ?? ""}`}
              </Text>
            </Column>
            <Tap width={24} height={height} label="关闭" onTap={() => this.close()}>
              <Box height="100%" align="left">
                <Image name="images/ic_close.png" tint={0x33202020} width={10} height={10} />
              </Box>
            </Tap>
          </Row>
        </Tap>
      </div>
    );
  }
}

/** The tabs of the courses and of the learner herself. */
function isShownOn(tabIndex: number): boolean {
  return tabIndex === 0 || tabIndex === 4;
}

/** The kept course will do, unless it has grown since and lacks the lesson. */
async function findLesson(lessonId: string): Promise<KnownLesson | undefined> {
  const courseId = await courseIdOf(lessonId);
  if (!courseId) return undefined;
  const kept = await CourseDetailManager.instance.getCacheCourseDetail(courseId);
  return lessonIn(kept, lessonId) ?? lessonIn(await loadCourse(courseId), lessonId);
}
