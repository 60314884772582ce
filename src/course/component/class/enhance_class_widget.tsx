import type { ReactNode } from "react";
import { LandscapeShareDialog } from "@/common/component/landscape_share_dialog";
import { SafeState } from "@/common/component/safe_state";
import { TitleBarWidget } from "@/common/component/title_bar_widget";
import { QZToast } from "@/common/component/toast";
import { asset, Images } from "@/common/constant/images";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { ScreenRecordPlugin } from "@/common/plugin/screen_record_plugin";
import { showPopup } from "@/common/util/dialog_queue";
import { NotificationCenter } from "@/common/util/notification_center";
import { LandscapeRightModeMixin } from "@/common/util/orientation_util";
import { executeWithPermission } from "@/common/util/permission_guards";
import { pageInFront } from "@/common/util/route_utils";
import { ClassBottomBar } from "@/course/component/class/class_bottom_bar";
import { ClassDescriptionWidget } from "@/course/component/class/class_description_widget";
import { ClassEndWidget } from "@/course/component/class/class_end_widget";
import { ClassFinishedWidget } from "@/course/component/class/class_finished_widget";
import { ClassInteractPanel } from "@/course/component/class/class_interact_panel";
import { ClassShareDialog } from "@/course/component/class/class_share_dialog";
import { LandscapeTitleBar } from "@/course/component/class/landscape_title_bar";
import { LessonLandscapeList } from "@/course/component/class/lesson_landscape_list";
import { SelectSentenceWidget } from "@/course/component/class/select_sentence_widget";
import { SlidingBar } from "@/course/component/class/sliding_bar";
import { VideoPlayerWidget } from "@/course/component/class/video_player_widget";
import { ClassController } from "@/course/manager/class_controller";
import { ClassFilm } from "@/course/manager/class_film";
import {
  ClassProgressManager,
  LessonProgressStatus,
} from "@/course/manager/class_progress_manager";
import { CourseManager } from "@/course/manager/course_manager";
import { enhanceClassKey } from "@/course/redux/enhance_class_store";
import type { ClassStart, EnhanceClassState } from "@/course/redux/state/enhance_class_state";
import { showVideoAutoPlayDialog } from "@/course/util/course_dialog";
import { hasNetwork } from "@/course/util/network_wait";
import {
  gotoChallengePageById,
  gotoClassOrChallengePageIfNeeded,
  inProduction,
  removeChallengeBelow,
} from "@/course/util/tools";
import { withPurchase } from "@/course/util/with_purchase";
import { StoreConnector, StoreProvider } from "@/packages/kw_redux/store_binding";
import { Alog } from "@/packages/zr_alog/alog";
import { Image } from "@/toolkit/image";
import { Stack } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { PopScope } from "@/toolkit/route_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Timer } from "@/toolkit/timer";

const startZone = 3000;
/** Dialogs and panels are gone by then. */
const moveOnWait = 100;

/** A lesson: clips of a teacher, sentences to read after her, and what follows from the reading. */
export class EnhanceClassWidget extends LandscapeRightModeMixin(SafeState<ClassStart>) {
  readonly isLandscapeRightMode = this.props.lesson.isLandscapeMode;
  /** The next lesson has a direction of its own. */
  shouldDispose = true;
  private readonly film = this.own(new ClassFilm());
  private readonly controller = this.own(
    new ClassController(this.props, this.film, () => showVideoAutoPlayDialog(this.context)),
  );
  private readonly share = new ViewKey<LandscapeShareDialog>();
  private isFilmed = false;
  private movingOn: Timer | undefined;

