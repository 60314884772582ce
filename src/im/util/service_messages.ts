import { IMManager } from "@/im/manager/im_manager";
import { type PageReader, askForOlderPage, askForPage } from "@/im/util/message_pages";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";

/** Reads a conversation of the service page by page. */
export class ServiceMessages {
  private readonly known = new Set<string | undefined>();

  constructor(
    private readonly conversationId = "",
    private readonly reader: PageReader,
  ) {}

  /** The latest message comes first. */
  async newest(): Promise<Message[]> {
    const page = await askForPage(this.reader, async () => {
      const found = await this.readNewest();
      if (found?.length) return found;
      // Right after a sign-in the messenger does not have them yet.
      void Alog.error(this.reader.tag, "数据为空");
      return undefined;
    });
    return this.takeNews(page);
  }

  /** What came before; empty at the end. */
  async older(): Promise<Message[]> {
    for (;;) {
      const page = await askForOlderPage(this.reader, this.conversationId, () => this.readNewest());
      const news = this.takeNews(page);
      // Whoever counts unread requests sends the host back to the newest page.
      if (news.length > 0 || page.length === 0) return news;
    }
  }

  private readNewest(): Promise<Message[] | undefined> {
    return IMManager.instance.getInitMessages(this.conversationId);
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
