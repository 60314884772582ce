/*
 * Runs an ImageStream against hand-made codecs and listeners and checks what each listener gets,
 * how often the source is loaded and when pixels are freed. A picture is as wide as the number of
 * its frame, so a list of seen widths shows which frames came and in what order. The clock is
 * real: what should come is polled for, and what should not come is given time to appear.
 */
import { expect, test, vi } from "vitest";
import type { Codec } from "@/packages/zr_image/codec";
import { type ImageListener, ImageStream } from "@/packages/zr_image/image_stream";
import { Picture } from "@/packages/zr_image/picture";

/** A codec whose frames are as wide as their number, from 1. */
function codecOf(frameCount: number, repetitionCount = 0): Codec & { decoded: number } {
  return {
    frameCount,
    repetitionCount,
    decoded: 0,
    async frame(index) {
      this.decoded++;
      const pixels = await createImageBitmap(new ImageData(index + 1, 1));
      return { picture: new Picture(pixels), duration: 20 };
    },
    close: vi.fn<() => void>(),
  };
}

function viewer() {
  const seen: number[] = [];
  const errors: unknown[] = [];
  const listener: ImageListener = {
    onPicture: (picture) => seen.push(picture.pixels.width),
    onError: (error) => errors.push(error),
  };
  return { seen, errors, listener };
}

function streamOf(load: (isWanted: () => boolean) => Promise<Codec | undefined>) {
  const source = {
    load: vi.fn<typeof load>(load),
    onFirstPicture: vi.fn<() => void>(),
    onError: vi.fn<() => void>(),
  };
  return { stream: new ImageStream(source), source };
}

const rest = (time = 150) => new Promise((resolve) => setTimeout(resolve, time));

test("a moving picture runs its rounds for everybody who comes and rests at its end", async () => {
  const codec = codecOf(3, 1);
  const { stream } = streamOf(async () => codec);
  const first = viewer();
  stream.addListener(first.listener);
  // A repetition count of 1 means two rounds: finishedRounds is 0 at the end of the first, which
  // is less than 1, and 1 at the end of the second, which ends the loop.
  await expect.poll(() => first.seen).toEqual([1, 2, 3, 1, 2, 3]);
  await rest();
  expect(codec.decoded).toBe(6);

  const second = viewer();
  stream.addListener(second.listener);
  // The leading 3 is the picture that was resting there, given at once by addListener, which also
  // sets the rounds back to 0.
  await expect.poll(() => second.seen).toEqual([3, 1, 2, 3, 1, 2, 3]);
});

test("a moving picture decodes nothing while nobody listens", async () => {
  const codec = codecOf(3, Infinity);
  const { stream } = streamOf(async () => codec);
  const { seen, listener } = viewer();
  stream.addListener(listener);
  await expect.poll(() => seen.length).toBeGreaterThan(4);
  stream.removeListener(listener);
  // Lets the running loop drop its last frame and end before the count is read.
  await rest(50);
  const { decoded } = codec;
  await rest();
  expect(codec.decoded).toBe(decoded);

  seen.length = 0;
  stream.addListener(listener);
  await expect.poll(() => seen.length).toBeGreaterThan(4);
  stream.removeListener(listener);
});

test("a picture is loaded once somebody listens, and again only if that gave nothing", async () => {
  const answers: (Codec | undefined)[] = [undefined, codecOf(1)];
  const { stream, source } = streamOf(async () => answers.shift());
  await rest(20);
  expect(source.load).not.toHaveBeenCalled();

  const [first, second, third] = [viewer(), viewer(), viewer()];
  stream.addListener(first.listener);
  stream.addListener(second.listener);
  await rest(20);
  expect(source.load).toHaveBeenCalledTimes(1);

  // A newcomer after an empty load starts the second one at once, without waiting for the timer of
  // 1000 ms.
  stream.addListener(third.listener);
  await expect.poll(() => first.seen).toEqual([1]);
  stream.removeListener(third.listener);
  stream.addListener(third.listener);
  expect(third.seen).toEqual([1, 1]);
  expect(source.load).toHaveBeenCalledTimes(2);
});

test("a picture that arrives when its viewers have gone is there for the next one", async () => {
  const { stream, source } = streamOf(async (isWanted) => {
    // addListener calls load before it returns, so the listener is still there at this point.
    expect(isWanted()).toBe(true);
    await rest(20);
    expect(isWanted()).toBe(false);
    return codecOf(1);
  });
  const { seen, listener } = viewer();
  stream.addListener(listener);
  stream.removeListener(listener);
  // The first frame is decoded even with no listener left, because the stream has no picture yet.
  await expect.poll(() => source.onFirstPicture).toHaveBeenCalled();
  stream.addListener(listener);
  expect(seen).toEqual([1]);
});

test("a broken frame is told to everybody and to the cache", async () => {
  const broken = { ...codecOf(2), frame: () => Promise.reject(new Error("broken")) };
  const { stream, source } = streamOf(async () => broken);
  const [first, late] = [viewer(), viewer()];
  stream.addListener(first.listener);
  await expect.poll(() => first.errors).toEqual([new Error("broken")]);
  expect(source.onError).toHaveBeenCalledOnce();
  stream.addListener(late.listener);
  // The stored error is told inside addListener. It is checked without a wait, since the stream
  // also tries the frame again and would tell that failure as a second error.
  expect(late.errors).toEqual([new Error("broken")]);
});

test("a picture lets go of its memory when it is neither cached nor shown", async () => {
  const codec = codecOf(1);
  const { stream, source } = streamOf(async () => codec);
  let shown: Picture | undefined;
  const listener = { onPicture: (picture: Picture) => (shown = picture), onError: () => {} };
  stream.addListener(listener);
  await expect.poll(() => shown).toBeDefined();
  stream.leaveCache();
  expect(shown?.pixels.width).toBe(1);
  stream.removeListener(listener);
  // A closed ImageBitmap has a width of 0, which shows that the last holder let go.
  expect(shown?.pixels.width).toBe(0);
  expect(codec.close).toHaveBeenCalledOnce();

  stream.addListener(listener);
  await expect.poll(() => shown?.pixels.width).toBe(1);
  expect(source.load).toHaveBeenCalledTimes(2);
});
