import { RtcConfig } from "@/chat/model/rtc_config";
import { advancedGet } from "@/common/util/http_util";
import { Alog } from "@/packages/zr_alog/alog";
import { isMap, parseJson } from "@/toolkit/json";
import { Preferences } from "@/toolkit/preferences";
import { textOf } from "@/toolkit/text_of";

const cacheKey = "rtc_config";
const maxAttempts = 3;

/** Holds the settings for video calls: the last known ones until the service has answered. */
export class RTCConfigManager {
  static readonly instance = new RTCConfigManager();

  rtcConfig: RtcConfig | undefined;
  private fetching: Promise<void> | undefined;

  private constructor() {}

  /** Undefined when there is none to be had; the next call tries again. */
  async getRtcConfig(): Promise<RtcConfig | undefined> {
    await this.fetching;
    if (!this.rtcConfig) {
      await (this.fetching ??= this.fetch().finally(() => (this.fetching = undefined)));
    }
    return this.rtcConfig;
  }

  private async fetch(): Promise<void> {
    const preferences = await Preferences.instance();
    this.readCache(preferences.getString(cacheKey));
    for (let attempt = 0; attempt < maxAttempts; attempt++) {
      const config = await request(preferences);
      if (config) {
        this.rtcConfig = config;
        return;
      }
    }
  }

  private readCache(text: string | undefined): void {
    if (!text) return;
    try {
      const json = parseJson(text);
      if (!isMap(json)) throw new TypeError("The kept config is no map");
      this.rtcConfig = RtcConfig.fromJson(json);
    } catch (error) {
      logError(textOf(error));
    }
  }
}

async function request(preferences: Preferences): Promise<RtcConfig | undefined> {
  let config: RtcConfig | undefined;
  await advancedGet(
    "/qz_rtc/v1/config",
    (data) => {
      void preferences.setString(cacheKey, JSON.stringify(data));
      return RtcConfig.fromJson(data);
    },
    (result) => (config = result),
    { onFailure: (message) => logError(`fetch rtc config error ${message}`) },
  );
  return config;
}

function logError(message: string): void {
  void Alog.error("RTCConfig", message);
}
