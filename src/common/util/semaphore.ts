import { Completer } from "@/toolkit/completer";

/** Lets `maxCount` asynchronous sections run at a time; the others follow in order. */
export class LocalSemaphore {
  private held = 0;
  private readonly waiting: Completer[] = [];

  constructor(private readonly maxCount: number) {
    if (maxCount < 1) throw new RangeError("maxCount: Value not in range");
  }

  async run<T>(section: () => Promise<T>): Promise<T> {
    await this.wait();
    try {
      return await section();
    } finally {
      this.signal();
    }
  }

  wait(): Promise<void> {
    const completer = new Completer();
    if (this.held < this.maxCount) {
      this.held++;
      completer.complete();
    } else {
      this.waiting.push(completer);
    }
    return completer.promise;
  }

  signal(): void {
    if (this.held === 0) throw new Error("Unable to release semaphore");
    const next = this.waiting.shift();
    // The permit goes straight to the one that waited longest.
    if (next) next.complete();
    else this.held--;
  }
}
