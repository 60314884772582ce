const frameTime = 1000 / 60;

/** How many frames were drawn and missed, and how long the drawn ones took. */
export class FrameCount {
  frames = 0;
  private dropped = 0;
  private time = 0;

  addFrame(duration: number): void {
    this.frames++;
    this.dropped += Math.max(0, Math.round(duration / frameTime) - 1);
    this.time += duration;
  }

  add(other: FrameCount): void {
    this.frames += other.frames;
    this.dropped += other.dropped;
    this.time += other.time;
  }

  /** Of 60 possible frames in a second. */
  get rate(): number {
    return this.frames && (60 * this.frames) / (this.frames + this.dropped);
  }

  get averageTime(): number {
    return this.frames && this.time / this.frames;
  }
}
