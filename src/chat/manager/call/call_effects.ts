import type { CallFacts } from "@/chat/manager/call_engine";
import { QZToast } from "@/common/component/toast";
import { RtcPlugin } from "@/common/plugin/rtc_plugin";
import { downloadFailed, DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { wait } from "@/toolkit/timer";

const firstPause = 800;
const longestPause = 10_000;

/** Has strangers see a mask, and friends what the learner has chosen. */
export class CallEffects {
  private hasCamera = false;
  private isMaskOn = false;
  /** Counts what the camera was asked to show. */
  private newest = 0;
  /** While this lasts, the camera refuses all else. */
  private change: Promise<boolean> | undefined;

  constructor(private readonly call: Pick<CallFacts, "isFriend" | "isMachine" | "partner">) {}

  onCamera(): void {
    this.hasCamera = true;
    void this.wear();
  }

  /** Until the mask is on, a stranger gets no picture of the learner. Answers whether that holds. */
  async guard(): Promise<boolean> {
    const isMute = !this.isMaskOn && !this.call.isFriend;
    const isDone = RtcPlugin.instance.muteLocalVideo(isMute);
    return !isMute || isDone;
  }

  /** For whoever is there now. Tries until the camera has followed, or somebody else is there. */
  async wear(): Promise<void> {
    if (!this.hasCamera) return;
    const wanted = ++this.newest;
    // Since it was put on, a friend may have seen her choice of another one.
    this.isMaskOn = false;
    void this.guard();
    for (let pause = firstPause; ; pause = Math.min(2 * pause, longestPause)) {
      await this.change;
      if (wanted !== this.newest) return;
      const { isFriend: restore } = this.call;
      this.change = DuetEffectManager.instance.restoreEffectAndFilterIfNeeded({ restore });
      const isOn = await this.change;
      if (wanted !== this.newest) return;
      if (isOn) {
        this.isMaskOn = !restore;
        return void this.guard();
      }
      if (pause === firstPause) this.tellFailure();
      await wait(pause);
    }
  }

  private tellFailure(): void {
    const { partner, isMachine, isFriend } = this.call;
    if (!partner || isMachine) return;
    QZToast.showToast(isFriend ? downloadFailed : "面具下载失败，对方暂时看不到你");
  }

  /** The camera goes off with the page. */
  end(): void {
    this.hasCamera = false;
    this.newest++;
  }
}
