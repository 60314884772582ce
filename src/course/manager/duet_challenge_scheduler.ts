import { QZToast } from "@/common/component/toast";
import { ConfigManager } from "@/common/manager/config_manager";
import { loadCourse } from "@/common/manager/course_detail_manager";
import type { CourseDetail } from "@/common/model/course_detail";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { askPermissions, checkPermissions } from "@/common/util/permission_guards";
import { currentRouteName } from "@/common/util/route_utils";
import { byPause } from "@/common/util/tools";
import type { DuetBottomPanel } from "@/course/component/duet_challenge/duet_bottom_panel";
import type { DuetCountDownMask } from "@/course/component/duet_challenge/duet_count_down_mask";
import type { DuetSubtitleMask } from "@/course/component/duet_challenge/duet_subtitle_mask";
import type { DuetTopBar } from "@/course/component/duet_challenge/duet_top_bar";
import { ChallengeAttempt } from "@/course/manager/challenge_attempt";
import { ChallengeEnding, hasPassedChallenge } from "@/course/manager/challenge_ending";
import { ChallengeRecorder, type Clip } from "@/course/manager/challenge_recorder";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { CourseManager } from "@/course/manager/course_manager";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { ChallengeArchives } from "@/course/manager/duet_resource_logic";
import { VideoUploadManager } from "@/course/manager/video_upload_manager";
import type { ChallengeDetail, ChallengeNode } from "@/course/model/challenge_detail";
import type { ChallengeResult } from "@/course/model/challenge_result";
import type {
  ChallengeState,
  ChallengeTip,
  InfoType,
  Opening,
} from "@/course/model/challenge_types";
import { isWellRead } from "@/course/model/speech_result";
import { askRecorder } from "@/course/util/ask_recorder";
import { fetchChallengeDetail } from "@/course/util/challenge_api";
import { DuetChallengeEventTracker } from "@/course/util/duet_challenge_event_utils";
import { NotchUtils } from "@/course/util/notch_utils";
import { challengeRoute, gotoClassOrChallengePageIfNeeded, lessonRoute } from "@/course/util/tools";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import type { Permission } from "@/toolkit/platform_channel";
import { ViewKey } from "@/toolkit/state";
import { wait } from "@/toolkit/timer";
import type { ViewContext } from "@/toolkit/view_context";

const tag = "duet_challenge";
const challengeRoutes: (string | undefined)[] = [challengeRoute, lessonRoute];
const forChallenge: Permission[] = ["microphone", "camera"];

type Cover = "app" | "page" | "question";

interface SchedulerOptions {
  lessonId: string;
  /** Whether an earlier challenge is not shown first. */
  intendChallenge: boolean;
  enterFrom: string | undefined;
  context: ViewContext;
  uiCallBack: () => void;
  /** Closes the page, with the dialogs above it. */
  close: () => void;
}

/** What happens on one challenge page, from the lesson's data to the result. */
export class DuetChallengeScheduler {
  readonly subtitleKey = new ViewKey<DuetSubtitleMask>();
  readonly bottomPanelKey = new ViewKey<DuetBottomPanel>();
  readonly topBarKey = new ViewKey<DuetTopBar>();
  readonly countDownKey = new ViewKey<DuetCountDownMask>();
  readonly ending = new ChallengeEnding(this);
  readonly recorder = new ChallengeRecorder((event) => this.attempt?.take(event));

  currentState: ChallengeState = "loading";
  detail: ChallengeDetail | undefined;
  courseDetail: CourseDetail | undefined;
  tracker: DuetChallengeEventTracker | undefined;
  isPaused = false;
  /** Undefined until the learner has started. */
  isRunning: boolean | undefined;
  tipsOn = true;
  isTipVisible = true;
  tip: ChallengeTip | undefined;
  infoType: InfoType = "none";
  opening: Opening | undefined;
  staticImage: string | undefined;
  /** Whether the learner has passed a challenge on this phone before. */
  isChallenged = false;
  /** The learner has gone from here to a lesson. */
  goLesson = false;

  private needsReplay: boolean;
  private enterFrom: string | undefined;
  private archives: ChallengeArchives | undefined;
  private attempt: ChallengeAttempt | undefined;
  /** Whoever waits for something goes on only if nothing has begun anew meanwhile. */
  private stays = 0;
  private hasShownTeacher = false;
  private readonly covers = new Set<Cover>();
  private gate: Completer | undefined;
  private dismissHud = () => {};
  private letFilmsGo = () => {};

