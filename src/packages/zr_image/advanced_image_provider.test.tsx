import { afterEach, expect, onTestFinished, test, vi } from "vitest";
import { imageChannel } from "@/channels/image";
import {
  AdvancedNetworkImageProvider,
  type ImageProvider,
  NativeImageProvider,
  preload,
} from "@/packages/zr_image/advanced_image_provider";
import type { Picture } from "@/packages/zr_image/picture";
import { files } from "@/toolkit/files";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

const drawing = (size = 'width="40" height="20"') =>
  new TextEncoder().encode(`<svg xmlns="http://www.w3.org/2000/svg" ${size} viewBox="0 0 40 20"/>`);

async function photo(width: number, height: number): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(width, height);
  canvas.getContext("2d")?.fillRect(0, 0, width, height);
  return new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer());
}

/** Every picture has an address of its own, since all share one cache. */
let addresses = 0;
const address = () => `https://www.mirelo.example/test/${addresses++}`;

async function startWith(data: unknown, filePath: string | null = null) {
  const phone = await startPhone({ frame: false });
  phone.answer(imageChannel.name, "fetchImage", { data, filePath });
  return phone;
}

function show(provider: ImageProvider) {
  const pictures: Picture[] = [];
  const listener = { onPicture: (it: Picture) => void pictures.push(it), onError: () => {} };
  const stream = provider.resolve();
  stream.addListener(listener);
  return { pictures, stop: () => stream.removeListener(listener) };
}

async function sizeOf(provider: ImageProvider): Promise<string> {
  const { pictures } = show(provider);
  await expect.poll(() => pictures).toHaveLength(1);
  return `${pictures[0]?.pixels.width}×${pictures[0]?.pixels.height}`;
}

afterEach(() => vi.restoreAllMocks());

test("a picture is decoded to cover the size asked for, in its own proportions", async () => {
  await startWith(await photo(400, 200));
  expect(await sizeOf(new AdvancedNetworkImageProvider(address()))).toBe("400×200");
  const provider = new AdvancedNetworkImageProvider(address(), { cacheWidth: 100 });
  expect(await sizeOf(provider)).toBe("100×50");
  const native = new NativeImageProvider(address(), { width: 100.7, height: 100.2 });
  expect(await sizeOf(native)).toBe("200×100");
  expect(await sizeOf(new NativeImageProvider(address(), { width: 900 }))).toBe("400×200");
});

test("a drawing is drawn sharply in any size", async () => {
  await startWith(drawing());
  expect(await sizeOf(new AdvancedNetworkImageProvider(address()))).toBe("40×20");
  expect(await sizeOf(new NativeImageProvider(address(), { width: 200 }))).toBe("200×100");
  await startWith(drawing(""));
  expect(await sizeOf(new NativeImageProvider(address(), { width: 200 }))).toBe("200×100");
});

test("a picture may come as bytes, as the path of a file, or from a file of the phone", async () => {
  const phone = await startWith(null, "/pictures/a b.png");
  await files.writeBytes("/pictures/a b.png", await photo(3, 2));
  expect(await sizeOf(new AdvancedNetworkImageProvider(address()))).toBe("3×2");

  phone.calls.length = 0;
  expect(await sizeOf(new NativeImageProvider("file:///pictures/a%20b.png"))).toBe("3×2");
  expect(phone.calls.filter(({ channel }) => channel === imageChannel.name)).toEqual([]);

  await startWith(await photo(5, 5), "/pictures/a b.png");
  expect(await sizeOf(new AdvancedNetworkImageProvider(address()))).toBe("5×5");
});

test("what is no picture shows nothing, is printed, and is asked for again later", async () => {
  const warning = vi.spyOn(console, "warn").mockImplementation(() => {});
  await startWith(new TextEncoder().encode("Not found"));
  const url = address();
  const { pictures, stop } = show(new AdvancedNetworkImageProvider(url));
  await expect.poll(() => warning).toHaveBeenCalledOnce();
  expect(pictures).toEqual([]);
  stop();

  await startWith(null);
  show(new AdvancedNetworkImageProvider(url)).stop();
  await startWith(await photo(2, 2));
  expect(await sizeOf(new AdvancedNetworkImageProvider(url))).toBe("2×2");
  expect(warning).toHaveBeenCalledOnce();
});

