/*
 * Opens a bottom sheet for one user, with a choice between blocking or unblocking and reporting.
 * The sheet and the confirmation both use the home context. Reporting opens a page through the
 * login check, while blocking asks for confirmation, calls the friend manager and shows the result
 * as a toast.
 */
import type { ReactNode } from "react";
import { CommonDialog } from "@/common/component/common_dialog";
import { QZBottomSheet } from "@/common/component/qz_bottom_sheet";
import { QZToast } from "@/common/component/toast";
import { showCommonDialog, showPopup } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { openPageAfterLogin } from "@/common/util/push_page_route";
import type { ShowOwner } from "@/common/util/show_owner";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMEventUtils } from "@/im/util/im_event_utils";
import { pages } from "@/pages";
import { State } from "@/toolkit/state";

interface ChatMoreOptions {
  userId: string;
  /** Of the call, if there is one. */
  roomId?: string | undefined;
  /** "video_chat", "detail_page" or "message_person". */
  enterFrom: string;
  /** Whether there is nobody to block or report. */
  isSelf?: boolean;
  afterBlockFriend?: (() => void) | undefined;
}

/**
 * Both the label of the button and the answer compared after the dialog, so the two cannot drift
 * apart.
 */
const confirm = "确定";

/** Offers to block, unblock or report somebody. Settled once the sheet has closed. */
export async function showChatMoreDialog(
  options: ChatMoreOptions & { owner?: ShowOwner },
): Promise<void> {
  // The owner concerns the popup alone and is kept out of the props of the sheet.
  const { owner, ...more } = options;
  const builder = () => <ChatMoreDialog {...more} />;
  await showPopup({ context: homeKey.context, builder, owner });
}

class ChatMoreDialog extends State<ChatMoreOptions> {
  protected build(): ReactNode {
    const options = this.props;
    const isBlocked = FriendManager.instance.isInBlackList(options.userId);
    return (
      <QZBottomSheet
        items={[
          { text: isBlocked ? "解除屏蔽" : "屏蔽此人", onTap: () => void blockFriend(options) },
          { text: "举报", onTap: () => report(options) },
        ]}
      />
    );
  }
}

function report({ userId: uid, roomId, enterFrom, isSelf }: ChatMoreOptions): void {
  // Reporting oneself ends here, before a page opens or an event is sent.
  if (isSelf) return QZToast.showToast("不能举报自己");
  void openPageAfterLogin(pages.ReportPage({ uid, roomId, enterFrom }), "report");
  IMEventUtils.onMoreActionEvent({ enterFrom, type: "tip_off", action: "click" });
}

async function blockFriend(options: ChatMoreOptions): Promise<void> {
  const { userId, enterFrom, isSelf, afterBlockFriend } = options;
  if (isSelf) return QZToast.showToast("不能屏蔽自己");
  const friends = FriendManager.instance;
  // Read once and kept while the dialog is open, so the question asked and the action taken agree
  // even if the blacklist changes meanwhile.
  const isBlocked = friends.isInBlackList(userId);
  const event = { enterFrom, type: "black" } as const;
  IMEventUtils.onMoreActionEvent({ ...event, action: "click" });
  const question = isBlocked
    ? { title: "解除屏蔽", description: "确定解除屏蔽此人" }
    : {
        title: "屏蔽此人",
        description: "屏蔽此人后，好友信息及历史聊天记录将被自动删除",
      };
  const child = <CommonDialog {...question} buttonsText={[confirm, "取消"]} />;
  const answer = await showCommonDialog<string>({
    context: homeKey.context,
    child,
    forceShow: true,
  });
  // Cancelling and closing without an answer both end here, with nothing changed.
  if (answer !== confirm) return;
  if (isBlocked) {
    const isDone = await friends.unblockFriend(userId);
    return QZToast.showToast(isDone ? "已解除屏蔽" : "解除屏蔽失败");
  }
  // Marks the confirmed intention, not the result: it is sent before the request and also when
  // blocking then fails.
  IMEventUtils.onMoreActionEvent({ ...event, action: "delete" });
  const isDone = await friends.blockFriend(userId);
  // Runs after a successful block, never after unblocking, so the caller can leave the chat or
  // refresh without checking again.
  if (isDone) afterBlockFriend?.();
  QZToast.showToast(isDone ? "屏蔽成功" : "屏蔽失败");
}