  protected override initState(): void {
    super.initState();
    const { controller } = this;
    controller.onChallenge = () => void this.goToChallenge();
    this.tellStart();
    this.own(
      ReachabilityPlugin.instance.onReachabilityChanged.listen((status) => {
        if (status !== NetworkStatus.notReachable) void controller.checkNetwork();
        void this.film.adjustResolution(status);
      }),
    );
    this.own(platform.lifecycleChanges.listen((state) => controller.onLifecycle(state)));
    // What was slow to load may come while the learner is elsewhere.
    if (platform.lifecycle !== "resumed") controller.cover("inactive", true);
    if (this.context.route?.isCurrent === false) controller.cover("route", true);
    NotificationCenter.instance.addObserverWithName(this, "buyOrRedeemCourse", ({ data }) =>
      controller.change({ courseDetail: withPurchase(controller.state.courseDetail, data) }),
    );
    const recording = ScreenRecordPlugin.instance;
    const showFilmed = (isFilmed: boolean) => this.setState(() => (this.isFilmed = isFilmed));
    const changes = recording.onScreenRecordChanged?.listen(showFilmed);
    if (changes) this.own(changes);
    void recording.isScreenRecording().then(showFilmed);
    if (!controller.state.isFilm) {
      executeWithPermission({
        permission: "microphone",
        executeCallback: () => {},
        errorCallback: () => this.context.route?.close(),
      });
    }
  }

  private tellStart(): void {
    const { lessonId, courseId } = this.props.lesson;
    const progress = ClassProgressManager.instance;
    CourseManager.instance.startClass(lessonId, courseId);
    void progress.addCurrentStudyLesson(lessonId);
    void progress.recordLessonProgressStatus(lessonId, LessonProgressStatus.classing);
    void progress.getAttendLessonRecord(lessonId).then((hasAttended) => {
      this.controller.events.start({ isFirstTime: !hasAttended });
      void progress.recordAttendLesson(lessonId);
    });
  }

  private async chooseSentence({ lesson, subtitleIndex }: EnhanceClassState): Promise<void> {
    const sentences = lesson.subtitleList;
    const { controller } = this;
    const index = await controller.coverWhile("popup", () =>
      showPopup<number>({
        context: this.context,
        barrierColor: 0x00ffffff,
        builder: () => <SelectSentenceWidget sentences={sentences} currentIndex={subtitleIndex} />,
      }),
    );
    if (index === null || !this.mounted) return;
    controller.goToSentence(index, true);
    controller.events.report("learn_choose_sentence", { sentence_id: String(index) });
  }

  private showMore({ courseDetail, lesson }: EnhanceClassState): void {
    if (this.isLandscapeRightMode) {
      this.controller.cover("popup", true);
      this.share.state?.setVisible(true);
      return;
    }
    void this.controller.coverWhile("popup", () =>
      showPopup({
        context: this.context,
        builder: ({ route }) => (
          <ClassShareDialog
            courseDetail={courseDetail}
            lessonId={lesson.lessonId ?? ""}
            onLesson={(lessonId, enterFrom) => {
              if (this.goToLesson(lessonId, enterFrom)) route?.close();
            }}
          />
        ),
      }),
    );
  }

  /** Answers whether the learner leaves this lesson. */
  private goToLesson(lessonId: string | undefined, enterFrom: string): boolean {
    const { courseDetail: course } = this.controller.state;
    const lesson = course.lessons?.find(({ id }) => id === lessonId);
    if (!lessonId || !lesson || this.movingOn?.isActive) return false;
    if (lesson.isInProduction) {
      QZToast.showToast(inProduction);
      return false;
    }
    this.controller.leave();
    removeChallengeBelow(this.context.route);
    // A course is bought upright.
    if (this.isLandscapeRightMode && !lesson.free && !course.hasBought) this.close();
    else this.shouldDispose = false;
    this.movingOn = Timer.once(
      moveOnWait,
      () => void gotoClassOrChallengePageIfNeeded(lessonId, enterFrom, { course, lesson }),
    );
    void Alog.info("QZClass", `跳转上课, lessonID = ${lessonId}`);
    return true;
  }

  private goToNextLesson(): void {
    const { courseDetail, lesson } = this.controller.state;
    const lessons = courseDetail.lessons ?? [];
    const next = lessons[lessons.findIndex(({ id }) => id === lesson.lessonId) + 1];
    if (next) this.goToLesson(next.id, "learning_page");
    else QZToast.showToast("当前已是最后一节");
  }

