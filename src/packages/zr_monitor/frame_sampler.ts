import { FrameCount } from "@/packages/zr_monitor/frame_count";

const movements = ["pointerdown", "pointermove", "scroll"];
const settleTime = 1000;

/**
 * Counts the frames after each touch and while something scrolls. To count those of a page that
 * stands still would keep the phone awake.
 */
export class FrameSampler {
  readonly count = new FrameCount();
  private readonly listeners = new AbortController();
  private request: number | undefined;
  private lastFrame: number | undefined;
  private settledAt = 0;

  constructor() {
    const { signal } = this.listeners;
    for (const movement of movements) {
      document.addEventListener(movement, this.follow, { capture: true, passive: true, signal });
    }
    // No frames are drawn in the background: that pause is not a slow frame.
    document.addEventListener("visibilitychange", this.forgetLastFrame, { signal });
    this.follow();
  }

  stop(): void {
    this.listeners.abort();
    if (this.request !== undefined) cancelAnimationFrame(this.request);
  }

  private readonly follow = (): void => {
    this.settledAt = performance.now() + settleTime;
    this.request ??= requestAnimationFrame(this.drawn);
  };

  private readonly drawn = (time: number): void => {
    if (this.lastFrame !== undefined) this.count.addFrame(time - this.lastFrame);
    const moves = time < this.settledAt;
    this.lastFrame = moves ? time : undefined;
    this.request = moves ? requestAnimationFrame(this.drawn) : undefined;
  };

  private readonly forgetLastFrame = (): void => {
    this.lastFrame = undefined;
  };
}
