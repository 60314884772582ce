/*
 * Answers the app's questions about stickers, filters and beauty settings, and downloads an effect
 * when asked. Each effect has one folder derived from its id, and whether it is there is looked up
 * in the store on each request, not remembered. So the included effects must be written before the
 * sticker list is put together.
 */
import { duetEffectChannel } from "@/channels/duet_effect";
import { beautySettings, filters, stickers } from "../service/effects";
import { fetchTo } from "./fetch_to";
import { fileExists, writeFile } from "./file_store";
import { documents } from "./files";
import type { Phone } from "./host";
import { effectFile } from "./live_camera";

const website = "https://www.mirelo.example/effect";

/** The default stickers and the mask for strangers, which a call needs at once. */
const included = stickers[0]?.effects.slice(0, 3) ?? [];

export function serveDuetEffect(phone: Phone): void {
  phone.serve(duetEffectChannel, {
    getEffectList: async () => {
      for (const { id, file } of included) {
        await writeFile(effectFile(effectFolder(id)), new TextEncoder().encode(file));
      }
      const data = stickers.map(async ({ name, effects }) => ({
        name,
        effectList: await Promise.all(effects.map(({ id }) => stickerOf(id))),
      }));
      return { data: await Promise.all(data) };
    },
    getFilterList: () => ({
      data: filters.map(({ name, effects }) => ({
        name,
        effectList: effects.map((filter) => ({ ...itemOf(filter.id), name: filter.name })),
      })),
    }),
    getBeautyList: async () => ({
      data: await Promise.all(
        beautySettings.map(async ({ id }) => ({ ...(await stickerOf(id)), type: id })),
      ),
    }),
    // The app gets the folder, while the bytes go to the file that `effectFile` names for it. A
    // failed download or move is answered with `ret: 1` and an empty path, not thrown.
    downloadEffect: async ({ id }) => {
      const path = effectFolder(id);
      try {
        await fetchTo(phone, `${website}/${id}`, effectFile(path));
        return { ret: 0, path };
      } catch {
        return { ret: 1, path: "" };
      }
    },
  });
}

const effectFolder = (id: string) => `${documents}/effects/${id}`;

const itemOf = (id: string) => ({
  id,
  path: effectFolder(id),
  iconUrl: `${website}/${id}/icon.svg`,
});

const stickerOf = async (id: string) => ({
  ...itemOf(id),
  isExists: await fileExists(effectFolder(id)),
});
