import type { ChatMessages } from "@/im/model/chat_messages";
import type { Message } from "@/packages/zr_im/model/im_message";

/** A message, and how it stands among its neighbours. */
export interface ChatRow {
  readonly id: string;
  readonly message: Message;
  /** Whether it belongs together with the older message above it, and with the newer one below. */
  readonly nearPreMessage: boolean;
  readonly nearNextMessage: boolean;
  readonly needShowTime: boolean;
}

const groupPause = 60_000;
const talkPause = 600_000;

/** A row stays the same object until something in it changes, so that its view need not be built. */
export class ChatRows {
  private readonly known = new WeakMap<Message, ChatRow>();

  /** The oldest comes first. */
  of(messages: ChatMessages): ChatRow[] {
    const { list } = messages;
    const rows: ChatRow[] = [];
    let nearPreMessage = false;
    for (let index = list.length - 1; index >= 0; index--) {
      const message = list[index];
      if (!message) continue;
      const [older, newer] = [list[index + 1], list[index - 1]];
      const nearNextMessage = isNeighboring(message, newer);
      const needShowTime = pauseBetween(message, older) > talkPause;
      let row = this.known.get(message);
      if (
        row?.nearPreMessage !== nearPreMessage ||
        row.nearNextMessage !== nearNextMessage ||
        row.needShowTime !== needShowTime
      ) {
        const id = messages.keyOf(message);
        row = { id, message, nearPreMessage, nearNextMessage, needShowTime };
        this.known.set(message, row);
      }
      rows.push(row);
      nearPreMessage = nearNextMessage;
    }
    return rows;
  }
}

function isNeighboring(message: Message, other: Message | undefined): boolean {
  return message.sender === other?.sender && pauseBetween(message, other) < groupPause;
}

function pauseBetween(message: Message, other: Message | undefined): number {
  return other ? Math.abs((message.createdAt ?? 0) - (other.createdAt ?? 0)) : Infinity;
}
