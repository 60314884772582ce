import type { CSSProperties, ReactNode } from "react";
import type { RtcEvent } from "@/channels/rtc";
import { ChatTipDanMu } from "@/chat/component/call/chat_tip_dan_mu";
import { DuetVideoAnimation } from "@/chat/component/call/duet_video_animation";
import { MachineCard } from "@/chat/component/call/machine_card";
import { OpenCameraPrompt } from "@/chat/component/call/open_camera_prompt";
import { SpeakFirstText } from "@/chat/component/call/speak_first_text";
import { SpeakingLabel } from "@/chat/component/call/speaking_label";
import { showEnglishLevelCards } from "@/chat/component/topic/english_level_cards";
import { englishLevelState } from "@/chat/component/topic/english_level_services";
import type { CallEngine } from "@/chat/manager/call_engine";
import { currentCall } from "@/chat/manager/current_call";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { RtcPlugin } from "@/common/plugin/rtc_plugin";
import { onQZEvent } from "@/common/util/applog";
import { NotificationCenter } from "@/common/util/notification_center";
import {
  checkPermissions,
  executeWithPermission,
  executeWithPermissions,
  permissionQuestion,
} from "@/common/util/permission_guards";
import { answerBeforePage } from "@/common/util/ui_utils";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { NotchUtils } from "@/course/util/notch_utils";
import { Alog } from "@/packages/zr_alog/alog";
import type { Surface } from "@/toolkit/channel";
import { HostSurface } from "@/toolkit/host_surface";
import { Image } from "@/toolkit/image";
import { Box, Stack } from "@/toolkit/layout";
import { Live } from "@/toolkit/live";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Timer, wait } from "@/toolkit/timer";

interface DuetVideoChatViewProps {
  scheduler: CallEngine;
  /** Of one of the two pictures. */
  videoWidth: number;
  videoHeight: number;
  /** Whether the page was opened to accept an invitation. */
  fromAcceptInvite: boolean;
  /** Whether the topic begins over the lower edge of the pictures. */
  isShaded: boolean;
}

const { match, ready, countingDown, chatting, helping, freeChat, success, failed } = VideoChatState;
const preparingStates = new Set([match, ready, countingDown]);
/** In these a person's face is hidden. */
const hiddenFaceStates = new Set([...preparingStates, success, failed]);

const refusedKey = "chat_permission_refused";
const effectPause = 3000;
const lateEffectPause = 2000;
const friendBlurTime = 7500;
const interruptToastPause = 10_000;
/** So many signs of a bad network pass without a word. */
const patience = 3;

const blur: CSSProperties = { backdropFilter: "blur(15px)", WebkitBackdropFilter: "blur(15px)" };
const shade = "linear-gradient(to top, #040816, #04081600)";
const stripes = "repeating-linear-gradient(45deg, #2d3645 0 1px, #34404e 1px 8px)";

const log = (text: string) => void Alog.info("video chat view", text);
const report = (action: string) => onQZEvent("rtc_event", { extMap: { action } });

/** The learner and her partner, side by side. */
export class DuetVideoChatView extends SafeState<DuetVideoChatViewProps> {
  /** Whether the learner's own picture is there. */
  rtcLocalViewInited = false;
  private isRemoteThere = false;
  // iOS draws the pictures as textures.
  private localTextureId: number | undefined;
  private remoteTextureId: number | undefined;
  private remoteUid: string | undefined;
  private isCameraPermitted = true;
  private isAllBlurred = false;
  private isLocalBlurred = false;
  private areEffectsRestored = false;
  private lowQualityCount = 0;
  private lastInterruptToastTime = 0;
  private readonly myVolume = new Live(0);
  private readonly remoteVolume = new Live(0);
  private readonly tiles = new ViewKey<DuetVideoAnimation>();

  protected override initState(): void {
    super.initState();
    void DuetEffectManager.instance.loadBeautifyData();
    this.own(RtcPlugin.instance.onEventStream.listen((event) => this.onEvent(event)));
    void this.openCameraIfPermitted();
  }

  /** Whether the partner's picture is there. */
  get remoteVideoViewInited(): boolean {
    return platform.isIOS ? this.remoteTextureId !== undefined : this.isRemoteThere;
  }

  /** Whose turn it is has changed: who speaks is the bigger one. */
  startAnimation(): void {
    if (!this.mounted) return;
    this.updateUI();
    const { meActive, partnerActive } = this.props.scheduler;
    const tiles = this.tiles.state;
    if (meActive === partnerActive) tiles?.restore();
    else if (meActive) tiles?.enlargeLeft();
    else tiles?.enlargeRight();
  }

  /** Hides both faces for a moment, while a friend's effects are put on. */
  blurAll(): void {
    this.setState(() => (this.isAllBlurred = true));
    const end = () => this.setState(() => (this.isAllBlurred = false));
    this.own(Timer.once(friendBlurTime, end));
  }

  /** The partner has gone, or is left. */
  leaveChannel(): void {
    this.setState(() => {
      this.isRemoteThere = false;
      this.remoteTextureId = this.remoteUid = undefined;
    });
  }

