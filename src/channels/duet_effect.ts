import type { NoArguments } from "@/channels/no_arguments";
import { MethodChannel } from "@/toolkit/channel";

export interface EffectItem {
  id: string;
  sourceId?: string;
  name: string;
  /** The address of a picture. */
  icon: string;
}

export interface BeautyItem extends EffectItem {
  type: string;
}

export interface DuetEffectMethods {
  getEffectList(args: NoArguments): { data: EffectItem[] };
  getFilterList(args: NoArguments): { data: EffectItem[] };
  getBeautyList(args: NoArguments): { data: BeautyItem[] };
  downloadEffect(args: { id: string; sourceId?: string }): {
    ret: boolean;
    /** It had been downloaded before. */
    isExists: boolean;
    path: string;
  };
}

/** Stickers, filters and beauty settings for the camera's picture. */
export const duetEffectChannel = new MethodChannel<DuetEffectMethods>(
  "com.edu.qz.mirelo/duet_effect_method",
);
