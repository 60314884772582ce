import type { ReactNode } from "react";
import { BonusWidget } from "@/common/component/bonus_widget";
import { CommonLoadingPage } from "@/common/component/common_loading_page";
import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { CustomizedBottomSheet } from "@/common/component/qz_bottom_sheet";
import { PageRouteAware } from "@/common/component/route_aware";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { asset, Images } from "@/common/constant/images";
import { SettingManager } from "@/common/manager/setting_manager";
import { AudioFocusPlugin } from "@/common/plugin/audio_focus_plugin";
import { ScreenRecordPlugin } from "@/common/plugin/screen_record_plugin";
import { showPopup } from "@/common/util/dialog_queue";
import { ShowOwner } from "@/common/util/show_owner";
import { ChallengeResultBottomWidget } from "@/course/component/duet_challenge/challenge_result_bottom_widget";
import { CourseInfoMask } from "@/course/component/duet_challenge/course_info_mask";
import { DuetBottomPanel } from "@/course/component/duet_challenge/duet_bottom_panel";
import { DuetCountDownMask } from "@/course/component/duet_challenge/duet_count_down_mask";
import { DuetOpeningVideo } from "@/course/component/duet_challenge/duet_opening_video";
import { DuetPlayBackPage } from "@/course/component/duet_challenge/duet_play_back_page";
import { DuetSubtitleMask } from "@/course/component/duet_challenge/duet_subtitle_mask";
import { DuetTopBar } from "@/course/component/duet_challenge/duet_top_bar";
import {
  ClassProgressManager,
  LessonProgressStatus,
} from "@/course/manager/class_progress_manager";
import { DuetChallengeScheduler } from "@/course/manager/duet_challenge_scheduler";
import { liveChallenges } from "@/course/util/live_challenges";
import { NotchUtils } from "@/course/util/notch_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { VideoPlayer } from "@/packages/zr_video_player_qz/video_player";
import { HostSurface } from "@/toolkit/host_surface";
import { Box, Stack } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import type { LifecycleState } from "@/toolkit/platform_channel";
import { PopScope } from "@/toolkit/route_view";
import { Timer } from "@/toolkit/timer";

interface DuetChallengePageArgs {
  lessonId: string;
  /** Whether the learner wants to begin at once, and not see her last challenge first. */
  intentChallenge?: boolean;
  enterFrom?: string | undefined;
}

const tag = "duet_challenge";
const coverWait = 300;
const resumeWait = 500;
const usualMargin = 80;

/** The learner plays her part in a lesson's scene, and sees herself in it. */
export class DuetChallengePage extends PageRouteAware(SafeState<DuetChallengePageArgs>) {
  private readonly scheduler = new DuetChallengeScheduler({
    lessonId: this.props.lessonId,
    intendChallenge: this.props.intentChallenge ?? false,
    enterFrom: this.props.enterFrom,
    context: this.context,
    uiCallBack: this.updateUI,
    close: () => this.close(),
  });
  private readonly sheets = new ShowOwner();
  private isFilmed = false;
  /** A lesson lies over the page, which begins anew afterwards. */
  private isSuspended = false;
  private isAsking = false;
  private suspending: Timer | undefined;
  private resuming: Timer | undefined;

  protected override initState(): void {
    super.initState();
    liveChallenges.count++;
    // The lesson before may have been a landscape one.
    void platform.setOrientation("portraitUp");
    if (platform.isIOS) void AudioFocusPlugin.instance.requestAudioFocus();
    this.own(platform.lifecycleChanges.listen((state) => this.onLifecycle(state)));
    const showFilmed = (isFilmed: boolean) => this.setState(() => (this.isFilmed = isFilmed));
    const changes = ScreenRecordPlugin.instance.onScreenRecordChanged?.listen(showFilmed);
    if (changes) this.own(changes);
    void ScreenRecordPlugin.instance.isScreenRecording().then(showFilmed);
    void ClassProgressManager.instance.recordLessonProgressStatus(
      this.props.lessonId,
      LessonProgressStatus.challenging,
    );
    this.scheduler.start();
  }

  protected override dispose(): void {
    liveChallenges.count--;
    this.suspending?.cancel();
    this.resuming?.cancel();
    this.scheduler.dispose();
    super.dispose();
  }

