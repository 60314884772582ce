import { IMManager } from "@/im/manager/im_manager";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";

const tries = 3;
const pause = 1000;

/** Reads a conversation of the service page by page. What the host refuses is asked for again. */
export class ServiceMessages {
  private readonly known = new Set<string | undefined>();

  constructor(
    private readonly conversationId = "",
    /** Under which failures stand in the log. */
    private readonly tag: string,
  ) {}

  /** The latest message comes first. */
  async newest(): Promise<Message[]> {
    for (let attempt = 1; attempt <= tries; attempt++) {
      // Right after a sign-in the messenger does not have them yet.
      if (attempt > 1) await wait(pause);
      const page = await this.read(IMManager.instance.getInitMessages(this.conversationId));
      if (page?.length) return this.takeNews(page);
      void Alog.error(this.tag, "数据为空");
    }
    return [];
  }

  /** What came before; empty at the end. */
  async older(): Promise<Message[]> {
    for (let attempt = 1; attempt <= tries;) {
      const page = await this.read(IMManager.instance.getOlderMessages(this.conversationId));
      if (!page) {
        attempt++;
        await wait(pause);
        // Nobody knows how far the host has gone.
        await this.read(IMManager.instance.getInitMessages(this.conversationId));
        continue;
      }
      const news = this.takeNews(page);
      // Whoever counts unread requests sends the host back to the newest page.
      if (news.length > 0 || page.length === 0) return news;
    }
    return [];
  }

  private async read(page: Promise<Message[] | undefined>): Promise<Message[] | undefined> {
    try {
      return await page;
    } catch (error) {
      void Alog.error(this.tag, textOf(error));
      return undefined;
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
