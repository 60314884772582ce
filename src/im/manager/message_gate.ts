import { FriendManager } from "@/im/manager/friend_manager";
import { sendersOf } from "@/im/model/message_type";
import { callFacts } from "@/im/util/im_services";
import { authorOf, isFromService } from "@/im/util/im_utils";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Message } from "@/packages/zr_im/model/im_message";

/**
 * Strangers write here, and each message names its own type: answers whether its sender may send
 * that. Whether it still fits when it is shown is asked there.
 */
export function mayComeIn(message: Message): boolean {
  const { sender, msgType } = message;
  if (sender !== undefined && sender === IMClient.userId) return true;
  const author = authorOf(message);
  const isPartner = author !== undefined && author === callFacts.partner();
  switch (sendersOf(msgType)) {
    case "service":
      return isFromService(message);
    case "partner":
      return isPartner;
    case "either":
      return isPartner || isFromService(message);
    default:
      return !FriendManager.instance.isInBlackList(author);
  }
}
