import type { ReactNode } from "react";
import { BadgeView } from "@/common/component/badge_view";
import { CustomizedButton } from "@/common/component/customized_button";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { light, pale, white, yellow } from "@/common/constant/colors";
import { defaultAvatarUrl } from "@/common/model/user";
import { RestingState } from "@/im/component/resting_state";
import { StatusLine } from "@/im/component/status_line";
import { ConversationListManager } from "@/im/manager/conversation_list_manager";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import type { FriendInfo } from "@/im/model/friend_info";
import { formatDateTimeForConversation } from "@/im/util/date_format_utils";
import { imServices } from "@/im/util/im_services";
import {
  conversationFunctionType,
  formatMessageText,
  FunctionType,
  getSenderIdFromConversation,
  requesterOf,
  sendFailed,
} from "@/im/util/im_utils";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Derived, type Live } from "@/toolkit/live";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface ConversationCellProps {
  conversation: Conversation;
  /** Tells that the time and what is known of users may be outdated. */
  refresh: Live<void>;
  onTap: () => void;
  /** Shows a button in place of the time. */
  onInvite?: (() => void) | undefined;
}

export const conversationHeight = 72;

const requestTexts: Partial<Record<FunctionType, string>> = {
  [FunctionType.friendRequest]: "想加你为好友",
  [FunctionType.videoChatRequest]: "邀请你闪聊",
};

/** A row of the messages: a chat with a friend, or what the service itself sends. */
export class ConversationCell extends RestingState<ConversationCellProps> {
  private readonly unreadCount = new Derived(() =>
    ConversationListManager.instance.getConversationUnreadCount(
      this.props.conversation.conversationId,
    ),
  );

  private get kind(): FunctionType {
    return conversationFunctionType(this.props.conversation, IMClient.userId);
  }

  private get partnerId(): string | undefined {
    return getSenderIdFromConversation(this.props.conversation, IMClient.userId);
  }

  /** Of whom the preview speaks: in requests that is who sent the last one. */
  private get personId(): string | undefined {
    if (this.kind === FunctionType.systemNotice) return undefined;
    if (!requestTexts[this.kind]) return this.partnerId;
    return requesterOf(this.props.conversation.lastMessage);
  }

  protected override initState(): void {
    super.initState();
    this.own(this.props.refresh.listen(() => this.setState()));
  }

  protected buildContent(): ReactNode {
    const { conversation, onTap, onInvite } = this.props;
    const partner = UserInfoManager.instance.userInfo(this.partnerId);
    return (
      <Tap color={white} highlight={0x0f000000} onTap={onTap}>
        <Row height={conversationHeight} padding={{ horizontal: 16, vertical: 8 }} gap={12}>
          <Stack>
            {this.buildAvatar(partner)}
            <Badge count={this.unreadCount.value} />
          </Stack>
          <Column flex={1} cross="stretch" gap={2}>
            <Row gap={16}>
              <Box flex={1}>
                <Text size={17} weight={500} color={0xff171e31} maxLines={1}>
                  {partner?.nickName}
                </Text>
              </Box>
              {!onInvite && (
                <Text size={12} color={light}>
                  {formatDateTimeForConversation(conversation.updatedTime ?? 0)}
                </Text>
              )}
            </Row>
            {this.buildPreview()}
          </Column>
          {onInvite && (
            <CustomizedButton.mainYellowStyle
              title="邀请"
              titleStyle={{ weight: 400 }}
              width={72}
              height={32}
              onTap={onInvite}
            />
          )}
        </Row>
      </Tap>
    );
  }

  private buildAvatar(partner: FriendInfo | undefined): ReactNode {
    const { kind } = this;
    if (kind === FunctionType.friendRequest) return <Avatar url="images/chat/ic_friend.png" />;
    if (kind === FunctionType.systemNotice) return <Avatar url="images/chat/ic_notice.png" />;
    if (kind === FunctionType.videoChatRequest) {
      const person = UserInfoManager.instance.userInfo(this.personId);
      return (
        <Box radius={28} border={{ width: 3, color: yellow }}>
          <QZCircleAvatar
            radius={23}
            borderWidth={2}
            backgroundColor={pale}
            avatarUrl={person?.avatar ?? defaultAvatarUrl}
          />
        </Box>
      );
    }
    const avatar = <Avatar url={partner?.avatar ?? defaultAvatarUrl} />;
    if (kind !== FunctionType.chat) return avatar;
    // Before the profile has come, the tap opens nothing, and the row does not take it.
    const open = () => {
      if (partner) void imServices.openFriendDetail({ friendInfo: partner, enterFrom: "message" });
    };
    return (
      <Tap label={`${partner?.nickName ?? ""}的资料`} onTap={open}>
        {avatar}
      </Tap>
    );
  }

  private buildPreview(): ReactNode {
    const { lastMessage } = this.props.conversation;
    const users = UserInfoManager.instance;
    const request = requestTexts[this.kind];
    const name = request && users.userInfo(this.personId)?.nickName;
    return (
      <Row gap={4} padding={{ right: 64 }}>
        {sendFailed(lastMessage) && (
          <Image name="images/chat/ic_warning.png" width={20} height={20} />
        )}
        <Box flex={1}>
          <StatusLine status={users.userStatus(this.personId)}>
            {name && `${name} `}
            {request ?? formatMessageText(lastMessage, IMClient.userId)}
          </StatusLine>
        </Box>
      </Row>
    );
  }
}

function Avatar({ url }: { url: string }) {
  return <QZCircleAvatar radius={28} backgroundColor={pale} avatarUrl={url} />;
}

/** At the corner of the avatar; a number stands out a little. */
function Badge({ count }: { count: number }) {
  const place = count > 0 ? { top: -3, right: count > 99 ? -8 : -2 } : { top: 0, right: 0 };
  return (
    <Box {...place}>
      <BadgeView badgeCount={count} />
    </Box>
  );
}
