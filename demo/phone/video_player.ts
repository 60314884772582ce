import {
  type VideoEvent,
  videoEventsOf,
  videoPlayerChannel,
  type VideoSource,
} from "@/channels/video_player";
import { assetAddress } from "@/toolkit/assets";
import { HostError } from "@/toolkit/channel";
import { media } from "../service/media";
import { readFile } from "./file_store";
import type { Phone } from "./phone";

/** Players of films and of spoken words; each draws into the texture of its number. */
export function serveVideoPlayer(phone: Phone): void {
  const players = new Map<number, Player>();
  let count = 0;
  const player = ({ textureId }: { textureId: number }): Player => {
    const found = players.get(textureId);
    if (!found) throw new HostError({ code: "texture", message: `No player ${textureId}` });
    return found;
  };

  phone.serve(videoPlayerChannel, {
    init: () => {},
    create: (source) => {
      const textureId = ++count;
      const tell = (event: VideoEvent) => phone.emit(videoEventsOf(textureId), event);
      const fail = (message: string) =>
        phone.emitError(videoEventsOf(textureId), {
          code: "player",
          message,
          details: { code: -1, useCache: false },
        });
      const made = new Player(tell, fail);
      players.set(textureId, made);
      phone.surfaces.textures.set(textureId, made.element);
      void made.load(source);
      return { textureId, isSystemPlayer: true };
    },
    play: (args) => player(args).play(),
    pause: (args) => player(args).pause(),
    seekTo: ({ location, ...args }) => player(args).seek(location),
    setLooping: ({ looping, ...args }) => {
      player(args).isLooping = looping;
    },
    setVolume: ({ volume, ...args }) => {
      player(args).element.volume = volume;
    },
    // The service has one form of each film.
    configResolution: () => {},
    playWithStartTime: async ({ location, ...args }) => {
      await player(args).seek(location);
      player(args).play();
    },
    position: (args) => Math.round(player(args).element.currentTime * 1000),
    dispose: ({ textureId }) => {
      players.get(textureId)?.close();
      players.delete(textureId);
      phone.surfaces.textures.delete(textureId);
    },
    preloadByVideoIdAndUrls: async ({ videoId }) => {
      const address = media.get(videoId);
      if (address) await fetch(address).then((reply) => reply.blob());
    },
    cancelPreloadByVideoIdAndUrls: () => {},
  });
}

class Player {
  readonly element = document.createElement("video");
  isLooping = false;
  private isWanted = false;
  private blobAddress: string | undefined;
  private readonly closing = new AbortController();

  constructor(
    private readonly tell: (event: VideoEvent) => void,
    private readonly fail: (message: string) => void,
  ) {
    const { element } = this;
    element.playsInline = true;
    element.preload = "auto";
    element.style.objectFit = "fill";
    this.follow();
  }

  async load(source: VideoSource): Promise<void> {
    try {
      this.element.src = await this.addressOf(source);
    } catch (error) {
      this.fail(String(error));
    }
  }

  play(): number {
    this.isWanted = true;
    void this.start();
    return 0;
  }

  pause(): void {
    this.isWanted = false;
    this.element.pause();
  }

  async seek(location: number): Promise<boolean> {
    const { element } = this;
    if (element.readyState === HTMLMediaElement.HAVE_NOTHING)
      await happened(element, "loadedmetadata");
    element.currentTime = location / 1000;
    return true;
  }

  close(): void {
    this.isWanted = false;
    this.closing.abort();
    this.element.pause();
    this.element.removeAttribute("src");
    this.element.load();
    this.element.remove();
    if (this.blobAddress) URL.revokeObjectURL(this.blobAddress);
  }

  /** What the browser refuses to play before somebody has touched the page waits for that touch. */
  private async start(): Promise<void> {
    this.muteUnseen();
    try {
      await this.element.play();
    } catch (error) {
      if (!(error instanceof DOMException) || error.name !== "NotAllowedError") return;
      const { signal } = this.closing;
      const retry = () => this.isWanted && void this.start();
      document.addEventListener("pointerup", retry, { once: true, signal });
    }
  }

  /** The next film of a feed starts while it is still out of sight. */
  private muteUnseen(): void {
    this.element.muted = this.element.videoWidth > 0 && !this.element.isConnected;
  }

  private follow(): void {
    const { element, tell } = this;
    const { signal } = this.closing;
    const on = (event: string, listener: () => void) =>
      element.addEventListener(event, listener, { signal });
    const size = () => ({ width: element.videoWidth, height: element.videoHeight });

    on("loadedmetadata", () => {
      this.muteUnseen();
      tell({ event: "initialized", duration: Math.round(element.duration * 1000), ...size() });
      element.addEventListener("resize", () => tell({ event: "videoSizeChanged", ...size() }), {
        signal,
      });
    });
    on("playing", () => {
      tell({ event: "bufferingEnd" });
      tell({ event: "playbackState", state: "playing", timestamp: Date.now() });
    });
    on("pause", () => {
      if (!element.ended) tell({ event: "playbackState", state: "paused" });
    });
    on("ended", () => {
      tell({ event: "completed", isLoop: this.isLooping });
      if (this.isLooping && this.isWanted) void this.start();
      else tell({ event: "playbackState", state: "stopped" });
    });
    on("waiting", () => tell({ event: "bufferingStart" }));
    on("progress", () => tell({ event: "bufferingUpdate", values: rangesOf(element.buffered) }));
    on("timeupdate", () => this.muteUnseen());
    on("placed", () => this.muteUnseen());
    on("error", () => this.fail(element.error?.message || "The film cannot be played"));
  }

  private async addressOf(source: VideoSource): Promise<string> {
    if (source.type === "asset") return assetAddress(source.asset);
    if (source.type === "file") {
      const bytes = await readFile(source.uri.replace("file://", ""));
      this.blobAddress = URL.createObjectURL(new Blob([bytes.slice()]));
      return this.blobAddress;
    }
    const address = media.get(source.videoId);
    if (!address) throw new Error(`No film "${source.videoId}"`);
    return address;
  }
}

function rangesOf(ranges: TimeRanges): [number, number][] {
  return Array.from({ length: ranges.length }, (_, index) => [
    Math.round(ranges.start(index) * 1000),
    Math.round(ranges.end(index) * 1000),
  ]);
}

function happened(element: HTMLElement, event: string): Promise<unknown> {
  return new Promise((resolve) => element.addEventListener(event, resolve, { once: true }));
}
