import { QZToast } from "@/common/component/toast";
import { ConfigManager } from "@/common/manager/config_manager";
import { loadCourse } from "@/common/manager/course_detail_manager";
import { SettingManager } from "@/common/manager/setting_manager";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { BalanceViewType } from "@/common/model/balance_view_type";
import type { CourseDetail } from "@/common/model/course_detail";
import type { RedPacket } from "@/common/model/red_packet";
import type { ShareItem, ShareModel } from "@/common/model/share_model";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { learnerStore } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { askPermissions, checkPermissions } from "@/common/util/permission_guards";
import { openPage } from "@/common/util/push_page_route";
import { currentRouteName } from "@/common/util/route_utils";
import { byPause } from "@/common/util/tools";
import type { DuetBottomPanel } from "@/course/component/duet_challenge/duet_bottom_panel";
import type { DuetCountDownMask } from "@/course/component/duet_challenge/duet_count_down_mask";
import type { DuetSubtitleMask } from "@/course/component/duet_challenge/duet_subtitle_mask";
import type { DuetTopBar } from "@/course/component/duet_challenge/duet_top_bar";
import { ChallengeAttempt } from "@/course/manager/challenge_attempt";
import { ChallengeRecorder, type Clip } from "@/course/manager/challenge_recorder";
import { ClassProgressManager } from "@/course/manager/class_progress_manager";
import { CourseManager } from "@/course/manager/course_manager";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { DuetPlaybackManager } from "@/course/manager/duet_playback_manager";
import { ChallengeArchives } from "@/course/manager/duet_resource_logic";
import { VideoUploadManager } from "@/course/manager/video_upload_manager";
import type { ChallengeDetail, ChallengeNode } from "@/course/model/challenge_detail";
import type { ChallengeResult } from "@/course/model/challenge_result";
import {
  type ActionType,
  ChallengeBottomArrow,
  type ChallengeState,
  type DuetChallengeType,
  type InfoType,
  type ReChallengeType,
} from "@/course/model/challenge_types";
import { isWellRead } from "@/course/model/speech_result";
import { askRecorder } from "@/course/util/ask_recorder";
import { fetchChallengeDetail, fetchLatestChallenge } from "@/course/util/challenge_api";
import { DuetChallengeEventTracker } from "@/course/util/duet_challenge_event_utils";
import { NotchUtils } from "@/course/util/notch_utils";
import { checkPurchaseState } from "@/course/util/purchase_state_checker";
import { shareChallenge } from "@/course/util/share_challenge";
import { challengeRoute, gotoClassOrChallengePageIfNeeded, lessonRoute } from "@/course/util/tools";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import type { Permission } from "@/toolkit/platform_channel";
import { ViewKey } from "@/toolkit/state";
import { wait } from "@/toolkit/timer";
import type { ViewContext } from "@/toolkit/view_context";

const tag = "duet_challenge";
const viewsWait = 200;
const playbackWait = 100;
const cameraFailed = "相机没有准备好，请重试";
const challengeRoutes: (string | undefined)[] = [challengeRoute, lessonRoute];
const forChallenge: Permission[] = ["microphone", "camera"];
const challengedKey = "ChallengeFlag";

/** What a failed challenge leaves to say. */
export interface ChallengeTip {
  text: string;
  /** Takes the place of the text when the English lines are switched. */
  otherText: string;
  arrow: ChallengeBottomArrow;
  score: number;
}

/** What is to be seen beside the camera before the start. */
export type Opening = { type: "film"; videoId: string } | { type: "still"; path: string };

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

/** What happens on one challenge page: from the lesson's data to the start, and after the result. */
export class DuetChallengeScheduler {
  readonly subtitleKey = new ViewKey<DuetSubtitleMask>();
  readonly bottomPanelKey = new ViewKey<DuetBottomPanel>();
  readonly topBarKey = new ViewKey<DuetTopBar>();
  readonly countDownKey = new ViewKey<DuetCountDownMask>();
  readonly replay = new DuetPlaybackManager();
  readonly recorder = new ChallengeRecorder((event) => this.attempt?.take(event));

  currentState: ChallengeState = "loading";
  detail: ChallengeDetail | undefined;
  type: DuetChallengeType = "challenge";
  challengeResult: ChallengeResult | undefined;
  redPackets: readonly RedPacket[] = [];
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
  /** Whether the learner has finished a challenge on this phone before. */
  isChallenged = false;
  /** The learner has gone from here to a lesson. */
  goLesson = false;

