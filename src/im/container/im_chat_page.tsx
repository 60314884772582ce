import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { SafeState } from "@/common/component/safe_state";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import { getSenderIdFromConversation } from "@/im/utils/im_utils";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import { Column } from "@/toolkit/layout";

interface IMChatPageProps {
  conversation: Conversation;
  enterFrom?: string | undefined;
}

/** A chat with a friend. Opened by `openChat`. */
export class IMChatPage extends SafeState<IMChatPageProps> {
  protected build(): ReactNode {
    const { conversation } = this.props;
    const partner = getSenderIdFromConversation(conversation, IMClient.userId);
    return (
      <Column height="100%" color={0xffffffff}>
        <CustomizedAppBar
          context={this.context}
          title={UserInfoManager.instance.userInfo(partner)?.nickName}
          badgeCount={ConversationListManager.instance.unreadCountBeside(
            conversation.conversationId,
          )}
        />
      </Column>
    );
  }
}
