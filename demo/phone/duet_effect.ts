import { duetEffectChannel } from "@/channels/duet_effect";
import { beautySettings, type Effect, filters, stickers } from "../service/effects";
import { fetchTo } from "./fetch_to";
import { fileExists } from "./file_store";
import { documents } from "./files";
import type { Phone } from "./phone";

const website = "https://www.mirelo.example/effect";

export function serveDuetEffect(phone: Phone): void {
  phone.serve(duetEffectChannel, {
    getEffectList: () => ({ data: stickers.map(itemOf) }),
    getFilterList: () => ({ data: filters.map(itemOf) }),
    getBeautyList: () => ({
      data: beautySettings.map((setting) => ({ ...itemOf(setting), type: setting.id })),
    }),
    downloadEffect: async ({ id }) => {
      const path = `${documents}/effects/${id}`;
      if (await fileExists(path)) return { ret: true, isExists: true, path };
      try {
        await fetchTo(phone, `${website}/${id}`, path);
        return { ret: true, isExists: false, path };
      } catch {
        return { ret: false, isExists: false, path: "" };
      }
    },
  });
}

function itemOf({ id, name }: Effect) {
  return { id, name, icon: `${website}/${id}/icon.svg` };
}