  /** Without a network the learner can try again by the bars. */
  private async goToChallenge(): Promise<void> {
    if (this.movingOn?.isActive) return;
    const isConnected = await hasNetwork();
    const { route, navigator } = this.context;
    const isOpen = route && navigator.routes.includes(route);
    if (!isOpen || this.movingOn?.isActive) return;
    if (!isConnected) {
      QZToast.showToast("网络不给力", { duration: QZToast.shortShowDuration });
      const { isPaused, isChallengeNext } = this.controller.state;
      this.controller.change({ areBarsVisible: true, isPaused: isPaused || isChallengeNext });
      return;
    }
    this.controller.leave();
    removeChallengeBelow(this.context.route);
    this.shouldDispose = false;
    this.forcePortraitUp();
    const { lessonId = "" } = this.props.lesson;
    this.movingOn = Timer.once(
      moveOnWait,
      () =>
        void gotoChallengePageById(lessonId, {
          enterFrom: "learning_page",
          intentChallenge: true,
          // Who has just left the lesson keeps the page below it.
          replace: pageInFront() === route,
          checkPermission: false,
        }),
    );
    void Alog.info("QZClass", "跳去挑战页面");
  }

  private goBack(): void {
    void Alog.info("QZClass", "退出上课页面");
    this.controller.leave({ isClosing: true });
    this.close();
  }

  private close(): void {
    this.shouldDispose = false;
    this.forcePortraitUp();
    this.context.route?.close();
  }

  override didPushNext(): void {
    this.controller.cover("route", true);
  }

  override didPopNext(): void {
    this.setOrientation();
    this.controller.cover("route", false);
  }

  protected build(): ReactNode {
    const { store } = this.controller;
    return (
      <StoreProvider storeKey={enhanceClassKey} store={store}>
        <PopScope
          onPop={() => {
            this.goBack();
            return false;
          }}
        >
          <Stack height="100%" color={0xff000000} clip>
            <StoreConnector
              storeKey={enhanceClassKey}
              converter={({ state }) => state}
              builder={(state) => this.buildLayers(state)}
            />
            {this.isFilmed && (
              <div className="place-center">
                <div style={{ pointerEvents: "none" }}>{asset(Images.watermarkIcon)}</div>
              </div>
            )}
          </Stack>
        </PopScope>
      </StoreProvider>
    );
  }

  private buildLayers(state: EnhanceClassState): ReactNode {
    const { controller, isLandscapeRightMode: isLandscape } = this;
    const toggleBars = () => controller.change({ areBarsVisible: !state.areBarsVisible });
    return (
      <>
        <VideoPlayerWidget film={this.film} state={state} />
        <div className="fill" onClick={toggleBars} />
        {this.buildTitleBar(state)}
        {!isLandscape && state.lesson.hasChallenge && this.buildEntrance()}
        {!isLandscape && this.buildDescription(state)}
        {this.buildBottomBar(state)}
        {isLandscape && this.buildPanels(state)}
        {this.buildFollowing(state)}
      </>
    );
  }

  /** Whether the bars make room for what is open beside the film. */
  private hidesBars({ covers }: EnhanceClassState): boolean {
    return this.isLandscapeRightMode && (covers.includes("lessons") || covers.includes("popup"));
  }

  private buildTitleBar(state: EnhanceClassState): ReactNode {
    const back = () => this.goBack();
    const isVisible = state.showsEnd || (state.areBarsVisible && !this.hidesBars(state));
    return (
      <SlidingBar side="top" isVisible={isVisible}>
        {this.isLandscapeRightMode ? (
          <LandscapeTitleBar
            title={state.lesson.name}
            onBack={back}
            onChallenge={state.lesson.hasChallenge ? () => void this.goToChallenge() : undefined}
            onShare={() => this.showMore(state)}
          />
        ) : (
          <TitleBarWidget onBackPressed={back} />
        )}
      </SlidingBar>
    );
  }

