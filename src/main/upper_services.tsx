import { CommonDialog } from "@/common/component/common_dialog";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { QZBottomSheet } from "@/common/component/qz_bottom_sheet";
import { QZToast } from "@/common/component/toast";
import { showCommonDialog, showPopup } from "@/common/util/ui_utils";
import {
  showActionSheet,
  showCustomizedDialog,
  showGeneralDialog,
  showHud,
  showToast,
} from "@/common/util/upper_services";
import { homeKey } from "@/main/home_key";

/** Gives the services below the dialogs and pages that they ask for. */
export function offerUpperServices(): void {
  showToast.fill((text, options) => QZToast.showToast(text, options));
  showHud.fill((text, options) => QZToast.showHud(text, options));
  showCustomizedDialog.fill(({ forceShow, ...options }) => {
    const child = <CustomizedDialog {...options} />;
    return showCommonDialog<string>({ context: homeKey.context, child, forceShow });
  });
  showGeneralDialog.fill(({ buttonsText = [], ...options }) => {
    const child = <CommonDialog {...options} buttonsText={buttonsText} />;
    return showCommonDialog<string>({ context: homeKey.context, child });
  });
  showActionSheet.fill(async (items) => {
    const builder = () => <QZBottomSheet items={items} />;
    await showPopup({ context: homeKey.context, builder });
  });
}