  private needsReplay: boolean;
  private enterFrom: string | undefined;
  private courseDetail: CourseDetail | undefined;
  private archives: ChallengeArchives | undefined;
  private attempt: ChallengeAttempt | undefined;
  /** Whoever waits for something goes on only if nothing has begun anew meanwhile. */
  private stays = 0;
  private hasShownTeacher = false;
  private isPressed = false;
  private startsForHighScore = false;
  private readonly covers = new Set<"app" | "page">();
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

  /** Settled while neither a page lies over this one nor another app. */
  get uncovered(): Promise<void> | undefined {
    return this.gate?.promise;
  }

  async start(): Promise<void> {
    const isHere = this.beginStay();
    this.letFilmsGo = VideoUploadManager.instance.holdFilms(this.lessonId);
    await NotchUtils.instance.initNotchDevice();
    if (!isHere()) return;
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

  setCovered(by: "app" | "page", isCovered: boolean): void {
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

  private async load(): Promise<void> {
    const startTime = performance.now();
    const isHere = this.beginStay();
    this.endAttempt();
    this.infoType = "none";
    this.isRunning = undefined;
    this.tip = undefined;
    this.tipsOn = !this.startsForHighScore;
    this.startsForHighScore = false;
    this.isTipVisible = true;
    this.type = "challenge";
    this.show("loading");
    void Alog.info(tag, `start get detail:${this.lessonId}`);
    const detail = await fetchChallengeDetail(this.lessonId);
    if (typeof detail === "string") {
      if (isHere()) void this.leaveWith("网络错误");
      return;
    }
    this.isChallenged = (await learnerStore()).getBool(challengedKey) ?? false;
    this.courseDetail ??= await loadCourse(detail.courseId);
    if (platform.isIOS) await DevicePlugin.instance.pushDialogCompleter?.promise;
    if (!isHere()) return;
    this.detail = detail;
    const { avatar } = detail.teacher;
    void ClassProgressManager.instance.saveLatestChallengeLesson(this.lessonId, avatar);
    if (this.needsReplay && (await this.findReplay(isHere))) return;
    if (!isHere()) return;
    this.track(startTime);
    this.archives = new ChallengeArchives(detail.archives, {
      onLoading: (index) => isHere() && index === 0 && this.show("downloadingFile"),
      onReady: (index) => isHere() && index === 0 && void this.onFirstArchive(isHere),
      onError: () => isHere() && void this.leaveWith("下载文件出错", QZToast.middleShowDuration),
    });
  }

  /** Shows the learner's last challenge of the lesson, if there is one with its films. */
  private async findReplay(isHere: () => boolean): Promise<boolean> {
    const { lessonId } = this;
    const latest = await fetchLatestChallenge(lessonId);
    if (!latest || !isHere()) return false;
    const isLocal = latest.videos.length === 0;
    if (!isLocal) VideoUploadManager.instance.noteArrived(lessonId);
    const videos = isLocal ? await this.replay.localVideos(lessonId) : latest.videos;
    if (videos.length === 0 || !isHere()) return false;
    void this.saveChallengeStatus();
    this.challengeResult = latest.result;
    if (latest.result) latest.result.isPlayback = true;
    this.type = latest.usedSubtitle ? "practice" : "challenge";
    this.needsReplay = false;
    this.hasShownTeacher = true;
    this.startReplay(videos, isLocal);
    return true;
  }

  private track(startTime: number): void {
    const { courseDetail, lessonId, enterFrom } = this;
    const openTip = !this.isChallenged;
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
    this.show("paused");
    await wait(viewsWait);
    if (!isHere()) return;
    this.switchTips(this.tipsOn);
    if (this.tracker) this.tracker.openTip = this.tipsOn;
  }

  private get firstClip(): Clip {
    const [root] = this.detail?.path ?? [];
    return root ? this.pathsOf(root) : { videoPath: "", audioPath: "" };
  }

  // What the learner taps.

  /** Starts, pauses or continues. Further taps do nothing until it is done. */
  async onRoundButtonClick(): Promise<void> {
    if (this.isPressed) return;
    this.isPressed = true;
    try {
      await this.press(this.here());
    } finally {
      this.isPressed = false;
    }
  }

  private async press(isHere: () => boolean): Promise<void> {
    if (!(await askPermissions(forChallenge)) || !isHere()) return;
    this.isTipVisible = true;
    if (this.currentState === "paused") return this.startFirst(isHere);
    if (this.currentState === "failed") return this.tryAgain();
    if (this.currentState === "reset") {
      this.tracker?.onStartChallenge();
      return this.runAttempt();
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

  private async startFirst(isHere: () => boolean): Promise<void> {
    this.isRunning = true;
    this.options.uiCallBack();
    const isReady = await this.recorder.open(this.firstClip);
    if (!isHere()) return;
    if (!isReady) return this.refuseStart();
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
    this.opening = undefined;
    this.staticImage = undefined;
    this.tip = undefined;
    this.infoType = "pause";
    this.isRunning = true;
    this.hideControls();
    this.show("paused");
    this.endAttempt();
    this.attempt = new ChallengeAttempt(this);
    await this.attempt.begin();
  }

  /** Loads the first clip again. Answers whether it can be filmed now. */
  private async rewind(enterFrom: string): Promise<boolean> {
    const isHere = this.here();
    void Alog.info(tag, `reChallenge from ${enterFrom}`);
    this.endAttempt();
    this.trackerChallengeLeave();
    this.enterFrom = enterFrom;
    this.tracker?.reChangeWith({ enterFrom, openTip: this.tipsOn });
    this.tracker?.onEnterChallenge();
    if (enterFrom !== "challenge_rechallenge") this.tracker?.onStartChallenge();
    this.challengeResult = undefined;
    this.isPaused = false;
    this.type = "challenge";
    this.staticImage = undefined;
    this.tip = undefined;
    this.isRunning = true;
    this.hideControls();
    this.show("paused");
    this.subtitleKey.state?.setText(undefined, undefined, false);
    this.bottomPanelKey.state?.switch2Mode("none");
    await askRecorder("clearCache", {});
    if (!isHere()) return false;
    const isReady = await this.recorder.rewind(this.firstClip);
    if (!isReady && isHere()) this.refuseStart();
    return isReady && isHere();
  }

  private refuseStart(): void {
    this.isRunning = undefined;
    this.showControls();
    QZToast.showErrorToast(cameraFailed);
  }

  /** The learner wants to begin anew: everything is as before the first start. */
  async resetAll(): Promise<void> {
    this.switchTips(true);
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
    const isReady = this.currentState === "failed" || (await this.recorder.open(this.firstClip));
    if (!isHere()) return false;
    if (!isReady) {
      QZToast.showErrorToast(cameraFailed);
      return false;
    }
    this.isTipVisible = true;
    this.staticImage = undefined;
    this.options.uiCallBack();
    return true;
  }

  doOnTipsClick(): void {
    this.switchTips(!this.tipsOn);
    this.tracker?.onTipOpenOrClose(this.tipsOn);
    if (this.tip?.otherText) {
      const { text, otherText } = this.tip;
      this.tip = { ...this.tip, text: otherText, otherText: text };
    }
    this.options.uiCallBack();
  }

  doOnClassButtonClick(): void {
    this.openLesson(this.lessonId, "challenge_goback");
  }

  doOnContentTap(): void {
    if (this.currentState !== "started" || this.isPaused) return;
    this.topBarKey.state?.setCloseBtn({ reverse: true });
    if (!this.attempt?.isRecording) this.bottomPanelKey.state?.setVisibleReverse();
  }

  /** Who sees an English line only practises. */
  doOnEnglishShow(): void {
    this.type = "practice";
  }

  private switchTips(tipsOn: boolean): void {
    this.tipsOn = tipsOn;
    if (!tipsOn) this.type = "challenge";
    this.subtitleKey.state?.resetType(!tipsOn);
    this.options.uiCallBack();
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

  async pauseAll(): Promise<void> {
    if (this.currentState === "paused" || this.currentState === "failed") return;
    if (!this.isPaused) this.tracker?.onPauseChallenge();
    this.isPaused = true;
    await this.attempt?.pause();
  }

  /** Only the round button goes on after a pause by the round button, and nothing under a page. */
  resumeAll(): void {
    if (this.currentState === "paused" || this.currentState === "failed" || this.gate) return;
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
    this.trackerChallengeLeave();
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

  onCancelChallenge(): void {
    this.tracker?.onEndChallenge("quit", this.attempt?.sentenceId ?? "0");
  }

  trackerChallengeLeave(): void {
    this.tracker?.onLeaveChallenge();
  }

  // The result.

  finish(result: ChallengeResult, score: number): void {
    if (result.shareTextExtra) {
      result.resultHint = result.shareTextExtra;
      result.bottomArrow = ChallengeBottomArrow.nextLesson;
    }
    result.score = score;
    this.challengeResult = result;
    void this.saveChallengeStatus();
    this.redPackets = SettingManager.instance.reviewModeEnabled ? [] : result.redPackets;
    if (this.redPackets.length === 0) return this.gotoPlayback();
    if (!UserAccountManager.instance.isLogin) {
      NotificationCenter.instance.postNotificationWithName("balanceChangeWhenNotLogin");
    }
    this.show("redPacketShow");
  }

  gotoPlayback(): void {
    this.startReplay(this.attempt?.clips ?? [], true);
  }

  fail(result: ChallengeResult): void {
    this.challengeResult = result;
    this.isRunning = undefined;
    const { resultHint: text, clickHint: otherText, bottomArrow: arrow } = result;
    const { lastScore: score = 0 } = this.attempt ?? {};
    this.tip = text ? { text, otherText, arrow, score } : undefined;
    if (result.clickHint) this.switchTips(!this.tipsOn);
    this.isTipVisible = false;
    this.staticImage = ConfigManager.instance.getChallengeStaticImage({
      hasRed: !result.hasSpecialBonusBefore,
    });
    this.show("failed");
    this.showControls();
  }

  private startReplay(videos: readonly string[], isLocal: boolean): void {
    const lines = this.detail?.path.map(({ line }) => line) ?? [];
    // Where films are missing, nobody knows which line is whose.
    const known = videos.length === lines.length ? lines : [];
    const replay = { lessonId: this.lessonId, videos, isLocal, lines: known };
    if (videos.length > 0) void this.replay.start(replay);
    this.show("playback");
    // The replay's picture is there by then.
    void wait(playbackWait).then(() => {
      if (this.currentState === "playback") this.recorder.putAway();
    });
  }

  private async saveChallengeStatus(): Promise<void> {
    const store = await learnerStore();
    if (store.containsKey(challengedKey)) return;
    void store.setBool(challengedKey, true);
    this.isChallenged = true;
    this.options.uiCallBack();
  }

  onBottomWidgetAction(action: ActionType, reChallengeType: ReChallengeType): void {
    switch (action) {
      case "goBackClass":
        this.openLesson(this.lessonId, "challenge_goback");
        break;
      case "continueLearn":
        void this.openNextLesson();
        break;
      case "gotoBonusDetail": {
        const viewType = BalanceViewType.scholarship;
        void openPage(pages.BalancePage({ viewType, enterFrom: "challenge" }));
        break;
      }
      default:
        this.startsForHighScore = action === "gotoChallengeForHighScore";
        this.needsReplay = false;
        this.trackerChallengeLeave();
        this.enterFrom =
          reChallengeType === "highScore" ? "replay_for_highscore" : "replay_rechallenge";
        this.replay.release();
        void this.load();
    }
  }

  onBottomWidgetShare(item: ShareItem, model: ShareModel | undefined): Promise<void> {
    return shareChallenge(this.lessonId, this.courseDetail, item, model);
  }

  private async openNextLesson(): Promise<void> {
    const next = this.detail?.nextLesson;
    if (!next) QZToast.showToast("没有其他课啦");
    else if (await checkPurchaseState(next, "challenge")) {
      this.openLesson(next, "replay_nextlesson");
    }
  }

  /** The lesson opens above this page, which begins anew when the learner comes back. */
  private openLesson(lessonId: string, enterFrom: string): void {
    this.goLesson = true;
    const options = {
      isFree: true,
      ...(enterFrom === "challenge_goback" && { directly: "class" as const }),
    };
    void gotoClassOrChallengePageIfNeeded(lessonId, enterFrom, options).finally(
      () => (this.goLesson = false),
    );
  }

  // The end.

  /** The page can start again afterwards. */
  dispose(): void {
    if (this.currentState === "started") this.onCancelChallenge();
    if (!this.goLesson) this.trackerChallengeLeave();
    this.beginStay();
    this.dismissHud();
    // Whoever gives up leaves no films behind.
    const keepsFilms = this.attempt?.isPosted ?? true;
    this.endAttempt();
    this.recorder.dispose({ keepsFilms });
    this.opening = undefined;
    this.replay.release();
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
