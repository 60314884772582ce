/*
 * Opens the IM tab page in its invite form inside a tall modal sheet, and finishes when the
 * sheet's promise does.
 */
import { showCommonModalBottomSheet, tallSheetRatio } from "@/common/component/common_bottom_sheet";
import { homeKey } from "@/common/util/home_key";
import type { ShowOwner } from "@/common/util/show_owner";
import { pages } from "@/pages";

/** Shows the friends, to invite them to a call. */
export async function showFriendPicker({ owner }: { owner?: ShowOwner } = {}): Promise<void> {
  const { name, view } = pages.IMTabPage({ inTab: false, forInvite: true });
  await showCommonModalBottomSheet({
    context: homeKey.context,
    owner,
    name,
    heightRatio: tallSheetRatio,
    fill: true,
    borderRadius: 16,
    // The view is created once, before the sheet opens, and each build returns that same one.
    builder: () => view,
  });
}
