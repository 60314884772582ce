import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";
import { ViewKey } from "@/toolkit/state";
import type { WordHeroEntrancePage } from "@/word/container/word_hero_entrance_page";

const wordHeroKey = new ViewKey<WordHeroEntrancePage>();

/** Whether the lobby is there, maybe under other pages. */
export function isWordHeroPageOpen(): boolean {
  const { route, navigator } = wordHeroKey.context ?? {};
  return route !== undefined && navigator?.routes.includes(route) === true;
}

/** Opens the lobby of the live quiz, of which there is only one. */
export function openWordHeroPage({ enterFrom }: { enterFrom: string }): void {
  const { state } = wordHeroKey;
  if (state) return state.updateData({ enterFrom });
  const page = pages.WordHeroEntrancePage({ viewKey: wordHeroKey, enterFrom });
  void openPage(page, { fromBottom: true });
}
