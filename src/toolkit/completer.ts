/** A promise that is settled from outside and knows whether it is. */
export class Completer<T = void> {
  readonly promise: Promise<T>;
  private settled = false;
  private resolve!: (value: T | PromiseLike<T>) => void;
  private reject!: (error: unknown) => void;

  constructor() {
    this.promise = new Promise<T>((resolve, reject) => {
      this.resolve = resolve;
      this.reject = reject;
    });
  }

  get isCompleted(): boolean {
    return this.settled;
  }

  /** The first completion counts, later ones do nothing. */
  complete(value: T | PromiseLike<T>): void {
    this.settled = true;
    this.resolve(value);
  }

  completeError(error: unknown): void {
    this.settled = true;
    this.reject(error);
  }
}