  private buildEntrance(): ReactNode {
    return (
      <Tap
        label="挑战"
        right={12}
        top={this.padding.top + 14}
        onTap={() => void this.goToChallenge()}
      >
        <Image name="images/ic_class_challenge_entrance.png" width={60} height={36} />
      </Tap>
    );
  }

  private buildDescription(state: EnhanceClassState): ReactNode {
    const { lesson, position } = this.props;
    const isAtStart = position.videoId === lesson.startVideoIndex;
    if (!isAtStart || (position.beginMs ?? 0) > startZone) return null;
    return (
      <ClassDescriptionWidget
        courseName={state.courseDetail.course?.name}
        lessonName={lesson.name}
        bottomPadding={state.isInteractive ? 230 : 170}
        isHeld={state.mustAsk || state.covers.includes("question")}
      />
    );
  }

  private buildBottomBar(state: EnhanceClassState): ReactNode {
    const { controller, isLandscapeRightMode: isLandscape } = this;
    const { isFilm, areBarsVisible } = state;
    const isCovered = state.showsPanel || state.showsEnd;
    return (
      <SlidingBar side="bottom" isVisible={areBarsVisible && !isCovered && !this.hidesBars(state)}>
        <ClassBottomBar
          progress={controller.progress}
          landscape={isLandscape}
          isPaused={state.isPaused}
          classStartTime={state.classStartTime}
          sentences={state.isInteractive ? state.lesson.subtitleList : undefined}
          currentSentence={state.subtitleIndex}
          onPause={(isPaused) => controller.pause(isPaused)}
          onSeek={(milliseconds) => controller.seekTo(milliseconds)}
          onSentence={(index) => controller.goToSentence(index)}
          onPrevious={isFilm ? undefined : () => this.goToPreviousSentence()}
          onNext={isFilm ? undefined : () => this.goToNextSentence()}
          onSentenceList={isFilm ? undefined : () => void this.chooseSentence(state)}
          onLessonList={isLandscape ? () => controller.cover("lessons", true) : undefined}
          onMore={() => this.showMore(state)}
        />
      </SlidingBar>
    );
  }

  private goToNextSentence(): void {
    this.controller.events.report("learn_next");
    if (!this.controller.goToNextSentence()) QZToast.showToast("后面没有了");
  }

  private goToPreviousSentence(): void {
    this.controller.events.report("learn_prev");
    if (!this.controller.goToPreviousSentence()) QZToast.showToast("前面没有了");
  }

  private buildPanels({ courseDetail, lesson, covers }: EnhanceClassState): ReactNode {
    const { controller } = this;
    return (
      <>
        <LessonLandscapeList
          isVisible={covers.includes("lessons")}
          lessons={courseDetail.lessons ?? []}
          lessonId={lesson.lessonId}
          onChange={(chosen) => {
            this.goToLesson(chosen?.id, "share_page_lessonlist");
            controller.cover("lessons", false);
          }}
        />
        <LandscapeShareDialog
          viewKey={this.share}
          lessonID={lesson.lessonId ?? ""}
          courseDetail={courseDetail}
          callback={() => controller.cover("popup", false)}
        />
      </>
    );
  }

  /** What a reading or the end of the lesson brings up. */
  private buildFollowing(state: EnhanceClassState): ReactNode {
    const { controller } = this;
    if (state.showsEnd) {
      const onNext = () => this.goToNextLesson();
      const onAgain = () => controller.startAgain();
      if (!this.isLandscapeRightMode) return <ClassEndWidget onNext={onNext} onAgain={onAgain} />;
      return <ClassFinishedWidget onBack={() => this.goBack()} onNext={onNext} onAgain={onAgain} />;
    }
    if (!state.showsPanel) return null;
    return (
      <ClassInteractPanel
        state={state}
        onListenAgain={() => controller.listenAgain()}
        onReadAgain={() => controller.readAgain()}
        onNext={() => controller.goOnAfterScore()}
      />
    );
  }
}
