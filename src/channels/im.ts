import { EventChannel, MethodChannel, TextChannel } from "@/toolkit/channel";

/**
 * What answers a text answers the JSON of records, as in `packages/zr_im/model`. The id of a chat
 * has four parts between colons; the last two are the user ids of both people, in any order. A call
 * without an answer has failed after 15 s, unless it sends a text.
 */
export interface ImMethods {
  init(args: { options: string }): void;
  isLogined(): boolean;
  login(args: { userId: string; token: string }): boolean;
  logout(): boolean;
  renewToken(args: { token: string }): boolean;
  getAllConversations(): string;
  getConversations(args: { conversationIds: string[] }): string;
  /**
   * The newest page, in any order: `createdAt` tells it. An empty one says that there are none. The
   * host remembers how far a chat has been read back.
   */
  getInitMessages(args: { conversationId: string }): string;
  getOlderMessages(args: { conversationId: string }): string;
  /**
   * The message is stored when the call comes; the answer tells whether it was sent, however late.
   * The `content` of its record is the JSON `{ "text": … }`.
   */
  sendMessage(args: {
    text: string;
    conversationId: string;
    type: number;
    ext: Record<string, string> | null;
  }): boolean;
  resendMessage(args: { conversationId: string; uuid: string }): boolean;
  deleteConversation(args: { conversationId: string }): boolean;
  markConversationAsRead(args: { conversationId: string }): void;
  /** Answers the id of the conversation. An id too long for a number goes as text. */
  createSingleConversation(args: { singleId: number | string }): string;
}

/** The host's messenger. */
export const imChannel = new MethodChannel<ImMethods>("plugins.vendel.quorvane/kw_im");

/** Brings new messages: the JSON of a list. */
export const imMessages = new TextChannel("plugins.vendel.quorvane/kw_im_message");

export interface ImEvent {
  /** "im_event_token_invalid" asks for a new token. */
  method: string;
  args?: unknown;
}

export const imEvents = new EventChannel<ImEvent>("plugins.vendel.quorvane/kw_im_event");
