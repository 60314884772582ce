import { ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { watchLearner } from "@/common/util/learner";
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
    this.own(ReachabilityPlugin.instance.whenConnected(callback));
  }

  observeLoginStatusChange(callback: (isLogin: boolean) => void): void {
    NotificationCenter.instance.addObserverWithName(this, "loginStatusChange", ({ data }) =>
      callback(data === true),
    );
  }

  /** Tells of another learner only, not of who has been here since before the app knew her. */
  observeLearner(callback: () => void): void {
    let isHere = watchLearner();
    this.observeLoginStatusChange(() => {
      if (isHere()) return;
      isHere = watchLearner();
      callback();
    });
  }

  protected override dispose(): void {
    NotificationCenter.instance.removeObserver(this);
    super.dispose();
  }
}
