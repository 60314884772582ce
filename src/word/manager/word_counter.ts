import { Live } from "@/toolkit/live";
import type { FeedCounter } from "@/word/manager/word_list_manager";

/** The two numbers of a count bar, which follows them. */
export class WordCounter implements FeedCounter {
  private readonly counts = new Live({ count1: 0, count2: 0 });

  get count1(): number {
    return this.counts.value.count1;
  }

  get count2(): number {
    return this.counts.value.count2;
  }

  /** A number that is absent stays. */
  updateCount(counts: { count1?: number; count2?: number }): void {
    const { count1 = this.count1, count2 = this.count2 } = counts;
    this.counts.value = { count1, count2 };
  }
}