  // What the host tells of the room.

  private onEvent(event: RtcEvent): void {
    switch (event.event) {
      case "localViewInited":
        this.onLocalView(event.textureId);
        break;
      case "remoteViewInited":
        this.setState(() => (this.isRemoteThere = true));
        report("remote view inited");
        break;
      case "userLeave":
        if (event.id === this.remoteUid) {
          this.leaveChannel();
          this.props.scheduler.partnerLeave();
        }
        report("user leave");
        break;
      case "userJoined":
        log("user join");
        this.setState(() => {
          this.remoteUid = event.id;
          this.remoteTextureId = event.textureId;
          this.isRemoteThere = true;
        });
        report("user joined");
        break;
      case "networkLowQuality":
        if (this.lowQualityCount++ < patience) return;
        this.lowQualityCount = 0;
        QZToast.showToast(event.id === this.remoteUid ? "对方网络不佳" : "您的网络不佳");
        break;
      case "volumeDetected":
        // The host may tell only one of them.
        this.myVolume.value = event.myVolume ?? this.myVolume.value;
        this.remoteVolume.value = event.remoteVolume ?? this.remoteVolume.value;
        break;
      case "joinChannelSuccess":
        report("join success");
        void RtcPlugin.instance.muteLocalAudio(true);
        break;
      case "onConnectionInterrupted":
        this.onConnectionInterrupted();
    }
  }

  /** The learner's face is hidden until her effects are on it. */
  private onLocalView(textureId: number): void {
    this.setState(() => {
      this.isLocalBlurred = true;
      if (!platform.isIOS) return;
      this.localTextureId = textureId;
      this.rtcLocalViewInited = true;
    });
    const effects = DuetEffectManager.instance;
    if (platform.isIOS) void effects.setIOSBeautify();
    void this.restoreEffectAndFilter();
    const show = async () => {
      if (effects.restoreCompleter) {
        log("等待默认特效下载完成");
        await effects.restoreCompleter.promise;
        await wait(lateEffectPause);
      }
      this.setState(() => (this.isLocalBlurred = false));
    };
    this.own(Timer.once(effectPause, () => void show()));
  }

  private onConnectionInterrupted(): void {
    const now = Date.now();
    if (now - this.lastInterruptToastTime <= interruptToastPause) return;
    log("onConnectionInterrupted");
    this.lastInterruptToastTime = now;
    QZToast.showToast("网络出了点问题，请切换网络试试");
    report("connection interrupted");
  }

  // The learner's camera.

  /** Tries again until the host has it. */
  async initRtcLocalView(): Promise<void> {
    if (this.rtcLocalViewInited) return;
    const { width, height } = this.context.screen;
    // The screen is still turning.
    if (width > height) await wait(500);
    if (!this.mounted) return;
    const { videoWidth, videoHeight } = this.props;
    const rtc = RtcPlugin.instance;
    const isOn = await rtc.initRtcLocalView(videoHeight / videoWidth).catch(() => false);
    if (!this.mounted) {
      // The page went while the camera was starting, and nobody else puts it away.
      if (!currentCall.value) rtc.dispose();
      return;
    }
    if (isOn) {
      this.setState(() => {
        this.isCameraPermitted = true;
        this.rtcLocalViewInited ||= !platform.isIOS;
      });
      return;
    }
    log("retry init rtc.");
    const tryAgain = () => void (this.mounted && this.initRtcLocalView());
    void wait(platform.isAndroid ? 3000 : 1000).then(tryAgain);
  }

  private async openCameraIfPermitted(): Promise<void> {
    const notice = answerBeforePage();
    if (notice) {
      log("等待隐私授权");
      await notice;
      log("隐私授权完成");
    }
    if (this.props.fromAcceptInvite) {
      await this.checkCameraPermission();
    } else {
      await this.checkCameraPermission({ initRtc: false });
      const preferences = await Preferences.instance();
      if (preferences.getBool(refusedKey)) {
        await this.checkCameraPermission();
        const isGranted = await checkPermissions(["camera", "microphone"]);
        if (isGranted) preferences.remove(refusedKey);
        return;
      }
      void this.askForPermissions(preferences);
    }
    if (this.mounted) this.observeAccount();
  }

  private async askForPermissions(preferences: Preferences): Promise<void> {
    await wait(300);
    // A second question would be dropped.
    while (permissionQuestion) await permissionQuestion.promise;
    if (!this.mounted) return;
    await executeWithPermissions({
      permissions: ["camera", "microphone"],
      showDenyPermissionDialog: false,
      executeCallback: () => void this.initRtcLocalView(),
      onRefuse: () => {
        void preferences.setBool(refusedKey, true);
        void this.checkCameraPermission();
      },
    });
  }

  private async checkCameraPermission({ initRtc = true } = {}): Promise<void> {
    const isGranted = await checkPermissions(["camera"]);
    if (!isGranted) this.setState(() => (this.isCameraPermitted = false));
    else if (initRtc && this.mounted) void this.initRtcLocalView();
  }

  private readonly askForCamera = (): void => {
    executeWithPermission({
      permission: "camera",
      executeCallback: () => void this.initRtcLocalView(),
    });
  };

