import type { ImageStream } from "@/packages/zr_image/image_stream";
import { platform } from "@/toolkit/platform";

const maxCount = 1000;
const maxBytes = 100 * 1024 * 1024;

/** The pictures of the app by their keys, the least recently used first. */
class ImageCache {
  private readonly streams = new Map<string, ImageStream>();

  get(key: string, create: () => ImageStream): ImageStream {
    const stream = this.streams.get(key) ?? create();
    this.streams.delete(key);
    this.streams.set(key, stream);
    return stream;
  }

  evict(key: string): void {
    const stream = this.streams.get(key);
    this.streams.delete(key);
    stream?.leaveCache();
  }

  clear(): void {
    for (const key of [...this.streams.keys()]) this.evict(key);
  }

  /** Drops what has been used least recently until the rest fits. */
  trim(): void {
    let count = 0;
    let bytes = 0;
    for (const [key, stream] of [...this.streams].reverse()) {
      count++;
      bytes += stream.byteSize;
      if (count > maxCount || bytes > maxBytes) this.evict(key);
    }
  }
}

export const imageCache = new ImageCache();
platform.memoryWarnings.listen(() => imageCache.clear());
