import { homeKey } from "@/common/util/home_key";
import { wordTab } from "@/word/manager/word_tab";

const wordTabIndex = 1;

/** Leaves all pages for a word book: the one that was studied last unless `tag` names another. */
export function gotoWordTab(enterFrom: string, tag?: string): void {
  if (tag) wordTab.current?.jumpToTag(tag, { enterFrom });
  else wordTab.current?.jumpToRecentWordTag({ enterFrom });
  homeKey.context?.navigator.popUntil((route) => route.isFirst);
  void homeKey.state?.changeSelectedIndex(wordTabIndex);
}
