/*
 * Runs one lesson on screen, alternating clips with the learner's readings until the end view
 * appears. Lesson state is replaced only in dispatch, which hands actions to reduceClass; the
 * rebuilt player then loads or seeks as the new state asks. The player answers through onProgress,
 * which finds the learner's turn, and onComplete, which decides what follows a finished clip.
 * Flags on the widget record what lies over the lesson, and setPaused, continueClass and resume
 * use them to settle whether a clip may run. Leaving the lesson or the foreground stores the
 * position through recordProgress.
 */
import type { ReactNode } from "react";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { LandscapeShareDialog } from "@/common/component/landscape_share_dialog";
import { AllRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { TitleBarWidget } from "@/common/component/title_bar_widget";
import { QZToast } from "@/common/component/toast";
import { VolumeWidget } from "@/common/component/volume_widget";
import { asset, Images } from "@/common/constant/images";
import { VideoPlayManager } from "@/common/manager/video_play_manager";
import type { CourseDetail } from "@/common/model/course_detail";
import { LessonInteractType, LessonType } from "@/common/model/lesson_types";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { ScreenRecordPlugin } from "@/common/plugin/screen_record_plugin";
import { executeWithPermission } from "@/common/util/permission_guards";
import { showCommonDialog, showPopup } from "@/common/util/ui_utils";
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
import { VideoPlayerWidget } from "@/course/container/class/video_player_widget";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { CourseManager } from "@/course/manager/course_manager";
import type { Lesson } from "@/course/model/lesson";
import { RecordSentenceLevel } from "@/course/model/speech_result";
import { VideoPosition } from "@/course/model/video";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import type { ClassAction } from "@/course/redux/action/enhance_class_action";
import { reduceClass } from "@/course/redux/reduce/enhance_class_reducer";
import { EnhanceClassState, type ScoreResult } from "@/course/redux/state/enhance_class_state";
import { ClassEvents } from "@/course/util/class_events";
import { gotoClassOrChallengePageIfNeeded, inProduction } from "@/course/util/tools";
import { Alog } from "@/packages/zr_alog/alog";
import { Box, Stack } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import type { LifecycleState } from "@/toolkit/platform_channel";
import { PopScope } from "@/toolkit/route_view";
import { ViewKey } from "@/toolkit/state";
import type { Subscription } from "@/toolkit/stream";
import { Timer } from "@/toolkit/timer";

export interface EnhanceClassWidgetProps {
  enterFrom: string;
  courseDetail: CourseDetail;
  lesson: Lesson;
  /** Where the lesson goes on. */
  position: VideoPosition;
}

/** How late the player may tell that the learner's turn has come. */
const turnZone = 1000;
/**
 * Positions are reported in steps, so an exact match with a sentence's end could be missed. With
 * an end at 5000, reports from 5000 to 6000 count and 6001 does not.
 */
const listenZone = 1000;
/**
 * A first clip that goes on at 2500 still counts as a lesson from its start; at 3001 it does not,
 * and the description is left out.
 */
const startZone = 3000;
/** How long a score stays when its clip is over already. */
const scoreStay = 2000;
/** Dialogs and panels are gone by then. */
const moveOnWait = 100;
/**
 * Both the button label and the value askToPlay compares the answer with, so the dialog and the
 * check have to share this constant.
 */
const goOn = "继续播放";
const leave = "退出";
/**
 * The element type admits undefined so that a lesson without an interactType can be looked up
 * directly; it is not in the set and so is no film.
 */
const films = new Set<LessonInteractType | undefined>([
  LessonInteractType.welfare,
  LessonInteractType.videoPortrait,
  LessonInteractType.videoLandscape,
]);

/** A lesson: clips of a teacher, sentences to read after her, and what follows from the reading. */
export class EnhanceClassWidget extends AllRouteAware(SafeState<EnhanceClassWidgetProps>) {
  /**
   * The keys reach the mounted children. Their state may be absent, hence the optional calls
   * wherever they are used.
   */
  private readonly video = new ViewKey<VideoPlayerWidget>();
  private readonly bar = new ViewKey<ClassBottomBar>();
  private readonly share = new ViewKey<LandscapeShareDialog>();
  /**
   * Has to stay above events and isFromStart: isFromStart reads it while the fields are being set
   * up. ClassEvents gets a function instead of the value, so that it sees the state current at the
   * time of a report.
   */
  private lessonState = EnhanceClassState.initial(this.props);
  private readonly events = new ClassEvents(() => this.lessonState);
  /**
   * Worked out once, so later jumps between clips neither bring the description up nor remove it.
   */
  private readonly isFromStart =
    this.lessonState.videoKey === this.props.lesson.startVideoIndex &&
    this.lessonState.startPlayTime <= startZone;
  private areBarsVisible = true;
  private isPaused = false;
  /**
   * Keeps continueClass from starting a clip that the learner stopped by hand before opening a
   * popup.
   */
  private isPausedByUser = false;
  private isListenAgain = false;
  private isCompleted = false;
  private isPopupOpen = false;
  private isLessonListOpen = false;
  private isAsking = false;
  private isOnTop = true;
  private isInBackground = false;
  private wasAway = false;
  /**
   * Playing needs the learner's consent first. While this is set, setPaused(false) opens the
   * question instead of starting the clip.
   */
  private mustAsk = false;
  private hasAsked = false;
  private isFilmed = false;
  /**
   * Lets a lesson finish on a clip that is not marked as the last, as when takeBranch finds
   * nothing further. startAgain leaves it set, so from then on the status alone decides.
   */
  private hasEnded = false;
  /** Playback stopped only because something came over the lesson. */
  private isInterrupted = false;
  /** The next lesson has a direction of its own. */
  private restoresPortrait = true;
  /**
   * Cancelled in dispose. Entries may be undefined because the screen recording stream is
   * optional.
   */
  private readonly ownSubscriptions: (Subscription | undefined)[] = [];

  private get isLandscape(): boolean {
    return this.props.lesson.isLandscapeMode;
  }

  private get isFilm(): boolean {
    return films.has(this.props.lesson.interactType);
  }

  /** The learner reads after each sentence and chooses how to go on. */
  private get isInteractive(): boolean {
    return this.props.lesson.interactType === LessonInteractType.feedback;
  }

  /**
   * An excellent reading needs no choice, so the lesson goes on without options; other levels wait
   * for the learner.
   */
  private get showsOptions(): boolean {
    const { status, scoreResult } = this.lessonState;
    const isGood = scoreResult?.level === RecordSentenceLevel.excellent;
    return this.isInteractive && status === "ScoreEnd" && !isGood;
  }

  private get isFinished(): boolean {
    const { isLastVideo, status } = this.lessonState;
    return status === "ClassEnd" && (isLastVideo || this.hasEnded);
  }

  /**
   * A film reaches its end view only once its clip has run out, while other lessons show it as
   * soon as the status says so. It is also a reason to rest in mustRest, so a clip still running
   * is stopped by its next report.
   */
  private get showsEnd(): boolean {
    return this.isFinished && (!this.isFilm || this.isCompleted);
  }

  protected override initState(): void {
    super.initState();
    const { lesson } = this.props;
    const { lessonId, courseId } = lesson;
    void platform.setOrientation(this.isLandscape ? "landscapeRight" : "portraitUp");
    CourseManager.instance.startClass(lessonId, courseId);
    const progress = ClassProgressManager.instance;
    void progress.addCurrentStudyLesson(lessonId);
    // The old record is read before the new one is written; the other way round, a first visit
    // would be reported as a repeated one.
    void progress.getAttendLessonRecord(lessonId).then((hasAttended) => {
      this.events.start({ isFirstTime: !hasAttended });
      void progress.recordAttendLesson(lessonId);
    });
    this.ownSubscriptions.push(
      ReachabilityPlugin.instance.onReachabilityChanged.listen(
        (status) => void this.onNetwork(status),
      ),
      ScreenRecordPlugin.instance.onScreenRecordChanged?.listen((isFilmed) =>
        this.setState(() => (this.isFilmed = isFilmed)),
      ),
      platform.lifecycleChanges.listen((state) => this.onLifecycle(state)),
      platform.memoryWarnings.listen(() => void this.onMemoryWarning()),
    );
    // The subscription above tells of changes, so a recording that was already running has to be
    // asked for separately.
    void ScreenRecordPlugin.instance
      .isScreenRecording()
      .then((isFilmed) => this.setState(() => (this.isFilmed = isFilmed)));
    // Films have nothing to read aloud and need no microphone. For other lessons a refusal closes
    // the page, and dispose then turns the screen upright.
    if (!this.isFilm) {
      executeWithPermission({
        permission: "microphone",
        executeCallback: () => {},
        errorCallback: () => this.context.route?.close(),
      });
    }
  }

  /**
   * The reducer has to return a new object for a change, because the same object means no rebuild.
   * takeBranch and takeScore read lessonState right after calling this and count on the update
   * being in place by then.
   */
  private dispatch(action: ClassAction): void {
    const next = reduceClass(this.lessonState, action);
    if (next !== this.lessonState) this.setState(() => (this.lessonState = next));
  }

  private onProgress(position: number): void {
    const { lessonState } = this;
    // A report means the clip is running, so an earlier completion no longer holds.
    this.isCompleted = false;
    const turn = lessonState.followReadStartTime;
    // The bar runs to the learner's turn, not to the end of the clip. With a turn at 42000 in a
    // clip of 60000 it is full at 42000; a last clip uses the full 60000. Without either value the
    // total is 0.
    const total = lessonState.isLastVideo ? this.video.state?.duration : turn;
    this.bar.state?.updateProgress(position, total ?? this.video.state?.duration ?? 0);
    if (!this.hasAsked && !this.showsEnd) void this.askOnce();
    // A new clip starts by itself even under a dialog, so it is stopped here. The flag is set
    // after setPaused, which clears it; in the other order resume would find nothing to continue.
    if (this.mustRest) {
      this.setPaused(true);
      this.isInterrupted = true;
      return;
    }
    // The player runs although the flag says paused, as after a new clip was loaded, so the flags
    // follow the player and the bar shows the right button.
    if (this.isPaused) {
      this.isPausedByUser = false;
      this.setState(() => (this.isPaused = false));
    }
    const end = lessonState.classEndTime;
    // A repeated sentence stops at its own end. The flag is dropped first so this happens once,
    // and the return keeps the same report from also opening the learner's turn.
    if (this.isListenAgain && end !== undefined && isWithin(position - end, listenZone)) {
      this.isListenAgain = false;
      this.setPaused(true);
      return;
    }
    if (turn === undefined || this.isFilm || lessonState.isFeedbackVideoId(lessonState.videoId))
      return;
    const isReading = lessonState.status === "FollowReading";
    // With a turn at 12000, a report from 12000 to 13000 opens the reading. If reports skip that
    // span, onComplete makes up for the missed turn. A repeated sentence does not open it again.
    if (!isReading && !this.isListenAgain && isWithin(position - turn, turnZone)) {
      this.dispatch({ type: "followRead" });
    }
  }

  /**
   * A pause by the learner is not among these reasons; continueClass checks that separately.
   * Anything new that covers the lesson needs its flag here, or clips would play beneath it.
   */
  private get mustRest(): boolean {
    const { isAsking, isPopupOpen, isLessonListOpen, isOnTop, isInBackground } = this;
    return (
      isAsking || isPopupOpen || isLessonListOpen || !isOnTop || isInBackground || this.showsEnd
    );
  }

  private onComplete(videoId: string | undefined): void {
    if (this.showsEnd) return;
    const { lessonState } = this;
    const { status, subtitle, scoreResult } = lessonState;
    this.isCompleted = true;
    // A feedback clip is the answer to a reading: after an excellent one the lesson goes on, after
    // any other the sentence is read again.
    if (lessonState.isFeedbackVideoId(videoId)) {
      this.isListenAgain = false;
      if (scoreResult?.level === RecordSentenceLevel.excellent) {
        this.events.report("learn_continue");
        this.goOn();
      } else {
        this.dispatch({ type: "readAgain" });
        this.events.report("learn_reread");
      }
      return;
    }
    // Who still reads or chooses is not interrupted.
    if (status === "FollowReading" || this.showsOptions) return;
    // The score may still belong to an earlier sentence, so the English text is compared before
    // the turn counts as taken.
    const hasRead = status === "ScoreEnd" && scoreResult?.english === subtitle?.english;
    const missedTurn = !this.isFilm && subtitle && !hasRead && !lessonState.isLastVideo;
    if (missedTurn) this.dispatch({ type: "followRead" });
    else this.goOn();
  }

  /** After a clip that asks nothing more of the learner. */
  private goOn(): void {
    // The order matters: a last clip ends the lesson even when interactive. Otherwise interactive
    // lessons step through the sentence list, and the rest let the reducer choose the next clip.
    this.isListenAgain = false;
    if (this.lessonState.isLastVideo) this.endClass();
    else if (this.isInteractive) this.goToNextSentence();
    else this.takeBranch();
  }

  private takeBranch(): void {
    this.dispatch({ type: "next" });
    // The reducer answers with ClassEnd when no clip follows; endClass then sets hasEnded, without
    // which isFinished could stay false.
    if (this.lessonState.status === "ClassEnd") this.endClass();
  }

  /**
   * recordProgress comes last because it reads showsEnd, which depends on both hasEnded and the
   * dispatched status, to mark the lesson as completed.
   */
  private endClass(): void {
    this.hasEnded = true;
    CourseManager.instance.endClass(this.props.lesson.lessonId);
    this.dispatch({ type: "endClass" });
    void this.recordProgress();
  }

  private record(): void {
    const { lesson, subtitle, videoKey, videoId = "" } = this.lessonState;
    if (!subtitle) return;
    // Taken when recording starts, so the score carries the sentence that was actually read;
    // onComplete compares this text later.
    const { english, chinese } = subtitle;
    const finish = (result: Omit<ScoreResult, "english" | "chinese">) => {
      const { status, videoKey: currentKey } = this.lessonState;
      // A score may come when the learner has moved on.
      if (!this.mounted || status !== "FollowReading" || currentKey !== videoKey) return;
      this.takeScore({ ...result, english, chinese });
    };
    RecorderPlugin.instance.startSentenceRecording({
      lessonId: lesson.lessonId ?? "",
      lessonType: LessonType.classType,
      videoId,
      subtitle,
      onResult: ({ score, level, badWords = [] }) => finish({ score, level, badWords }),
      // What could not be scored is read again, or goes the way of a bad reading.
      onFailure: () => finish({ score: 0, level: RecordSentenceLevel.fail, badWords: [] }),
    });
  }

  /**
   * Enters a score and settles who moves the lesson on. With options shown it is the learner, with
   * a clip still running it is onComplete, and only when the clip is already over does the timer
   * below do it.
   */
  private takeScore(scoreResult: ScoreResult): void {
    const { videoId } = this.lessonState;
    this.dispatch({ type: "followReadResult", scoreResult });
    this.events.reading();
    const { lessonState } = this;
    if (lessonState.status === "ClassEnd") this.endClass();
    if (lessonState.status !== "ScoreEnd" || this.showsOptions) return;
    // The reducer may have switched to another clip, such as a feedback clip, whose own end then
    // carries the lesson on.
    if (!this.isCompleted || lessonState.videoId !== videoId) return;
    this.own(
      Timer.once(scoreStay, () => {
        // The score is compared by identity, so a second reading within the two seconds is not cut
        // short by the timer of the first.
        const { status, scoreResult: current } = this.lessonState;
        if (status === "ScoreEnd" && current === scoreResult) this.goOn();
      }),
    );
  }

  /**
   * Clears isInterrupted on each call, so a caller that pauses for something passing has to set
   * that flag afterwards.
   */
  private setPaused(isPaused: boolean): void {
    this.isInterrupted = false;
    if (!isPaused && this.mustAsk) {
      void this.askToPlay();
      return;
    }
    // Only the rebuild is skipped when the flag already matches; the player is still told, as its
    // own state may differ.
    if (isPaused !== this.isPaused) this.setState(() => (this.isPaused = isPaused));
    if (isPaused) this.video.state?.pause();
    else this.video.state?.play();
  }

  private pauseByUser(isPaused: boolean): void {
    this.isPausedByUser = isPaused;
    this.setPaused(isPaused);
    this.events.report("learn_pause");
  }

  /** After something that lay over the lesson has gone. */
  private continueClass(): void {
    // A clip that has run out is not started again here; what comes next is up to onComplete or
    // the score timer.
    if (this.isPausedByUser || this.video.state?.playbackState === "stopped") return;
    // When one cover goes while another remains, say a popup closes but the app is in the
    // background, the wish to go on is kept for the next resume.
    if (this.mustRest) this.isInterrupted = true;
    else this.setPaused(false);
  }

  /** Only what was interrupted goes on, not what had stopped before. */
  private resume(): void {
    if (this.isInterrupted) this.continueClass();
  }

  private async onMemoryWarning(): Promise<void> {
    if (!DevicePlugin.instance.isOldIPhone) return;
    this.setPaused(true);
    const subtext = "您的机型比较旧，继续使用可能会碰到闪退现象";
    const child = <CustomizedDialog subtext={subtext} left={leave} right="继续" />;
    const answer = await showCommonDialog<string>({ context: this.context, child });
    if (!this.mounted) return;
    // Dismissing the dialog counts as going on, since only the leave label leads out.
    if (answer === leave) this.goBack();
    else this.setPaused(false);
  }

  private async askOnce(): Promise<void> {
    // Set before the wait, because further progress reports arrive meanwhile and would each ask
    // again.
    this.hasAsked = true;
    if (!(await VideoPlayManager.instance.autoPlayVideo())) await this.askToPlay();
  }

  private async askToPlay(): Promise<void> {
    if (this.isAsking || !this.mounted) return;
    // Cleared at once so that setPaused(false) after consent plays the clip instead of returning
    // here. isAsking keeps a second dialog from opening and, through mustRest, keeps clips still.
    this.mustAsk = false;
    this.isAsking = true;
    this.setPaused(true);
    this.events.report("learn_pause");
    const child = (
      <CustomizedDialog subtext="当前为非WiFi环境，已为您暂停播放" left="暂停播放" right={goOn} />
    );
    const answer = await showCommonDialog<string>({ context: this.context, child });
    this.isAsking = false;
    // Refusing and dismissing are treated alike. The status is read afresh because WiFi may have
    // come back while the dialog was open; without it, the next attempt to play asks again.
    if (answer !== goOn) {
      const status = await ReachabilityPlugin.instance.currentReachabilityStatus();
      this.mustAsk = status !== NetworkStatus.reachableViaWiFi;
      return;
    }
    VideoPlayManager.instance.mobilePlayConfirmed = true;
    if (!this.mounted) return;
    this.setPaused(false);
    this.events.report("learn_pause");
  }

  /**
   * On a mobile network a running clip is questioned right away, while one that is not playing
   * only sets mustAsk, so the question comes when it is to go on. WiFi withdraws a pending
   * question.
   */
  private async onNetwork(status: NetworkStatus): Promise<void> {
    if (status === NetworkStatus.reachableViaWiFi) this.mustAsk = false;
    if (status === NetworkStatus.reachableViaWWAN) {
      const isAllowed = await VideoPlayManager.instance.autoPlayVideo();
      if (!isAllowed && this.video.state?.playbackState === "playing") void this.askToPlay();
      else this.mustAsk = !isAllowed;
    }
    void this.video.state?.adjustResolutionIfNeeded(status);
  }

  /**
   * Flags of the sentence being left are dropped, since a new clip starts playing by itself. A
   * leftover isListenAgain would stop it at its end and suppress the learner's turn.
   */
  private goToSentence(index: number, fromSentenceList = false): void {
    this.isListenAgain = false;
    this.isPausedByUser = false;
    this.setState(() => (this.isPaused = false));
    this.dispatch({ type: "changeSentenceIndex", index, fromSentenceList });
  }

  private goToNextSentence(): void {
    const { isLastVideo, subtitleIndex, lesson } = this.lessonState;
    if (isLastVideo) {
      QZToast.showToast("后面没有了");
      return;
    }
    const next = subtitleIndex + 1;
    // With 8 sentences, index 3 leads to 4, while index 7 gives 8, which is past the list, so the
    // reducer chooses what follows.
    if (next === lesson.subtitleList.length) this.takeBranch();
    else this.goToSentence(next);
  }

  private goToPreviousSentence(): void {
    const { isLastVideo, subtitleIndex, lesson } = this.lessonState;
    // A closing clip without a sentence follows the last one.
    const isClosing = isLastVideo && subtitleIndex < 0;
    // With 8 sentences, a closing clip at index -1 leads to 7, the last sentence. Index 0 leads to
    // -1, and the toast is shown instead.
    const target = (isClosing ? lesson.subtitleList.length : subtitleIndex) - 1;
    if (target < 0) QZToast.showToast("前面没有了");
    else this.goToSentence(target);
  }

  private async chooseSentence(): Promise<void> {
    const { lesson, subtitleIndex: currentIndex } = this.lessonState;
    const sentences = lesson.subtitleList;
    this.isPopupOpen = true;
    this.setPaused(true);
    const index = await showPopup<number>({
      context: this.context,
      barrierColor: 0x00ffffff,
      builder: () => <SelectSentenceWidget sentences={sentences} currentIndex={currentIndex} />,
    });
    this.isPopupOpen = false;
    if (!this.mounted) return;
    // Index 0 is a valid choice, so the check is for null and not for a falsy value. isPopupOpen
    // is already false here, otherwise continueClass would go on waiting.
    if (index === null) return this.continueClass();
    this.goToSentence(index, true);
    this.events.report("learn_choose_sentence", { sentence_id: String(index) });
  }

  /**
   * Upright, the popup is awaited and closed here. In landscape the dialog is already part of the
   * tree and is only made visible; its callback calls closePopup later, which is why this branch
   * returns early.
   */
  private async showMore(): Promise<void> {
    this.setPaused(true);
    this.isPopupOpen = true;
    if (this.isLandscape) {
      this.share.state?.setVisible(true);
      this.setState(() => (this.areBarsVisible = false));
      return;
    }
    const { courseDetail, lesson } = this.props;
    let isLeaving = false;
    await showPopup({
      context: this.context,
      builder: ({ route }) => (
        <ClassShareDialog
          courseDetail={courseDetail}
          lessonId={lesson.lessonId ?? ""}
          onLesson={(lessonId, enterFrom) => {
            route?.close();
            // Set while the popup is still awaited and read once it has closed, so the old lesson
            // does not start playing again on the way to the next one.
            isLeaving = this.goToLesson(lessonId, enterFrom);
          }}
        />
      ),
    });
    this.closePopup({ isLeaving });
  }

  /**
   * The popup flag goes first because continueClass asks mustRest, which would still hold the clip
   * back.
   */
  private closePopup({ isLeaving = false } = {}): void {
    this.isPopupOpen = false;
    this.setState(() => (this.areBarsVisible = true));
    if (this.mounted && !isLeaving) this.continueClass();
  }

  /** Answers whether the learner leaves this lesson. */
  private goToLesson(lessonId: string | undefined, enterFrom: string): boolean {
    const { courseDetail: course } = this.props;
    const lesson = course.lessons?.find(({ id }) => id === lessonId);
    if (!lessonId || !lesson) return false;
    if (lesson.isInProduction) {
      QZToast.showToast(inProduction);
      return false;
    }
    this.events.end({ isComplete: this.isFinished });
    // Not awaited, yet the position is right: recordProgress reads the state and the player before
    // its first await, thus before the pause and close below.
    void this.recordProgress();
    this.setPaused(true);
    // A course is bought upright.
    if (this.isLandscape && !lesson.free && !course.hasBought) this.close();
    else this.restoresPortrait = false;
    // Not handed to own, unlike the score timer, because this page may already be closed when it
    // fires.
    Timer.once(
      moveOnWait,
      () => void gotoClassOrChallengePageIfNeeded(lessonId, enterFrom, { course, lesson }),
    );
    return true;
  }

  private goToNextLesson(): void {
    const { courseDetail, lesson } = this.props;
    const lessons = courseDetail.lessons ?? [];
    // At the last lesson the index runs past the list and gives undefined, hence the toast. A
    // lesson missing from the list gives -1 + 1 = 0, the first one.
    const next = lessons[lessons.findIndex(({ id }) => id === lesson.lessonId) + 1];
    if (next) this.goToLesson(next.id, "learning_page");
    else QZToast.showToast("当前已是最后一节");
  }

  /**
   * isCompleted is cleared before the rebuild so that a film's end view goes away at once.
   */
  private startAgain(): void {
    this.isCompleted = false;
    this.setState(() => {
      this.isPaused = false;
      this.areBarsVisible = false;
    });
    this.dispatch({ type: "jumpToPlayVideo", videoKey: this.props.lesson.startVideoIndex });
    this.events.start({ enterFrom: "re_learn" });
  }

  private goBack(): void {
    void Alog.info("QZClass", "退出上课页面");
    this.events.end({ isComplete: this.isFinished });
    void this.recordProgress();
    this.close();
  }

  /**
   * The screen is turned upright here already, so restoresPortrait is dropped to spare dispose a
   * second turn.
   */
  private close(): void {
    this.video.state?.pause();
    this.restoresPortrait = false;
    void platform.setOrientation("portraitUp");
    this.context.route?.close();
  }

  /** A sentence that was begun is heard again from its start. */
  private async recordProgress(): Promise<void> {
    const { lesson, videoKey, videoId, classStartTime } = this.lessonState;
    const played = Math.trunc(this.video.state?.position ?? 0);
    const position = new VideoPosition();
    // The stored videoId takes the clip's key, the value isFromStart compares with
    // startVideoIndex, and not lessonState.videoId.
    position.videoId = videoKey;
    position.playCompleted = this.isCompleted || this.showsEnd;
    // A finished film starts again from 0. In other lessons, with a sentence at 12000, stopping at
    // 15500 stores 12000 and stopping at 8000 stores 8000. The position within a feedback clip
    // says nothing about the lesson's clip, so the sentence start is stored.
    if (this.isFilm) position.beginMs = this.isCompleted ? 0 : played;
    else if (this.lessonState.isFeedbackVideoId(videoId)) position.beginMs = classStartTime;
    else position.beginMs = Math.min(played, classStartTime);
    await ClassProgressManager.instance.recordLessonProgress(lesson.lessonId, position);
  }

  /**
   * Setting the flag is enough: the next progress report meets mustRest, pauses the clip and marks
   * it as interrupted, and didPopNext picks that up. A clip that was paused before gets no mark
   * and stays paused.
   */
  override didPushNext(): void {
    this.isOnTop = false;
  }

  override didPopNext(): void {
    this.isOnTop = true;
    // The page that lay on top may have turned the screen, so the lesson's direction is set again.
    void platform.setOrientation(this.isLandscape ? "landscapeRight" : "portraitUp");
    this.resume();
  }

  /**
   * Being merely inactive, as under a system overlay, stops the clip but does not end the reported
   * session. Only paused does that, and wasAway makes sure a start is reported for each such end.
   */
  private onLifecycle(state: LifecycleState): void {
    if (state === "inactive" || state === "paused") this.leaveForeground();
    if (state === "paused") {
      this.wasAway = true;
      this.events.end({ isComplete: this.isFinished });
    }
    if (state !== "resumed" || !this.isInBackground) return;
    // Cleared before resume, because mustRest would otherwise keep the clip waiting.
    this.isInBackground = false;
    this.resume();
    this.dispatch({ type: "changeEnterFrom", enterFrom: "backstage" });
    if (this.wasAway) this.events.start({ enterFrom: "backstage" });
    this.wasAway = false;
  }

  private leaveForeground(): void {
    // Inactive is often followed by paused; the second call must not store or score anything
    // twice.
    if (this.isInBackground) return;
    this.isInBackground = true;
    void this.recordProgress();
    // Worked out before setPaused, which clears the flag and turns the playback state to paused. A
    // stopped clip counts too, but continueClass leaves it alone.
    const isInterrupted = this.isInterrupted || this.video.state?.playbackState !== "paused";
    this.setPaused(true);
    this.isInterrupted = isInterrupted;
    const { status, subtitle } = this.lessonState;
    if (status !== "FollowReading") return;
    // A reading cannot go on in the background, so it is broken off and entered as 0 with the
    // level bad, whereas a recording that fails by itself gets fail.
    RecorderPlugin.instance.cancelRecording();
    const { english, chinese } = subtitle ?? {};
    const { bad: level } = RecordSentenceLevel;
    this.takeScore({ score: 0, level, badWords: [], english, chinese });
  }

  protected override dispose(): void {
    for (const subscription of this.ownSubscriptions) subscription?.cancel();
    // Skipped when close has already turned the screen or when another lesson takes over with its
    // own direction.
    if (this.restoresPortrait) void platform.setOrientation("portraitUp");
    super.dispose();
  }

  protected build(): ReactNode {
    const { isLandscape } = this;
    return (
      <PopScope
        onPop={() => {
          // goBack reports, stores and closes the route itself, so the handler answers false.
          this.goBack();
          return false;
        }}
      >
        <Stack height="100%" color={0xff000000} clip>
          <VideoPlayerWidget
            viewKey={this.video}
            state={this.lessonState}
            onProgress={(position) => this.onProgress(position)}
            onComplete={(videoId) => this.onComplete(videoId)}
          />
          <div
            className="fill"
            onClick={() => this.setState(() => (this.areBarsVisible = !this.areBarsVisible))}
          />
          {this.buildTitleBar()}
          {!isLandscape && this.isFromStart && this.buildDescription()}
          {this.buildBottomBar()}
          {isLandscape && this.buildPanels()}
          {this.buildFollowing()}
          {this.isFilmed && (
            <Box left={0} top={0} width="100%" height="100%" align="center">
              {asset(Images.watermarkIcon)}
            </Box>
          )}
          <VolumeWidget />
        </Stack>
      </PopScope>
    );
  }

  private buildTitleBar(): ReactNode {
    const back = () => this.goBack();
    return (
      <SlidingBar side="top" isVisible={this.areBarsVisible || this.showsEnd}>
        {this.isLandscape ? (
          <LandscapeTitleBar
            title={this.props.lesson.name}
            onBack={back}
            onShare={() => void this.showMore()}
          />
        ) : (
          <TitleBarWidget onBackPressed={back} />
        )}
      </SlidingBar>
    );
  }

  private buildDescription(): ReactNode {
    const { courseDetail, lesson } = this.props;
    return (
      <ClassDescriptionWidget
        courseName={courseDetail.course?.name}
        lessonName={lesson.name}
        bottomPadding={this.isInteractive ? 230 : 170}
      />
    );
  }

  private buildBottomBar(): ReactNode {
    const { lessonState, isFilm, isLandscape } = this;
    const isReading = lessonState.status === "FollowReading";
    // While the learner reads, looks at a score or sees the end view, the bar stays hidden even if
    // a tap has made the bars visible.
    const isCovered = isReading || lessonState.status === "ScoreEnd" || this.showsEnd;
    const sentences = this.isInteractive ? lessonState.lesson.subtitleList : undefined;
    return (
      <SlidingBar side="bottom" isVisible={this.areBarsVisible && !isCovered}>
        <ClassBottomBar
          viewKey={this.bar}
          landscape={isLandscape}
          isPaused={this.isPaused}
          classStartTime={lessonState.classStartTime}
          sentences={sentences}
          currentSentence={lessonState.subtitleIndex}
          onPause={(isPaused) => this.pauseByUser(isPaused)}
          onSeek={(milliseconds) => this.dispatch({ type: "seekToPlayVideo", milliseconds })}
          onSentence={(index) => this.goToSentence(index)}
          onPrevious={isFilm ? undefined : () => this.step("learn_prev")}
          onNext={isFilm ? undefined : () => this.step("learn_next")}
          onSentenceList={isFilm ? undefined : () => void this.chooseSentence()}
          onLessonList={isLandscape ? () => this.openLessonList() : undefined}
          onMore={() => void this.showMore()}
        />
      </SlidingBar>
    );
  }

  private step(event: "learn_prev" | "learn_next"): void {
    // Reported before the move, since ClassEvents reads the current state and the event belongs to
    // the sentence being left.
    this.events.report(event);
    if (event === "learn_next") this.goToNextSentence();
    else this.goToPreviousSentence();
  }

  private openLessonList(): void {
    this.setPaused(true);
    this.setState(() => {
      this.isLessonListOpen = true;
      this.areBarsVisible = false;
    });
  }

  private buildPanels(): ReactNode {
    const { courseDetail, lesson } = this.props;
    return (
      <>
        <LessonLandscapeList
          isVisible={this.isLessonListOpen}
          lessons={courseDetail.lessons ?? []}
          lessonId={lesson.lessonId}
          onChange={(chosen) => {
            // The list is marked closed before closePopup runs, as mustRest looks at this flag
            // too. Choosing nothing gives an undefined id, so goToLesson answers false and the
            // clip goes on.
            this.setState(() => (this.isLessonListOpen = false));
            const isLeaving = this.goToLesson(chosen?.id, "share_page_lessonlist");
            this.closePopup({ isLeaving });
          }}
        />
        <LandscapeShareDialog
          viewKey={this.share}
          lessonID={lesson.lessonId ?? ""}
          courseDetail={courseDetail}
          callback={() => this.closePopup()}
        />
      </>
    );
  }

  /** What a reading or the end of the lesson brings up. */
  private buildFollowing(): ReactNode {
    const { lessonState } = this;
    // The end view takes precedence, so a panel for reading or scoring cannot remain beneath it.
    if (this.showsEnd) {
      const onNext = () => this.goToNextLesson();
      const onAgain = () => this.startAgain();
      if (!this.isLandscape) return <ClassEndWidget onNext={onNext} onAgain={onAgain} />;
      return <ClassFinishedWidget onBack={() => this.goBack()} onNext={onNext} onAgain={onAgain} />;
    }
    const { status, lesson } = lessonState;
    if (status !== "FollowReading" && status !== "ScoreEnd") return null;
    return (
      <ClassInteractPanel
        state={lessonState}
        isLastSentence={lessonState.subtitleIndex === lesson.subtitleList.length - 1}
        showOptions={this.showsOptions}
        onRecord={() => this.record()}
        onListenAgain={() => {
          // Tells onProgress to stop at the end of the sentence and not to open a new turn there.
          // Reading again clears it.
          this.isListenAgain = true;
          this.dispatch({ type: "listenAgain" });
          this.events.report("learn_relisten");
        }}
        onReadAgain={() => {
          this.isListenAgain = false;
          this.dispatch({ type: "readAgain" });
          this.events.report("learn_reread");
        }}
        onNext={() => {
          this.events.report("learn_continue");
          this.goOn();
        }}
      />
    );
  }
}

/**
 * Both borders count and a negative distance fails, so nothing is triggered ahead of its moment.
 */
const isWithin = (distance: number, zone: number) => distance >= 0 && distance <= zone;
