/*
 * Turns the messenger's messages and conversations into values that screens and managers use:
 * fields of `ext`, authors, partners, kinds of conversation and one-line texts. Nearly every `ext`
 * field is read through `messageExtValue`, on which the small readers and the author checks build.
 * The sets of service accounts are put together once at load and not changed here afterwards. The
 * user's own id is no shared state: callers pass it as `selfId`, and what counts as own or as
 * partner depends on it.
 */
import { type ExtField, MessageType, serviceAccounts } from "@/channels/service/messages";
import { Gender } from "@/common/model/user";
import { lengthText } from "@/common/util/date_text";
import { MessageStatus } from "@/im/model/message_status";
import { sendersOf } from "@/im/model/message_type";
import { parseRecords } from "@/im/util/parse_records";
import { Conversation } from "@/packages/zr_im/model/im_conversation";
import type { Message } from "@/packages/zr_im/model/im_message";
import { asText } from "@/toolkit/json";

export enum FunctionType {
  chat,
  systemNotice,
  friendRequest,
  videoChatRequest,
  silentNotice,
}

type MaybeMessage = Message | undefined;

const singleChat = 1;
const acceptedCheckCode = "3003";
const longestChat = 86_400_000;
const longestLine = 200;

/**
 * This table serves two ends: `conversationFunctionType` looks up the kind by the partner's id,
 * and `allAccounts` takes its keys. An account added here is therefore treated as a service in
 * both places.
 */
const kindsOfAccounts = new Map([
  [serviceAccounts.notices, FunctionType.systemNotice],
  [serviceAccounts.requests, FunctionType.friendRequest],
  [serviceAccounts.invitations, FunctionType.videoChatRequest],
  [serviceAccounts.silent, FunctionType.silentNotice],
]);

/**
 * More accounts, parted by commas or white space. "12, 34,,x" adds 12 and 34; the rest fails
 * `isId`. Such an account counts as the service for authorship, but unless it is in the table
 * above, its conversation is still of the kind `chat`.
 */
const otherAccounts: string = import.meta.env.VITE_IM_SERVICE_ACCOUNTS ?? "";
/**
 * `isId` is called while the module loads. That works because a function declaration is hoisted;
 * as a `const` further down it would not exist yet.
 */
const allAccounts = new Set([
  ...kindsOfAccounts.keys(),
  ...otherAccounts.split(/[\s,]+/).filter(isId),
]);

/** The host puts "a:" before the names of some fields. */
export function messageExtValue(message: MaybeMessage, key: ExtField): string | undefined {
  const ext = message?.ext;
  // A missing message, a missing `ext` and an empty key all end here, so readers need no checks of
  // their own.
  if (!ext || !key) return undefined;
  // The plain name wins; the prefixed one is read only if the plain one yields null or undefined.
  return asText(ext[key]) ?? asText(ext[`a:${key}`]);
}

const textReader = (key: ExtField) => (message: MaybeMessage) => messageExtValue(message, key);
/**
 * The text must match exactly, and a missing field counts as false.
 */
const flagReader = (key: ExtField, on: string) => (message: MaybeMessage) =>
  messageExtValue(message, key) === on;
const intReader = (key: ExtField) => (message: MaybeMessage) =>
  parseInteger(messageExtValue(message, key));

export const messageExtFromUserValue = textReader("from_user");
export const messageExtScene = textReader("scene");
export const messageExtUuid = textReader("uuid");
export const messageExtAvatarValue = textReader("avatar");
export const messageExtNickNameValue = textReader("nick_name");
export const messageExtRoomId = textReader("room_id");
export const messageExtTid = textReader("tid");
export const messageExtLiveCoreParamsValue = textReader("live_core_params");
export const messageExtRole = textReader("role");
export const messageExtTargetUserValue = textReader("target_user");
export const messageExtDialogTitleValue = textReader("pop_window_title");
export const messageExtIsFriendValue = flagReader("is_friend", "1");
export const messageExtNoIMDisplay = flagReader("no_im_display", "1");
export const messageExtDoNotIncreaseUnread = flagReader("s:do_not_increase_unread", "true");
export const messageExtUpdateVersionCode = intReader("update_version_code");
export const messageExtTargetUpdateVersionCode = intReader("target_update_version_code");
/** The length of the chat; undefined for what no chat can last. */
export function getChatTimeFromMessage(message: MaybeMessage): number | undefined {
  // Missing or unreadable text becomes -1, which the range check then refuses like any other bad
  // value. Both bounds belong to the range: "0" and "86400000" pass, "86400001" does not.
  const time = parseInteger(messageExtValue(message, "chat_time")) ?? -1;
  return time >= 0 && time <= longestChat ? time : undefined;
}

/** What an invitation to a call says. A scene that cannot be read counts as none. */
export function invitationOf(message: Message) {
  // A missing scene counts as 1, so `scene` is undefined only for text that is present but no
  // integer, such as "abc".
  return {
    roomId: messageExtRoomId(message),
    scene: parseInteger(messageExtScene(message) ?? "1"),
    message,
  };
}

/** Who asks, when a service account hands a request on. */
export function requesterOf(message: MaybeMessage): string | undefined {
  const userId = messageExtFromUserValue(message);
  // "0", "007" and words are no ids, so callers may simply test the result for truth.
  return userId && isId(userId) ? userId : undefined;
}

/**
 * Ids stay text: long ones would lose digits as numbers. Leading zeros are refused.
 */
function isId(text: string): boolean {
  return /^[1-9]\d*$/.test(text);
}

/** Who has written a message; the service's accounts name whom they write for. */
export function authorOf(message: Message): string | undefined {
  // For a service account without a valid `from_user` this is undefined, not the account's own id.
  return allAccounts.has(message.sender ?? "") ? requesterOf(message) : message.sender;
}

