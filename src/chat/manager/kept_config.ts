import type { DataOf, PathOf } from "@/channels/service/route";
import { askFor, get } from "@/common/util/http_util";
import { phoneStore } from "@/common/util/learner";
import { Alog } from "@/packages/zr_alog/alog";
import { parseJson, type Unread } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const maxAttempts = 3;

interface KeptConfigOptions<P extends PathOf<"GET">, T> {
  path: P;
  /** Where the last answer lies. */
  cacheKey: string;
  /** Throws when the answer cannot be used. */
  read: (data: Unread<DataOf<"GET", P>>) => T;
}

/** A setting of the service's: the last known one until the service has answered. */
export class KeptConfig<P extends PathOf<"GET">, T> {
  value: T | undefined;
  private fetching: Promise<void> | undefined;

  constructor(private readonly options: KeptConfigOptions<P, T>) {}

  /** Undefined when there is none to be had; the next call tries again. */
  async get(): Promise<T | undefined> {
    await this.fetching;
    if (!this.value) await this.fetch();
    return this.value;
  }

  /** Asks the service; who asks meanwhile waits for the same answer. */
  fetch(): Promise<void> {
    this.fetching ??= this.load().finally(() => (this.fetching = undefined));
    return this.fetching;
  }

  private async load(): Promise<void> {
    const { path, cacheKey, read } = this.options;
    const store = await phoneStore();
    this.readKept(store.getString(cacheKey));
    // An answer without anything says nothing.
    const take = (data: Unread<DataOf<"GET", P>>) =>
      Object.keys(data).length > 0 ? { value: read(data), text: JSON.stringify(data) } : undefined;
    for (let attempt = 0; attempt < maxAttempts; attempt++) {
      const config = await askFor(get, path, take);
      if (typeof config === "string") continue;
      this.value = config.value;
      void store.setString(cacheKey, config.text);
      return;
    }
  }

  private readKept(text: string | undefined): void {
    if (!text) return;
    try {
      this.value = this.options.read(parseJson(text) as Unread<DataOf<"GET", P>>);
    } catch (error) {
      void Alog.error("RTCConfig", textOf(error));
    }
  }
}
