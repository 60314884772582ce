import { Completer } from "@/toolkit/completer";
import { Stream } from "@/toolkit/stream";

/**
 * The native host that the page runs in. It puts itself on `window.nativeHost` before the first
 * script runs. Messages hold plain objects, lists, texts, numbers, truth values, null and
 * `Uint8Array`, nothing else.
 */
export interface Host {
  /** From the app to the host. */
  send(message: HostMessage): void;
  /** From the host to the app; set by the app before its first message. */
  receive?: (message: HostMessage) => void;
  /** Fills `element` with a picture of the host's until the returned function is called. */
  fill(element: HTMLElement, surface: Surface): () => void;
}

export type HostMessage =
  | { type: "call"; id: number; channel: string; method: string; args: unknown }
  | { type: "reply"; id: number; value: unknown }
  | { type: "failure"; id: number; error: HostFailure }
  | { type: "listen"; channel: string }
  | { type: "cancel"; channel: string }
  | { type: "event"; channel: string; value: unknown }
  | { type: "eventError"; channel: string; error: HostFailure };

export interface HostFailure {
  code: string;
  message?: string | null;
  details?: unknown;
}

/**
 * What the host shows: a texture by the number that it has told, or a view of its own. The types of
 * views are "web_page" (a page by its `url`), "DuetBgView" (the dubbing's film with the learner in
 * it), and on Android "RtcLocalView" and "RtcRemoteView" (the two sides of a call).
 */
export type Surface = { texture: number } | { viewType: string; args?: unknown };

declare global {
  interface Window {
    nativeHost?: Host;
  }
}

/** An error that the host answered, or that a handler of the app answers to the host. */
export class HostError extends Error {
  readonly code: string;
  readonly details: unknown;

  constructor(failure: HostFailure) {
    super(failure.message ?? failure.code);
    this.name = "HostError";
    this.code = failure.code;
    this.details = failure.details ?? null;
  }

  static from(error: unknown): HostFailure {
    if (error instanceof HostError) {
      return { code: error.code, message: error.message, details: error.details };
    }
    return { code: "error", message: error instanceof Error ? error.message : String(error) };
  }
}

type Handler = (method: string, args: unknown) => unknown;

/** Carries the messages of all channels over the one host. */
class Messenger {
  private host: Host | undefined;
  /** Begins anywhere, so that a late reply to the page before finds no call of this one. */
  private nextId = Math.floor(Math.random() * 2 ** 30);
  private readonly calls = new Map<number, Completer<unknown>>();
  private readonly handlers = new Map<string, Handler>();
  private readonly streams = new Map<string, Stream<unknown>>();

  call(channel: string, method: string, args: unknown): Promise<unknown> {
    const reply = new Completer<unknown>();
    const id = this.nextId++;
    this.calls.set(id, reply);
    this.connect().send({ type: "call", id, channel, method, args: args ?? null });
    return reply.promise;
  }

  handle(channel: string, handler: Handler | undefined): void {
    this.connect();
    if (handler) this.handlers.set(channel, handler);
    else this.handlers.delete(channel);
  }

  events(channel: string): Stream<unknown> {
    let stream = this.streams.get(channel);
    if (!stream) {
      stream = new Stream({
        onListen: () => this.connect().send({ type: "listen", channel }),
        onCancel: () => this.connect().send({ type: "cancel", channel }),
      });
      this.streams.set(channel, stream);
    }
    return stream;
  }

  fill(element: HTMLElement, surface: Surface): () => void {
    return this.connect().fill(element, surface);
  }

  private connect(): Host {
    const host = window.nativeHost;
    if (!host) throw new Error("The app runs in a host: window.nativeHost is missing");
    if (host !== this.host) {
      this.host = host;
      host.receive = (message) => this.receive(host, message);
    }
    return host;
  }

  private receive(host: Host, message: HostMessage): void {
    switch (message.type) {
      case "reply":
        this.takeCall(message.id)?.complete(message.value ?? null);
        break;
      case "failure":
        this.takeCall(message.id)?.completeError(new HostError(message.error));
        break;
      case "event":
        this.streams.get(message.channel)?.add(message.value);
        break;
      case "eventError":
        this.streams.get(message.channel)?.addError(new HostError(message.error));
        break;
      case "call":
        void this.answer(host, message);
        break;
      case "listen":
      case "cancel":
        break;
    }
  }

  private takeCall(id: number) {
    const call = this.calls.get(id);
    this.calls.delete(id);
    return call;
  }

  private async answer(host: Host, call: HostMessage & { type: "call" }): Promise<void> {
    const { id, channel, method, args } = call;
    try {
      const handler = this.handlers.get(channel);
      if (!handler) throw new HostError({ code: "unhandled", message: `${channel} ${method}` });
      const value = await handler(method, args);
      host.send({ type: "reply", id, value: value ?? null });
    } catch (error) {
      host.send({ type: "failure", id, error: HostError.from(error) });
    }
  }
}

export const messenger = new Messenger();

// A method takes one object of named arguments, or none.
type Methods<M> = { [K in keyof M]: (args: never) => unknown };
type Args<F> = F extends (...args: infer A) => unknown ? A : never;
type Reply<F> = F extends (...args: never[]) => infer R ? Awaited<R> : never;

/** What answers the methods `M` of a channel; on both sides a reply may come later. */
export type MethodHandlers<M> = {
  [K in keyof M]: (...args: Args<M[K]>) => Reply<M[K]> | Promise<Reply<M[K]>>;
};

/** Calls with a reply: `M` are the host's methods, `H` those that the host calls in the app. */
export class MethodChannel<M extends Methods<M>, H extends Methods<H> = {}> {
  declare readonly hostCalls?: H;

  constructor(readonly name: string) {}

  /** The call leaves at once. The reply is null where the host answers nothing. */
  invoke<K extends keyof M & string>(method: K, ...args: Args<M[K]>): Promise<Reply<M[K]> | null> {
    return messenger.call(this.name, method, args[0]) as Promise<Reply<M[K]> | null>;
  }

  /** Other methods are answered with null: a newer host may have more of them. */
  handle(handlers: MethodHandlers<H>): void {
    messenger.handle(this.name, (method, args) =>
      (handlers as Record<string, (args: unknown) => unknown>)[method]?.(args),
    );
  }
}

/** Events of the host. It is asked for them while somebody listens. */
export class EventChannel<T> {
  constructor(readonly name: string) {}

  get stream(): Stream<T> {
    return messenger.events(this.name) as Stream<T>;
  }
}

/** Plain texts, each answered by a text. */
export class TextChannel {
  constructor(readonly name: string) {}

  async send(text: string): Promise<string | null> {
    return (await messenger.call(this.name, "", text)) as string | null;
  }

  handle(handler: ((text: string) => string | Promise<string>) | undefined): void {
    messenger.handle(this.name, handler && ((_, text) => handler(text as string)));
  }
}
