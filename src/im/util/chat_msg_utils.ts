import { MessageType } from "@/channels/service/messages";
import { learnerStore, protectStored, type Store } from "@/common/util/learner";
import { messageExtValue } from "@/im/util/im_utils";
import { Message } from "@/packages/zr_im/model/im_message";

const { text, chatInvitation, chatEnded, mutualLike, friendAccepted } = MessageType;
const visibleMessageTypes = [text, mutualLike, friendAccepted, chatInvitation, chatEnded];

/** Both sides report the end of a chat; reports closer than this are of the same chat. */
const sameChatSpan = 3000;

const draftPrefix = "draft-";
protectStored(draftPrefix);

export function isVisibleMessage(message: Message): boolean {
  return visibleMessageTypes.includes(message.msgType ?? 0);
}

export function isChatMessage(message: Message): boolean {
  return message.msgType === chatInvitation || message.msgType === chatEnded;
}

export function isMatchSuccessOrAcceptFriend(message: Message): boolean {
  return message.msgType === mutualLike || message.msgType === friendAccepted;
}

/**
 * Folds the messages of one video chat into one, in place. The newest message comes first. One that
 * takes something over from another is a new object: others hold the old one.
 */
export function tryMergeChatMessage(
  messages: Message[],
  { fromIndex = 0, toIndex = messages.length }: { fromIndex?: number; toIndex?: number } = {},
): void {
  const start = Math.max(fromIndex, 0);
  const range = messages.slice(start, toIndex);
  const merged = mergeChats(range);
  for (const type of [mutualLike, friendAccepted]) {
    for (const message of allButOldest(range, type)) merged.add(message);
  }
  for (const [index, message] of range.entries()) messages[start + index] = message;
  for (let index = messages.length - 1; index >= 0; index--) {
    const message = messages[index];
    if (!message?.sender || merged.has(message)) messages.splice(index, 1);
  }
}

/** Answers the messages that others have taken over. */
function mergeChats(range: Message[]): Set<Message> {
  const merged = new Set<Message>();
  let endedAt = -1;
  for (const [index, message] of range.entries()) {
    const ended = range[endedAt];
    if (message.msgType === chatInvitation) {
      if (ended && message.msgId && messageExtValue(ended, "msg_id") === message.msgId) {
        range[endedAt] = new Message({ ...ended, sender: message.sender });
        merged.add(message);
      }
      endedAt = -1;
    } else if (message.msgType === chatEnded) {
      if (ended && isSameChat(ended, message)) {
        const msg_id = messageExtValue(message, "msg_id");
        if (msg_id) range[endedAt] = new Message({ ...ended, ext: { ...ended.ext, msg_id } });
        merged.add(message);
      } else {
        endedAt = index;
      }
    }
  }
  return merged;
}

function isSameChat(one: Message, other: Message): boolean {
  if (one.sender === other.sender) return false;
  return Math.abs((one.createdAt ?? NaN) - (other.createdAt ?? NaN)) < sameChatSpan;
}

function allButOldest(range: readonly Message[], type: number): Message[] {
  return range.filter((message) => message.msgType === type).slice(0, -1);
}

/** What has been typed in a chat and not sent, in the store of the learner who has opened it. */
export async function getConversationDraft(
  conversationId: string,
  store: Promise<Store> = learnerStore(),
): Promise<string> {
  return (await store).getString(draftKey(conversationId)) ?? "";
}

export async function saveConversationDraft(
  conversationId: string,
  draft: string,
  store: Promise<Store> = learnerStore(),
): Promise<void> {
  const preferences = await store;
  if (draft) void preferences.setString(draftKey(conversationId), draft);
  else preferences.remove(draftKey(conversationId));
}

const draftKey = (conversationId: string) => draftPrefix + conversationId;
