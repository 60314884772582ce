import type { DataFrom, ReplyOf } from "@/channels/service/route";
import type { AppSettings, Experiments } from "@/channels/service/settings";
import { hosts } from "@/common/constant/hosts";
import { updateOneKeyLoginSettings } from "@/common/manager/one_key_login_settings";
import { DIDListenerPlugin } from "@/common/plugin/did_listener_plugin";
import { ask, get } from "@/common/util/http_util";
import { phoneStore } from "@/common/util/learner";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { asInt, asText, fieldsOf, isMap, parseJson, type Unread } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";

const tag = "QZSetting";
const cacheKey = "qz_settings";
const firstInstallationKey = "qz_settings_first_installation";

/** The remote settings. Each getter has a value of its own for a missing one. */
export class SettingManager {
  private static existing: SettingManager | undefined;

  static get instance(): SettingManager {
    return (SettingManager.existing ??= new SettingManager());
  }

  /** Set while settings are being fetched: who must see them waits for it. */
  fetchCompleter: Completer | undefined;

  private appSetting: Unread<AppSettings> | undefined;

  private constructor() {}

  /** Ends when the settings of the last start are there; those of the service follow. */
  async fetchSetting(): Promise<void> {
    if (this.fetchCompleter) return;
    this.fetchCompleter = new Completer();
    await this.loadSetting();
    void this.fetchFromService();
  }

  private async fetchFromService(): Promise<void> {
    try {
      await this.waitForDeviceId();
      const options = { baseUrl: hosts.settings };
      const reply = await ask(get, "/service/settings/v2/", { app: 1 }, options);
      if (typeof reply !== "string") this.takeReply(reply);
    } finally {
      this.fetchCompleter?.complete();
      this.fetchCompleter = undefined;
    }
  }

  /** So that the first request of an installation carries the phone's id. */
  private async waitForDeviceId(): Promise<void> {
    const store = await phoneStore();
    if (store.getBool(firstInstallationKey) === false) return;
    await DIDListenerPlugin.instance.waitingForFetchingDid();
    await store.setBool(firstInstallationKey, false);
  }

  private takeReply({ message, data }: ReplyOf<"GET", "/service/settings/v2/">): void {
    if (message !== "success") {
      void Alog.error(tag, "message不等于success");
      return;
    }
    if (!isMap<DataFrom<"GET /service/settings/v2/">>(data) || !isMap<AppSettings>(data.app)) {
      void Alog.error(tag, "数据体格式不对");
      return;
    }
    this.appSetting = data.app;
    const json = JSON.stringify(data.app);
    void phoneStore().then((store) => store.setString(cacheKey, json));
    updateOneKeyLoginSettings(json);
  }

  private async loadSetting(): Promise<void> {
    try {
      const cached = (await phoneStore()).getString(cacheKey);
      const setting = cached && parseJson(cached);
      if (isMap<AppSettings>(setting)) this.appSetting = setting;
    } catch {
      void Alog.error(tag, "the cached settings cannot be read");
    }
  }

  private group<Name extends keyof AppSettings>(name: Name) {
    return fieldsOf<AppSettings[Name]>(this.appSetting?.[name]);
  }

  private abTest<Name extends keyof Experiments>(name: Name) {
    const tests = fieldsOf<Experiments>(this.group("qz_ab_config").ab_config);
    return fieldsOf<Experiments[Name]>(tests[name]);
  }

  async launchInWordTab(): Promise<boolean> {
    await this.loadSetting();
    return this.group("common_config").launch_in_word_tab === "yes";
  }

  /** Whether there are any settings of the service. */
  get isLoaded(): boolean {
    return Object.keys(this.appSetting ?? {}).length > 0;
  }

  /** While the app's store reviews the app, some of its offers stay hidden. */
  get reviewModeEnabled(): boolean {
    return platform.isIOS && (this.group("qz_pay_config").review_mode_enabled ?? 1) === 1;
  }

  get calendarText(): string | undefined {
    return asText(this.abTest("plan_calender").text);
  }

  getVideoResolution({ isWifi = true } = {}): number {
    const { wifi, other } = this.abTest("video_resolution");
    return asInt(isWifi ? wifi : other) ?? 2;
  }

  get reconnectWSEnable(): boolean {
    return this.group("common_config").reconnect_WS === "true";
  }

  /** In seconds; -1 when practice with the machine is not offered. */
  get queryMachinePracticeTime(): number {
    return asInt(this.abTest("query_machine_practice").time) ?? -1;
  }

  get clipboardDetectEnable(): boolean {
    return platform.isAndroid || this.group("common_config").clipboard_detect === "true";
  }

  get topicGameIsFreeMode(): boolean {
    return this.abTest("topic_game").mode === 2;
  }

  get useNativeImageDecoder(): boolean {
    return platform.isIOS && this.group("common_config").native_decode_image === "yes";
  }

  /** Whether purchases in the phone's store go through the payment service. */
  get useMVPay(): boolean {
    return this.group("qz_iap_config").PaySDK === "MVPay";
  }
}
