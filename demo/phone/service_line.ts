import type { Push, PushLine } from "../service/push";

/** A channel knows who is signed in with it, and whose news it must not show. */
type Receiver<T> = (content: T, account: string) => void;

interface News {
  kind: string;
  account: string;
  content: unknown;
}

/** Brings what the service sends without being asked. Nothing is lost unless a tester says so. */
export class ServiceLine implements PushLine {
  private readonly receivers = new Map<string, Receiver<never>>();
  private waiting: News[] = [];
  private latest: News | undefined;
  private openReplies = 0;
  private losses = 0;
  private isHeld = false;
  private isCut = false;

  constructor(private readonly hasNetwork: () => boolean) {}

  get isOpen(): boolean {
    return !this.isCut && this.hasNetwork();
  }

  receive<T>(push: Push<T>, receiver: Receiver<T>): void {
    this.receivers.set(push.kind, receiver);
  }

  push(kind: string, account: string, content: unknown): void {
    this.waiting.push({ kind, account, content });
    this.deliver();
  }

  /** What comes from now on waits until `release`. */
  hold(): void {
    this.isHeld = true;
  }

  release(): void {
    this.isHeld = false;
    this.deliver();
  }

  /** Loses what comes next. */
  drop(): void {
    this.losses++;
  }

  /** What came last comes once more. */
  repeat(): void {
    if (!this.latest) return;
    this.waiting.push(this.latest);
    this.deliver();
  }

  /** Takes the line away until `mend`, while requests are still answered. */
  cut(): void {
    this.isCut = true;
  }

  mend(): void {
    this.isCut = false;
    this.deliver();
  }

  reset(): void {
    this.waiting = [];
    this.latest = undefined;
    this.losses = 0;
    this.isHeld = false;
    this.isCut = false;
  }

  /** What a request brings about comes after its reply. */
  async replyFirst<T>(reply: Promise<T>): Promise<T> {
    this.openReplies++;
    try {
      return await reply;
    } finally {
      setTimeout(() => {
        this.openReplies--;
        this.deliver();
      });
    }
  }

  deliver(): void {
    while (this.isOpen && !this.isHeld && this.openReplies === 0) {
      const news = this.waiting.shift();
      if (!news) return;
      if (this.losses > 0) this.losses--;
      else this.hand(news);
    }
  }

  private hand(news: News): void {
    this.latest = news;
    const receiver = this.receivers.get(news.kind);
    if (receiver) receiver(news.content as never, news.account);
    else console.warn(`No channel of the phone receives: ${news.kind}`);
  }
}
