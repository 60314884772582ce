import type { ReactNode, SyntheticEvent } from "react";
import { MessageType } from "@/channels/service/messages";
import { CustomActivityIndicator } from "@/common/component/custom_activity_indicator";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { QZToast } from "@/common/component/toast";
import { dark, grey, light, white, yellow } from "@/common/constant/colors";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { QZClipboard } from "@/common/util/clipboard_utils";
import { containsChinese } from "@/common/util/ui_utils";
import { FriendInfoCard, LikeEachOtherTitle, VideoChatInviteCard } from "@/im/component/chat_cards";
import type { ChatRow } from "@/im/model/chat_rows";
import type { FriendInfo } from "@/im/model/friend_info";
import { MessageStatus } from "@/im/model/message_status";
import { isChatMessage, isMatchSuccessOrAcceptFriend } from "@/im/util/chat_msg_utils";
import { formatDateTimeForMessage } from "@/im/util/date_format_utils";
import { formatMessageText, getChatTimeFromMessage, sendFailed } from "@/im/util/im_utils";
import type { Message } from "@/packages/zr_im/model/im_message";
import { type BoxStyle, boxStyle } from "@/toolkit/box_style";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { LongPress } from "@/toolkit/long_press";
import { platform } from "@/toolkit/platform";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface MessageCellProps extends ChatRow {
  /** Whose chat it is. */
  userId: string | undefined;
  /** The partner, once she is known. */
  userInfo: FriendInfo | undefined;
  resendMessage: (message: Message) => void;
  startVideoChat: (message: Message) => void;
  /** Without it the partner's pictures take no tap. */
  openUserDetail: (enterFrom?: string) => void;
}

const avatarSize = 40;
const gap = 8;
const corner = 12;
/** A longer text would stop the page for seconds. */
const mostLetters = 3000;

/** Whether an event comes from a message or an avatar, and not from the room between them. */
export const isInMessage = ({ target }: SyntheticEvent): boolean =>
  target instanceof Element && target.closest(".message") !== null;

/** One message of a chat: the learner's own on the right, the partner's on the left. */
export function MessageCell(props: MessageCellProps) {
  const { message, nearPreMessage, needShowTime, userId, userInfo } = props;
  // How the two became friends is shown as the partner's card, whoever began it.
  const isMatch = isMatchSuccessOrAcceptFriend(message);
  const sendBySelf = message.sender === userId && !isMatch;
  return (
    <Column padding={{ top: nearPreMessage ? 4 : 20 }} cross="stretch">
      {isMatch && (
        <LikeEachOtherTitle
          friendAvatar={userInfo?.avatar}
          myAvatar={UserAccountManager.instance.getUserAvatar()}
          text={formatMessageText(message, userId)}
        />
      )}
      {(isMatch || needShowTime) && <MessageTime time={message.createdAt ?? 0} />}
      {sendBySelf ? buildSelfMsg(props) : buildFriendMsg(props)}
    </Column>
  );
}

function buildSelfMsg(props: MessageCellProps): ReactNode {
  const { nearPreMessage, nearNextMessage } = props;
  const [above, below] = [nearPreMessage ? 0 : corner, nearNextMessage ? 0 : corner];
  return (
    <Row main="end">
      {buildSendStatus(props)}
      {buildContent(props, true, {
        maxWidth: "calc(100% - 48px)",
        radius: [corner, above, below, corner],
      })}
    </Row>
  );
}

function buildSendStatus({ message, resendMessage }: MessageCellProps): ReactNode {
  if (message.msgStatus === MessageStatus.beingSent) {
    return (
      <Box width={24}>
        <CustomActivityIndicator radius={8} lineWidth={2} lineColor={light} />
      </Box>
    );
  }
  if (!sendFailed(message)) return null;
  return (
    <Tap width={24} label="重新发送" onTap={() => resendMessage(message)}>
      <Image name="images/chat/ic_warning.png" width={20} />
    </Tap>
  );
}

function buildFriendMsg(props: MessageCellProps): ReactNode {
  const { nearPreMessage, nearNextMessage, userInfo, openUserDetail } = props;
  const [above, below] = [nearPreMessage ? 0 : corner, nearNextMessage ? 0 : corner];
  const avatar = <QZCircleAvatar radius={avatarSize / 2} avatarUrl={userInfo?.avatar} />;
  return (
    <Row cross="start" gap={gap} padding={{ left: nearPreMessage ? avatarSize + gap : 0 }}>
      {!nearPreMessage && (
        <div className="message">
          {userInfo ? (
            <Tap label="查看资料" onTap={() => openUserDetail()}>
              {avatar}
            </Tap>
          ) : (
            avatar
          )}
        </div>
      )}
      {buildContent(props, false, {
        maxWidth: `calc(100% - ${nearPreMessage ? 24 : 72}px)`,
        radius: [above, corner, corner, below],
      })}
    </Row>
  );
}

/** In a box of this shape. */
function buildContent(props: MessageCellProps, sendBySelf: boolean, shape: BoxStyle): ReactNode {
  const { message, userInfo, startVideoChat } = props;
  const clip = (content: ReactNode, style?: BoxStyle) => (
    <div className="message" style={boxStyle({ ...shape, ...style, clip: true })}>
      {content}
    </div>
  );
  if (isChatMessage(message)) {
    const ownAvatar = UserAccountManager.instance.getUserAvatar();
    return clip(
      <VideoChatInviteCard
        avatar={sendBySelf ? ownAvatar : userInfo?.avatar}
        sendBySelf={sendBySelf}
        chatTime={getChatTimeFromMessage(message)}
        startVideoChat={() => startVideoChat(message)}
      />,
    );
  }
  if (isMatchSuccessOrAcceptFriend(message)) return clip(buildFriendCard(props));

  const text = message.contentStr ?? "";
  // Android's Chinese letters stand lower in their line.
  const top = platform.isAndroid && containsChinese(text) ? 7 : 10;
  const style = {
    color: sendBySelf ? yellow : white,
    padding: { horizontal: 16, top, bottom: 10 },
  };
  return (
    <LongPress onLongPress={() => void copy(text)}>
      {clip(
        <Text size={17} color={dark}>
          {text.length > mostLetters ? `${text.slice(0, mostLetters)}…` : text}
        </Text>,
        style,
      )}
    </LongPress>
  );
}

function buildFriendCard({ message, userInfo, openUserDetail }: MessageCellProps): ReactNode {
  const card = <FriendInfoCard userInfo={userInfo} />;
  if (!userInfo) return card;
  const isMutualLike = message.msgType === MessageType.mutualLike;
  const enterFrom = isMutualLike ? "message_match" : "message_friend";
  return <Tap onTap={() => openUserDetail(enterFrom)}>{card}</Tap>;
}

async function copy(text: string): Promise<void> {
  await QZClipboard.copy(text);
  QZToast.showToast("已复制");
}

/** Worked out anew when the chat comes to the front: "今天" may be yesterday by then. */
class MessageTime extends State<{ time: number }> {
  protected override frontChanged(isFront: boolean): void {
    if (isFront) this.setState();
  }

  protected build(): ReactNode {
    return (
      <Box padding={{ bottom: 20 }}>
        <Text size={11} color={grey} align="center">
          {formatDateTimeForMessage(this.props.time)}
        </Text>
      </Box>
    );
  }
}
