/*
 * Joins the app and the demo phone inside one page by passing messages, as a native host would.
 * What the app sends arrives in `send`, which has the phone answer calls, settles the phone's own
 * calls and notes the channels listened to. What goes to the app passes through `deliver`.
 * Messages are cloned both ways, so the two sides share no objects and can send only what
 * `structuredClone` can copy.
 */
import {
  type Host,
  HostError,
  type HostFailure,
  type HostMessage,
  type Surface,
} from "@/toolkit/channel";
import { Completer } from "@/toolkit/completer";

export interface AppCall {
  channel: string;
  method: string;
  args: unknown;
}

/** The phone at the other end. */
export interface Answerer {
  answerCall(call: AppCall): Promise<unknown>;
  fill(place: HTMLElement, surface: Surface): () => void;
}

/**
 * The line to the app. It stays when a page of tests starts another phone, since the app tells only
 * once what it listens to.
 */
class AppLine implements Host {
  /**
   * Undefined until the app side sets it; `appRuns` is derived from it, and `deliver` throws
   * before then.
   */
  receive?: (message: HostMessage) => void;
  private phone: Answerer | undefined;
  private nextId = 1;
  private readonly listening = new Set<string>();
  /**
   * The phone's calls that the app has not answered yet, by their ids.
   */
  private readonly calls = new Map<number, Completer<unknown>>();

  connect(phone: Answerer): void {
    this.phone = phone;
    window.nativeHost = this;
  }

  get appRuns(): boolean {
    return this.receive !== undefined;
  }

  /**
   * The promise settles when the app sends a reply or failure with the same id.
   */
  call(call: AppCall): Promise<unknown> {
    const reply = new Completer<unknown>();
    const id = this.nextId++;
    this.calls.set(id, reply);
    this.deliver({ type: "call", id, ...call, args: call.args ?? null });
    return reply.promise;
  }

  emit(channel: string, value: unknown): void {
    // A value for a channel that nobody listens to is dropped, not kept for later.
    if (this.listening.has(channel)) this.deliver({ type: "event", channel, value });
  }

  emitError(channel: string, error: HostFailure): void {
    if (this.listening.has(channel)) this.deliver({ type: "eventError", channel, error });
  }

  send(sent: HostMessage): void {
    const message = structuredClone(sent);
    switch (message.type) {
      case "call":
        void this.answer(message.id, message);
        break;
      case "reply":
        this.takeCall(message.id)?.complete(message.value);
        break;
      case "failure":
        this.takeCall(message.id)?.completeError(new HostError(message.error));
        break;
      case "listen":
        this.listening.add(message.channel);
        break;
      case "cancel":
        this.listening.delete(message.channel);
        break;
      // Events go only from the phone to the app, so one that comes this way is ignored.
      case "event":
      case "eventError":
        break;
    }
  }

  fill(place: HTMLElement, surface: Surface): () => void {
    return this.phone?.fill(place, surface) ?? (() => {});
  }

  private deliver(message: HostMessage): void {
    if (!this.receive) throw new Error("The app does not run");
    this.receive(structuredClone(message));
  }

  /**
   * Takes the call out of the map, so a second answer to the same id finds nothing and does no
   * harm.
   */
  private takeCall(id: number): Completer<unknown> | undefined {
    const call = this.calls.get(id);
    this.calls.delete(id);
    return call;
  }

  private async answer(id: number, { channel, method, args }: AppCall): Promise<void> {
    try {
      const value = await this.phone?.answerCall({ channel, method, args });
      // Inside the `try` on purpose of the result: a value that cannot be cloned throws here and
      // reaches the app as a failure, so its call does not hang.
      this.deliver({ type: "reply", id, value: value ?? null });
    } catch (error) {
      this.deliver({ type: "failure", id, error: failureOf(error) });
    }
  }
}

export const appLine = new AppLine();

function failureOf(error: unknown): HostFailure {
  return isFailure(error) ? error : HostError.from(error);
}

function isFailure(error: unknown): error is HostFailure {
  // Plain objects with a text as `code` pass as they are. Errors are excluded even if they have
  // such a code, and go through `HostError.from`.
  if (typeof error !== "object" || error === null || error instanceof Error) return false;
  return "code" in error && typeof error.code === "string";
}
