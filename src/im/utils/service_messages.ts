import { IMManager } from "@/im/manager/im_manager";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";
import { textOf } from "@/toolkit/text_of";

const firstTries = 3;

/** Reads a conversation of the service page by page. What the host refuses counts as empty. */
export class ServiceMessages {
  private readonly known = new Set<string | undefined>();

  constructor(
    private readonly conversationId = "",
    /** Under which failures stand in the log. */
    private readonly tag: string,
  ) {}

  /** The latest message comes first. */
  async newest(): Promise<Message[]> {
    for (let attempt = 1; attempt <= firstTries; attempt++) {
      const page = await this.read(IMManager.instance.getInitMessages(this.conversationId));
      if (page.length > 0) return this.takeNews(page);
      void Alog.error(this.tag, "数据为空");
    }
    return [];
  }

  /** What came before; empty at the end. */
  async older(): Promise<Message[]> {
    for (;;) {
      const page = await this.read(IMManager.instance.getOlderMessages(this.conversationId));
      const news = this.takeNews(page);
      // Whoever counts unread requests sends the host back to the newest page.
      if (news.length > 0 || page.length === 0) return news;
    }
  }

  private async read(page: Promise<Message[] | undefined>): Promise<Message[]> {
    try {
      return (await page) ?? [];
    } catch (error) {
      void Alog.error(this.tag, textOf(error));
      return [];
    }
  }

  private takeNews(page: readonly Message[]): Message[] {
    return page.filter(({ uuid, msgId }) => {
      const key = uuid ?? msgId;
      const isNew = !this.known.has(key);
      this.known.add(key);
      return isNew;
    });
  }
}
