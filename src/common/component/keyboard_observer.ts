import { afterFrame } from "@/toolkit/frame";
import type { State } from "@/toolkit/state";

/** How long pages take to make room for the keyboard. */
export const getKeyboardDuration = () => 200;

// oxlint-disable-next-line typescript/no-explicit-any
type StateClass = abstract new (...args: any[]) => State<any>;

/** Tells a page when the soft keyboard comes and goes. */
export function KeyboardObserver<B extends StateClass>(Base: B) {
  abstract class Observer extends Base {
    private metrics: string | undefined;

    get keyboardHeight(): number {
      return this.context.screen.keyboardHeight;
    }

    abstract onKeyboardVisibilityChange(visible: boolean): void;

    protected override didChangeDependencies(): void {
      super.didChangeDependencies();
      const { keyboardHeight, height } = this.context.screen;
      const metrics = `${keyboardHeight} ${height}`;
      if (this.metrics !== undefined && this.metrics !== metrics) {
        afterFrame(() => {
          if (this.mounted) this.onKeyboardVisibilityChange(this.keyboardHeight > 0);
        });
      }
      this.metrics = metrics;
    }
  }
  return Observer;
}
