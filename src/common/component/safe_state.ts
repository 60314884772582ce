import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";

import { NotificationCenter } from "@/common/util/notification_center";
import type { Insets } from "@/toolkit/platform_channel";
import { State } from "@/toolkit/state";

/** The base of most pages: whatever it starts ends with it. */
export abstract class SafeState<P extends object = {}> extends State<P> {
  get padding(): Insets {
    return this.context.screen.padding;
  }

  /** Builds the view again; can be handed on as a callback. */
  readonly updateUI = (): void => this.setState();

  /** Calls `callback` whenever the phone gets another connection, not for the one it has. */
  whenNetworkConnected(callback: () => void): void {
    const changes = ReachabilityPlugin.instance.onReachabilityChanged;
    const listener = (status: NetworkStatus) => {
      if (status !== NetworkStatus.notReachable) callback();
    };
    this.own(changes.listen(listener));
  }

  observeLoginStatusChange(callback: (isLogin: boolean) => void): void {
    NotificationCenter.instance.addObserverWithName(this, "loginStatusChange", ({ data }) =>
      callback(data === true),
    );
  }

  protected override dispose(): void {
    NotificationCenter.instance.removeObserver(this);
    super.dispose();
  }
}
