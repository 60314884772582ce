import { KeptConfig } from "@/chat/manager/kept_config";
import { RtcConfig } from "@/chat/model/rtc_config";

/** Holds the settings for video calls. */
export class RTCConfigManager {
  static readonly instance = new RTCConfigManager();

  private readonly kept = new KeptConfig({
    path: "/qz_rtc/v1/config",
    cacheKey: "rtc_config",
    read: RtcConfig.fromJson,
  });

  private constructor() {}

  get rtcConfig(): RtcConfig | undefined {
    return this.kept.value;
  }

  set rtcConfig(config: RtcConfig | undefined) {
    this.kept.value = config;
  }

  /** Undefined when there is none to be had; the next call tries again. */
  getRtcConfig(): Promise<RtcConfig | undefined> {
    return this.kept.get();
  }
}
