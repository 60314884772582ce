import type { BeautyItem, EffectCategory, Filter, Sticker } from "@/channels/duet_effect";
import type { EffectCommands } from "@/channels/effect_commands";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { Gender } from "@/common/model/user";
import { DuetEffectPlugin } from "@/common/plugin/duet_effect_plugin";
import { DuetRecordPlugin } from "@/common/plugin/duet_record_plugin";
import { RtcPlugin } from "@/common/plugin/rtc_plugin";
import { learnerStore, type Store } from "@/common/util/learner";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { files } from "@/toolkit/files";
import { Live } from "@/toolkit/live";
import { platform } from "@/toolkit/platform";
import { textOf } from "@/toolkit/text_of";

const tag = "DuetEffectPlugin";
export const downloadFailed = "贴纸资源下载失败";

type Command = (method: string, args: object) => Promise<unknown>;

/** An error of the host counts as no reply. */
const askHost: typeof DuetEffectPlugin.instance.callMethodWithParams = (method, ...args) =>
  DuetEffectPlugin.instance.callMethodWithParams(method, ...args).catch(() => null);

/**
 * The stickers, filters and beauty settings for the camera's picture. It shows either a sticker or
 * a filter; the learner's last choice comes back with the next camera.
 */
export class DuetEffectManager {
  static readonly instance = new DuetEffectManager();

  /** Set while the video-chat page is open: its camera gets the commands. */
  isRtcMode = false;
  /** There while a restored effect is still being fetched. */
  restoreCompleter: Completer | undefined;
  readonly effectCategoryList = new Live<EffectCategory<Sticker>[] | undefined>(undefined);
  readonly filterCategoryList = new Live<EffectCategory<Filter>[] | undefined>(undefined);
  /** What is on the picture. */
  readonly currentEffect = new Live<Sticker | undefined>(undefined);
  readonly currentFilter = new Live<Filter | undefined>(undefined);
  readonly downloadingEffect = new Live<Sticker | undefined>(undefined);

  private beautifyList: BeautyItem[] | undefined;
  private loading: Promise<void> | undefined;
  private firstBeautyLoad: Promise<void> | undefined;
  private isSettingEffect = false;
  private wantedFilter: Filter | undefined;

  /** Hides the learner's face from strangers. */
  get strangerMask(): Sticker | undefined {
    return this.getEffectItem(0, 2);
  }

  get currentEffectIcon(): string {
    return this.getCurrentEffectItem()?.iconUrl ?? "";
  }

  /** The sticker on the picture, else the one that the learner would get first. */
  getCurrentEffectItem(): Sticker | undefined {
    return this.currentEffect.value ?? this.getEffectItem(0, this.defaultIndex);
  }

  getEffectItem(pageIndex: number, itemIndex: number): Sticker | undefined {
    return this.effectCategoryList.value?.[pageIndex]?.effectList[itemIndex];
  }

  private get defaultIndex(): number {
    return UserAccountManager.instance.user?.gender === Gender.boy ? 1 : 0;
  }

  /** Fetches the lists that are missing. While it does, another call does nothing. */
  async loadData(): Promise<void> {
    if (this.loading) return;
    this.loading = this.loadLists();
    await this.loading;
    this.loading = undefined;
  }

  private async loadLists(): Promise<void> {
    const { effectCategoryList: stickers, filterCategoryList: filters } = this;
    void Alog.info(tag, `start load effect : ${!stickers.value}`);
    if (!stickers.value) {
      const reply = await askHost("getEffectList", {});
      if (reply) stickers.value = reply.data;
      else void Alog.error(tag, "load effect error.");
    }
    void Alog.info(tag, `start load filter : ${!filters.value}`);
    if (!filters.value) {
      const reply = await askHost("getFilterList", {});
      if (reply) filters.value = reply.data;
      else void Alog.error(tag, "load filter error.");
    }
  }

  /** Answers whether the sticker is on; false also while another one is being put on. */
  async setEffect(
    pageIndex: number,
    itemIndex: number,
    { saveFlag = true }: { saveFlag?: boolean } = {},
  ): Promise<boolean> {
    if (this.isSettingEffect) return false;
    const store = learnerStore();
    void Alog.info(tag, `set effect page: ${pageIndex},item:${itemIndex}`);
    const sticker = this.getEffectItem(pageIndex, itemIndex);
    if (!sticker) {
      void Alog.error(tag, "null effect data!");
      return false;
    }
    this.isSettingEffect = true;
    this.wantedFilter = undefined;
    if (!saveFlag && !sticker.isExists) this.restoreCompleter ??= new Completer();
    const isThere = sticker.isExists || (await this.downloadSticker(sticker, saveFlag));
    const isOn = isThere && (await this.callMethod("setEffect", { path: sticker.path }));
    this.isSettingEffect = false;
    this.endRestore();
    if (!isOn) return false;
    this.currentEffect.value = sticker;
    this.clearFilter({ setFlag: false });
    if (saveFlag) void remember(store, "last_effect", sticker.id);
    return true;
  }

  private async downloadSticker(sticker: Sticker, isChosen: boolean): Promise<boolean> {
    this.downloadingEffect.value = sticker;
    sticker.isExists = await download(sticker);
    this.downloadingEffect.value = undefined;
    // A call tries again and again, and says itself what that means.
    const isTold = isChosen || !this.isRtcMode;
    if (!sticker.isExists && isTold) QZToast.showToast(downloadFailed);
    return sticker.isExists;
  }

  private endRestore(): void {
    this.restoreCompleter?.complete();
    this.restoreCompleter = undefined;
  }

