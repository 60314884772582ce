/** A timer that knows whether it still has something to do. */
export class Timer {
  private readonly id: ReturnType<typeof setInterval>;
  private active = true;

  private constructor(start: (timer: Timer) => ReturnType<typeof setInterval>) {
    this.id = start(this);
  }

  static once(delay: number, callback: () => void): Timer {
    return new Timer((timer) =>
      setTimeout(() => {
        timer.active = false;
        callback();
      }, delay),
    );
  }

  static periodic(period: number, callback: (timer: Timer) => void): Timer {
    return new Timer((timer) => setInterval(() => callback(timer), period));
  }

  get isActive(): boolean {
    return this.active;
  }

  cancel(): void {
    this.active = false;
    clearTimeout(this.id);
  }
}
