import { Picture } from "@/packages/zr_image/picture";

export interface Frame {
  /** Held for whoever asked for the frame. */
  picture: Picture;
  /** How long it stays, in milliseconds. */
  duration: number;
}

/** An encoded picture, still or moving, opened to be shown. */
export interface Codec {
  readonly frameCount: number;
  /** How often the frames run again after the first time. */
  readonly repetitionCount: number;
  /** Nothing ends the motion there. */
  frame(index: number): Promise<Frame | undefined>;
  close(): void;
}

/** In physical pixels. A side that is 0 or missing follows the other one. */
export interface TargetSize {
  width?: number | undefined;
  height?: number | undefined;
}

/**
 * Decodes a picture to the smallest size that covers `target`. It keeps its proportions, and only
 * a drawing grows.
 */
export async function decodePicture(bytes: Uint8Array, target: TargetSize): Promise<Codec> {
  const data = new Uint8Array(bytes);
  const type = typeOf(data);
  if (type === "image/svg+xml") return stillCodec(await decodeDrawing(data, target));
  return (
    (await openAnimation(data, type, target)) ?? stillCodec(await decodePhoto(data, type, target))
  );
}

const startOf = (bytes: Uint8Array) => String.fromCharCode(...bytes.subarray(0, 64));

/** Of what may move, and of drawings; the browser knows the others by itself. */
function typeOf(bytes: Uint8Array): string {
  const start = startOf(bytes);
  if (start.startsWith("GIF8")) return "image/gif";
  if (start.startsWith("\x89PNG")) return "image/png";
  if (start.startsWith("RIFF") && start.startsWith("WEBP", 8)) return "image/webp";
  return /^(\xef\xbb\xbf)?\s*</.test(start) ? "image/svg+xml" : "";
}

/** Says it of every GIF, and of the other formats where they name their frames. */
const moves = (bytes: Uint8Array) => /^GIF8|^RIFF.*ANIM|^\x89PNG.*acTL/s.test(startOf(bytes));

function stillCodec(pixels: ImageBitmap, address?: string): Codec {
  const picture = new Picture(pixels, address);
  return {
    frameCount: 1,
    repetitionCount: 0,
    frame: async () => ({ picture: picture.hold(), duration: 0 }),
    close: () => picture.release(),
  };
}

/** `createImageBitmap` takes no drawing from a blob. */
async function decodeDrawing(data: Uint8Array, target: TargetSize): Promise<ImageBitmap> {
  const image = new Image();
  image.src = `data:image/svg+xml,${encodeURIComponent(new TextDecoder().decode(data))}`;
  await image.decode();
  const { naturalWidth, naturalHeight } = image;
  return createImageBitmap(image, resizing(naturalWidth, naturalHeight, target));
}

async function decodePhoto(data: BlobPart, type: string, target: TargetSize): Promise<ImageBitmap> {
  const whole = await createImageBitmap(new Blob([data], { type }));
  const options = shrinking(whole.width, whole.height, target);
  if (!options) return whole;
  try {
    return await createImageBitmap(whole, options);
  } finally {
    whole.close();
  }
}

async function openAnimation(
  data: Uint8Array<ArrayBuffer>,
  type: string,
  target: TargetSize,
): Promise<Codec | undefined> {
  if (!type) return undefined;
  if (typeof ImageDecoder === "undefined") {
    if (!moves(data)) return undefined;
    const pixels = await decodePhoto(data, type, target);
    return stillCodec(pixels, URL.createObjectURL(new Blob([data], { type })));
  }
  let decoder = new ImageDecoder({ data, type });
  await decoder.tracks.ready;
  const track = decoder.tracks.selectedTrack;
  if (!track || track.frameCount < 2) {
    decoder.close();
    return undefined;
  }
  return {
    frameCount: track.frameCount,
    repetitionCount: track.repetitionCount,
    frame: async (index) => {
      let { image } = await decoder.decode({ frameIndex: index });
      if (image.codedWidth === 0) {
        // Firefox gives the very same frame again, which was closed the first time.
        decoder.close();
        decoder = new ImageDecoder({ data, type });
        await decoder.tracks.ready;
        ({ image } = await decoder.decode({ frameIndex: index }));
      }
      const options = shrinking(image.displayWidth, image.displayHeight, target);
      const pixels = await createImageBitmap(image, options);
      const duration = (image.duration ?? 0) / 1000;
      image.close();
      return { picture: new Picture(pixels), duration };
    },
    close: () => decoder.close(),
  };
}

function shrinking(width: number, height: number, target: TargetSize) {
  const options = resizing(width, height, target);
  return options.resizeWidth < width ? options : undefined;
}

function resizing(width: number, height: number, target: TargetSize) {
  const scale = Math.max((target.width ?? 0) / width, (target.height ?? 0) / height) || 1;
  return {
    resizeWidth: Math.max(Math.round(width * scale), 1),
    resizeHeight: Math.max(Math.round(height * scale), 1),
    resizeQuality: "high" as const,
  };
}
