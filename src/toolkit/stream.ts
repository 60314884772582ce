export interface Subscription {
  cancel(): void;
}

interface Listener<T> {
  active: boolean;
  onData: (value: T) => void;
  onError?: ((error: unknown) => void) | undefined;
}

/**
 * A broadcast stream. An event goes to the listeners of the moment in which it is added, each in
 * a microtask of its own: after the code that added it, and never inside another listener.
 */
export class Stream<T> {
  private listeners: Listener<T>[] = [];

  constructor(private readonly hooks: { onListen?: () => void; onCancel?: () => void } = {}) {}

  listen(onData: (value: T) => void, onError?: (error: unknown) => void): Subscription {
    const listener: Listener<T> = { active: true, onData, onError };
    this.listeners = [...this.listeners, listener];
    if (this.listeners.length === 1) this.hooks.onListen?.();
    return {
      cancel: () => {
        if (!listener.active) return;
        listener.active = false;
        this.listeners = this.listeners.filter((other) => other !== listener);
        if (this.listeners.length === 0) this.hooks.onCancel?.();
      },
    };
  }

  add(value: T): void {
    this.deliver((listener) => listener.onData(value));
  }

  /** An error that nobody listens for is an uncaught one. */
  addError(error: unknown): void {
    this.deliver((listener) => {
      if (!listener.onError) throw error;
      listener.onError(error);
    });
  }

  private deliver(call: (listener: Listener<T>) => void): void {
    for (const listener of this.listeners) {
      queueMicrotask(() => {
        if (listener.active) call(listener);
      });
    }
  }
}
