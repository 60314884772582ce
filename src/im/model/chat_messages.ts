import { MessageType } from "@/channels/service/messages";
import { MessageStatus } from "@/im/model/message_status";
import { isVisibleMessage, tryMergeChatMessage } from "@/im/util/chat_msg_utils";
import { Message } from "@/packages/zr_im/model/im_message";

/** A message, whichever copy of it came last. */
interface Row {
  readonly key: string;
  /** How many loads had begun when a push or the learner brought it; 0 if a page did. */
  readonly arrived: number;
  message: Message;
  /** What stands for the whole call that it has ended. */
  card?: Message;
}

const unsentId = "0";

/**
 * The messages of one chat, put together from pages, pushes and typed texts in whatever order they
 * come. A message never changes: another object takes its place.
 */
export class ChatMessages {
  /** The newest comes first, as everywhere here. */
  private rows: Row[] = [];
  /** The same with each call folded into one card. */
  private shown: Message[] = [];
  /** All that have ever come, by uuid and by id; typed texts, which have none, by themselves. */
  private readonly known = new Map<string | Message, Row>();
  private loads = 0;
  private shownLoad = 0;
  /** Where the page that came last ends: the host's next older one follows it. */
  private pageEnd: Row | undefined;

  constructor(private readonly conversationId: string | undefined) {}

  /** What the chat shows, the newest first. */
  get list(): readonly Message[] {
    return this.shown;
  }

  /** Stays when the host's copy takes the place of a typed text. */
  keyOf(message: Message): string {
    return this.rowOf(message)?.key ?? "";
  }

  /**
   * Shows a typed text that is being sent. Until the host's copy takes its place it has no `uuid`,
   * so that it can only be sent anew, not again: as it was typed, which `localExt` keeps. Another
   * `msgStatus` marks it as failed.
   */
  addLocal(text: string, sender: string | undefined): Message {
    const message = new Message({
      msgId: unsentId,
      msgType: MessageType.text,
      conversationId: this.conversationId,
      sender,
      createdAt: Date.now(),
      content: JSON.stringify({ text: text.trim() }),
      msgStatus: MessageStatus.beingSent,
      localExt: { typed: text },
    });
    this.add(message);
    return message;
  }

  /** Answers the new message, or the given one when another copy has already taken its place. */
  change(message: Message, fields: Partial<Message>): Message {
    const row = this.rowOf(message);
    if (row?.message !== message) return message;
    const changed = new Message({ ...message, ...fields });
    this.name(changed, row);
    this.replace(row, changed);
    return changed;
  }

  /** Takes a batch of pushed messages and leaves out those of other chats. */
  receive(batch: readonly Message[]): void {
    const news = batch.filter(
      (message) => message.conversationId === this.conversationId && isVisibleMessage(message),
    );
    for (const message of news.sort((a, b) => (a.createdAt ?? 0) - (b.createdAt ?? 0))) {
      const row = this.rowOf(message);
      if (row) this.replace(row, message);
      else this.add(message);
    }
  }

  /** Numbers a load of the newest page, just before the host is asked for it. */
  beginLoad(): number {
    return ++this.loads;
  }

  /**
   * Takes the newest page, unless that of a later load is shown. At the end of the chat it replaces
   * the list, further up it is merged in. The host goes on with the page before this one, so there
   * may be older ones again. Answers false when the page has nothing to show.
   */
  takeNewest(load: number, page: readonly Message[], atEnd: boolean): boolean {
    if (load < this.shownLoad) return this.shown.length > 0;
    const visible = page.filter(isVisibleMessage);
    if (visible.length === 0) {
      this.pageEnd = undefined;
      return false;
    }
    this.shownLoad = load;
    this.findTyped(visible, load);

    const joint = this.jointWith(visible);
    const news = this.takePage(visible);
    const end = joint || this.rows.length;
    const { block, rest } = weave(news, this.rows.slice(0, end), load);
    const older = [...rest, ...without(news, this.rows.slice(end))];
    const isMerged = joint > 0 && (!atEnd || older.some(isTyped));
    this.rows = isMerged ? [...block, ...older] : block;
    this.fold();
    return true;
  }

  /** Takes the next older page. Answers false when all in it is known: then the next one is due. */
  addOlder(page: readonly Message[]): boolean {
    const visible = page.filter(isVisibleMessage);
    if (visible.length === 0) return false;
    const start = this.pageEnd ? this.rows.indexOf(this.pageEnd) + 1 : 0;
    const end = Math.max(start, this.jointWith(visible));
    const news = this.takePage(visible);
    const hasNew = news.some((row) => !this.rows.includes(row));
    const { block, rest } = weave(news, this.rows.slice(start, end), Infinity);
    this.rows = [
      ...without(news, this.rows.slice(0, start)),
      ...block,
      ...rest,
      ...without(news, this.rows.slice(end)),
    ];
    this.fold();
    return hasNew;
  }

