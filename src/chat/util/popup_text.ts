import { MessageType } from "@/channels/service/messages";
import { defaultNickname } from "@/common/model/user";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import {
  authorOf,
  isFromService,
  messageExtButtonsValue,
  messageExtDialogTitleValue,
  messageExtValue,
} from "@/im/util/im_utils";
import type { Message } from "@/packages/zr_im/model/im_message";
import { within } from "@/toolkit/timer";

const patience = 3000;
const yesOrNo = ["拒绝", "同意"];
const withOrWithoutSubtitle = ["关字幕聊", "开字幕聊", "拒绝"];

/** What learners ask each other, with the answers in the order of what they do. */
const questions: Partial<Record<MessageType, readonly [string, readonly string[]]>> = {
  [MessageType.chatInvitation]: ["邀请你聊英文", ["立刻闪聊"]],
  [MessageType.friendRequest]: ["想加你为好友", yesOrNo],
  [MessageType.mutualLike]: ["也喜欢你，打个招呼吧", ["发消息", "闪聊"]],
  [MessageType.friendAccepted]: ["同意了你的好友申请", ["知道了"]],
  [MessageType.challengeOnTopic]: ["想和你换个主题聊", yesOrNo],
  [MessageType.exchangeRoles]: ["想和你互换角色", yesOrNo],
  [MessageType.retry]: ["想和你重来一次", yesOrNo],
  [MessageType.retryWithoutSubtitle]: ["想关掉字幕重来一次", withOrWithoutSubtitle],
  [MessageType.exchangeRolesWithoutSubtitle]: ["想关掉字幕，和你互换角色", withOrWithoutSubtitle],
};

/** Of the buttons that a message wants. */
export const captionsOf = (message: Message): string[] =>
  (messageExtButtonsValue(message) ?? []).filter((caption) => caption !== "");

interface Words {
  info: string | undefined;
  buttonsText: readonly string[];
}

/** What a popup says. In a learner's own words a no could be a yes. */
export function wordsOf(message: Message): Words {
  const question = isFromService(message) ? undefined : questions[message.msgType as MessageType];
  const [info, buttonsText] = question ?? [
    messageExtDialogTitleValue(message),
    captionsOf(message),
  ];
  return { info, buttonsText };
}

export interface Sender {
  avatar?: string | undefined;
  name?: string | undefined;
}

/** Whom the service knows for the sender: a message of hers says what she likes. */
export async function senderOf(message: Message): Promise<Sender> {
  if (isFromService(message)) {
    const avatar = messageExtValue(message, "avatar") || undefined;
    return { avatar, name: messageExtValue(message, "nick_name") };
  }
  const users = UserInfoManager.instance;
  const userId = authorOf(message);
  // Who invites does not wait for ever.
  const fetch = () => within(patience, users.fetchUserInfo(userId)).catch(() => undefined);
  const user = users.userInfo(userId, { asyncEnabled: false }) ?? (await fetch());
  return { avatar: user?.avatar, name: user?.nickName || defaultNickname };
}
