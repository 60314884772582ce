import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";

/** Is not built while it is hidden, and catches up when it comes to the front. */
export abstract class RestingState<P extends object = {}> extends SafeState<P> {
  private content: ReactNode;
  private isOutdated = false;

  protected abstract buildContent(): ReactNode;

  protected override frontChanged(isFront: boolean): void {
    if (isFront && this.isOutdated) this.setState();
  }

  protected build(): ReactNode {
    this.isOutdated = !this.isFront;
    if (!this.isOutdated) this.content = this.buildContent();
    return this.content;
  }
}
