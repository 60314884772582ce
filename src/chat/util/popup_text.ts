import { UserInfoManager } from "@/im/manager/user_info_manager";
import { authorOf, messageExtButtonsValue, messageExtValue } from "@/im/utils/im_utils";
import type { Message } from "@/packages/zr_im/model/im_message";

/** Of the buttons that a message wants. */
export const captionsOf = (message: Message): string[] =>
  (messageExtButtonsValue(message) ?? []).filter((caption) => caption !== "");

export interface Sender {
  avatar?: string | undefined;
  name?: string | undefined;
  /** Or the service itself. */
  isUser: boolean;
}

/** Whom the service knows for the sender: a message of hers says what she likes. */
export async function senderOf(message: Message): Promise<Sender> {
  const userId = authorOf(message);
  const users = userId ? await UserInfoManager.instance.fetchUserInfoList([userId]) : [];
  if (!users) return { isUser: true };
  const [user] = users;
  if (user) return { avatar: user.avatar, name: user.nickName, isUser: true };
  const avatar = messageExtValue(message, "avatar") || undefined;
  return { avatar, name: messageExtValue(message, "nick_name"), isUser: false };
}
