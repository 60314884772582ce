import { QZToast } from "@/common/component/toast";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { Completer } from "@/toolkit/completer";
import type { ViewContext } from "@/toolkit/view_context";

export async function hasNetwork(): Promise<boolean> {
  const status = await ReachabilityPlugin.instance.currentReachabilityStatus();
  return status !== NetworkStatus.notReachable;
}

/** Holds the page until the phone has a network; the learner may close the page meanwhile. */
export class NetworkWait {
  private readonly isOver = new Completer();

  constructor(private readonly context: ViewContext) {}

  /** Ends at once when there is a network, or when the page has gone. */
  async run(): Promise<void> {
    const changes = ReachabilityPlugin.instance.onReachabilityChanged.listen((status) => {
      if (status !== NetworkStatus.notReachable) this.end();
    });
    let dismiss = () => {};
    if (await hasNetwork()) this.end();
    else if (!this.isOver.isCompleted) {
      const options = { closeBtn: true, context: this.context };
      dismiss = QZToast.showProgressHud("等待网络恢复", options);
    }
    await this.isOver.promise;
    changes.cancel();
    dismiss();
  }

  end(): void {
    this.isOver.complete();
  }
}
