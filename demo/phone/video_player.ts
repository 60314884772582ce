import {
  type VideoEvent,
  videoEventsOf,
  videoPlayerChannel,
  type VideoSource,
} from "@/channels/video_player";
import { HostError } from "@/toolkit/channel";
import { media } from "../service/media";
import { recordingOf } from "../service/readings";
import { readFile } from "./file_store";
import type { Phone } from "./host";
import { mediaAddress } from "./media_address";
import { giveBackElement, takeElement } from "./media_elements";
import { sentFilms } from "./sent_films";

/** Players of films and of spoken words; each draws into the texture of its number. */
export function serveVideoPlayer(phone: Phone): void {
  const players = new Map<number, Player>();
  /** The ids of what can be played without the service. */
  const fetched = new Set<string>();
  /** Where the bytes lie that were fetched ahead, by the addresses of their films. */
  const kept = new Map<string, string>();
  let preloads = Promise.resolve();
  let count = 0;
  const player = ({ textureId }: { textureId: number }): Player => {
    const found = players.get(textureId);
    if (!found) throw new HostError({ code: "texture", message: `No player ${textureId}` });
    return found;
  };
  const fetchFilm: FetchFilm = async (videoId, isSmall) => {
    if (phone.connection === "none" && !fetched.has(videoId)) throw new Error("No network");
    fetched.add(videoId);
    const address = (isSmall && media.get(`${videoId}-small`)) || media.get(videoId);
    if (address) return kept.get(address) ?? address;
    const film = recordingOf(videoId) ?? (await sentFilms.read(videoId));
    if (!film) throw new FilmGone(`No film "${videoId}"`);
    return film;
  };
  /** One film after the other: the app asks for many at once. */
  const preload = async (address: string | Uint8Array | undefined) => {
    if (typeof address !== "string" || address.startsWith("blob:")) return;
    const bytes = await fetch(address).then((reply) => reply.blob());
    kept.set(address, URL.createObjectURL(bytes));
  };

  phone.serve(videoPlayerChannel, {
    init: () => {},
    create: (source) => {
      const textureId = ++count;
      const tell = (event: VideoEvent) => phone.emit(videoEventsOf(textureId), event);
      const fail = (message: string, code: number) =>
        phone.emitError(videoEventsOf(textureId), {
          code: "player",
          message,
          details: { code, useCache: false },
        });
      const made = new Player(source, { fetchFilm, tell, fail });
      players.set(textureId, made);
      phone.surfaces.textures.set(textureId, made.element);
      // The app listens to the player once it knows its number.
      setTimeout(() => void made.load());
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
    configResolution: ({ resolution, ...args }) => player(args).changeResolution(resolution),
    playWithStartTime: ({ location, ...args }) => {
      player(args).seek(location);
      player(args).play();
    },
    position: (args) => Math.round(player(args).time * 1000),
    dispose: ({ textureId }) => {
      players.get(textureId)?.close();
      players.delete(textureId);
      phone.surfaces.textures.delete(textureId);
    },
    preloadByVideoIdAndUrls: ({ videoId, resolution }) => {
      const address = fetchFilm(videoId, isSmall(resolution)).catch(() => undefined);
      preloads = preloads
        .then(() => address)
        .then(preload)
        .catch(() => {});
    },
    cancelPreloadByVideoIdAndUrls: () => {},
  });
}

/** The service has no such film. */
class FilmGone extends Error {}
const codes = { failed: -1, filmGone: 1002 };

/** The address or the bytes of a film, in its small form where that is wanted and there is one. */
type FetchFilm = (videoId: string, isSmall: boolean) => Promise<string | Uint8Array>;

interface PlayerOptions {
  fetchFilm: FetchFilm;
  tell: (event: VideoEvent) => void;
  fail: (message: string, code: number) => void;
}

const isSmall = (resolution: number) => resolution <= 1;

class Player {
  readonly element = takeElement();
  isLooping = false;
  private isWanted = false;
  private isSmall = false;
  /** No picture has come since the start. */
  private isStarting = false;
  /** The browser lets nothing be heard before the first touch. */
  private isTooEarly = false;
  /** Where to begin, in seconds. Safari forgets it when it is told before the film is there. */
  private startTime = 0;
  private readonly closing = new AbortController();

  constructor(
    private readonly source: VideoSource,
    private readonly options: PlayerOptions,
  ) {
    const { element } = this;
    element.preload = "auto";
    element.style.objectFit = "fill";
    this.follow();
  }

  /** In seconds. */
  get time(): number {
    return this.isThere ? this.element.currentTime : this.startTime;
  }

  private get isThere(): boolean {
    return this.element.readyState >= HTMLMediaElement.HAVE_METADATA;
  }

  async load(): Promise<void> {
    try {
      const film = await this.findFilm();
      if (!this.closing.signal.aborted) this.open(film);
    } catch (error) {
      this.options.fail(String(error), error instanceof FilmGone ? codes.filmGone : codes.failed);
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

  seek(location: number): boolean {
    if (this.isThere) this.element.currentTime = location / 1000;
    else this.startTime = location / 1000;
    return true;
  }

  changeResolution(resolution: number): void {
    if (this.isSmall === isSmall(resolution)) return;
    this.isSmall = isSmall(resolution);
    if (this.element.src && "videoId" in this.source) void this.load();
  }

  close(): void {
    this.isWanted = false;
    this.closing.abort();
    giveBackElement(this.element);
  }

  /** Goes on where the film was in its other form. */
  private open(film: string | Uint8Array): void {
    this.startTime = this.time;
    this.element.src = this.addressOf(film);
    if (this.isWanted) void this.start();
  }

  /** What the browser refuses to play before somebody has touched the page waits for that touch. */
  private async start(): Promise<void> {
    if (!this.element.src) return;
    this.isStarting = true;
    this.updateSound();
    this.element.requestVideoFrameCallback(() => this.hasStarted());
    try {
      await this.element.play();
    } catch (error) {
      if (!(error instanceof DOMException) || error.name !== "NotAllowedError") return;
      this.afterTouch(() => this.isWanted && void this.start());
    }
  }

  private afterTouch(action: () => void): void {
    const { signal } = this.closing;
    document.addEventListener("pointerup", action, { once: true, signal });
  }

  private hasStarted(): void {
    if (this.closing.signal.aborted) return;
    this.isStarting = false;
    this.updateSound();
  }

  /**
   * The next film of a feed starts while it is still out of sight. One in sight would wait for the
   * loudspeaker with its first picture.
   */
  private updateSound(): void {
    const { element } = this;
    const isQuiet = !element.isConnected || this.isStarting || this.isTooEarly;
    element.muted = element.videoWidth > 0 && isQuiet;
  }

  private follow(): void {
    const { element } = this;
    const { tell, fail } = this.options;
    const { signal } = this.closing;
    const on = (event: string, listener: () => void) =>
      element.addEventListener(event, listener, { signal });
    const size = () => ({ width: element.videoWidth, height: element.videoHeight });

    on("loadedmetadata", () => {
      if (this.startTime > 0) element.currentTime = this.startTime;
      this.updateSound();
      tell({ event: "initialized", duration: Math.round(element.duration * 1000), ...size() });
    });
    on("resize", () => tell({ event: "videoSizeChanged", ...size() }));
    on("playing", () => tell({ event: "playbackState", state: "playing", timestamp: Date.now() }));
    on("pause", () => this.onPause());
    on("ended", () => {
      tell({ event: "completed", isLoop: this.isLooping });
      if (this.isLooping && this.isWanted) void this.start();
      else tell({ event: "playbackState", state: "stopped" });
    });
    on("waiting", () => tell({ event: "bufferingStart" }));
    on("canplay", () => tell({ event: "bufferingEnd" }));
    on("progress", () => tell({ event: "bufferingUpdate", values: rangesOf(element.buffered) }));
    // No picture comes while the page is hidden.
    on("timeupdate", () => this.hasStarted());
    on("placed", () => this.updateSound());
    on("error", () => fail(element.error?.message || "The film cannot be played", codes.failed));
  }

  private onPause(): void {
    const { element } = this;
    if (element.ended) return;
    // The browser itself pauses what leaves the page, and what gets loud before the first touch.
    const isTooEarly = element.isConnected && !navigator.userActivation.hasBeenActive;
    if (this.isWanted && isTooEarly) this.silence();
    if (this.isWanted && (isTooEarly || !element.isConnected)) void this.start();
    else this.options.tell({ event: "playbackState", state: "paused" });
  }

  private silence(): void {
    this.isTooEarly = true;
    this.afterTouch(() => {
      this.isTooEarly = false;
      this.updateSound();
    });
  }

  private async findFilm(): Promise<string | Uint8Array> {
    const { source } = this;
    if (source.type === "asset") return source.asset;
    if (source.type === "file") return readFile(source.uri.replace("file://", ""));
    return this.options.fetchFilm(source.videoId, this.isSmall);
  }

  private addressOf(film: string | Uint8Array): string {
    if (typeof film === "string") return film;
    const address = mediaAddress(film);
    this.closing.signal.addEventListener("abort", () => URL.revokeObjectURL(address));
    return address;
  }
}

function rangesOf(ranges: TimeRanges): [number, number][] {
  return Array.from({ length: ranges.length }, (_, index) => [
    Math.round(ranges.start(index) * 1000),
    Math.round(ranges.end(index) * 1000),
  ]);
}
