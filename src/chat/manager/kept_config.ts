import { advancedGet } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { isMap, type JsonMap, parseJson } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
import { textOf } from "@/toolkit/text_of";

const maxAttempts = 3;

interface KeptConfigOptions<T> {
  path: string;
  /** Where the last answer lies. */
  cacheKey: string;
  /** Throws when the answer cannot be used. */
  read: (data: JsonMap) => T;
}

/** A setting of the service's: the last known one until the service has answered. */
export class KeptConfig<T> {
  value: T | undefined;
  private fetching: Promise<void> | undefined;

  constructor(private readonly options: KeptConfigOptions<T>) {}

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
    const preferences = await Preferences.instance();
    this.readCache(preferences.getString(this.options.cacheKey));
    for (let attempt = 0; attempt < maxAttempts; attempt++) {
      const config = await this.request(preferences);
      if (config) {
        this.value = config;
        return;
      }
    }
  }

  private readCache(text: string | undefined): void {
    if (!text) return;
    try {
      const json = parseJson(text);
      if (!isMap(json)) throw new TypeError("The kept config is no map");
      this.value = this.options.read(json);
    } catch (error) {
      logError(textOf(error));
    }
  }

  private async request(preferences: Preferences): Promise<T | undefined> {
    const { path, cacheKey, read } = this.options;
    let config: T | undefined;
    await advancedGet(
      path,
      (data) => {
        const result = read(data);
        void preferences.setString(cacheKey, JSON.stringify(data));
        return result;
      },
      (result) => (config = result),
      { onFailure: (message) => logError(`fetch rtc config error ${message}`) },
    );
    return config;
  }
}

function logError(message: string): void {
  void Alog.error("RTCConfig", message);
}