  /** Where the picture stands: in the middle of what the bars leave, or cut on a short screen. */
  private get place() {
    const { screen } = this.context;
    const { top, bottom } = screen.padding;
    const available = screen.height - 62.5 - 93 - bottom - top;
    const needed = (screen.width / 9) * 8 + 135;
    const spare = available - needed;
    const offset = spare === 0 ? 0 : Math.max(spare, 0) / 2 - 17;
    const notch = NotchUtils.instance;
    return {
      offset,
      top: usualMargin + offset,
      /** Of what reaches under the notch. */
      topMargin: notch.wrapMarginIfNotch(usualMargin, this.context) + offset,
      height: notch.getDuetVideoHeight(this.context) + Math.min(spare, 0),
    };
  }

  /** Dialogs above the page go with it. */
  private close(): void {
    const { route, navigator } = this.context;
    if (!route) return;
    const above = navigator.routes.slice(navigator.routes.indexOf(route) + 1);
    for (const each of above.reverse()) if (each.kind !== "page") each.close();
    route.close();
  }

  private onLifecycle(state: LifecycleState): void {
    void Alog.info(tag, `didChangeAppLifecycleState ${state}`);
    const { scheduler } = this;
    this.resuming?.cancel();
    scheduler.setCovered("app", state !== "resumed");
    if (state === "inactive") void scheduler.pauseAll();
    if (state === "paused") scheduler.doOnAppPause();
    if (state !== "resumed") return;
    const delay = scheduler.isWaiting ? 0 : resumeWait;
    this.resuming = Timer.once(delay, () => scheduler.doOnAppResume());
  }

  override didPushNext(): void {
    const { scheduler } = this;
    void Alog.info(tag, `didPushNext go lesson:${scheduler.goLesson}`);
    scheduler.setCovered("page", true);
    // A timer of the view's own would wait until the page is in front again.
    if (scheduler.goLesson) this.suspending = Timer.once(coverWait, () => this.suspend());
    else if (scheduler.currentState === "started") void scheduler.pauseAll();
  }

  private suspend(): void {
    const { scheduler } = this;
    if (scheduler.currentState === "playback") return;
    this.isSuspended = true;
    scheduler.tracker?.onLeaveChallenge();
    scheduler.show("loading");
    scheduler.dispose();
  }

  override didPopNext(): void {
    void Alog.info(tag, "didPopNext");
    this.scheduler.setCovered("page", false);
    this.suspending?.cancel();
    if (this.isSuspended) this.scheduler.start();
    else if (this.scheduler.currentState === "started") this.scheduler.resumeAll();
    this.isSuspended = false;
  }

  /** Answers whether the page may close. Who is in the middle of a dialogue is asked first. */
  private async mayLeave(): Promise<boolean> {
    const { scheduler } = this;
    const state = scheduler.currentState;
    if ((state !== "started" && state !== "finished") || QZToast.isVisible) return true;
    if (this.isAsking) return false;
    this.isAsking = true;
    scheduler.setCovered("question", true);
    await scheduler.pauseAll();
    const choice = await showPopup<number>({
      context: this.context,
      owner: this.sheets,
      builder: () => <CustomizedBottomSheet options={["重新挑战", "退出"]} />,
    });
    this.isAsking = false;
    scheduler.setCovered("question", false);
    if (choice === 1) return true;
    if (choice === 0) void scheduler.resetAll();
    else scheduler.resumeAll();
    return false;
  }

  protected build(): ReactNode {
    const { scheduler, place } = this;
    const { ending, currentState } = scheduler;
    if (currentState === "loading") return <CommonLoadingPage />;
    const isOver = currentState === "playback" || currentState === "redPacketShow";
    if (isOver) this.sheets.closeAll();
    const player = ending.replay.picture.value;
    return (
      <Stack height="100%" color={0xff000000} clip>
        {player && (
          <Box left={0} right={0} top={this.padding.top + place.top}>
            <div style={{ aspectRatio: "9 / 8" }}>
              <VideoPlayer controller={player} fit="fitWidth" />
            </div>
          </Box>
        )}
        <Box left={0} right={0} top={this.padding.top} bottom={this.padding.bottom} clip>
          {currentState === "playback" ? this.buildPlayback() : this.buildChallenge()}
        </Box>
        {currentState === "redPacketShow" && (
          <BonusWidget
            redPackets={ending.redPackets}
            onAnimationCompleted={() => ending.showFilms()}
          />
        )}
        {(currentState === "finished" || ending.replay.isLoading.value) && (
          <div className="place-center">
            <CentredProgress />
          </div>
        )}
      </Stack>
    );
  }