  /** Somebody else has other effects, and another gender gets other first ones. */
  private observeAccount(): void {
    const restoreAgain = () => {
      this.areEffectsRestored = false;
      void this.restoreEffectAndFilter();
    };
    this.observeLoginStatusChange((isLogin) => {
      if (isLogin && this.rtcLocalViewInited) restoreAgain();
    });
    NotificationCenter.instance.addObserverWithName(this, "accountInfoChange", restoreAgain);
  }

  private async restoreEffectAndFilter(): Promise<void> {
    if (this.areEffectsRestored) return;
    this.areEffectsRestored = true;
    const restore = this.props.scheduler.isFriend;
    await DuetEffectManager.instance.restoreEffectAndFilterIfNeeded({ restore });
    NotificationCenter.instance.postNotificationWithName("effectRestoreFinished");
  }

  // The tiles.

  private get radius(): number {
    return NotchUtils.instance.hasNotch ? 0 : 12;
  }

  private buildLocalTile(): ReactNode {
    const { scheduler, videoWidth: width, videoHeight: height } = this.props;
    const { chatState, iSpeakFirst } = scheduler;
    const isReading = chatState === chatting || chatState === helping;
    return (
      <Stack width={width} height={height}>
        {this.rtcLocalViewInited ? (
          this.buildVideo("RtcLocalView", this.localTextureId)
        ) : this.isCameraPermitted ? (
          <Box width={width} height={height} radius={this.radius} background={stripes} />
        ) : (
          <OpenCameraPrompt width={width} height={height} onTap={this.askForCamera} />
        )}
        {(this.isAllBlurred || this.isLocalBlurred) && this.buildBlur()}
        {this.props.isShaded && <div className="fill" style={{ background: shade }} />}
        {isReading && iSpeakFirst && <SpeakFirstText />}
        {this.buildLevelTag(englishLevelState.userEnglishLevel, "left")}
        <SpeakingLabel call={scheduler} isRemote={false} volume={this.myVolume} />
      </Stack>
    );
  }

  private buildRemoteTile(): ReactNode {
    const { scheduler, videoWidth: width, videoHeight: height } = this.props;
    const { chatState, isMachine, partnerEngLevel } = scheduler;
    const isFaceHidden = !isMachine && hiddenFaceStates.has(chatState);
    return (
      <Stack width={width} height={height}>
        {this.remoteVideoViewInited
          ? this.buildVideo("RtcRemoteView", this.remoteTextureId)
          : this.buildRemotePlaceholder()}
        {(isFaceHidden || this.isAllBlurred) && this.buildBlur()}
        {this.props.isShaded && <div className="fill" style={{ background: shade }} />}
        {this.buildLevelTag(Number(partnerEngLevel), "right")}
        <SpeakingLabel call={scheduler} isRemote volume={this.remoteVolume} />
      </Stack>
    );
  }

  private buildVideo(viewType: string, texture: number | undefined): ReactNode {
    const surface: Surface = platform.isIOS && texture !== undefined ? { texture } : { viewType };
    return <HostSurface surface={surface} width="100%" height="100%" radius={this.radius} clip />;
  }

  private buildRemotePlaceholder(): ReactNode {
    const { scheduler, videoWidth: width, videoHeight } = this.props;
    const { chatState, isMachine, meActive, partnerActive } = scheduler;
    const size = {
      width,
      height: NotchUtils.instance.wrapMarginIfNotch(videoHeight, this.context),
    };
    return isMachine ? (
      <MachineCard
        {...size}
        radius={this.radius}
        isSpeaking={partnerActive && !meActive}
        hasName={chatState < chatting}
      />
    ) : (
      <Box {...size} radius={this.radius} background={stripes} />
    );
  }

  private buildBlur(): ReactNode {
    return (
      <div className="fill" style={{ ...blur, borderRadius: 12, background: "rgb(0 0 0 / 30%)" }} />
    );
  }

  private buildLevelTag(level: number, side: "left" | "right"): ReactNode {
    if (!level) return null;
    const enterFrom = this.props.scheduler.chatState === freeChat ? "free_talk" : "video_chat";
    const showCards = () =>
      void showEnglishLevelCards({ initIndex: level - 1, showButton: false, enterFrom });
    return (
      <Box top={4} {...{ [side]: 8 }}>
        <Tap label={`英语等级 ${level}`} onTap={showCards}>
          <Image name={`images/level/tag${level}.png`} height={38} />
        </Tap>
      </Box>
    );
  }

  protected build(): ReactNode {
    const { scheduler, videoHeight } = this.props;
    return (
      <Stack>
        <DuetVideoAnimation
          viewKey={this.tiles}
          leftView={this.buildLocalTile()}
          rightView={this.buildRemoteTile()}
          rate={50 / videoHeight}
        />
        {preparingStates.has(scheduler.chatState) && !scheduler.isMachine && (
          <Box top={2} left={0}>
            <ChatTipDanMu text="文明聊天，发现不文明行为点右上角举报" />
          </Box>
        )}
      </Stack>
    );
  }
}
