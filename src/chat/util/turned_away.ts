import { MessageType } from "@/channels/service/messages";
import { forgetAnswer } from "@/chat/util/awaited_answers";
import { timeSince } from "@/common/util/date_text";
import { OfLearner } from "@/common/util/learner";
import { FriendManager } from "@/im/manager/friend_manager";
import { authorOf } from "@/im/util/im_utils";
import type { Message } from "@/packages/zr_im/model/im_message";

const pause = 300_000;
const invitations = new Set<number | undefined>([
  MessageType.chatInvitation,
  MessageType.matchSuccess,
]);

/** When the learner has closed the popup of whom. */
const closings = new OfLearner(() => new Map<string, number>());

/** The learner has closed what somebody has sent: for a while he invites her in vain. */
export function turnAway(message: Message): void {
  const author = authorOf(message);
  if (!author || !invitations.has(message.msgType)) return;
  closings.value.set(author, Date.now());
  forgetAnswer(author);
}

/** Friends may always ask again. */
export function isTurnedAway(message: Message): boolean {
  const author = authorOf(message);
  const closing = closings.value.get(author ?? "") ?? -Infinity;
  return timeSince(closing) < pause && !FriendManager.instance.isFriend(author);
}