  private add(message: Message): void {
    this.rows.unshift(this.newRow(message, this.loads));
    this.shown.unshift(message);
    const [first, second] = this.shown;
    if (first?.msgType === MessageType.chatEnded && second?.msgType === MessageType.chatEnded) {
      tryMergeChatMessage(this.shown, { toIndex: 3 });
    }
  }

  private replace(row: Row, message: Message): void {
    const index = this.shown.indexOf(row.message);
    if (index >= 0) this.shown[index] = message;
    row.message = message;
  }

  private takePage(page: readonly Message[]): Row[] {
    const rows = page.map((message) => {
      const row = this.rowOf(message) ?? this.newRow(message, 0);
      row.message = newer(row.message, message);
      return row;
    });
    this.pageEnd = rows.at(-1);
    return rows;
  }

  private fold(): void {
    this.shown = this.rows.map((row) => row.message);
    tryMergeChatMessage(this.shown);
    for (const [index, message] of this.shown.entries()) {
      if (message.msgType !== MessageType.chatEnded) continue;
      const row = this.rowOf(message);
      if (row) this.shown[index] = row.card = newer(row.card, message);
    }
  }

  /**
   * A typed text has no id by which its copy in the page can be told: the words must do. One that
   * was typed after the load had begun may be in it, but only as a message that is surely new.
   */
  private findTyped(page: readonly Message[], load: number): void {
    const typed = this.rows.filter(isTyped);
    let isAfterKnown = false;
    for (const message of [...page].reverse()) {
      if (typed.length === 0) return;
      if (this.rowOf(message)) {
        isAfterKnown = true;
        continue;
      }
      const isNew = isAfterKnown || message.msgStatus === MessageStatus.beingSent;
      const twins = typed.filter(
        (row) => (isNew || row.arrived < load) && isSameText(row.message, message),
      );
      const onItsWay = twins.findLast((row) => row.message.msgStatus === MessageStatus.beingSent);
      const twin = onItsWay ?? twins.at(-1);
      if (!twin) continue;
      this.name(message, twin);
      typed.splice(typed.indexOf(twin), 1);
    }
  }

  /** Where the list goes on behind a page; 0 when nothing in the page is in the list. */
  private jointWith(page: readonly Message[]): number {
    const inPage = new Set(page.map((message) => this.rowOf(message)));
    // One that had failed may have moved to the end when it was sent again.
    return this.rows.findLastIndex((row) => inPage.has(row) && row.message.msgId !== unsentId) + 1;
  }

  private newRow(message: Message, arrived: number): Row {
    const row = { key: String(this.known.size), arrived, message };
    this.name(message, row);
    return row;
  }

  private name(message: Message, row: Row): void {
    const { uuid, msgId } = message;
    const id = msgId === unsentId ? undefined : msgId;
    if (uuid) this.known.set(uuid, row);
    if (id) this.known.set(id, row);
    if (!uuid && !id) this.known.set(message, row);
  }

  private rowOf(message: Message): Row | undefined {
    const { uuid = "", msgId = "" } = message;
    return this.known.get(uuid) ?? this.known.get(msgId) ?? this.known.get(message);
  }
}

/**
 * Puts those of `others` into a page that it cannot hold yet: typed texts in their places, and on
 * top what came after the load had begun. The rest must be older than the page.
 */
function weave(page: readonly Row[], others: readonly Row[], load: number) {
  const block = [...page];
  const rest: Row[] = [];
  const inPage = new Set(page);
  let below: Row | undefined;
  for (const row of [...others].reverse()) {
    if (!inPage.has(row)) {
      const isLater = row.arrived >= load;
      if (!isLater && !isTyped(row)) {
        rest.push(row);
        continue;
      }
      const index = isLater || !below ? 0 : block.indexOf(below);
      block.splice(index, 0, row);
    }
    below = row;
  }
  return { block, rest: rest.reverse() };
}

function without(page: readonly Row[], rows: readonly Row[]): Row[] {
  const inPage = new Set(page);
  return rows.filter((row) => !inPage.has(row));
}

/** Whether the host has no copy of it. */
function isTyped({ message }: Row): boolean {
  return !message.uuid && message.msgId === unsentId;
}

function isSameText(typed: Message, message: Message): boolean {
  return (
    message.msgType === MessageType.text &&
    message.sender === typed.sender &&
    message.contentStr?.trim() === typed.contentStr
  );
}

/** The old copy if nothing has changed, since its cell need not be built again. */
function newer(old: Message | undefined, message: Message): Message {
  const isSame = old === message || JSON.stringify(old) === JSON.stringify(message);
  return old && isSame ? old : message;
}
