import type { ReactNode } from "react";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { imageChannel } from "@/channels/image";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Completer } from "@/toolkit/completer";
import { Live } from "@/toolkit/live";
import { Part } from "@/toolkit/part";
import { platform } from "@/toolkit/platform";
import { State, ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const red = 0xffff0000;
const blue = 0xff0000ff;

/** A drawing of one colour, at an address that no other test has used. */
let addresses = 0;
const pictureOf = (color: "red" | "blue") => `https://www.mirelo.example/${color}/${addresses++}`;

const drawing = (url: string) => {
  const color = url.split("/").at(-2);
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="4" height="2"><path fill="${color}" d="M0 0h4v2H0z"/></svg>`;
  return { data: new TextEncoder().encode(svg), filePath: null };
};

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  phone.answer(imageChannel.name, "fetchImage", ({ url }: { url: string }) => drawing(url));
});
const fetches = () => phone.calls.filter(({ channel }) => channel === imageChannel.name).length;

class Page extends State<{ children: () => ReactNode }> {
  protected build(): ReactNode {
    return this.props.children();
  }
}

async function showPage(build: () => ReactNode) {
  const page = new ViewKey<Page>();
  const front = new Live(true);
  const buildPage = () => <Page viewKey={page}>{build}</Page>;
  const { screen } = await showApp(<Part isFront={() => front.value} build={buildPage} />);
  const rebuild = async () => {
    page.state?.setState();
    await nextFrame();
  };
  return { screen, rebuild, front };
}

/** The colour in the middle of a picture, or nothing without one. */
function colorIn(screen: HTMLElement): number | undefined {
  const canvas = screen.querySelector("canvas");
  if (!canvas) return undefined;
  const context = new OffscreenCanvas(4, 2).getContext("2d");
  context?.drawImage(canvas, 0, 0);
  const [r = 0, g = 0, b = 0, a = 0] = context?.getImageData(1, 1, 1, 1).data ?? [];
  return ((a << 24) | (r << 16) | (g << 8) | b) >>> 0;
}
const opacityIn = (screen: HTMLElement) =>
  Number(getComputedStyle(screen.querySelector("canvas")!).opacity);

test("a picture replaces its placeholder, fades in, and is there at once the next time", async () => {
  const url = pictureOf("red");
  const reply = new Completer<unknown>();
  phone.answer(imageChannel.name, "fetchImage", () => reply.promise);
  const fadeIn = vi.spyOn(Element.prototype, "animate");
  const { screen } = await showPage(() => <AdvancedImage url={url} placeHolder="wait" />);
  expect(screen.textContent).toBe("wait");
  reply.complete(drawing(url));
  await expect.poll(() => colorIn(screen)).toBe(red);
  expect(screen.textContent).toBe("");
  expect(fadeIn).toHaveBeenCalledOnce();
  fadeIn.mockRestore();

  const next = await showPage(() => <AdvancedImage url={url} placeHolder="wait" />);
  expect(colorIn(next.screen)).toBe(red);
  expect(opacityIn(next.screen)).toBe(1);
  expect(fetches()).toBe(1);
});

test("a phone short of memory keeps only the pictures that are shown", async () => {
  const url = pictureOf("red");
  const { screen } = await showPage(() => <AdvancedImage url={url} />);
  await expect.poll(() => colorIn(screen)).toBe(red);
  platform.memoryWarnings.add();
  await nextFrame();
  expect(colorIn(screen)).toBe(red);
  const next = await showPage(() => <AdvancedImage url={url} />);
  await expect.poll(() => colorIn(next.screen)).toBe(red);
  expect(fetches()).toBe(2);
});

test("another address clears the picture until the next one comes", async () => {
  let url: string | null = pictureOf("red");
  const { screen, rebuild } = await showPage(() => <AdvancedImage url={url} />);
  await expect.poll(() => colorIn(screen)).toBe(red);
  await rebuild();
  expect(colorIn(screen)).toBe(red);
  url = pictureOf("blue");
  const reply = new Completer<unknown>();
  phone.answer(imageChannel.name, "fetchImage", () => reply.promise);
  await rebuild();
  expect(colorIn(screen)).toBeUndefined();
  reply.complete(drawing(url));
  await expect.poll(() => colorIn(screen)).toBe(blue);
  url = null;
  await rebuild();
  expect(colorIn(screen)).toBeUndefined();
  expect(fetches()).toBe(2);
});

test("a covered view loads nothing, and asks again for what it did not get", async () => {
  phone.answer(imageChannel.name, "fetchImage", { data: null, filePath: null });
  const url = pictureOf("red");
  let isThere = false;
  const { screen, front, rebuild } = await showPage(
    () => isThere && <AdvancedImage url={url} useFadeAnimation={false} />,
  );
  front.value = false;
  isThere = true;
  await rebuild();
  expect(fetches()).toBe(0);

  front.value = true;
  expect(fetches()).toBe(1);
  await nextFrame();
  phone.answer(imageChannel.name, "fetchImage", drawing(url));
  await rebuild();
  expect(colorIn(screen)).toBeUndefined();
  front.value = false;
  front.value = true;
  await expect.poll(() => colorIn(screen)).toBe(red);
  expect(opacityIn(screen)).toBe(1);
});

test.each([
  { name: "with neither side", props: {}, box: [4, 2] },
  { name: "with one side", props: { width: 80 }, box: [80, 40] },
  { name: "with both sides", props: { width: 50, height: 60 }, box: [50, 60] },
  { name: "wider than its place", props: { width: "100%" }, box: [200, 100] },
])("a picture $name keeps its form", async ({ props, box }) => {
  const url = pictureOf("red");
  const { screen } = await showPage(() => (
    <div style={{ width: 200 }}>
      <AdvancedImage url={url} {...props} />
    </div>
  ));
  await expect.poll(() => colorIn(screen)).toBe(red);
  for (const element of screen.querySelectorAll(".picture, canvas")) {
    const { width, height } = element.getBoundingClientRect();
    expect([width, height]).toEqual(box);
  }
});

test("a colour is blended into the picture as the mode says", async () => {
  const url = pictureOf("red");
  const { screen } = await showPage(() => (
    <AdvancedImage url={url} color={0x80000000} colorBlendMode="destination-in" />
  ));
  await expect.poll(() => colorIn(screen)).toBe(0x80ff0000);
  const shape = await showPage(() => <AdvancedImage url={url} color={blue} />);
  expect(colorIn(shape.screen)).toBe(blue);
});

test("a moving picture of the service moves", async () => {
  phone = await startPhone({ frame: false });
  const url = "https://www.mirelo.example/photo/hello.gif";
  const { screen } = await showPage(() => <AdvancedImage url={url} cacheWidth={50} />);
  const frames = new Set<string>();
  const seenFrames = () => frames.add(screen.querySelector("canvas")!.toDataURL()).size;
  await expect.poll(seenFrames).toBeGreaterThan(3);
  expect(screen.querySelector("canvas")?.width).toBe(50);
});

test("a moving picture goes on where the browser gives a closed frame again", async () => {
  phone = await startPhone({ frame: false });
  const { decode } = ImageDecoder.prototype;
  const given = new WeakMap<ImageDecoder, Map<number, Promise<ImageDecodeResult>>>();
  const decodes = vi.spyOn(ImageDecoder.prototype, "decode");
  onTestFinished(() => decodes.mockRestore());
  decodes.mockImplementation(function (this: ImageDecoder, { frameIndex = 0 } = {}) {
    const frames = given.get(this) ?? new Map<number, Promise<ImageDecodeResult>>();
    given.set(this, frames);
    const frame = frames.get(frameIndex) ?? decode.call(this, { frameIndex });
    frames.set(frameIndex, frame);
    return frame;
  });
  const url = "https://www.mirelo.example/photo/hello.gif";
  await showPage(() => <AdvancedImage url={url} cacheWidth={45} />);
  const rounds = () => decodes.mock.calls.filter(([options]) => options?.frameIndex === 1).length;
  await expect.poll(rounds).toBe(2);
});

test("a moving picture moves by itself where the browser tells no frames", async () => {
  phone = await startPhone({ frame: false });
  vi.stubGlobal("ImageDecoder", undefined);
  onTestFinished(() => void vi.unstubAllGlobals());
  const url = "https://www.mirelo.example/photo/hello.gif";
  const { screen } = await showPage(() => <AdvancedImage url={url} width={50} cacheWidth={60} />);
  await expect.poll(() => screen.querySelector("img")?.naturalWidth).toBeGreaterThan(0);
  expect(screen.querySelector("img")?.width).toBe(50);
});

test("a picture with a broken frame is tried again when the view around it is built", async () => {
  phone = await startPhone({ frame: false });
  const decode = vi.spyOn(ImageDecoder.prototype, "decode").mockRejectedValueOnce(new Error());
  const url = "https://www.mirelo.example/photo/hello.gif";
  const { screen, rebuild } = await showPage(() => <AdvancedImage url={url} cacheWidth={40} />);
  await expect.poll(() => decode).toHaveBeenCalledOnce();
  await nextFrame();
  expect(colorIn(screen)).toBeUndefined();
  await rebuild();
  await expect.poll(() => colorIn(screen)).toBeDefined();
  decode.mockRestore();
});
