import type { CallFacts } from "@/chat/manager/call_engine";
import type { VideoChatState } from "@/chat/model/video_chat_state";
import { Completer } from "@/toolkit/completer";
import { Timer } from "@/toolkit/timer";

/** From one reset of a call to the next: what was begun in it does nothing after its end. */
export class CallRun {
  private readonly timers = new Set<Timer>();
  private readonly over = new Completer();

  constructor(private readonly call: Pick<CallFacts, "chatState">) {}

  get isOver(): boolean {
    return this.over.isCompleted;
  }

  get ended(): Promise<void> {
    return this.over.promise;
  }

  /** `only` names the state in which the call must be then. */
  later(delay: number, action: () => void, only?: VideoChatState): Timer {
    const timer = Timer.once(delay, () => {
      this.timers.delete(timer);
      if (only === undefined || only === this.call.chatState) action();
    });
    this.timers.add(timer);
    if (this.isOver) timer.cancel();
    return timer;
  }

  /** For replies and other events that may come late. */
  take<A extends unknown[]>(action: (...args: A) => void): (...args: A) => void {
    return (...args) => {
      if (!this.isOver) action(...args);
    };
  }

  end(): void {
    this.over.complete();
    for (const timer of this.timers) timer.cancel();
  }
}
