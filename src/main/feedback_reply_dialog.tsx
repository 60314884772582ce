import { CustomizedDialog } from "@/common/component/customized_dialog";
import { showCommonDialog } from "@/common/util/ui_utils";
import { openFeedbackHistoryPage } from "@/common/util/upper_services";
import { homeKey } from "@/main/home_key";

const look = "查看";

/** Tells the learner that somebody has answered. */
export async function showFeedbackReplayDialog(): Promise<void> {
  const answer = await showCommonDialog<string>({
    context: homeKey.context,
    child: (
      <CustomizedDialog subtext="您反馈的问题，已经被Mirelo君回复" left="取消" right={look} modal />
    ),
  });
  if (answer === look) openFeedbackHistoryPage();
}