/** Whether the service speaks for itself. */
export function isFromService(message: Message): boolean {
  const senders = sendersOf(message.msgType);
  // A valid `from_user` alone is not enough: the type of the message must also be one that users
  // can send. `authorOf` does not look at the type, so the two can differ for the same message.
  const isHandedOn = (senders === "anybody" || senders === "partner") && !!requesterOf(message);
  return allAccounts.has(message.sender ?? "") && !isHandedOn;
}

export function messageExtSchemaValue(message: MaybeMessage): string {
  return messageExtValue(message, "schema") ?? "";
}

export function messageExtButtonsValue(message: MaybeMessage): string[] | undefined {
  // The parts are not trimmed: "a, b" gives "a" and " b".
  return messageExtValue(message, "buttons")?.split(",");
}

export function messageExtStar(message: MaybeMessage): number {
  return parseInteger(messageExtValue(message, "star")) ?? 1;
}

export function messageExtGenderValue(message: MaybeMessage): Gender {
  // Missing, unreadable, zero and negative values are uncertain, 1 is a boy, and every greater
  // number is a girl.
  const gender = parseInteger(messageExtValue(message, "gender")) ?? 0;
  if (gender <= 0) return Gender.uncertain;
  return gender === 1 ? Gender.boy : Gender.girl;
}

function parseInteger(text: string | undefined): number | undefined {
  // The pattern comes first because `Number` alone would take "" for 0 and accept "1.5". " 12 "
  // gives 12, "12px" nothing. Not for ids, since large values are rounded.
  return text !== undefined && /^\s*[+-]?\d+\s*$/.test(text) ? Number(text) : undefined;
}

/** The partner of the user `selfId` in a single chat; nothing if the id is not that of one. */
export function getSenderIdFromConversationId(
  conversationId: string | undefined,
  selfId: string | undefined,
): string | undefined {
  const parts = conversationId?.split(":") ?? [];
  if (parts.length !== 4) return undefined;
  // The two users stand in the last two places, in either order. For "0:1:7:42" the user 42 gets
  // "7" and the user 7 gets "42". If `selfId` is missing or matches neither, the last part is
  // taken.
  const partner = parts[3] === selfId ? parts[2] : parts[3];
  return partner && /^\d+$/.test(partner) ? partner : undefined;
}

export function getSenderIdFromConversation(
  conversation: Conversation | undefined,
  selfId: string | undefined,
): string | undefined {
  return getSenderIdFromConversationId(conversation?.conversationId, selfId);
}

export function conversationFunctionType(
  conversation: Conversation | undefined,
  selfId: string | undefined,
): FunctionType {
  // Only single chats can belong to a service account. Everything else, a missing conversation
  // included, is an ordinary chat.
  if (conversation?.conversationType !== singleChat) return FunctionType.chat;
  const partner = getSenderIdFromConversation(conversation, selfId);
  return kindsOfAccounts.get(partner ?? "") ?? FunctionType.chat;
}

/** The message in one line, as the conversation list shows it. */
export function formatMessageText(message: MaybeMessage, selfId: string | undefined): string {
  if (!message) return "";
  // Comes before the types, so that a failed invitation shows its failure and not the invitation.
  if (sendFailed(message)) return "消息发送失败";
  const isOwn = isFrom(message, selfId);
  switch (message.msgType) {
    case MessageType.chatInvitation:
      return isOwn ? "邀请对方闪聊" : "邀请你闪聊";
    case MessageType.friendRequest:
      return "想加你为好友";
    case MessageType.mutualLike:
      return "已和你相互喜欢";
    case MessageType.chatEnded:
      // A length that cannot be used is shown as zero, so the line always has one.
      return `闪聊时长 ${lengthText(getChatTimeFromMessage(message) ?? 0)}`;
    case MessageType.friendAccepted:
      return isOwn ? "已添加为好友" : "已添加你为好友";
    default:
      // Laying out more than a line can show would take its time, too.
      return parseMessageContent(message).slice(0, longestLine);
  }
}

/**
 * Only missing content becomes dots; an empty text stays empty.
 */
export const parseMessageContent = (message: MaybeMessage): string => message?.contentStr ?? "...";

export function sendFailed(message: MaybeMessage): boolean {
  // A message is suspect while its id is still "0" and it is no longer being sent. A missing
  // message has not failed.
  if (message?.msgId !== "0" || message.msgStatus === MessageStatus.beingSent) return false;
  // Without a check code the message counts as failed, too; only the accepted one clears it.
  return asText(message.localExt?.["s:send_response_check_code"]) !== acceptedCheckCode;
}

export function removeSelfMessages(
  messages: readonly Message[] | undefined,
  selfId: string | undefined,
): Message[] {
  return (messages ?? []).filter((message) => !isFrom(message, selfId));
}

/**
 * Text that is no list makes `parseRecords` throw, which ends as an empty list here. Callers
 * cannot tell that from a list without entries.
 */
export function parseConversationList(text: string | null | undefined): Conversation[] {
  try {
    return parseRecords(text ?? "[]", Conversation.fromJson);
  } catch {
    return [];
  }
}

/**
 * Stands in for a conversation of which only one message is at hand. That message counts as unread
 * unless it is the user's own; without `selfId` it is always unread.
 */
export function createConversation(message: Message, selfId: string | undefined): Conversation {
  return new Conversation({
    conversationId: message.conversationId,
    conversationType: message.conversationType,
    memberIds: [message.sender],
    lastMessage: message,
    updatedTime: message.createdAt,
    unreadCount: isFrom(message, selfId) ? 0 : 1,
  });
}

// Before the sign-in no message is the user's own.
function isFrom(message: Message, selfId: string | undefined): boolean {
  return selfId !== undefined && message.sender === selfId;
}
