import type { EffectCommands } from "@/channels/effect_commands";
import type { MethodHandlers } from "@/toolkit/channel";
import { readFile } from "./file_store";
import { part } from "./part";
import { stopStream } from "./stop_stream";

/** The learner's camera, with the effects that are put on its picture. */
export class LiveCamera implements MethodHandlers<EffectCommands> {
  readonly element: HTMLElement;
  /** Picture and sound; none while the camera is off. */
  stream: MediaStream | undefined;
  private readonly video = document.createElement("video");
  private readonly sticker = document.createElement("img");
  private side: "user" | "environment" = "user";
  /** Counts starts and stops: the browser may ask the learner while the camera is put away. */
  private use = 0;
  private filter = "";
  private readonly beauty = new Map<string, string>();

  constructor() {
    Object.assign(this.video, { muted: true, autoplay: true, playsInline: true });
    this.sticker.alt = "";
    this.sticker.hidden = true;
    const fill = { position: "absolute", inset: "0", width: "100%", height: "100%" };
    Object.assign(this.video.style, fill, { objectFit: "cover" });
    Object.assign(this.sticker.style, fill, { objectFit: "contain" });
    this.element = part("phone-live-camera", this.video, this.sticker);
    Object.assign(this.element.style, { overflow: "hidden", background: "#202020" });
  }

  async start(): Promise<void> {
    this.stop();
    const use = this.use;
    const stream = await navigator.mediaDevices.getUserMedia({
      audio: true,
      video: { facingMode: this.side },
    });
    if (use !== this.use) {
      stopStream(stream);
      return;
    }
    this.stream = stream;
    this.video.srcObject = stream;
    // One knows oneself mirrored.
    this.video.style.transform = this.side === "user" ? "scaleX(-1)" : "";
  }

  stop(): void {
    this.use++;
    if (this.stream) stopStream(this.stream);
    this.stream = undefined;
    this.video.srcObject = null;
  }

  async turn(): Promise<void> {
    this.side = this.side === "user" ? "environment" : "user";
    await this.start();
  }

  readonly setEffect = async ({ path }: { path: string }): Promise<void> => {
    const drawing = await textIn(path);
    this.sticker.hidden = !drawing;
    this.sticker.src = `data:image/svg+xml,${encodeURIComponent(drawing)}`;
  };

  readonly switchFilter = async ({ path }: { path: string }): Promise<void> => {
    this.filter = await textIn(path);
    this.showFilters();
  };

  readonly setBeautify = async (args: { path: string; type: string }): Promise<void> => {
    this.beauty.set(args.type, await textIn(args.path));
    this.showFilters();
  };

  private showFilters(): void {
    this.video.style.filter = [this.filter, ...this.beauty.values()].join(" ");
  }
}

async function textIn(path: string): Promise<string> {
  return path ? new TextDecoder().decode(await readFile(path)) : "";
}
