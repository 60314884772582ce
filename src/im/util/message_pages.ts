import { Retries } from "@/common/util/retries";
import { IMManager } from "@/im/manager/im_manager";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";
import { textOf } from "@/toolkit/text_of";
import { wait } from "@/toolkit/timer";

const longestPause = 30_000;
const silencePause = 1000;
const silencesAtEnd = 3;

export interface PageReader {
  /** Under which failures stand in the log. */
  tag: string;
  /** Ends it once nobody needs the messages any more. */
  mayGoOn: () => boolean;
}

/**
 * A page of messages, asked for again as long as that fails. Undefined is no answer, but some
 * messengers have no other word for “none”, so that several of them make an empty page.
 */
export async function askForPage(
  { tag, mayGoOn }: PageReader,
  ask: () => Promise<Message[] | undefined>,
): Promise<Message[]> {
  const retries = new Retries(longestPause);
  for (let silences = 0; mayGoOn();) {
    try {
      const page = await ask();
      if (page || ++silences === silencesAtEnd) return page ?? [];
      await wait(silencePause);
    } catch (error) {
      void Alog.error(tag, textOf(error));
      await retries.next();
    }
  }
  return [];
}

/** The next older page; an empty one is the beginning of all. `beginAgain` reads the newest one. */
export function askForOlderPage(
  reader: PageReader,
  conversationId: string,
  beginAgain: () => Promise<unknown>,
): Promise<Message[]> {
  let isLost = false;
  return askForPage(reader, async () => {
    // The messenger may have gone a page further than it could say.
    if (isLost) await beginAgain();
    isLost = true;
    const page = await IMManager.instance.getOlderMessages(conversationId);
    isLost = false;
    return page;
  });
}
