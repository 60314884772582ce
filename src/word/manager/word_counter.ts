import { Live } from "@/toolkit/live";

interface Counts {
  count1?: number | undefined;
  count2?: number | undefined;
}

/** The two numbers of a count bar, which follows them. */
export class WordCounter {
  private readonly counts = new Live({ count1: 0, count2: 0 });

  get count1(): number {
    return this.counts.value.count1;
  }

  get count2(): number {
    return this.counts.value.count2;
  }

  /** A number that is absent stays. */
  updateCount({ count1 = this.count1, count2 = this.count2 }: Counts): void {
    this.counts.value = { count1, count2 };
  }
}
