/*
 * Fills in the shared request list for call invitations: its labels, the button of a row and what
 * a tap on it does. The look of the button follows the type of the message handed in with the
 * user's id, while the tap searches the page's messages anew, so the two choices are made apart
 * from each other.
 */
import type { ReactNode } from "react";
import { MessageType } from "@/channels/service/messages";
import { CustomizedButton } from "@/common/component/customized_button";
import { dark } from "@/common/constant/colors";
import { RequestListPage } from "@/im/component/request_list_page";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { imServices } from "@/im/util/im_services";
import { invitationOf, requesterOf } from "@/im/util/im_utils";
import { targetUserOf } from "@/im/util/target_user";
import type { Message } from "@/packages/zr_im/model/im_message";

/** Who has invited the user to a call. */
export class IMInviteHistoryPage extends RequestListPage {
  protected readonly title = "闪聊邀请";
  protected readonly headers = ["新邀请", "以前的邀请"] as const;
  protected readonly text = "邀请你闪聊";
  protected readonly enterFrom = "message_video_chat";

  protected buildButton(userId: string, { msgType }: Message): ReactNode {
    const shared = { width: 96, height: 32, titleStyle: { weight: 400 } };
    const onTap = () => this.startVideoChat(userId);
    // Only an ended chat gets the white button to call again; other types get the yellow one.
    return msgType === MessageType.chatEnded ? (
      <CustomizedButton.mainWhiteStyle
        {...shared}
        title="再次闪聊"
        borderColor={dark}
        borderWidth={0.5}
        onTap={onTap}
      />
    ) : (
      <CustomizedButton.mainYellowStyle {...shared} title="立刻闪聊" onTap={onTap} />
    );
  }

  /** Takes the invitation up, or calls where there is none. */
  protected override startVideoChat(userId: string): void {
    const { enterFrom } = this;
    const targetUser = targetUserOf(userId, UserInfoManager.instance.userInfo(userId));
    // The type is checked too, so that a chatEnded message from the same user is not taken for an
    // invitation. With several from one user, the first in the list counts.
    const invitation = this.messages.find(
      (message) =>
        message.msgType === MessageType.chatInvitation && requesterOf(message) === userId,
    );
    const call = { enterFrom, targetUser };
    // Neither call is awaited, so the tap returns at once.
    if (invitation) void imServices.acceptVideoChatInvite({ ...call, ...invitationOf(invitation) });
    else void imServices.startVideoChatByCalling(call);
  }
}
