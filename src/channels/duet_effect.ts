import type { NoArguments } from "@/channels/no_arguments";
import { MethodChannel } from "@/toolkit/channel";

interface Effect {
  id: string;
  /** iOS downloads an effect by it. */
  sourceId?: unknown;
  /** The effect's folder on the phone. On iOS a download may bring another. */
  path: string;
}

export interface Sticker extends Effect {
  iconUrl: string;
  /** Whether it has been downloaded. */
  isExists: boolean;
}

/** One that has been downloaded has its folder. */
export interface Filter extends Effect {
  iconUrl: string;
  name: string;
}

export interface BeautyItem extends Effect {
  isExists?: boolean;
  type: string;
}

export interface EffectCategory<T> {
  name: string;
  effectList: T[];
}

interface DuetEffectMethods {
  getEffectList(args: NoArguments): { data: EffectCategory<Sticker>[] };
  getFilterList(args: NoArguments): { data: EffectCategory<Filter>[] };
  getBeautyList(args: NoArguments): { data: BeautyItem[] };
  /** `ret` is 0 for an effect that lies on the phone now. */
  downloadEffect(args: { id: string; sourceId?: unknown }): { ret: number; path: string };
}

/** Stickers, filters and beauty settings for the camera's picture. */
export const duetEffectChannel = new MethodChannel<DuetEffectMethods>(
  "com.edu.qz.mirelo/duet_effect_method",
);
