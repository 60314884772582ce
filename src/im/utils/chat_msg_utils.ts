/*
 * Sorts messages by their type for display, folds those that belong to one event, and stores
 * drafts by conversation. Folding works on a list with the newest message first and changes both
 * the list and some of its messages, so whoever shares them sees the result.
 */
import { messageExtValue } from "@/im/utils/im_utils";
import type { Message } from "@/packages/zr_im/model/im_message";
import { Preferences } from "@/toolkit/preferences";

const invitation = 20001;
const chatEnded = 20018;
const mutualLike = 20014;
const friendAccepted = 30004;
const visibleMessageTypes = [10001, mutualLike, friendAccepted, invitation, chatEnded];

/** Both sides report the end of a chat; reports closer than this are of the same chat. */
const sameChatSpan = 3000;

export function isVisibleMessage(message: Message): boolean {
  // A message without a type counts as 0, which is not in the list, and stays hidden.
  return visibleMessageTypes.includes(message.msgType ?? 0);
}

export function isChatMessage(message: Message): boolean {
  return message.msgType === invitation || message.msgType === chatEnded;
}

export function isMatchSuccessOrAcceptFriend(message: Message): boolean {
  return message.msgType === mutualLike || message.msgType === friendAccepted;
}

/** Folds the messages of one video chat into one, in place. The newest message comes first. */
export function tryMergeChatMessage(
  messages: Message[],
  { fromIndex = 0, toIndex = messages.length }: { fromIndex?: number; toIndex?: number } = {},
): void {
  // The range limits only what is folded; `toIndex` itself is excluded. Messages without a sender
  // are dropped from the whole list below.
  const range = messages.slice(Math.max(fromIndex, 0), toIndex);
  const merged = new Set([
    ...mergeChats(range),
    ...allButOldest(range, mutualLike),
    ...allButOldest(range, friendAccepted),
  ]);
  const kept = messages.filter((message) => message.sender !== undefined && !merged.has(message));
  messages.length = 0;
  // The caller's array is refilled, not replaced. Pushing one by one avoids the engine's limit on
  // arguments for long lists.
  for (const message of kept) messages.push(message);
}

/**
 * Walks from new to old, with `ended` as the newest report of the chat at hand. Say A reports the
 * end at 5000, B at 4000, and before them stands the invitation "m1". B's report is folded into
 * A's and hands over its `msg_id` "m1", by which the invitation is then recognised and folded,
 * too.
 */
function mergeChats(range: readonly Message[]): Message[] {
  const merged: Message[] = [];
  let ended: Message | undefined;
  for (const message of range) {
    if (message.msgType === invitation) {
      if (ended && message.msgId && messageExtValue(ended, "msg_id") === message.msgId) {
        // The remaining report takes over the inviter as its sender.
        ended.sender = message.sender;
        merged.push(message);
      }
      // An invitation closes the chat even if it does not match, so older reports never join a
      // newer chat.
      ended = undefined;
    } else if (message.msgType === chatEnded) {
      if (ended && isSameChat(ended, message)) {
        copyInvitationId(message, ended);
        merged.push(message);
      } else {
        ended = message;
      }
    }
  }
  return merged;
}

function isSameChat(one: Message, other: Message): boolean {
  if (one.sender === other.sender) return false;
  // A missing time becomes NaN, which makes the comparison false. Exactly 3000 apart is already
  // too far.
  return Math.abs((one.createdAt ?? NaN) - (other.createdAt ?? NaN)) < sameChatSpan;
}

function copyInvitationId(from: Message, to: Message): void {
  const id = messageExtValue(from, "msg_id");
  // A new object, so that others who hold the old `ext` do not see it change.
  if (id) to.ext = { ...to.ext, msg_id: id };
}

function allButOldest(range: readonly Message[], type: number): Message[] {
  // The oldest stands last in the list; with one message or none nothing is folded.
  return range.filter((message) => message.msgType === type).slice(0, -1);
}

export async function getConversationDraft(conversationId: string): Promise<string> {
  const preferences = await Preferences.instance();
  return preferences.getString(draftKey(conversationId)) ?? "";
}

export async function saveConversationDraft(
  conversationId: string,
  text: string | undefined,
): Promise<void> {
  const preferences = await Preferences.instance();
  void preferences.setString(draftKey(conversationId), text ?? "");
}

const draftKey = (conversationId: string) => `draft-${conversationId}`;
