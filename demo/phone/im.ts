import { imChannel, imEvents, imMessages } from "@/channels/im";
import { MessageType } from "@/channels/service/messages";
import { HostError } from "@/toolkit/channel";
import { isMap, jsonOrNull } from "@/toolkit/json";
import { wait } from "@/toolkit/timer";
import { accounts } from "../service/accounts";
import { welcome } from "../service/first_chats";
import { endToken, tokenOf } from "../service/im";
import {
  chatIdOf,
  chatsOf,
  deleteChat,
  historyOf,
  markRead,
  messages,
  newMessages,
  partnerIn,
  recordOf,
  send,
  unreadOf,
  unsent,
  write,
} from "../service/messages";
import { letAnswer, letStrangerAsk } from "../service/partners";
import { store } from "../service/store";
import { signedInAccount } from "./account";
import type { Phone } from "./host";
import { ImTricks } from "./im_tricks";

type Message = Parameters<typeof recordOf>[0];

const pageLength = 20;

/** The messenger. It keeps its messages over a restart, but not who is signed in. */
export function serveIm(phone: Phone): void {
  let signedIn: string | undefined;
  /** By uuid; others that are not sent have failed. */
  const onTheirWay = new Set<string>();
  /** How far back each chat has been read. */
  const pageEnds = new Map<string, number>();
  const turns = new Map<string, Promise<unknown>>();

  const user = (): string => {
    if (signedIn) return signedIn;
    throw new HostError({ code: "im", message: "nobody is signed in" });
  };

  const own = (chat: string): string => {
    if (chat.split(":").includes(user())) return chat;
    throw new HostError({ code: "im", message: "this chat is somebody else's" });
  };

  /** Calls for one chat are answered in their order. */
  const inTurn = <T>(chat: string, answer: () => T | Promise<T>): Promise<T> => {
    const turn = (turns.get(chat) ?? Promise.resolve()).then(answer, answer);
    turns.set(chat, turn);
    return turn;
  };

  const record = (message: Message) => {
    const sent = recordOf(message, user());
    if (message.messageId !== unsent) return sent;
    if (onTheirWay.has(message.uuid)) return { ...sent, msgStatus: 0 };
    return { ...sent, msgStatus: 3, localExt: { "s:send_response_check_code": "-1" } };
  };

  const page = (chat: string, before?: number): string => {
    const found = historyOf(chat, user(), { before, most: pageLength });
    pageEnds.set(chat, found.at(-1)?.place ?? before ?? 1);
    const records = found.map(record);
    return json(phone.platform === "ios" ? records.reverse() : records);
  };

  const conversations = (wanted?: readonly string[]): string => {
    const me = user();
    const found = chatsOf(me).flatMap((chat) => {
      const [last] = historyOf(chat.id, me, { most: 1 });
      if (!last || wanted?.includes(chat.id) === false) return [];
      return {
        conversationId: chat.id,
        conversationType: 1,
        isMember: true,
        memberCount: 2,
        unreadCount: unreadOf(chat, me),
        updatedTime: last.createdAt,
        memberIds: [BigInt(me), BigInt(partnerIn(chat.id, me))],
        lastMessage: record(last),
      };
    });
    return json(found.sort((a, b) => b.updatedTime - a.updatedTime));
  };

  const deliver = (message: Message): Promise<boolean> => {
    onTheirWay.add(message.uuid);
    return inTurn(message.chat, async () => {
      if (phone.frame) await wait(150);
      onTheirWay.delete(message.uuid);
      if (phone.connection === "none") return false;
      send(message);
      letAnswer(message);
      return true;
    });
  };

  phone.serve(imChannel, {
    init: () => {},
    isLogined: () => signedIn !== undefined,
    login: async ({ userId, token }) => {
      if (phone.connection === "none") throw new HostError({ code: "im", message: "no network" });
      await store.load();
      if (token !== tokenOf(userId)) return false;
      welcome(userId);
      signedIn = userId;
      if (phone.frame && accounts.get(userId)) letStrangerAsk(userId);
      return true;
    },
    logout: () => {
      signedIn = undefined;
      return true;
    },
    renewToken: ({ token }) => token === tokenOf(user()),
    getAllConversations: () => conversations(),
    getConversations: ({ conversationIds }) => conversations(conversationIds),
    getInitMessages: ({ conversationId: chat }) => inTurn(own(chat), () => page(chat)),
    getOlderMessages: ({ conversationId: chat }) =>
      inTurn(own(chat), () => page(chat, pageEnds.get(chat))),
    sendMessage: ({ conversationId, text, type, ext }) => {
      const content = JSON.stringify({ text });
      return deliver(write(own(conversationId), user(), { type, content, ext: ext ?? {} }));
    },
    resendMessage: ({ conversationId, uuid }) => {
      const failed = historyOf(own(conversationId), user()).find(
        (message) => message.uuid === uuid,
      );
      if (failed?.messageId !== unsent) return false;
      // It is the latest message now.
      messages.delete(failed.id);
      return deliver(write(conversationId, user(), { ...failed, createdAt: undefined }));
    },
    deleteConversation: ({ conversationId }) => {
      deleteChat(conversationId, user());
      return true;
    },
    markConversationAsRead: ({ conversationId }) => markRead(conversationId, user()),
    createSingleConversation: ({ singleId }) => chatIdOf(user(), String(singleId)),
  });

  const hand = (records: unknown[], account: string) => {
    if (account !== signedIn) return;
    phone.call(imMessages.name, "", json(records)).catch((error: unknown) => {
      console.error("The app did not take the messages:", error);
    });
  };
  // Nobody can answer a call while the app is hidden.
  const keptBack: (() => void)[] = [];
  phone.resumed.listen(() => {
    for (const handOver of keptBack.splice(0)) handOver();
  });
  phone.line.receive(newMessages, (records, account) => {
    const isHidden = phone.lifecycleState === "paused";
    if (isHidden && records.some(isInvitation)) keptBack.push(() => hand(records, account));
    else hand(records, account);
  });

  phone.im = new ImTricks({
    user: () => signedIn ?? signedInAccount() ?? user(),
    endToken: () => {
      endToken(user());
      phone.emit(imEvents, { method: "im_event_token_invalid" });
    },
  });
}

const isInvitation = (record: unknown) =>
  isMap(record) && record.msgType === MessageType.chatInvitation;

function json(value: unknown): string {
  return jsonOrNull(value) ?? "null";
}