  constructor(private readonly options: SchedulerOptions) {
    const { lessonId, intendChallenge, enterFrom } = options;
    this.needsReplay = !intendChallenge;
    this.enterFrom = enterFrom;
    void ClassProgressManager.instance.addCurrentStudyLesson(lessonId);
    CourseManager.instance.startChallenge(lessonId);
    void DuetEffectManager.instance.loadBeautifyData();
  }

  get lessonId(): string {
    return this.options.lessonId;
  }

  get context(): ViewContext {
    return this.options.context;
  }

  /** Settled while neither a page or a question lies over this one nor another app. */
  get uncovered(): Promise<void> | undefined {
    return this.gate?.promise;
  }

  start(): void {
    this.letFilmsGo = VideoUploadManager.instance.holdFilms(this.lessonId);
    void this.load();
  }

  show(state: ChallengeState): void {
    this.currentState = state;
    this.options.uiCallBack();
  }

  showInfo(infoType: InfoType): void {
    this.infoType = infoType;
    this.options.uiCallBack();
  }

  setCovered(by: Cover, isCovered: boolean): void {
    if (isCovered) this.covers.add(by);
    else this.covers.delete(by);
    if (this.covers.size > 0) {
      this.gate ??= new Completer();
      return;
    }
    this.gate?.complete();
    this.gate = undefined;
  }

  pathsOf({ videoName }: ChallengeNode): Clip {
    const videoPath = this.archives?.pathOf(videoName) ?? "";
    return { videoPath, audioPath: `${videoPath}.aac` };
  }

  /** Waits for the clip's archive; false when none brings it. */
  async findClip({ videoName }: ChallengeNode): Promise<boolean> {
    const { archives } = this;
    if (!archives) return false;
    let dismiss: (() => void) | undefined;
    const isThere = await archives.find(videoName, () => {
      const options = { closeBtn: true, context: this.context };
      dismiss ??= this.dismissHud = QZToast.showProgressHud("资源加载中", options);
    });
    dismiss?.();
    return isThere;
  }

  /** Says why the page goes, which it does after `delay`. */
  async leaveWith(text: string, delay = 0): Promise<void> {
    const isHere = this.here();
    this.attempt?.end();
    QZToast.showErrorToast(text);
    if (delay > 0) await wait(delay);
    if (isHere()) this.options.close();
  }

  // From the data to the first start.

  private async load({ tipsOn = true } = {}): Promise<void> {
    const startTime = performance.now();
    const isHere = this.beginStay();
    this.endAttempt();
    this.infoType = "none";
    this.isRunning = undefined;
    this.staticImage = undefined;
    this.tip = undefined;
    this.tipsOn = tipsOn;
    this.isTipVisible = true;
    this.show("loading");
    await NotchUtils.instance.initNotchDevice();
    void Alog.info(tag, `start get detail:${this.lessonId}`);
    const detail = await fetchChallengeDetail(this.lessonId);
    if (typeof detail === "string") {
      if (isHere()) void this.leaveWith("网络错误");
      return;
    }
    this.isChallenged = await hasPassedChallenge();
    this.courseDetail ??= await loadCourse(detail.courseId);
    if (platform.isIOS) await DevicePlugin.instance.pushDialogCompleter?.promise;
    if (!isHere()) return;
    this.detail = detail;
    const { avatar } = detail.teacher;
    void ClassProgressManager.instance.saveLatestChallengeLesson(this.lessonId, avatar);
    if (this.needsReplay && (await this.ending.showLatest(isHere))) return;
    if (!isHere()) return;
    this.track(startTime);
    this.archives = new ChallengeArchives(detail.archives, {
      onLoading: (index) => isHere() && index === 0 && this.show("downloadingFile"),
      onReady: (index) => isHere() && index === 0 && void this.onFirstArchive(isHere),
      onError: () => isHere() && void this.leaveWith("下载文件出错", QZToast.middleShowDuration),
    });
  }

  private track(startTime = performance.now()): void {
    const { courseDetail, lessonId, enterFrom, tipsOn: openTip } = this;
    if (this.tracker) this.tracker.reChangeWith({ enterFrom, openTip });
    this.tracker ??= new DuetChallengeEventTracker({ courseDetail, lessonId, enterFrom, openTip });
    this.tracker.onEnterChallenge(startTime);
  }

  private async onFirstArchive(isHere: () => boolean): Promise<void> {
    const isGranted = await checkPermissions(forChallenge);
    if (!isHere()) return;
    const { teachingVid } = this.detail ?? {};
    if (teachingVid && !this.hasShownTeacher) {
      this.hasShownTeacher = true;
      this.opening = { type: "film", videoId: teachingVid };
    } else if (!isGranted) {
      this.opening = { type: "still", path: this.firstClip.videoPath };
    }
    if (isGranted) void this.recorder.open(this.firstClip);
    else this.staticImage = ConfigManager.instance.getChallengeStaticImage({ opening: true });
    this.infoType = "start";
    this.show("ready");
  }

