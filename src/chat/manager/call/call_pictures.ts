import type { RtcEvent } from "@/channels/rtc";
import { CallCamera } from "@/chat/manager/call/call_camera";
import type { CallEffects } from "@/chat/manager/call/call_effects";
import type { CallEngine } from "@/chat/manager/call_engine";
import { QZToast } from "@/common/component/toast";
import { RtcPlugin } from "@/common/plugin/rtc_plugin";
import { onQZEvent } from "@/common/util/applog";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { Alog } from "@/packages/zr_alog/alog";
import type { Surface } from "@/toolkit/channel";
import { Live } from "@/toolkit/live";
import { platform } from "@/toolkit/platform";
import { Timer, wait } from "@/toolkit/timer";

const effectPause = 3000;
const lateEffectPause = 2000;
const friendBlurTime = 7500;
const interruptToastPause = 10_000;
/** So many signs of a bad network pass without a word. */
const patience = 3;

const log = (text: string) => void Alog.info("video chat view", text);
const report = (action: string) => onQZEvent("rtc_event", { extMap: { action } });

/** iOS draws pictures as textures, Android as views of its own. */
const surfaceOf = (viewType: string, texture: number): Surface =>
  platform.isIOS ? { texture } : { viewType };

/** The pictures of the two sides of a call, and how loud the two are, as the host tells it. */
export class CallPictures {
  /** Missing while the picture is not there. */
  readonly local = new Live<Surface | undefined>(undefined);
  readonly remote = new Live<Surface | undefined>(undefined);
  /** Faces are hidden while their effects are being put on. */
  readonly isLocalBlurred = new Live(false);
  readonly areBothBlurred = new Live(false);
  readonly myVolume = new Live(0);
  readonly remoteVolume = new Live(0);
  readonly camera = new CallCamera(this);
  private remoteUid: string | undefined;
  private lowQualityCount = 0;
  private lastInterruption = -Infinity;

  constructor(
    private readonly call: Pick<CallEngine, "partnerLeave" | "setMicrophone">,
    private readonly effects: CallEffects,
  ) {}

  /** There is a place for them; `ratio` is that of a picture's sides. Answers what ends it. */
  open(ratio: number, options: { isInvited: boolean }): () => void {
    void DuetEffectManager.instance.loadBeautifyData();
    const events = RtcPlugin.instance.onEventStream.listen((event) => this.onEvent(event));
    this.camera.open(ratio, options);
    return () => {
      events.cancel();
      this.camera.close();
    };
  }

  /** The partner has gone, or is left. */
  dropRemote(): void {
    this.remote.value = this.remoteUid = undefined;
  }

  /** Hides both faces for a moment, while a friend's effects are put on. */
  blurBoth(): void {
    this.areBothBlurred.value = true;
    Timer.once(friendBlurTime, () => (this.areBothBlurred.value = false));
  }

  onCameraStarted(): void {
    if (!platform.isIOS) this.local.value = { viewType: "RtcLocalView" };
  }

  private onEvent(event: RtcEvent): void {
    switch (event.event) {
      case "localViewInited":
        if (platform.isIOS) this.local.value = { texture: event.textureId };
        void this.dress();
        break;
      case "remoteViewInited":
        if (!platform.isIOS) this.remote.value = surfaceOf("RtcRemoteView", event.textureId);
        report("remote view inited");
        break;
      case "userLeave":
        if (event.id === this.remoteUid) {
          this.dropRemote();
          this.call.partnerLeave();
        }
        report("user leave");
        break;
      case "userJoined":
        log("user join");
        this.remoteUid = event.id;
        this.remote.value = surfaceOf("RtcRemoteView", event.textureId);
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
        this.call.setMicrophone(false);
        break;
      case "onConnectionInterrupted":
        this.onInterruption();
    }
  }

  /** The learner sees herself once her effects are on. */
  private async dress(): Promise<void> {
    this.isLocalBlurred.value = true;
    const effects = DuetEffectManager.instance;
    void effects.setIOSBeautify();
    this.effects.onCamera();
    await wait(effectPause);
    if (effects.restoreCompleter) {
      log("等待默认特效下载完成");
      await effects.restoreCompleter.promise;
      await wait(lateEffectPause);
    }
    this.isLocalBlurred.value = false;
  }

  private onInterruption(): void {
    const now = performance.now();
    if (now - this.lastInterruption <= interruptToastPause) return;
    log("onConnectionInterrupted");
    this.lastInterruption = now;
    QZToast.showToast("网络出了点问题，请切换网络试试");
    report("connection interrupted");
  }
}
