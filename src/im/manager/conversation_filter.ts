import { FriendManager } from "@/im/manager/friend_manager";
import { isVisibleMessage } from "@/im/util/chat_msg_utils";
import {
  conversationFunctionType,
  FunctionType,
  getSenderIdFromConversation,
} from "@/im/util/im_utils";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";

/** Whether a conversation belongs in the list: of the chats only those with friends. */
export function canDisplay(
  conversation: Conversation,
  { checkVisibleMessage = false }: { checkVisibleMessage?: boolean } = {},
): boolean {
  const kind = conversationFunctionType(conversation, IMClient.userId);
  if (kind !== FunctionType.chat) return kind !== FunctionType.silentNotice;
  const { lastMessage } = conversation;
  if (checkVisibleMessage && !(lastMessage && isVisibleMessage(lastMessage))) return false;
  return FriendManager.instance.isFriend(
    getSenderIdFromConversation(conversation, IMClient.userId),
  );
}
