/*
 * Shows a modal notice with a single button that nothing can be withdrawn today; the three failed
 * checks are only text here, and counting them is the caller's part.
 */
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { showCommonDialog } from "@/common/util/dialog_queue";
import type { ViewContext } from "@/toolkit/view_context";

/** For learners who failed too many checks today. */
export function showWithdrawBlockedDialog(context: ViewContext): Promise<unknown> {
  return showCommonDialog({
    context,
    child: (
      <CustomizedDialog
        text="今日已无法提现"
        subtext="验证错误次数已达三次"
        singleButtonText="好的"
        modal
      />
    ),
    barrierDismissible: false,
  });
}