  private get firstClip(): Clip {
    const [root] = this.detail?.path ?? [];
    return root ? this.pathsOf(root) : { videoPath: "", audioPath: "" };
  }

  // What the learner taps.

  /** Starts, pauses or continues. */
  async onRoundButtonClick(): Promise<void> {
    const isHere = this.here();
    if (!(await askPermissions(forChallenge)) || !isHere()) return;
    this.isTipVisible = true;
    if (this.currentState === "failed") return this.tryAgain();
    if (this.currentState === "ready" || this.currentState === "reset") {
      return this.startWhenReady();
    }
    this.isRunning = !this.isRunning;
    if (this.isRunning) {
      this.hideControls();
      this.resumeAll();
    } else {
      this.showControls();
      await this.pauseAll();
    }
  }

  private async startWhenReady(): Promise<void> {
    this.isRunning = true;
    this.options.uiCallBack();
    if (!(await this.awaitCamera(this.recorder.open(this.firstClip)))) return;
    this.tracker?.onStartChallenge();
    await this.runAttempt();
  }

  private async tryAgain(): Promise<void> {
    const isGood = isWellRead(this.attempt?.lastLevel);
    if (await this.rewind(isGood ? "challenge_success_with_tip" : "challenge_fail")) {
      await this.runAttempt();
    }
  }

  private async runAttempt(): Promise<void> {
    const { name = "", avatar } = this.detail?.teacher ?? {};
    this.subtitleKey.state?.initTeacherInfo(name, avatar);
    this.subtitleKey.state?.resetType(!this.tipsOn);
    this.opening = undefined;
    this.staticImage = undefined;
    this.infoType = "pause";
    this.hideControls();
    this.show("ready");
    this.attempt = new ChallengeAttempt(this);
    await this.attempt.begin();
  }

  /** Loads the first clip again. Answers whether it can be filmed now. */
  private async rewind(enterFrom: string): Promise<boolean> {
    const isHere = this.here();
    void Alog.info(tag, `reChallenge from ${enterFrom}`);
    this.endAttempt();
    this.tracker?.onLeaveChallenge();
    this.enterFrom = enterFrom;
    this.track();
    if (enterFrom !== "challenge_rechallenge") this.tracker?.onStartChallenge();
    this.isPaused = false;
    this.staticImage = undefined;
    this.tip = undefined;
    this.isRunning = true;
    this.hideControls();
    this.show("ready");
    this.subtitleKey.state?.setText(undefined, undefined, false);
    this.bottomPanelKey.state?.switch2Mode("none");
    await askRecorder("clearCache", {});
    return isHere() && this.awaitCamera(this.recorder.rewind(this.firstClip));
  }

  /** Answers whether the camera is ready. If not, the learner may try again. */
  private async awaitCamera(opening: Promise<boolean>): Promise<boolean> {
    const isHere = this.here();
    const isReady = await opening;
    if (!isHere()) return false;
    if (isReady) return true;
    this.isRunning = undefined;
    this.showControls();
    QZToast.showErrorToast("相机没有准备好，请重试");
    return false;
  }

  /** The learner wants to begin anew: everything is as before the first start. */
  async resetAll(): Promise<void> {
    this.onCancelChallenge();
    this.tipsOn = true;
    if (!(await this.rewind("challenge_rechallenge"))) return;
    this.isRunning = undefined;
    this.infoType = "start";
    this.show("reset");
    this.showControls();
  }

  /** Whether a button for the camera's picture may act. */
  async onTopButtonClick(): Promise<boolean> {
    const isHere = this.here();
    if (!(await askPermissions(["camera"])) || !isHere()) return false;
    if (!(await this.awaitCamera(this.recorder.open(this.firstClip)))) return false;
    this.isTipVisible = true;
    this.staticImage = undefined;
    this.options.uiCallBack();
    return true;
  }

  doOnTipsClick(): void {
    this.tipsOn = !this.tipsOn;
    this.tracker?.onTipOpenOrClose(this.tipsOn);
    if (this.tip?.otherText) {
      const { text, otherText } = this.tip;
      this.tip = { ...this.tip, text: otherText, otherText: text };
    }
    this.options.uiCallBack();
  }

  doOnClassButtonClick(): void {
    this.openLesson(this.lessonId, "challenge_goback", { directly: "class" });
  }

