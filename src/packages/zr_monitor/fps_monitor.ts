/*
 * Gathers the frames of a scene over several visits and reports their average. Starting opens a
 * sampler, stopping adds its count to the unreported total, and a flush sends that total and
 * begins an empty one.
 */
import { FrameCount } from "@/packages/zr_monitor/frame_count";
import { FrameSampler } from "@/packages/zr_monitor/frame_sampler";
import { addFpsMonitorData, initMonitor, monitorPerformance } from "@/packages/zr_monitor/monitor";

const reportPause = 120_000;

/** Measures how smoothly a page draws while it is on top. */
export class FpsMonitor {
  private sampler: FrameSampler | undefined;
  private unreported = new FrameCount();
  private lastReport = performance.now();

  constructor(private readonly scene: string) {
    initMonitor();
  }

  start(): void {
    this.sampler ??= new FrameSampler();
  }

  stop(): void {
    this.stopSampling();
    // Short visits add up until more than two minutes have passed since the last report.
    if (performance.now() - this.lastReport > reportPause) this.flushFps();
  }

  flushFps(): void {
    this.stopSampling();
    const { frames, rate, averageTime } = this.unreported;
    if (frames === 0) return;
    this.lastReport = performance.now();
    this.unreported = new FrameCount();
    // A browser does not tell the threads that draw apart.
    const values = { fps: rate, gpu_fps: rate, avg_t: averageTime, gpu_avg_t: averageTime };
    monitorPerformance("fps", this.scene, values, { scene: this.scene });
  }

  private stopSampling(): void {
    if (!this.sampler) return;
    this.sampler.stop();
    const { count } = this.sampler;
    this.sampler = undefined;
    this.unreported.add(count);
    // The same frames also go into the monitor's periodic report, under another scene name so that
    // the two stay apart.
    addFpsMonitorData({ scene: `${this.scene}_new`, count });
  }
}
