import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import { wait } from "@/toolkit/timer";

const retryPause = 800;

/** Has strangers see a mask, and friends what the learner has chosen. */
export class CallEffects {
  private newest = 0;

  constructor(private readonly engine: VideoChatScheduler) {}

  /** Tries until the camera has followed, or somebody else is there. */
  async wear({ isFriend }: { isFriend: boolean }): Promise<void> {
    const { engine } = this;
    const call = ++this.newest;
    const isWanted = () => !engine.isDisposed && call === this.newest;
    while (isWanted()) {
      if (await DuetEffectManager.instance.restoreEffectAndFilter({ restore: isFriend })) {
        engine.keys.titleBarKey.state?.updateUI();
        return;
      }
      await wait(retryPause);
    }
  }
}