  /** The lesson opens above this page, which begins anew when the learner comes back. */
  openLesson(lessonId: string, enterFrom: string, options: { directly?: "class" } = {}): void {
    this.goLesson = true;
    void gotoClassOrChallengePageIfNeeded(lessonId, enterFrom, {
      isFree: true,
      ...options,
    }).finally(() => (this.goLesson = false));
  }

  doOnContentTap(): void {
    if (this.currentState !== "started" || this.isPaused) return;
    this.topBarKey.state?.setCloseBtn({ reverse: true });
    if (!this.attempt?.isRecording) this.bottomPanelKey.state?.setVisibleReverse();
  }

  /** Who sees an English line only practises. */
  doOnEnglishShow(): void {
    if (this.attempt) this.attempt.isPractice = true;
  }

  private hideControls(): void {
    this.topBarKey.state?.setCloseBtn({ show: false, dismissAfter: false });
    this.bottomPanelKey.state?.setVisible(false);
    this.options.uiCallBack();
  }

  private showControls(): void {
    this.topBarKey.state?.setCloseBtn({ dismissAfter: false });
    this.bottomPanelKey.state?.setVisible(true, { dismiss: false, forceSet: true });
    this.options.uiCallBack();
  }

  // Pauses.

  /** Whether there is nothing to pause. */
  get isWaiting(): boolean {
    return this.currentState === "ready" || this.currentState === "failed";
  }

  async pauseAll(): Promise<void> {
    if (this.isWaiting) return;
    if (!this.isPaused) this.tracker?.onPauseChallenge();
    this.isPaused = true;
    await this.attempt?.pause();
  }

  /** Only the round button goes on after a pause by the round button, and nothing under a page. */
  resumeAll(): void {
    // Who comes back to the app may go on by the button before the page does.
    if (this.isWaiting || this.gate || !this.isPaused) return;
    this.isPaused = this.isRunning !== true;
    if (this.isPaused) return;
    this.tracker?.onContinueChallenge();
    this.attempt?.resume();
  }

  doOnAppPause(): void {
    void this.pauseAll();
    byPause.count++;
    if (!this.mustReport()) return;
    if (this.currentState === "started") this.onCancelChallenge();
    this.tracker?.onLeaveChallenge();
  }

  doOnAppResume(): void {
    this.resumeAll();
    if (this.mustReport() && this.tracker) {
      this.tracker.enterFrom = "backstage";
      this.tracker.onEnterChallenge();
      if (this.currentState === "started") this.tracker.onStartChallenge("backstage");
    }
    byPause.count = Math.max(byPause.count - 1, 0);
  }

  private mustReport(): boolean {
    const isOnTop = challengeRoutes.includes(currentRouteName());
    return !this.goLesson && isOnTop && byPause.count > 0;
  }

  private onCancelChallenge(): void {
    this.tracker?.onEndChallenge("quit", this.attempt?.sentenceId ?? "0");
  }

  // The result.

  fail(result: ChallengeResult, score: number): void {
    this.isRunning = undefined;
    const { resultHint: text, clickHint: otherText, bottomArrow: arrow } = result;
    this.tip = text ? { text, otherText, arrow, score } : undefined;
    if (otherText) this.tipsOn = !this.tipsOn;
    this.isTipVisible = false;
    this.staticImage = ConfigManager.instance.getChallengeStaticImage({
      hasRed: !result.hasSpecialBonusBefore,
    });
    this.show("failed");
    this.showControls();
  }

  /** For another dialogue after the replay. */
  challengeAgain(enterFrom: string, options: { tipsOn: boolean }): void {
    this.tracker?.onLeaveChallenge();
    this.enterFrom = enterFrom;
    this.needsReplay = false;
    this.hasShownTeacher = true;
    this.ending.replay.release();
    void this.load(options);
  }

  // The end.

  /** The page can start again afterwards. */
  dispose(): void {
    if (this.currentState === "started") this.onCancelChallenge();
    if (!this.goLesson) this.tracker?.onLeaveChallenge();
    this.beginStay();
    this.dismissHud();
    // Whoever gives up leaves no films behind.
    const keepsFilms = this.attempt?.isSpoken ?? true;
    this.attempt?.leave();
    this.attempt = undefined;
    this.recorder.dispose({ keepsFilms });
    this.opening = undefined;
    this.ending.replay.release();
    this.letFilmsGo();
    void this.archives?.dispose();
    void ClassProgressManager.instance.endChallenge();
  }

  private endAttempt(): void {
    this.attempt?.end();
    this.attempt = undefined;
  }

  private beginStay(): () => boolean {
    this.stays++;
    return this.here();
  }

  private here(): () => boolean {
    const { stays } = this;
    return () => stays === this.stays;
  }
}
