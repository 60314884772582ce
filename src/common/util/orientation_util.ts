import { AllRouteAware } from "@/common/component/route_aware";
import { platform } from "@/toolkit/platform";
import type { Orientation } from "@/toolkit/platform_channel";
import type { State } from "@/toolkit/state";

export function forOrientation(orientation: Orientation): void {
  void platform.setOrientation(orientation);
}

// oxlint-disable-next-line typescript/no-explicit-any
type StateClass = abstract new (...args: any[]) => State<any>;

/** How often a page has turned the phone: only the last one that did turns it back. */
let turns = 0;

/** Turns the phone for a page that can be seen in landscape. */
export function LandscapeRightModeMixin<B extends StateClass>(Base: B) {
  abstract class Landscape extends AllRouteAware(Base) {
    abstract get isLandscapeRightMode(): boolean;
    /** Whether the phone turns back when the page goes. */
    abstract shouldDispose: boolean;
    lastTurn = 0;

    protected override initState(): void {
      super.initState();
      this.setOrientation();
    }

    setOrientation(): void {
      this.lastTurn = ++turns;
      if (this.isLandscapeRightMode) this.forceLandscapeRight();
      else this.forcePortraitUp();
    }

    forcePortraitUp(): void {
      forOrientation("portraitUp");
    }

    forceLandscapeRight(): void {
      forOrientation(platform.isIOS ? "landscapeRight" : "landscapeLeft");
    }

    protected override dispose(): void {
      if (this.shouldDispose && this.lastTurn === turns) this.forcePortraitUp();
      super.dispose();
    }
  }
  return Landscape;
}
