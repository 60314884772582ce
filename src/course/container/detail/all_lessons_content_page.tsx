import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { StatusView } from "@/common/component/loaded_view";
import { ProgressBar } from "@/common/component/progress_bar";
import { PageRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { dark, grey } from "@/common/constant/colors";
import { CourseDetailManager } from "@/common/manager/course_detail_manager";
import { StayTimeManager } from "@/common/manager/stay_time_manager";
import type { CourseDetail, LessonContent } from "@/common/model/course_detail";
import { onQZEvent } from "@/common/util/applog";
import { NotificationCenter } from "@/common/util/notification_center";
import type { PageStatus } from "@/common/util/page_status";
import { ReplyOrder } from "@/common/util/reply_order";
import { lessonCount } from "@/course/component/detail/course_detail_content";
import { LessonWidget } from "@/course/component/detail/lesson_widget";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { gotoClassOrChallengePageIfNeeded, inProduction } from "@/course/util/tools";
import { withPurchase } from "@/course/util/with_purchase";
import { Alog } from "@/packages/zr_alog/alog";
import { Box, Column, Row } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

interface AllLessonsContentPageArgs {
  /** What the opener knows of the course. */
  courseDetail?: CourseDetail | undefined;
  courseID: string;
  enterFrom: string;
  /** What the opener's events say of the course. */
  extMap?: Record<string, unknown> | undefined;
}

const ownCourses = new Set(["mine_tab", "mine_course"]);
const fromDetail = "course_detail";
const infoLog = (text: string) => void Alog.info("QZAllLessons", text);

/** Every lesson of a course, opened at the one that the learner is at. */
export class AllLessonsContentPage extends PageRouteAware(SafeState<AllLessonsContentPageArgs>) {
  private readonly list = new ViewKey<ListRows>();
  private detail = this.props.courseDetail;
  private readonly order = new ReplyOrder();
  /** Since the page was opened; an answer can be older. */
  private boughtCourses: string[] = [];
  private status: PageStatus = this.detail ? "success" : "loading";
  private progress: string | undefined;
  private scrolledTo: string | undefined;

  private get lessons(): readonly LessonContent[] {
    return this.detail?.lessons ?? [];
  }

  protected override initState(): void {
    super.initState();
    const { extMap, enterFrom, courseID } = this.props;
    if (extMap) onQZEvent("course_detail_more", { extMap: { ...extMap, enter_from: enterFrom } });
    if (this.detail) {
      void this.findLearnLesson();
    } else {
      void CourseDetailManager.instance.getCacheCourseDetail(courseID).then((detail) => {
        if (detail?.lessons?.length && !this.detail) this.show(detail);
      });
      void this.loadData();
    }
    NotificationCenter.instance.addObserverWithName(this, "buyOrRedeemCourse", ({ data }) => {
      this.boughtCourses.push(...(data ?? []));
      this.setState(() => (this.detail &&= withPurchase(this.detail, data)));
      if (data?.includes(this.detail?.course?.id ?? "")) void this.loadData();
    });
    NotificationCenter.instance.addObserverWithName(
      this,
      "challengePassed",
      () => void this.loadData(),
    );
  }

  private async loadData(): Promise<void> {
    const isLatest = this.order.next();
    if (this.status !== "success") this.setState(() => (this.status = "loading"));
    const detail = await CourseDetailManager.instance.getCourseDetail(this.props.courseID);
    if (typeof detail === "string") {
      const hasList = this.status === "success" && this.lessons.length > 0;
      if (!hasList) this.setState(() => (this.status = "error"));
      else if (this.context.route?.isCurrent) {
        QZToast.showHud("出现错误，请重试", { duration: QZToast.middleShowDuration });
      }
    } else if (!isLatest()) {
      return;
    } else if (detail.lessons?.length) {
      this.show(withPurchase(detail, this.boughtCourses));
    } else {
      this.setState(() => (this.status = "emptyData"));
    }
  }

  private show(detail: CourseDetail): void {
    this.setState(() => {
      this.detail = detail;
      this.status = "success";
    });
    void this.findLearnLesson();
  }

  private async findLearnLesson(): Promise<void> {
    const progress = await ClassProgressManager.instance.getCourseProgress(this.detail?.course?.id);
    if (!this.mounted) return;
    if (progress !== this.progress) {
      this.scrolledTo = undefined;
      this.setState(() => (this.progress = progress));
    }
    const isListed = this.lessons.some(({ id }) => id === progress);
    if (!progress || !isListed || progress === this.scrolledTo) return;
    this.scrolledTo = progress;
    this.own(Timer.once(300, () => this.list.state?.showRow(progress)));
  }

  override didPushNext(): void {
    const { enterFrom, extMap } = this.props;
    if (enterFrom !== fromDetail) return;
    // The time spent here counts for the course's page.
    const stayTime = StayTimeManager.instance;
    stayTime.leavePage(fromDetail);
    const stay_time = stayTime.getPageStayTime(fromDetail);
    onQZEvent("leave_course_detail", { extMap: { ...extMap, stay_time } });
  }

  override didPopNext(): void {
    void this.findLearnLesson();
    void this.loadData();
  }

  private tap(lesson: LessonContent): void {
    if (lesson.isInProduction) {
      QZToast.showToast(inProduction);
      return;
    }
    if (!lesson.id) return;
    const { courseDetail, enterFrom } = this.props;
    // What only this page knows can be a stored copy.
    const course = courseDetail && this.detail;
    const isFree = ownCourses.has(enterFrom);
    void gotoClassOrChallengePageIfNeeded(lesson.id, "subcourse_page", { isFree, course, lesson });
    infoLog(`gotoAttendClassPage, lesson id:${lesson.id}`);
  }

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={0xffffffff}>
        <CustomizedAppBar context={this.context} title={this.detail?.course?.name ?? ""} />
        <Box flex={1}>
          <StatusView
            status={this.status}
            load={() => this.loadData()}
            progressColor={0xffd1d1d1}
            build={() => this.buildLessons()}
          />
        </Box>
      </Column>
    );
  }

  private buildLessons(): ReactNode {
    return (
      <Column height="100%" cross="stretch">
        <Row gap={8} padding={{ horizontal: 15, vertical: 10 }} cross="baseline">
          <Text size={15} weight={500} color={dark}>
            全部课程
          </Text>
          <Text size={12} color={grey}>
            {lessonCount(this.detail)}
          </Text>
        </Row>
        <ScrollView flex={1}>
          <ListRows
            viewKey={this.list}
            items={this.lessons}
            keyOf={({ id }, index) => id ?? index}
            itemBuilder={(lesson) => this.buildLesson(lesson)}
          />
        </ScrollView>
        {this.buildProgress()}
      </Column>
    );
  }

  private buildLesson(lesson: LessonContent): ReactNode {
    const { detail } = this;
    return (
      <LessonWidget
        lesson={lesson}
        status={detail?.lessonsStatus?.get(lesson.id ?? "")}
        learning={lesson.id !== undefined && lesson.id === this.progress}
        hasBought={detail?.hasBought ?? false}
        noRedPacket={detail?.course?.noRedPacket ?? false}
        showTag={detail?.hasFeedbackAndVideoLesson ?? false}
        onTap={() => this.tap(lesson)}
      />
    );
  }

  private buildProgress(): ReactNode {
    const { challengeComplete = 0, challengeLessons = 0 } = this.detail?.countInfo ?? {};
    if (challengeLessons === 0 || this.props.courseDetail?.course?.noRedPacket) return null;
    return (
      <Box margin={{ horizontal: 15, bottom: this.padding.bottom }} height={50}>
        <Row main="between" padding={{ top: 8, bottom: 6 }}>
          <Text size={12}>{`已挑战成功 ${challengeComplete}节课`}</Text>
          <Text size={12}>{`共${challengeLessons}节课`}</Text>
        </Row>
        <ProgressBar progress={challengeComplete / challengeLessons} trackColor={0x4cbdbdbd} />
      </Box>
    );
  }
}
