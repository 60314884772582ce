import { Stream, type Subscription } from "@/toolkit/stream";

export interface CustomNotification {
  readonly name: string;
  readonly data: unknown;
}

type Handler = (notification: CustomNotification) => void;

/**
 * The app's named events. A handler runs after the code that posted the event; an event that
 * nobody observes yet is lost.
 */
export class NotificationCenter {
  static readonly instance = new NotificationCenter();

  private readonly channels = new Map<string, Stream<CustomNotification>>();
  private readonly registrations = new Map<object, Subscription[]>();

  private constructor() {}

  /** The caller cancels the subscription itself. */
  addObserverForName(name: string, handler: Handler): Subscription {
    const channel = this.channels.get(name) ?? new Stream<CustomNotification>();
    this.channels.set(name, channel);
    return channel.listen(handler);
  }

  /** The handler stays until `removeObserver(observer)`. */
  addObserverWithName(observer: object, name: string, handler: Handler): void {
    const subscriptions = this.registrations.get(observer) ?? [];
    this.registrations.set(observer, subscriptions);
    subscriptions.push(this.addObserverForName(name, handler));
  }

  removeObserver(observer: object): void {
    for (const subscription of this.registrations.get(observer) ?? []) subscription.cancel();
    this.registrations.delete(observer);
  }

  postNotificationWithName(name: string, { data }: { data?: unknown } = {}): void {
    this.channels.get(name)?.add({ name, data: data ?? null });
  }
}
