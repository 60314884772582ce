import { assetAddress } from "@/toolkit/assets";

/** A short sound of the app's own that is being played. */
export class SoundPlayer {
  private readonly element: HTMLAudioElement;
  private readonly stopping = new AbortController();

  constructor(
    readonly name: string,
    options: { loop: boolean; volume: number; onComplete?: () => void },
  ) {
    const { loop, volume, onComplete } = options;
    this.element = new Audio(assetAddress(name));
    this.element.loop = loop;
    this.element.volume = volume;
    this.element.addEventListener("ended", () => {
      this.stop();
      onComplete?.();
    });
  }

  get isPlaying(): boolean {
    return !this.element.paused;
  }

  /** Before the learner's first touch the browser lets nothing sound: it starts with that touch. */
  async play(): Promise<void> {
    const { signal } = this.stopping;
    try {
      await this.element.play();
    } catch (error) {
      if (signal.aborted) return;
      if (!(error instanceof DOMException) || error.name !== "NotAllowedError") throw error;
      await new Promise((resolve) => {
        document.addEventListener("pointerup", resolve, { once: true, signal });
      });
      await this.play();
    }
  }

  setVolume(volume: number): void {
    this.element.volume = volume;
  }

  stop(): void {
    this.stopping.abort();
    this.element.pause();
    this.element.removeAttribute("src");
    this.element.load();
  }
}
