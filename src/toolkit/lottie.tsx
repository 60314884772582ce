import type { AnimationItem } from "lottie-web";
import { type ReactNode, createRef } from "react";
import { AnimationController } from "@/toolkit/animation";
import { assetAddress } from "@/toolkit/assets";
import { type BoxStyle, boxStyle } from "@/toolkit/box_style";
import { State } from "@/toolkit/state";

interface LottieProps extends BoxStyle {
  /** The animation's name: a JSON file, or a zip that holds one. */
  name: string;
  /** Changes the text of that file before it is played. */
  change?: ((text: string) => string) | undefined;
  /** The folder of the pictures that the animation names. */
  pictures?: string | undefined;
  /** Drives the animation from outside; without it the animation plays by itself. */
  controller?: AnimationController | undefined;
  repeat?: boolean | undefined;
  fit?: "contain" | "cover" | undefined;
  /** Told the animation's own length in milliseconds once it is there. */
  onLoaded?: ((duration: number) => void) | undefined;
  /** Told that there is nothing to play. */
  onFailed?: (() => void) | undefined;
}

interface AnimationData {
  assets?: { p?: string; e?: number }[];
}

const texts = new Map<string, Promise<string>>();

function textOf(name: string): Promise<string> {
  let text = texts.get(name);
  if (!text) {
    text = fetchText(name);
    texts.set(name, text);
    text.catch(() => texts.delete(name));
  }
  return text;
}

async function fetchText(name: string): Promise<string> {
  const response = await fetch(assetAddress(name));
  if (!response.ok) throw new Error(`There is no animation ${name}`);
  if (!name.endsWith(".zip")) return response.text();
  const { strFromU8, unzipSync } = await import("fflate");
  const files = unzipSync(new Uint8Array(await response.arrayBuffer()));
  const json = Object.entries(files).find(([path]) => path.endsWith(".json"))?.[1];
  if (!json) throw new Error(`${name} holds no animation`);
  return strFromU8(json);
}

function dataOf(text: string, pictures: string | undefined): AnimationData {
  const data = JSON.parse(text) as AnimationData;
  for (const picture of data.assets ?? []) {
    if (pictures === undefined || picture.p === undefined) continue;
    picture.p = assetAddress(`${pictures}/${picture.p}`);
    // The player takes the address as it is.
    picture.e = 1;
  }
  return data;
}

/** A vector animation. It rests while its place is covered. */
export class Lottie extends State<LottieProps> {
  private readonly place = createRef<HTMLDivElement>();
  private player!: AnimationController;
  private item: AnimationItem | undefined;
  private controller: AnimationController | undefined;
  private readonly draw = (): void => {
    const { value = 0 } = this.controller ?? {};
    this.item?.goToAndStop(value * (this.item.totalFrames - 1), true);
  };

  protected override initState(): void {
    this.player = this.own(new AnimationController());
    this.follow();
    void this.start();
  }

  protected override didUpdateWidget(old: LottieProps): void {
    this.follow();
    if (old.name === this.props.name) return;
    this.item?.destroy();
    this.item = undefined;
    void this.start();
  }

  private async start(): Promise<void> {
    try {
      await this.load();
    } catch (error) {
      if (this.mounted) this.props.onFailed?.();
      throw error;
    }
  }

  private follow(): void {
    this.controller?.removeListener(this.draw);
    this.controller = this.props.controller ?? this.player;
    this.controller.addListener(this.draw);
  }

  private async load(): Promise<void> {
    const { name, change, pictures, fit = "contain" } = this.props;
    const [{ default: player }, text] = await Promise.all([
      import("lottie-web/build/player/lottie_light"),
      textOf(name),
    ]);
    if (!this.mounted || !this.place.current || name !== this.props.name) return;
    const preserveAspectRatio = `xMidYMid ${fit === "cover" ? "slice" : "meet"}`;
    this.item = player.loadAnimation({
      container: this.place.current,
      renderer: "svg",
      loop: false,
      autoplay: false,
      // Read anew each time: the player changes what it is given.
      animationData: dataOf(change ? change(text) : text, pictures),
      rendererSettings: { preserveAspectRatio },
    });
    const duration = this.item.getDuration() * 1000;
    this.props.onLoaded?.(duration);
    this.draw();
    if (this.props.controller) return;
    this.player.duration = duration;
    this.play();
  }

  private play(): void {
    this.player.reset();
    void (this.props.repeat ? this.player.repeat() : this.player.forward());
  }

  protected override dispose(): void {
    this.controller?.removeListener(this.draw);
    this.item?.destroy();
  }

  protected build(): ReactNode {
    return <div ref={this.place} style={boxStyle(this.props)} />;
  }
}
