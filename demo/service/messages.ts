import { MessageType } from "@/channels/service/messages";
import { nowMs } from "./now";
import { Push } from "./push";
import { Table } from "./store";

export const unsent = "0";

interface ChatMessage {
  /** "<chat>/<place>" */
  readonly id: string;
  chat: string;
  /** Counted from 1, the oldest message. */
  place: number;
  messageId: string;
  uuid: string;
  sender: string;
  type: number;
  createdAt: number;
  /** JSON. */
  content: string;
  ext: Record<string, string>;
}

interface Chat {
  /** "0:1:<user>:<user>" */
  readonly id: string;
  /** The place of the latest message. */
  end: number;
  /** How far each of the two has read it, or deleted it. */
  readTo: Record<string, number>;
  deletedTo: Record<string, number>;
}

export const chats = new Table<Chat>("chats", () => []);
export const messages = new Table<ChatMessage>("messages", () => []);

/** New messages as the phone's messenger hands them to the app. */
export const newMessages = new Push<unknown[]>("messages");

export const chatIdOf = (one: string, other: string) => `0:1:${[one, other].sort().join(":")}`;

const membersOf = (chat: string) => chat.split(":").slice(2);

export function partnerIn(chat: string, user: string): string {
  return membersOf(chat).find((member) => member !== user) ?? user;
}

export function chatsOf(user: string): Readonly<Chat>[] {
  return chats.all().filter(({ id }) => membersOf(id).includes(user));
}

interface Draft {
  type?: number;
  content: string;
  ext?: Record<string, string> | undefined;
  uuid?: string;
  createdAt?: number;
}

const chatOf = (id: string) => chats.get(id) ?? { id, end: 0, readTo: {}, deletedTo: {} };

function newMessage(
  id: string,
  sender: string,
  { type = MessageType.text, content, ext = {}, uuid = crypto.randomUUID(), createdAt }: Draft,
): ChatMessage {
  const place = chatOf(id).end + 1;
  return {
    ...{ id: `${id}/${place}`, chat: id, place, messageId: unsent, uuid },
    ...{ sender, type, createdAt: createdAt ?? Math.trunc(nowMs()), content, ext },
  };
}

/** Puts a message at the end of a chat. Until it is sent only the sender sees it. */
export function write(id: string, sender: string, draft: Draft): Readonly<ChatMessage> {
  const message = newMessage(id, sender, draft);
  messages.put(message);
  chats.put({ ...chatOf(id), end: message.place });
  return message;
}

/** Tells the other one what no chat keeps. */
export function sendUnkept(chat: string, sender: string, draft: Draft): Readonly<ChatMessage> {
  const message = withId(newMessage(chat, sender, draft));
  const receiver = partnerIn(chat, sender);
  newMessages.send(receiver, [recordOf(message, receiver)]);
  return message;
}

let sentCount = 0;

/** As long as the ids of a real service, which no number can hold. */
const withId = (message: Readonly<ChatMessage>) => ({
  ...message,
  messageId: String(BigInt(message.createdAt) * 4_000_000n + BigInt(++sentCount)),
});

/** From now on both have the message; nobody is told of it. */
export function keep(message: Readonly<ChatMessage>): Readonly<ChatMessage> {
  const stored = withId(message);
  messages.put(stored);
  return stored;
}

export function send(message: Readonly<ChatMessage>): Readonly<ChatMessage> {
  const sent = keep(message);
  for (const member of membersOf(message.chat)) {
    // The phone knows the texts that were typed on it.
    if (member === message.sender && message.type === MessageType.text) continue;
    newMessages.send(member, [recordOf(sent, member)]);
  }
  return sent;
}

export const textContent = (text: string) => ({ content: JSON.stringify({ text }) });

export function textIn({ content }: Readonly<ChatMessage>): string {
  return (JSON.parse(content) as { text?: string }).text ?? "";
}

interface Part {
  before?: number;
  after?: number;
  most?: number;
}

/** What `user` has of a chat between two places, the newest first. */
export function historyOf(
  id: string,
  user: string,
  { before = Infinity, after = 0, most = Infinity }: Part = {},
): Readonly<ChatMessage>[] {
  const found: Readonly<ChatMessage>[] = [];
  const { end = 0, deletedTo = {} } = chats.get(id) ?? {};
  const first = Math.max(after, deletedTo[user] ?? 0);
  for (let place = Math.min(end, before - 1); place > first && found.length < most; place--) {
    const message = messages.get(`${id}/${place}`);
    if (message && (message.sender === user || message.messageId !== unsent)) found.push(message);
  }
  return found;
}

export function unreadOf({ id, readTo }: Readonly<Chat>, user: string): number {
  const isCounted = ({ sender, ext }: Readonly<ChatMessage>) =>
    sender !== user && ext["s:do_not_increase_unread"] !== "true";
  return historyOf(id, user, { after: readTo[user] ?? 0 }).filter(isCounted).length;
}

/** Marks a chat as read, but for its latest `unread` messages. */
export function markRead(id: string, user: string, unread = 0): void {
  const chat = chats.get(id);
  if (chat) chats.put({ ...chat, readTo: { ...chat.readTo, [user]: chat.end - unread } });
}

export function deleteChat(id: string, user: string): void {
  const chat = chats.get(id);
  if (chat) chats.put({ ...chat, deletedTo: { ...chat.deletedTo, [user]: chat.end } });
}

/** The message as `user` gets it. */
export function recordOf(message: Readonly<ChatMessage>, user: string) {
  const { chat, place, messageId, uuid, sender, type, createdAt, content, ext } = message;
  const reader = sender === user ? partnerIn(chat, user) : user;
  const isRead = (chats.get(chat)?.readTo[reader] ?? 0) >= place;
  return {
    orderIndex: place,
    msgId: BigInt(messageId),
    msgType: type,
    conversationId: chat,
    conversationType: 1,
    uuid,
    sender: BigInt(sender),
    createdAt,
    content,
    index: place,
    msgStatus: 2,
    readStatus: isRead ? 1 : 0,
    ext,
    localExt: {},
  };
}
