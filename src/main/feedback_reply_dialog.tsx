/*
 * Asks whether the learner's feedback has been answered and, if so, offers to open the feedback
 * history. The check runs first and opens the dialog, whose owner is shared with the closing
 * function so that other code can take the dialog away again.
 */
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { watchLearner } from "@/common/util/learner";
import { openPage } from "@/common/util/push_page_route";
import { ShowOwner } from "@/common/util/show_owner";
import { feedbackErrorLog, FeedbackManager } from "@/mine/manager/feedback_manager";
import { pages } from "@/pages";
import { textOf } from "@/toolkit/text_of";

const look = "查看";
const owner = new ShowOwner();

/** Tells the learner of a new answer, unless a notification of it has opened the app. */
export async function checkFeedbackReply(): Promise<void> {
  try {
    const isLaunchedByIt = await DevicePlugin.instance.isLaunchedByFeedbackNotification();
    // Null is not taken for a no: it ends in the catch below, which logs it, and no dialog comes.
    if (isLaunchedByIt === null) throw new Error("the host does not say what opened the app");
    if (isLaunchedByIt) return;
    // Must be taken before the request, or a change of learner during it would go unnoticed.
    const isHere = watchLearner();
    const hasReply = await FeedbackManager.checkHasFeedbackReply();
    if (hasReply && isHere()) void showFeedbackReplayDialog();
  } catch (error) {
    feedbackErrorLog(`check feedback reply error: ${textOf(error)}`);
  }
}

export async function showFeedbackReplayDialog(): Promise<void> {
  const answer = await showCommonDialog<string>({
    context: homeKey.context,
    owner,
    child: (
      <CustomizedDialog subtext="您反馈的问题，已经被Mirelo君回复" left="取消" right={look} modal />
    ),
  });
  // The dialog answers with the label of the tapped button, so label and comparison share one
  // constant.
  if (answer === look) void openPage(pages.FeedbackHistoryPage({}));
}

/** The learner may have found the way to the answer alone. */
export function closeFeedbackReplayDialogIfNeeded(): void {
  owner.closeAll();
}