  private buildPlayback(): ReactNode {
    const { scheduler, place } = this;
    const { detail, ending } = scheduler;
    return (
      <DuetPlayBackPage
        replay={ending.replay}
        topMargin={place.top}
        teacher={detail?.teacher ?? { name: "", avatar: "" }}
        practice={ending.isPractice}
      >
        {ending.result && (
          <ChallengeResultBottomWidget
            lessonId={scheduler.lessonId}
            challengeResult={ending.result}
            practice={ending.isPractice}
            isChallengeOnly={detail?.isChallengeOnly ?? false}
            onAction={(action) => ending.act(action)}
            onShare={(...share) => ending.share(...share)}
          />
        )}
      </DuetPlayBackPage>
    );
  }

  private buildChallenge(): ReactNode {
    const { scheduler, place } = this;
    const { currentState, detail, opening, staticImage, isRunning } = scheduler;
    return (
      <PopScope onPop={() => this.mayLeave()}>
        <div className="fill" onClick={() => scheduler.doOnContentTap()}>
          {this.buildFilm()}
          {opening && (
            <Box left={0} right="50%" top={place.top}>
              <div style={{ aspectRatio: "9 / 16" }}>
                <DuetOpeningVideo opening={opening} />
              </div>
            </Box>
          )}
          {staticImage && (
            <Box left="50%" right={0} top={place.top}>
              <div style={{ aspectRatio: "9 / 16" }}>
                <AdvancedImage
                  url={staticImage}
                  width="100%"
                  height="100%"
                  fit="fill"
                  useNativeDecode={SettingManager.instance.useNativeImageDecoder}
                />
              </div>
            </Box>
          )}
          {this.isFilmed && (
            <Box left={10} top={place.topMargin + 10}>
              {asset(Images.watermarkIcon)}
            </Box>
          )}
          <Box left={0} right={0} top={0}>
            <DuetCountDownMask viewKey={scheduler.countDownKey} offset={place.offset + 190} />
          </Box>
          <DuetTopBar
            viewKey={scheduler.topBarKey}
            hasButtons={!isRunning && currentState !== "finished"}
            onTopButtonClick={() => scheduler.onTopButtonClick()}
          />
          <CourseInfoMask type={scheduler.infoType} target={detail?.target ?? ""} />
          <DuetBottomPanel
            viewKey={scheduler.bottomPanelKey}
            isRunning={isRunning}
            tipsOn={scheduler.tipsOn}
            isTipVisible={scheduler.isTipVisible && !staticImage}
            isChallenged={scheduler.isChallenged}
            isChallengeOnly={detail?.isChallengeOnly ?? false}
            tip={scheduler.tip}
            tipOffset={place.offset}
            onRoundClick={() => scheduler.onRoundButtonClick()}
            onClassClick={() => scheduler.doOnClassButtonClick()}
            onTipClick={() => scheduler.doOnTipsClick()}
          />
          {currentState === "downloadingFile" && (
            <div className="fill">
              <CommonLoadingPage />
            </div>
          )}
        </div>
      </PopScope>
    );
  }

  /** The camera beside the teacher, and below them what is said. */
  private buildFilm(): ReactNode {
    const { scheduler, place } = this;
    return (
      <>
        <Stack height={place.height} margin={{ top: place.topMargin }}>
          {scheduler.recorder.hasPicture.value && (
            <HostSurface surface={{ viewType: "DuetBgView" }} height="100%" />
          )}
        </Stack>
        <DuetSubtitleMask
          viewKey={scheduler.subtitleKey}
          onEnglishShow={() => scheduler.doOnEnglishShow()}
        />
      </>
    );
  }
}
