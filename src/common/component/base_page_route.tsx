import type { ReactNode } from "react";
import { applyTextScaleFactor } from "@/common/component/text_scale";
import { type SceneRoute, startFpsMonitor } from "@/common/util/common_page_observer";
import { Animated } from "@/toolkit/animated";
import { curved, Curves } from "@/toolkit/animation";
import type { PageView } from "@/toolkit/page";
import { PageRoute } from "@/toolkit/route";

export interface BasePageRouteOptions {
  page: PageView;
  name?: string | undefined;
  fullscreenDialog?: boolean;
}

/** The route of the app's pages: each page's frame rate is measured by itself. */
export class BasePageRoute<T = unknown> extends PageRoute<T> implements SceneRoute {
  readonly scene: PageView;
  /** Lets the page leave at once instead of sliding out. */
  disableDismissAnimation = false;
  private isBuilt = false;

  constructor({ page, ...options }: BasePageRouteOptions) {
    super({ ...options, builder: () => applyTextScaleFactor(page.view) });
    this.scene = page;
  }

  override build(...context: Parameters<PageRoute["build"]>): ReactNode {
    const view = super.build(...context);
    if (!this.isBuilt) startFpsMonitor(this.scene);
    this.isBuilt = true;
    return view;
  }
}

/** A page that rises from the bottom of the screen. */
export class SlideBottomRoute<T = unknown> extends BasePageRoute<T> {
  override get transitionDuration(): number {
    return 200;
  }

  /** A swipe to the side does not fit a page that leaves downwards. */
  override get canSwipeBack(): boolean {
    return false;
  }

  override buildTransitions(content: ReactNode): ReactNode {
    const position = curved(this.animation, Curves.easeInOut);
    const style = (value: number) => ({ transform: `translateY(${(1 - value) * 100}%)` });
    return (
      <Animated by={position} style={style}>
        {content}
      </Animated>
    );
  }
}
