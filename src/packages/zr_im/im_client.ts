import { type ImEvent, type ImMethods, imChannel, imEvents, imMessages } from "@/channels/im";
import { HostError } from "@/toolkit/channel";
import { within } from "@/toolkit/timer";

const plainText = 10001;
const patience = 15_000;

/** These last as long as the host tries: a text that was given up here might still arrive. */
const patient = new Set<keyof ImMethods>(["sendMessage", "resendMessage"]);

/**
 * One call of the host's messenger each. One that is refused fails, as does one without an answer
 * after some seconds; nothing is tried again here.
 */
export const IMClient = {
  /** Whose messages are the user's own. Only the session changes it; a sign-out leaves it. */
  userId: undefined as string | undefined,

  async init({ options }: { options: string }): Promise<void> {
    await call("init", { options });
  },

  configure(receivers: {
    onMessage: (text: string) => string | Promise<string>;
    onEvent: (event: ImEvent | null) => void;
  }): void {
    imMessages.handle(receivers.onMessage);
    imEvents.stream.listen(receivers.onEvent);
  },

  login: ({
    userId = "",
    token = "",
  }: {
    userId?: string | undefined;
    token?: string | undefined;
  }) => call("login", { userId, token }),
  logout: () => call("logout"),
  isLogined: () => call("isLogined"),
  renewToken: (token = "") => call("renewToken", { token }),

  getAllConversations: () => call("getAllConversations"),
  getConversations: (conversationIds: string[]) => call("getConversations", { conversationIds }),
  getInitMessages: (conversationId: string) => call("getInitMessages", { conversationId }),
  getOlderMessages: (conversationId: string) => call("getOlderMessages", { conversationId }),

  sendMessage(
    text: string,
    conversationId: string,
    { type = plainText, ext = null }: { type?: number; ext?: Record<string, string> | null } = {},
  ) {
    return call("sendMessage", { text, conversationId, type, ext });
  },
  resendMessage: (conversationId: string, uuid: string) =>
    call("resendMessage", { conversationId, uuid }),

  deleteConversation: (conversationId: string) => call("deleteConversation", { conversationId }),
  async markConversationAsRead(conversationId: string): Promise<void> {
    await call("markConversationAsRead", { conversationId });
  },
  createSingleConversation(userId: string) {
    const number = Number(userId);
    const singleId = Number.isSafeInteger(number) ? number : userId;
    return call("createSingleConversation", { singleId });
  },
};

async function call<K extends keyof ImMethods>(...args: Parameters<typeof imChannel.invoke<K>>) {
  try {
    const answer = imChannel.invoke<K>(...args);
    return await (patient.has(args[0]) ? answer : within(patience, answer));
  } catch (error) {
    if (!(error instanceof HostError)) throw error;
    // An error without a message has its code in that place.
    const reason = error.message === error.code ? null : error.message;
    throw new Error(`Unable to ${args[0]}: ${reason}`, { cause: error });
  }
}
