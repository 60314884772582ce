import { imageChannel } from "@/channels/image";
import { type Codec, decodePicture, type TargetSize } from "@/packages/zr_image/codec";
import { imageCache } from "@/packages/zr_image/image_cache";
import { ImageStream } from "@/packages/zr_image/image_stream";
import { files } from "@/toolkit/files";
import { insist, within } from "@/toolkit/timer";

const patience = 300_000;
/** Sooner, a second request beside it would make every slow picture slower. */
const slowPauses = [30_000];
/** The host has looked and found none, which is no fault to print. */
const noPicture = new Error("The host has no picture");

/** Where a remote picture comes from. All providers of one picture in one size share it. */
export abstract class ImageProvider {
  private readonly key: string;

  constructor(
    protected readonly url: string,
    protected readonly urlList: readonly string[] | undefined,
    protected readonly size: TargetSize,
  ) {
    this.key = JSON.stringify([url, urlList ?? [], size.width ?? null, size.height ?? null]);
  }

  equals(other: ImageProvider | undefined): boolean {
    return other?.constructor === this.constructor && other.key === this.key;
  }

  resolve(): ImageStream {
    const { key } = this;
    return imageCache.get(
      key,
      () =>
        new ImageStream({
          load: (isWanted) => this.load(isWanted),
          onFirstPicture: () => imageCache.trim(),
          onError: () => imageCache.evict(key),
        }),
    );
  }

  protected abstract load(isWanted: () => boolean): Promise<Codec | undefined>;
}

/** Decodes two pictures at a time, and none that nobody wants any more. */
export class AdvancedNetworkImageProvider extends ImageProvider {
  /** `urlList` holds further addresses of the same picture. */
  constructor(
    url: string,
    options: { urlList?: readonly string[]; cacheWidth?: number; cacheHeight?: number } = {},
  ) {
    super(url, options.urlList, { width: options.cacheWidth, height: options.cacheHeight });
  }

  protected async load(isWanted: () => boolean): Promise<Codec | undefined> {
    try {
      const bytes = await fetchPicture(this.url, this.urlList);
      return bytes && (await decodeInTurn(bytes, this.size, isWanted));
    } catch (error) {
      // oxlint-disable-next-line no-console
      console.warn(error);
      return undefined;
    }
  }
}

/** Decodes every picture at once, in the given number of physical pixels. */
export class NativeImageProvider extends ImageProvider {
  constructor(url: string, { width, height }: TargetSize = {}) {
    super(url, undefined, {
      width: width === undefined ? undefined : Math.trunc(width),
      height: height === undefined ? undefined : Math.trunc(height),
    });
  }

  protected async load(): Promise<Codec | undefined> {
    try {
      const bytes = await fetchPicture(this.url);
      return bytes && lasting(await decodePicture(bytes, this.size));
    } catch {
      return undefined;
    }
  }
}

/** The address of a file of the phone, whatever signs its name holds. */
export function fileUrl(path: string): string {
  return `file://${path.split("/").map(encodeURIComponent).join("/")}`;
}

/** Loads a picture into the cache, for views that ask for no size. */
export function preload(url: string): void {
  new AdvancedNetworkImageProvider(url).resolve().preload();
}

async function fetchPicture(
  url: string,
  urlList: readonly string[] | null = null,
): Promise<Uint8Array | undefined> {
  if (url.startsWith("file:")) return files.readBytes(decodeURIComponent(new URL(url).pathname));
  const ask = async () => {
    const reply = await imageChannel.invoke("fetchImage", { url, url_list: urlList });
    if (!reply) throw new Error(`The host gave no answer about ${url}`);
    if (reply.data) return reply.data;
    if (reply.filePath === null) throw noPicture;
    return files.readBytes(reply.filePath);
  };
  try {
    return await within(patience, insist(slowPauses, ask));
  } catch (error) {
    if (error === noPicture) return undefined;
    throw error;
  }
}

let newestDecode: Promise<Codec> | undefined;
let decodeCount = 0;

async function decodeInTurn(
  bytes: Uint8Array,
  size: TargetSize,
  isWanted: () => boolean,
): Promise<Codec | undefined> {
  while (newestDecode && decodeCount > 1) await newestDecode.catch(() => {});
  if (!isWanted()) return undefined;
  const decode = decodePicture(bytes, size);
  newestDecode = decode;
  decodeCount++;
  try {
    return await decode;
  } finally {
    decodeCount--;
    if (newestDecode === decode) newestDecode = undefined;
  }
}

/** Moves as long as somebody looks, and rests at a frame that is broken. */
function lasting(codec: Codec): Codec {
  return {
    ...codec,
    repetitionCount: Infinity,
    frame: (index) => codec.frame(index).catch(() => undefined),
  };
}
