import type { Codec } from "@/packages/zr_image/codec";
import type { Picture } from "@/packages/zr_image/picture";
import { eachFrame } from "@/toolkit/frame";
import { Timer, wait } from "@/toolkit/timer";

/** Before a picture that did not come is loaded again. */
const pauses = [1000, 3000, 10_000];

export interface ImageListener {
  /** `isPresent` tells a picture that was already there from one that arrives. */
  onPicture(picture: Picture, isPresent: boolean): void;
  onError(error: unknown): void;
}

interface ImageSource {
  /** Ends with nothing when there is no picture, or when it is wanted no more. Never fails. */
  load(isWanted: () => boolean): Promise<Codec | undefined>;
  onFirstPicture(): void;
  onError(): void;
}

/**
 * One picture for all who show it. It is loaded when somebody listens, and again some times after a
 * load that gave nothing. It moves only while somebody listens.
 */
export class ImageStream {
  private readonly listeners = new Set<ImageListener>();
  private picture: Picture | undefined;
  private error: unknown;
  private codec: Codec | undefined;
  private playing: Codec | undefined;
  private finishedRounds = 0;
  private isLoading = false;
  private failures = 0;
  private isPreloading = false;
  private isCached = true;

  constructor(private readonly source: ImageSource) {}

  get byteSize(): number {
    return this.picture?.byteSize ?? 0;
  }

  addListener(listener: ImageListener): void {
    this.listeners.add(listener);
    if (this.picture) listener.onPicture(this.picture, true);
    if (this.error !== undefined) listener.onError(this.error);
    // Whoever comes sees all rounds of a moving picture.
    this.finishedRounds = 0;
    this.start();
  }

  removeListener(listener: ImageListener): void {
    this.listeners.delete(listener);
    this.releaseUnused();
  }

  /** Loads the picture though nobody shows it yet. */
  preload(): void {
    this.isPreloading = true;
    this.start();
  }

  /** For a new connection. */
  loadMissing(): void {
    this.failures = 0;
    void this.load();
  }

  leaveCache(): void {
    this.isCached = false;
    this.releaseUnused();
  }

  private start(): void {
    if (!this.codec) void this.load();
    else if (this.codec.frameCount > 1 || !this.picture) void this.play(this.codec);
  }

  private async load(): Promise<void> {
    const isWanted = () => this.isPreloading || this.listeners.size > 0;
    if (this.codec || this.isLoading || !isWanted()) return;
    this.isLoading = true;
    const codec = await this.source.load(isWanted);
    this.isLoading = false;
    if (!codec) {
      const pause = pauses[this.failures++];
      if (pause) Timer.once(pause, () => void this.load());
      return;
    }
    this.failures = 0;
    this.codec = codec;
    this.releaseUnused();
    await this.play(codec);
  }

  private async play(codec: Codec): Promise<void> {
    if (this.playing === codec) return;
    this.playing = codec;
    try {
      await this.showFrames(codec);
    } catch (error) {
      if (this.codec === codec) this.fail(error);
    } finally {
      if (this.playing === codec) this.playing = undefined;
    }
  }

  private async showFrames(codec: Codec): Promise<void> {
    const { frameCount, repetitionCount } = codec;
    let end = 0;
    for (let index = 0; this.needsFrame(codec); index = (index + 1) % frameCount) {
      const frame = await codec.frame(index);
      if (!frame) return;
      if (frameCount > 1) end = (await frameFrom(end)) + frame.duration;
      if (!this.needsFrame(codec)) {
        frame.picture.release();
        return;
      }
      this.show(frame.picture);
      if (frameCount === 1) return;
      if (index === frameCount - 1 && this.finishedRounds++ >= repetitionCount) return;
    }
  }

  /** The first frame is also for the cache. */
  private needsFrame(codec: Codec): boolean {
    return this.codec === codec && (!this.picture || this.listeners.size > 0);
  }

  private show(picture: Picture): void {
    const isFirst = !this.picture;
    this.picture?.release();
    this.picture = picture;
    for (const listener of [...this.listeners]) listener.onPicture(picture, false);
    if (isFirst) this.source.onFirstPicture();
  }

  private fail(error: unknown): void {
    this.error = error;
    if (this.isCached) this.source.onError();
    for (const listener of [...this.listeners]) listener.onError(error);
  }

  /** Whoever still knows the stream and listens later has the picture loaded again. */
  private releaseUnused(): void {
    if (this.isCached || this.listeners.size > 0) return;
    this.picture?.release();
    this.codec?.close();
    this.picture = undefined;
    this.codec = undefined;
  }
}

/** The first frame of the page at or after `time`. */
async function frameFrom(time: number): Promise<number> {
  const pause = time - performance.now();
  if (pause > 0) await wait(pause);
  return new Promise((resolve) => {
    const stop = eachFrame((now) => {
      stop();
      resolve(now);
    });
  });
}
