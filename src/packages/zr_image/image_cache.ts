import { reachabilityEvents } from "@/channels/reachability";
import type { ImageStream } from "@/packages/zr_image/image_stream";
import { platform } from "@/toolkit/platform";

const maxCount = 1000;
const maxBytes = 100 * 1024 * 1024;

/** The pictures of the app by their keys, the least recently used first. */
class ImageCache {
  private readonly streams = new Map<string, ImageStream>();
  private isListening = false;

  get(key: string, create: () => ImageStream): ImageStream {
    this.listen();
    const stream = this.streams.get(key) ?? create();
    this.streams.delete(key);
    this.streams.set(key, stream);
    return stream;
  }

  /** At the first picture: only then is there surely a host. */
  private listen(): void {
    if (this.isListening) return;
    this.isListening = true;
    reachabilityEvents.stream.listen((status) => {
      if (status) for (const stream of this.streams.values()) stream.loadMissing();
    });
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
