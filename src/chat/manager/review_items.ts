import type { DeckOwner, DeckSlots } from "@/chat/manager/review_deck";
import type { Part, RecordPage } from "@/chat/util/study_api";
import { watchLearner } from "@/common/util/learner";
import type { PageStatus } from "@/common/util/page_status";
import type { WordSentence } from "@/word/model/review_item";

export type ReviewPage = RecordPage<WordSentence>;

interface ReviewItemsOptions {
  /** The items of a request. */
  size: number;
  /** Answers a text when it fails, and goes on asking as long as `mayGoOn` says yes. */
  fetch: (part: Part, mayGoOn?: () => boolean) => Promise<ReviewPage | string>;
}

/**
 * What the learner has still to improve, of one kind: the start of the service's list, its end, and
 * the deck over both. The deck keeps its length while the list gets shorter.
 */
export class ReviewItems implements DeckOwner {
  head: WordSentence[] = [];
  total = 0;
  hasMore = false;
  /** Told that places of the open deck have been filled. */
  onFilled = (): void => {};

  /** What it means that `head` is empty. */
  private emptiness: PageStatus = "loading";
  private offset: number | undefined;
  private tail: WordSentence[] | undefined;
  private slots: (WordSentence | undefined)[] | undefined;
  /** Names what was read so well in the open deck that the service has taken it off its list. */
  private readonly cleared = new Set<string>();
  /** Whether these are the learner's. */
  private isHere = watchLearner();
  // The requests whose replies count; one for each end.
  private headRequest: object | undefined;
  private tailRequest: object | undefined;

  constructor(private readonly options: ReviewItemsOptions) {}

  /** How far the list has come. */
  get status(): PageStatus {
    return this.head.length > 0 ? "success" : this.emptiness;
  }

  /**
   * Loads the next page, or as many items as there are anew. Answers what has come: nothing when
   * another request counts in its place, and a text when it fails, which costs nothing.
   */
  async load({ reload = false } = {}): Promise<readonly WordSentence[] | string | undefined> {
    if (this.headRequest && !reload) return undefined;
    if (reload) this.tailRequest = undefined;
    this.forgetOthers();
    if (!reload || this.emptiness === "error") this.emptiness = "loading";
    const count = (reload && this.head.length) || this.options.size;
    const offset = reload ? 0 : this.offset;
    const items = await this.request({ count, offset }, (page) => {
      if (reload) {
        this.head = [];
        if (page.total !== this.total) this.tail = undefined;
      }
      this.takeHead(page);
    });
    if (Array.isArray(items) && !this.tail && !this.tailRequest) void this.loadTail();
    return items;
  }

  private forgetOthers(): void {
    if (this.isHere()) return;
    this.isHere = watchLearner();
    this.head = [];
    this.emptiness = "loading";
    this.tail = undefined;
    this.offset = undefined;
  }

  /** An open deck waits for its places, whatever the network does. */
  private fetch(part: Part, isWanted: () => boolean): Promise<ReviewPage | string> {
    return this.options.fetch(part, () => this.slots !== undefined && isWanted());
  }

  private async request(
    part: Part,
    take: (page: ReviewPage) => void,
  ): Promise<readonly WordSentence[] | string | undefined> {
    const request = {};
    this.headRequest = request;
    const page = await this.fetch(part, () => request === this.headRequest);
    if (request !== this.headRequest) return undefined;
    this.headRequest = undefined;
    if (typeof page === "string") {
      if (this.emptiness === "loading") this.emptiness = "error";
      return page;
    }
    this.emptiness = "emptyData";
    take(page);
    return page.items;
  }

  private takeHead({ items, hasMore, offset, total }: ReviewPage): void {
    this.fill(this.head.length, items);
    this.head = [...this.head, ...items];
    this.hasMore = hasMore;
    this.offset = offset;
    this.total = total;
  }

  private fill(place: number, items: readonly WordSentence[]): void {
    const { slots } = this;
    if (!slots || items.length === 0) return;
    for (const [index, item] of items.entries()) {
      const slot = place + index;
      if (slot >= 0 && slot < slots.length) slots[slot] ??= item;
    }
    this.onFilled();
  }

  /** Those of a part that the service still has on its list. */
  private countOf(part: readonly WordSentence[] = []): number {
    return part.filter((item) => !this.cleared.has(nameOf(item))).length;
  }

  private get windowSize(): number {
    const left = this.total - this.countOf(this.head) - this.countOf(this.tail);
    return Math.min(this.options.size, left);
  }

  private async loadTail(): Promise<void> {
    const request = {};
    this.tailRequest = request;
    const count = this.windowSize;
    const offset = this.total - this.countOf(this.tail) - count;
    const page = await this.fetch({ count, offset }, () => request === this.tailRequest);
    if (request !== this.tailRequest) return;
    this.tailRequest = undefined;
    // The deck asks again when the learner comes near.
    if (typeof page === "string") return;
    const { items, total } = page;
    this.total = total;
    const held = this.tail ?? [];
    this.fill((this.slots?.length ?? 0) - held.length - items.length, items);
    if (items.length > 0) this.tail = [...items, ...held];
  }

  /** The places of a new deck. */
  open(): DeckSlots {
    const slots: (WordSentence | undefined)[] = Array.from({ length: this.total });
    this.slots = slots;
    this.fill(0, this.head);
    if (this.tail) this.fill(slots.length - this.tail.length, this.tail);
    return slots;
  }

  onLoadHead(): void {
    if (this.headRequest) return;
    const part = { count: this.windowSize, offset: this.countOf(this.head) };
    void this.request(part, (page) => this.takeHead(page));
  }

  onLoadTail(): void {
    if (!this.tailRequest) void this.loadTail();
  }

  onOffline(item: WordSentence): void {
    const name = nameOf(item);
    if (!this.slots || this.cleared.has(name)) return;
    this.cleared.add(name);
    this.total--;
  }

  /** The deck has gone. */
  close(): void {
    this.slots = undefined;
    this.tail = undefined;
    this.tailRequest = undefined;
    this.head = this.head.filter((item) => !this.cleared.has(nameOf(item))).slice(0, this.total);
    this.cleared.clear();
  }
}

/** The same for an item that has been fetched again. */
const nameOf = ({ topicId, sentenceIndex, eng }: WordSentence): string =>
  [topicId, sentenceIndex, eng].join();