test("a picture that did not come is there a moment later, or with the network", async () => {
  const phone = await startWith(null);
  const early = show(new AdvancedNetworkImageProvider(address()));
  await expect
    .poll(() => phone.calls.filter(({ method }) => method === "fetchImage"))
    .not.toEqual([]);
  const answer = { data: await photo(2, 2), filePath: null };
  const answerAgain = phone.answer(imageChannel.name, "fetchImage", answer);
  await expect.poll(() => early.pictures).toHaveLength(1);

  answerAgain();
  phone.network("none");
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const late = show(new AdvancedNetworkImageProvider(address()));
  await vi.advanceTimersByTimeAsync(60_000);
  phone.answer(imageChannel.name, "fetchImage", answer);
  await vi.advanceTimersByTimeAsync(60_000);
  expect(late.pictures).toEqual([]);
  vi.useRealTimers();
  phone.network("mobile");
  await expect.poll(() => late.pictures).toHaveLength(1);
});

test("a picture that takes a minute comes late, not never, and one that gets lost is asked for anew", async () => {
  const phone = await startWith(null);
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  const warning = vi.spyOn(console, "warn").mockImplementation(() => {});
  const none = { data: null, filePath: null };
  const slow = { data: await photo(2, 2), filePath: null };
  const lost = new Promise<never>(() => {});
  const replies = [wait(60_000).then(() => slow), none, lost, lost];
  const asked = vi.fn<() => unknown>(() => replies.shift() ?? slow);
  phone.answer(imageChannel.name, "fetchImage", asked);
  const late = show(new AdvancedNetworkImageProvider(address()));
  await vi.advanceTimersByTimeAsync(29_000);
  expect(asked).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(31_000);
  await expect.poll(() => late.pictures).toHaveLength(1);
  expect(asked).toHaveBeenCalledTimes(2);

  const anew = show(new AdvancedNetworkImageProvider(address()));
  await vi.advanceTimersByTimeAsync(299_000);
  expect(asked).toHaveBeenCalledTimes(4);
  expect(warning).not.toHaveBeenCalled();
  await vi.advanceTimersByTimeAsync(5000);
  await expect.poll(() => anew.pictures).toHaveLength(1);
});

test("two pictures are decoded at a time, and none whose viewers have gone", async () => {
  const phone = await startWith(await photo(2, 2));
  const finish: (() => void)[] = [];
  const decode = globalThis.createImageBitmap as (
    source: ImageBitmapSource,
  ) => Promise<ImageBitmap>;
  const decodes = vi.spyOn(globalThis, "createImageBitmap").mockImplementation(async (source) => {
    await new Promise<void>((resolve) => finish.push(resolve));
    return decode(source as ImageBitmapSource);
  });
  const views = [1, 2, 3, 4].map(() => show(new AdvancedNetworkImageProvider(address())));
  await expect.poll(() => decodes).toHaveBeenCalledTimes(2);
  await new Promise((resolve) => setTimeout(resolve, 30));
  expect(decodes).toHaveBeenCalledTimes(2);
  expect(phone.calls.filter(({ channel }) => channel === imageChannel.name)).toHaveLength(4);

  views[2]?.stop();
  finish.forEach((end) => end());
  await expect.poll(() => decodes).toHaveBeenCalledTimes(3);
  finish.at(-1)?.();
  await expect.poll(() => views[3]?.pictures).toHaveLength(1);
  expect(views.map((view) => view.pictures.length)).toEqual([1, 1, 0, 1]);
});

test("a preloaded picture is there at once for every view that asks for no size", async () => {
  const phone = await startWith(await photo(2, 2));
  const url = address();
  preload(url);
  const shownAtOnce = () => {
    const { pictures, stop } = show(new NativeImageProvider(url));
    stop();
    return pictures;
  };
  await expect.poll(shownAtOnce).toHaveLength(1);
  expect(phone.calls.filter(({ channel }) => channel === imageChannel.name)).toHaveLength(1);
  show(new AdvancedNetworkImageProvider(url, { cacheWidth: 1 }));
  expect(phone.calls.filter(({ channel }) => channel === imageChannel.name)).toHaveLength(2);
});
