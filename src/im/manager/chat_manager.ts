import { IMManager } from "@/im/manager/im_manager";
import { ChatMessages } from "@/im/model/chat_messages";
import { type ChatRow, ChatRows } from "@/im/model/chat_rows";
import { MessageStatus } from "@/im/model/message_status";
import { isVisibleMessage } from "@/im/util/chat_msg_utils";
import { askForOlderPage } from "@/im/util/message_pages";
import { Alog } from "@/packages/zr_alog/alog";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Message } from "@/packages/zr_im/model/im_message";
import { asText } from "@/toolkit/json";
import { Live } from "@/toolkit/live";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";

const reloadPatience = 1000;

const tag = "ChatManager";
export const chatLog = {
  debug: (message: string) => void Alog.debug(tag, message),
  error: (message: string) => void Alog.error(tag, message),
};

/** One chat of the signed-in user, until it is disposed of: fetches, takes in and sends messages. */
export class ChatManager {
  /** The oldest comes first. */
  readonly rows = new Live<readonly ChatRow[]>([]);
  readonly userId = IMClient.userId;
  /** Whether there may be messages before those that have been loaded. */
  hasOlder = true;

  private readonly messages: ChatMessages;
  private readonly described = new ChatRows();
  private isLoadingOlder = false;
  /** Begun by the text whose sending ended last. */
  private reloading: Promise<void> | undefined;
  private readonly stopListening: () => void;
  private isOpen = true;

  /** `reload` has `loadMessages` called, and again if it has to be. */
  constructor(
    private readonly conversationId: string,
    reload: () => Promise<void>,
  ) {
    this.messages = new ChatMessages(conversationId);
    const stopReceiving = IMManager.instance.addMessageListener((batch) => {
      if (!batch.some((message) => message.conversationId === conversationId)) return;
      this.messages.receive(batch);
      this.show();
    });
    // The text may be one of an earlier visit.
    const following = IMManager.instance.sendEnded.listen((id) => {
      if (id === conversationId) this.reloading = reload();
    });
    this.stopListening = () => {
      stopReceiving();
      following.cancel();
    };
  }

  dispose(): void {
    this.isOpen = false;
    this.stopListening();
  }

  /**
   * Brings the newest page, which may take the place of all others if `mayReplace` accepts the
   * number of its messages. Answers false while the messenger has nothing to show.
   */
  async loadMessages(mayReplace: (count: number) => boolean): Promise<boolean> {
    chatLog.debug(`加载消息，会话id：${this.conversationId}`);
    const load = this.messages.beginLoad();
    const reply = IMManager.instance.getInitMessages(this.conversationId);
    const page = await reply.catch((error: unknown) => chatLog.error(textOf(error)));
    if (!page) return false;
    const { length } = page.filter(isVisibleMessage);
    chatLog.debug(`加载消息数：${page.length}`);
    chatLog.debug(`可见消息数：${length}`);
    this.messages.takeNewest(load, page, mayReplace(length));
    // The messenger begins from the newest page again.
    this.hasOlder = page.length > 0;
    this.show();
    chatLog.debug(`聚合后消息数：${this.messages.list.length}`);
    return this.messages.list.some(({ uuid }) => uuid);
  }

  /** Goes on with older pages until one brings something new. */
  async loadOlderMessages(): Promise<void> {
    if (!this.hasOlder || this.isLoadingOlder) return;
    this.isLoadingOlder = true;
    const reader = { tag, mayGoOn: () => this.isOpen };
    while (this.isOpen && this.hasOlder) {
      const page = await askForOlderPage(reader, this.conversationId, () =>
        this.loadMessages(() => false),
      );
      chatLog.debug(`加载历史消息：${page.length}`);
      this.hasOlder = page.length > 0;
      if (this.messages.addOlder(page)) break;
      // Hundreds of pages may be known: frames come first.
      await wait(0);
    }
    this.isLoadingOlder = false;
    this.show();
  }

  /** Shows the text at once. */
  async sendMsg(text: string): Promise<void> {
    const message = this.messages.addLocal(text, this.userId);
    this.show();
    await this.deliver("发送消息", message);
  }

  async resendMessage(message: Message): Promise<void> {
    const { msgStatus } = message;
    const sending = this.messages.change(message, { msgStatus: MessageStatus.beingSent });
    if (sending === message) return;
    this.show();
    await this.deliver("重发消息", sending, msgStatus);
  }

  private send({ uuid, localExt, contentStr }: Message): Promise<boolean> {
    if (uuid) return IMManager.instance.resendMessage(this.conversationId, uuid);
    const text = asText(localExt?.typed) ?? contentStr;
    return IMManager.instance.sendMessage(this.conversationId, { text });
  }

  private async deliver(
    what: string,
    message: Message,
    failure: number = MessageStatus.failed,
  ): Promise<void> {
    let isSent = false;
    try {
      isSent = IMClient.userId === this.userId && (await this.send(message));
      chatLog.debug(`${what}${isSent ? "成功" : "失败"}`);
    } catch (error) {
      chatLog.error(`${what}异常：${textOf(error)}`);
    }
    // Before a mark offers to send a typed text anew: the messenger may have a copy that failed.
    await Promise.race([this.reloading, wait(reloadPatience)]);
    if (isSent) return;
    this.messages.change(message, { msgStatus: failure });
    this.show();
  }

  private show(): void {
    this.rows.value = this.described.of(this.messages);
  }
}
