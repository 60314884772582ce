import type { EffectCommands } from "@/channels/effect_commands";
import type { MethodHandlers } from "@/toolkit/channel";
import type { Look } from "../service/effects";
import { openDevices } from "./devices";
import { readFile } from "./file_store";
import { part } from "./part";
import { stopStream } from "./stop_stream";

interface Area {
  x: number;
  y: number;
  width: number;
  height: number;
}

interface Effect extends Partial<Look> {
  sticker?: ImageBitmap;
}

/** The learner's camera, with the effects that are put on its picture. */
export class LiveCamera implements MethodHandlers<EffectCommands> {
  /** Shows the picture. */
  readonly element: HTMLElement;
  /** Picture and sound without effects; none while the camera is off. */
  stream: MediaStream | undefined;
  private readonly video = document.createElement("video");
  private readonly canvas = document.createElement("canvas");
  private side: "user" | "environment" = "user";
  /** Counts starts and stops: the browser may ask the learner while the camera is put away. */
  private use = 0;
  private readonly effects = new Map<string, { current: Effect }>();

  constructor() {
    Object.assign(this.video, { muted: true, playsInline: true });
    // Upright, as the places that show it.
    Object.assign(this.canvas, { width: 540, height: 960 });
    Object.assign(this.canvas.style, { width: "100%", height: "100%", objectFit: "cover" });
    this.element = part("phone-live-camera", this.canvas);
    Object.assign(this.element.style, { overflow: "hidden", background: "#202020" });
    this.video.requestVideoFrameCallback(this.showFrame);
  }

  async start(): Promise<void> {
    this.turnOff();
    const use = this.use;
    const stream = await openDevices({
      audio: true,
      video: { facingMode: this.side },
    });
    if (use !== this.use) {
      stopStream(stream);
      return;
    }
    this.stream = stream;
    // WebKit shows nothing of a stream whose sound is made up.
    this.video.srcObject = new MediaStream(stream.getVideoTracks());
    // Outside the page it does not play by itself. A stop cuts the start short.
    this.video.play().catch(() => {});
  }

  /** Puts the camera away, and the effects with it. */
  stop(): void {
    this.turnOff();
    this.effects.clear();
    const { width, height } = this.canvas;
    this.canvas.getContext("2d")?.clearRect(0, 0, width, height);
  }

  async turn(): Promise<void> {
    this.side = this.side === "user" ? "environment" : "user";
    await this.start();
  }

  readonly setEffect = ({ path }: { path: string }) => this.put("sticker", path);
  readonly switchFilter = ({ path }: { path: string }) => this.put("filter", path);
  readonly setBeautify = ({ path, type }: { path: string; type: string }) => this.put(type, path);

  /** Draws the picture with its effects into a part of a canvas, cut to its size. */
  draw(context: CanvasRenderingContext2D, { x, y, width, height }: Area): void {
    const { videoWidth, videoHeight } = this.video;
    const scale = Math.max(width / videoWidth, height / videoHeight);
    const [cutWidth, cutHeight] = [width / scale, height / scale];
    const [left, top] = [(videoWidth - cutWidth) / 2, (videoHeight - cutHeight) / 2];
    const effects = [...this.effects.values()].map(({ current }) => current);
    const blur = Math.max(...effects.map((effect) => effect.blur ?? 0), 0);

    context.save();
    context.translate(x + width / 2, y + height / 2);
    context.save();
    // One knows oneself mirrored.
    if (this.side === "user") context.scale(-1, 1);
    const place = [-width / 2, -height / 2, width, height] as const;
    context.drawImage(this.video, left, top, cutWidth, cutHeight, ...place);
    context.restore();
    context.save();
    // Half of it lies a little beside itself, once to either side.
    context.globalAlpha = 0.5;
    for (const shift of blur ? [-blur, blur] : []) {
      context.drawImage(context.canvas, x + shift, y + shift, width, height, ...place);
    }
    context.globalAlpha = 1;
    for (const [blending, colour] of effects.flatMap(({ layers = [] }) => layers)) {
      context.globalCompositeOperation = blending;
      context.fillStyle = colour;
      context.fillRect(...place);
    }
    context.restore();
    for (const { sticker } of effects) {
      if (!sticker) continue;
      const cut = (sticker.width * height) / width;
      context.drawImage(sticker, 0, (sticker.height - cut) / 2, sticker.width, cut, ...place);
    }
    context.restore();
  }

  private readonly showFrame = (): void => {
    this.video.requestVideoFrameCallback(this.showFrame);
    const { canvas } = this;
    const context = canvas.isConnected && canvas.getContext("2d");
    if (context) this.draw(context, { x: 0, y: 0, width: canvas.width, height: canvas.height });
  };

  private turnOff(): void {
    this.use++;
    if (this.stream) stopStream(this.stream);
    this.stream = undefined;
    this.video.srcObject = null;
  }

  /** The effect before it stays until the new one has been read. */
  private async put(kind: string, path: string): Promise<void> {
    // A later command takes the place, so that this one can be late.
    const place = { current: this.effects.get(kind)?.current ?? {} };
    this.effects.set(kind, place);
    place.current = path ? await effectIn(path) : {};
  }
}

/** What lies in an effect's folder. */
export const effectFile = (folder: string) => `${folder}/effect`;

async function effectIn(folder: string): Promise<Effect> {
  const text = new TextDecoder().decode(await readFile(effectFile(folder)));
  if (!text.startsWith("<svg")) return JSON.parse(text) as Look;
  const drawing = new Image();
  drawing.src = `data:image/svg+xml,${encodeURIComponent(text)}`;
  await drawing.decode();
  // The drawing itself would be painted anew for every frame.
  return { sticker: await createImageBitmap(drawing) };
}