  /** Answers whether the filter is on. */
  async switchFilter(filter: Filter): Promise<boolean> {
    this.wantedFilter = filter;
    const store = learnerStore();
    const isThere = (await isFolder(filter.path)) || (await download(filter));
    // A slow download must not take the place of what was chosen after it, filter or sticker.
    if (!isThere || filter !== this.wantedFilter) return false;
    if (!(await this.callMethod("switchFilter", { path: filter.path }))) return false;
    // It must not take away a sticker that was put on meanwhile, either.
    if (filter !== this.wantedFilter) return false;
    this.currentFilter.value = filter;
    void this.clearEffect({ setFlag: false });
    void remember(store, "last_filter", filter.id);
    return true;
  }

  /** Unless `setFlag` is false, the next camera shows nothing either. */
  async clearEffect({ setFlag = true }: { setFlag?: boolean } = {}): Promise<void> {
    if (!(await this.callMethod("setEffect", { path: "" }))) return;
    this.currentEffect.value = undefined;
    if (setFlag) void rememberCleared();
  }

  clearFilter({ setFlag = true }: { setFlag?: boolean } = {}): void {
    void this.callMethod("switchFilter", { path: "" });
    this.currentFilter.value = undefined;
    if (setFlag) void rememberCleared();
  }

  /**
   * Puts the learner's last choice on a new camera. In a video chat that holds only among friends,
   * as `restore` says; strangers see the mask.
   */
  async restoreEffectAndFilter({ restore = false } = {}): Promise<boolean> {
    void Alog.info(tag, `_restoreEffectAndFilter restore:${restore}`);
    if (this.isRtcMode && !restore) {
      void Alog.info(tag, "rtc mode set special effect.");
      return this.setEffect(0, 2, { saveFlag: false });
    }
    const preferences = await learnerStore();
    if (preferences.getBool("effect_clear")) {
      void Alog.info(tag, "effect cleared.");
      // The mask for strangers may still be on.
      if (this.currentEffect.value) await this.clearEffect({ setFlag: false });
      return true;
    }
    const stickerId = preferences.getString("last_effect");
    const filterId = preferences.getString("last_filter");
    const stickers = this.effectCategoryList.value;
    const filters = this.filterCategoryList.value;
    if (stickerId !== undefined && stickers) {
      for (const [page, { effectList }] of stickers.entries()) {
        const index = effectList.findIndex(({ id }) => id === stickerId);
        if (index < 0) continue;
        if (restore && effectList[index] === this.strangerMask) break;
        return this.setEffect(page, index, { saveFlag: false });
      }
    } else if (filterId !== undefined && filters) {
      const all = filters.flatMap(({ effectList }) => effectList);
      const filter = all.find(({ id }) => id === filterId);
      if (filter) return this.switchFilter(filter);
    }
    return this.setEffect(0, this.defaultIndex, { saveFlag: false });
  }

  /** As `restoreEffectAndFilter`, after the lists have been fetched. */
  async restoreEffectAndFilterIfNeeded({ restore = false } = {}): Promise<boolean> {
    if (!this.effectCategoryList.value?.length) {
      this.restoreCompleter ??= new Completer();
      void this.loadData();
      await this.loading;
    }
    const isOn = await this.restoreEffectAndFilter({ restore });
    this.endRestore();
    return isOn;
  }

  /** Fetches the beauty settings, which only iOS has. */
  async loadBeautifyData(): Promise<void> {
    if (!platform.isIOS) return;
    const load = this.loadBeautyItems();
    this.firstBeautyLoad ??= load;
    await load;
  }

  private async loadBeautyItems(): Promise<void> {
    if (!this.beautifyList?.length) {
      void Alog.info(tag, "start load iOS beautify data");
      const reply = await askHost("getBeautyList", {});
      if (reply) this.beautifyList = reply.data;
      else void Alog.error(tag, "load iOS beautify data error");
    }
    for (const item of this.beautifyList ?? []) item.isExists ||= await download(item);
  }

  async setIOSBeautify(): Promise<void> {
    if (platform.isAndroid) return;
    await (this.firstBeautyLoad ?? this.loadBeautifyData());
    if (!this.beautifyList) await this.loadBeautifyData();
    for (const item of this.beautifyList ?? []) {
      item.isExists ||= await download(item);
      await this.callMethod("setBeautify", { path: item.path, type: item.type });
    }
  }

  /** Sends a command to the camera that is on, and answers whether that could follow it. */
  private async callMethod<K extends keyof EffectCommands>(
    method: K,
    args: Parameters<EffectCommands[K]>[0],
  ): Promise<boolean> {
    const { callMethodWithParams } = this.isRtcMode
      ? RtcPlugin.instance
      : DuetRecordPlugin.instance;
    try {
      await (callMethodWithParams as Command)(method, args);
      return true;
    } catch (error) {
      void Alog.error(tag, `${method}: ${textOf(error)}`);
      return false;
    }
  }
}

async function isFolder(path: string): Promise<boolean> {
  return path !== "" && (await files.exists(path).catch(() => false));
}

/** Answers whether the effect lies on the phone now. */
async function download(effect: Sticker | Filter | BeautyItem): Promise<boolean> {
  const { id, sourceId } = effect;
  const reply = await askHost("downloadEffect", platform.isIOS ? { id, sourceId } : { id });
  if (reply?.ret !== 0) return false;
  if (platform.isIOS) effect.path = reply.path;
  return true;
}

/** `owner` is whoever has chosen it, though she may have left meanwhile. */
async function remember(
  owner: Promise<Store>,
  key: "last_effect" | "last_filter",
  id: string,
): Promise<void> {
  const store = await owner;
  void store.setString(key, id);
  store.remove("effect_clear");
  store.remove(key === "last_effect" ? "last_filter" : "last_effect");
}

async function rememberCleared(): Promise<void> {
  void (await learnerStore()).setBool("effect_clear", true);
}
