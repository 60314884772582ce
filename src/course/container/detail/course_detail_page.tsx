import type { ReactNode } from "react";
import { CommonPageRoute } from "@/common/component/common_route";
import { CustomizedButton } from "@/common/component/customized_button";
import { StatusView } from "@/common/component/loaded_view";
import { PageRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { CourseShareDialog } from "@/common/component/share_dialog";
import { dark, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { asset, Images } from "@/common/constant/images";
import { CourseDetailManager, loadCourse } from "@/common/manager/course_detail_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { ShareContentType } from "@/common/manager/share_manager";
import { StayTimeManager } from "@/common/manager/stay_time_manager";
import type { CourseDetail } from "@/common/model/course_detail";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { onQZEvent } from "@/common/util/applog";
import { showPopup } from "@/common/util/dialog_queue";
import { NotificationCenter } from "@/common/util/notification_center";
import { yuan } from "@/common/util/number_text";
import type { PageStatus } from "@/common/util/page_status";
import { ReplyOrder } from "@/common/util/reply_order";
import { currentRouteName } from "@/common/util/route_utils";
import { BonusSlideShow } from "@/course/component/detail/bonus_slide_show";
import { CourseDetailContent } from "@/course/component/detail/course_detail_content";
import { PullDown } from "@/course/component/detail/pull_down";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import {
  getRedPacketBroadcastInfo,
  type RedPacketBroadcast,
} from "@/course/manager/red_package_manager";
import { gotoClassOrChallengePageIfNeeded } from "@/course/util/tools";
import { withPurchase } from "@/course/util/with_purchase";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { buyCourse } from "@/pay/manager/course_pay_manager";
import { currencyUnit } from "@/pay/util/currency_unit";
import { Image } from "@/toolkit/image";
import { Box, Row, Stack } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import type { LifecycleState } from "@/toolkit/platform_channel";
import { ScrollView } from "@/toolkit/scroll_view";
import type { Subscription } from "@/toolkit/stream";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import "@/course/container/detail/course_detail_page.css";
import { Timer } from "@/toolkit/timer";

interface CourseDetailPageArgs {
  courseId: string;
  enterFrom?: string | undefined;
}

const pageName = "course_detail";
const allLessonsRoute = "/AllLessonsContentPage";
const reportedRoutes = new Set<string | undefined>(["/CourseDetailPage", allLessonsRoute]);
const moveInTime = 300;
const titleOffset = 20;
const barHeight = 80;
const log = (text: string) => void Alog.info("QZCourseDetail", text);

/** Ends the stay that is being measured, as when another course takes the place of one. */
let endStay: (() => void) | undefined;

/** One course, with the ways to try, buy and attend it. */
export class CourseDetailPage extends PageRouteAware(SafeState<CourseDetailPageArgs>) {
  private detail: CourseDetail | undefined;
  private readonly order = new ReplyOrder();
  private hasFailed = false;
  /** Since the page was opened; an answer can be older. */
  private boughtCourses: string[] = [];
  private studyLessonId: string | undefined;
  private broadcast: RedPacketBroadcast[] = [];
  private isReady = false;
  private isTitleWhite = false;
  private isAllLessonsOpen = false;
  private cameFromBackground = false;
  private lifecycle: Subscription | undefined;
  private readonly endStay = (): void => this.leave();

  protected override initState(): void {
    super.initState();
    const { courseId } = this.props;
    this.lifecycle = platform.lifecycleChanges.listen((state) => this.onLifecycle(state));
    void ClassProgressManager.instance
      .getCourseProgress(courseId)
      .then((lessonId) => (this.studyLessonId = lessonId));
    NotificationCenter.instance.addObserverWithName(this, "buyOrRedeemCourse", ({ data }) => {
      this.boughtCourses.push(...(data ?? []));
      this.setState(() => (this.detail &&= withPurchase(this.detail, data)));
    });
    NotificationCenter.instance.addObserverWithName(
      this,
      "challengePassed",
      () => void this.reload(),
    );
    this.beginStay();
    void this.loadFirst();
    void getRedPacketBroadcastInfo(courseId).then((lines) =>
      this.setState(() => (this.broadcast = lines)),
    );
    this.own(Timer.once(moveInTime, () => this.setState(() => (this.isReady = true))));
  }

  /** What is known from before shows until the service has answered. */
  private async loadFirst(): Promise<void> {
    const { courseId } = this.props;
    void this.reload().then(() => this.report("enter_course_detail"));
    const known = await CourseDetailManager.instance.getCacheCourseDetail(courseId);
    if (known) this.setState(() => (this.detail ??= known));
  }

  private async reload(): Promise<void> {
    const isLatest = this.order.next();
    this.setState(() => (this.hasFailed = false));
    const detail = await loadCourse(this.props.courseId);
    this.setState(() => {
      this.hasFailed = !detail;
      if (detail && isLatest()) this.detail = withPurchase(detail, this.boughtCourses);
    });
  }

  private get status(): PageStatus {
    if (this.detail) return "success";
    return this.hasFailed ? "error" : "loading";
  }

  private get eventFields() {
    const { course, teacher, hasBought } = this.detail ?? {};
    return {
      course_id: course?.id,
      course_name: course?.name,
      status: hasBought === undefined ? undefined : hasBought ? "paid" : "forsale",
      teacher_id: teacher?.id,
      teacher_name: teacher?.name,
      enter_from: this.props.enterFrom,
    };
  }

  private report(event: "enter_course_detail" | "leave_course_detail", enterFrom?: string): void {
    const stay_time =
      event === "leave_course_detail"
        ? StayTimeManager.instance.getPageStayTime(pageName)
        : undefined;
    const extMap = { ...this.eventFields, stay_time, ...(enterFrom && { enter_from: enterFrom }) };
    onQZEvent(event, { extMap });
  }

  private beginStay(): void {
    const stayTime = StayTimeManager.instance;
    if (endStay !== this.endStay && !stayTime.isHasLeavePage(pageName)) endStay?.();
    endStay = this.endStay;
    stayTime.enterPage(pageName);
  }

  private enter(enterFrom: string): void {
    this.beginStay();
    this.report("enter_course_detail", enterFrom);
  }

  private leave(enterFrom?: string): void {
    StayTimeManager.instance.leavePage(pageName);
    this.report("leave_course_detail", enterFrom);
  }

  override didPushNext(): void {
    if (!this.isAllLessonsOpen) this.leave();
  }

  override didPopNext(): void {
    // The list of all lessons tells itself when one was opened from it.
    const hasLeft = StayTimeManager.instance.isHasLeavePage(pageName);
    if (!this.isAllLessonsOpen || hasLeft) {
      this.cameFromBackground = false;
      this.enter("learning_page");
    }
    this.isAllLessonsOpen = false;
    void this.reload();
  }

  private onLifecycle(state: LifecycleState): void {
    if (!reportedRoutes.has(currentRouteName())) return;
    if (state === "paused") this.leave(this.cameFromBackground ? "backstage" : undefined);
    if (state === "resumed") {
      this.cameFromBackground = true;
      this.enter("backstage");
    }
  }

  protected override dispose(): void {
    this.lifecycle?.cancel();
    if (endStay === this.endStay) {
      this.leave();
      endStay = undefined;
    }
    super.dispose();
  }

  private async attend(): Promise<void> {
    const enterFrom = "course_detail_bottom";
    const { detail: course } = this;
    const { hasBought = false, lessons = [] } = course ?? {};
    const [lesson] = lessons;
    const lessonId = hasBought
      ? await ClassProgressManager.instance.getCourseProgress(this.props.courseId)
      : lessons.find(({ free }) => free)?.id;
    const chosen = lessonId ?? lesson?.id;
    if (!chosen) {
      void Alog.error("QZCourseDetail", "go to attend class, lessonId为空");
      return;
    }
    const isFree = lessonId !== undefined;
    void gotoClassOrChallengePageIfNeeded(chosen, enterFrom, { isFree, course, lesson });
    log(`go to attend class, lessonId = ${chosen}`);
  }

  private buy(): void {
    if (this.detail) void buyCourse(this.detail, "course_detail");
  }

  private async share(): Promise<void> {
    if ((await DevicePlugin.instance.getChannelName()) === "test_flight") return;
    const { detail } = this;
    const builder = () => (
      <CourseShareDialog
        imageUrl={detail?.course?.coverImage}
        shareContentType={ShareContentType.courseDetail}
        courseID={this.props.courseId}
        {...(detail && { courseDetail: detail })}
      />
    );
    void showPopup({ context: this.context, builder });
  }

  private openAllLessons(): void {
    log("gotoAllLessonsPage");
    this.isAllLessonsOpen = true;
    const page = pages.AllLessonsContentPage({
      courseDetail: this.detail,
      courseID: this.props.courseId,
      enterFrom: pageName,
      extMap: this.eventFields,
    });
    void this.context.navigator.push(new CommonPageRoute({ page, name: allLessonsRoute }));
  }

  private get showRedPacketInfo(): boolean {
    if (SettingManager.instance.reviewModeEnabled || this.detail?.course?.noRedPacket) return false;
    return Boolean(this.detail?.countInfo?.challengeLessons);
  }

  private onScroll(offset: number): void {
    const isTitleWhite = offset > titleOffset;
    if (isTitleWhite !== this.isTitleWhite) this.setState(() => (this.isTitleWhite = isTitleWhite));
  }

  protected build(): ReactNode {
    return (
      <Stack height="100%" color={0xffffffff}>
        <StatusView
          status={this.status}
          load={() => void this.reload()}
          build={() => this.buildCourse()}
        />
        {this.buildTitleBar()}
      </Stack>
    );
  }

  private buildCourse(): ReactNode {
    const { bottom } = this.padding;
    return (
      <>
        <PullDown color={yellow}>
          <ScrollView
            height="100%"
            padding={{ bottom: barHeight + bottom }}
            onScroll={(offset) => this.onScroll(offset)}
          >
            <CourseDetailContent
              detail={this.detail}
              studyLessonId={this.studyLessonId}
              isReady={this.isReady}
              showRedPacketInfo={this.showRedPacketInfo}
              onAllLessons={() => this.openAllLessons()}
            />
          </ScrollView>
        </PullDown>
        <Box left={0} right={0} bottom={0} color={0xffffffff} padding={{ bottom }}>
          {this.buildButtons()}
        </Box>
      </>
    );
  }

  private buildTitleBar(): ReactNode {
    const { top } = this.padding;
    const hasBroadcast = this.showRedPacketInfo && this.isReady && this.broadcast.length > 0;
    return (
      <Box left={0} right={0} top={0}>
        <div className={this.isTitleWhite ? "fill course-title shown" : "fill course-title"} />
        <Stack padding={{ top }}>
          <Row height={40} main="between">
            <Tap
              label="返回"
              padding={{ horizontal: 15, vertical: 9 }}
              onTap={() => void this.context.navigator.maybePop()}
            >
              {asset(Images.blackBackIcon)}
            </Tap>
            {hasBroadcast && <BonusSlideShow data={this.broadcast} />}
            <Tap
              label="分享"
              padding={{ left: 4, top: 15, right: 15, bottom: 15 }}
              onTap={() => void this.share()}
            >
              {asset(Images.blackMoreIcon)}
            </Tap>
          </Row>
        </Stack>
      </Box>
    );
  }

  private buildButtons(): ReactNode {
    const titleStyle = { size: 15, weight: 600, color: dark };
    const attend = () => void this.attend();
    if (this.detail?.hasBought) {
      return (
        <Box height={barHeight} padding={15}>
          <CustomizedButton
            title="立即上课"
            titleStyle={titleStyle}
            buttonColor={yellow}
            onTap={attend}
          />
        </Box>
      );
    }
    const width = (159 * this.context.screen.width) / 375;
    const { price } = this.detail?.course ?? {};
    const cost = price === undefined ? "" : priceText(price) + currencyUnit();
    return (
      <Stack height={barHeight}>
        <Row height={barHeight} main="between" padding={15}>
          <CustomizedButton
            width={width}
            title="免费体验"
            titleStyle={titleStyle}
            buttonColor={0xffffffff}
            borderWidth={0.5}
            borderColor={0xffdedede}
            onTap={attend}
          />
          <CustomizedButton
            width={width}
            title={`立即购买${cost}`}
            titleStyle={titleStyle}
            buttonColor={yellow}
            enable={price !== undefined}
            onTap={() => this.buy()}
          />
        </Row>
        {this.buildGift()}
      </Stack>
    );
  }

  private buildGift(): ReactNode {
    const count = this.detail?.countInfo?.pureVideoLessons;
    if (!count) return null;
    return (
      <Stack right={15} top={5}>
        <Image name="images/course_label_bg.png" width={74} height={20} />
        <Box right={6} top={1.5}>
          <Text size={10} weight={QZFonts.medium} color={0xffffffff}>
            {`限时赠${count}节`}
          </Text>
        </Box>
      </Stack>
    );
  }
}

/** With decimals only where there are some. */
function priceText(price: number): string {
  return price % 100 === 0 ? String(price / 100) : yuan(price);
}
