import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";

import { NotificationCenter } from "@/common/util/notification_center";
import type { Insets } from "@/toolkit/platform_channel";
import { State } from "@/toolkit/state";
import type { Subscription } from "@/toolkit/stream";
import { Timer } from "@/toolkit/timer";

/** The base of most pages: whatever it starts ends with it. */
export abstract class SafeState<P extends object = {}> extends State<P> {
  private timers: Timer[] = [];
  private readonly subscriptions: Subscription[] = [];

  get padding(): Insets {
    return this.context.screen.padding;
  }

  /** Builds the view again; can be handed on as a callback. */
  readonly updateUI = (): void => this.setState();

  createTimerBindingState(delay: number, callback: () => void): Timer {
    return this.own(Timer.once(delay, callback));
  }

  createTimerPeriodicBindingState(period: number, callback: (timer: Timer) => void): Timer {
    return this.own(Timer.periodic(period, callback));
  }

  cancelTimer(timer: Timer | undefined): void {
    timer?.cancel();
    this.timers = this.timers.filter((each) => each !== timer);
  }

  /** Calls `callback` whenever the phone gets another connection, not for the one it has. */
  whenNetworkConnected(callback: () => void): void {
    const changes = ReachabilityPlugin.instance.onReachabilityChanged;
    const subscription = changes.listen((status) => {
      if (status !== NetworkStatus.notReachable) callback();
    });
    this.subscriptions.push(subscription);
  }

  observeLoginStatusChange(callback: (isLogin: boolean) => void): void {
    NotificationCenter.instance.addObserverWithName(this, "loginStatusChange", ({ data }) =>
      callback(data === true),
    );
  }

  protected override dispose(): void {
    for (const timer of this.timers) timer.cancel();
    for (const subscription of this.subscriptions) subscription.cancel();
    NotificationCenter.instance.removeObserver(this);
    super.dispose();
  }

  private own(timer: Timer): Timer {
    // What was awaited may come after the page has gone.
    if (this.mounted) this.timers.push(timer);
    else timer.cancel();
    return timer;
  }
}
