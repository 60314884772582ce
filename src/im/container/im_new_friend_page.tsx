/*
 * Fills in the shared request list for friend requests. A row shows either a grey label or a
 * button, depending on what FriendManager says of the user, and the button accepts the request.
 */
import type { ReactNode } from "react";
import { CustomizedButton } from "@/common/component/customized_button";
import { QZToast } from "@/common/component/toast";
import { grey } from "@/common/constant/colors";
import { RequestListPage } from "@/im/component/request_list_page";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMEventUtils } from "@/im/util/im_event_utils";
import { Box } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";

/** Who wants to be the user's friend. */
export class IMNewFriendPage extends RequestListPage {
  protected readonly title = "新的朋友";
  protected readonly headers = ["新请求", "以前的请求"] as const;
  protected readonly text = "想加你为好友";
  protected readonly enterFrom = "message_new_friend";
  /**
   * Ids whose acceptance is still under way.
   */
  private readonly accepting = new Set<string>();

  protected buildButton(userId: string): ReactNode {
    // Asked anew at each build, so a row follows the friend list and not the message behind it.
    if (FriendManager.instance.isFriend(userId)) {
      return (
        <Box padding={{ right: 8 }}>
          <Text size={16} color={grey}>
            已添加
          </Text>
        </Box>
      );
    }
    return (
      <CustomizedButton.mainYellowStyle
        title="添加"
        titleStyle={{ weight: 400 }}
        width={74}
        height={32}
        onTap={() => void this.accept(userId)}
      />
    );
  }

  private async accept(userId: string): Promise<void> {
    // A second tap on the same user sends nothing while the first is pending; other users can be
    // accepted meanwhile.
    if (this.accepting.has(userId)) return;
    this.accepting.add(userId);
    const request = FriendManager.instance.acceptFriendRequest(userId);
    const failure = await QZToast.whileLoading(request, () => this.isFront);
    // Freed on failure as well, so that the user can try again.
    this.accepting.delete(userId);
    // A text here is the reason for the failure; without one the new friend is reported.
    if (failure) QZToast.showToast(failure);
    else IMEventUtils.onNewFriendEvent({ source: this.enterFrom, isAcceptor: true, userId });
  }
}
