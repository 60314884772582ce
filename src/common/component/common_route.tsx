import { type ReactNode, useContext, useMemo } from "react";
import { BasePageRoute, type BasePageRouteOptions } from "@/common/component/base_page_route";
import { Animated } from "@/toolkit/animated";
import { cubic, curved } from "@/toolkit/animation";
import { Box, Column } from "@/toolkit/layout";
import { ViewContextSlot } from "@/toolkit/view_context";

/** A place as fractions of the page's own width and height. */
type Offset = readonly [x: number, y: number];

export interface OffsetTween {
  begin: Offset;
  end: Offset;
}

interface CommonPageRouteOptions extends BasePageRouteOptions {
  enterAnim?: OffsetTween | undefined;
  /** Runs when the free area above a partial page is tapped. */
  onClose?: (() => void) | undefined;
  /** The part of the screen's height that the page takes. */
  pageHeightRatio?: number;
}

const fromRight: OffsetTween = { begin: [1, 0], end: [0, 0] };
const offScreen: OffsetTween = { begin: [1, 0], end: [1, 0] };
const openingCurve = cubic(0.32, 0.94, 0.6, 1);
const closingCurve = cubic(0.48, 0.04, 0.52, 0.96);

/** The route of nearly every page. */
export class CommonPageRoute<T = unknown> extends BasePageRoute<T> {
  readonly onClose: (() => void) | undefined;
  private readonly enterAnim: OffsetTween | undefined;
  private readonly pageHeightRatio: number;
  private readonly progress = curved(this.animation, openingCurve, closingCurve);
  private hasOpened = false;

  constructor({ enterAnim, onClose, pageHeightRatio = 1, ...options }: CommonPageRouteOptions) {
    super(options);
    this.enterAnim = enterAnim;
    this.onClose = onClose;
    this.pageHeightRatio = pageHeightRatio;
  }

  override get opaque(): boolean {
    return this.pageHeightRatio >= 1;
  }

  override buildTransitions(content: ReactNode): ReactNode {
    const style = (value: number) => ({
      transform: this.positionAt(this.isSwiped ? value : this.progress.value),
    });
    return (
      <Animated by={this.animation} style={style}>
        {this.opaque ? content : this.buildPartialPage(content)}
      </Animated>
    );
  }

  private positionAt(progress: number): string {
    const { begin, end } = this.way;
    const [x, y] = [0, 1].map((axis) => {
      const from = begin[axis] ?? 0;
      return `${(from + ((end[axis] ?? 0) - from) * progress) * 100}%`;
    });
    return `translate(${x}, ${y})`;
  }

  /** A page that is closed while it still opens goes back the way it came. */
  private get way(): OffsetTween {
    if (this.disableDismissAnimation) return offScreen;
    this.hasOpened ||= this.animation.status === "completed";
    return this.hasOpened ? fromRight : (this.enterAnim ?? fromRight);
  }

  private buildPartialPage(content: ReactNode): ReactNode {
    return (
      <div className="fill" onClick={this.onClose}>
        <PartialPage heightRatio={this.pageHeightRatio}>{content}</PartialPage>
      </div>
    );
  }
}

function PartialPage({ heightRatio, children }: { heightRatio: number; children: ReactNode }) {
  const outer = useContext(ViewContextSlot);
  const context = useMemo(
    () => outer.with({ screen: outer.screen.with({ padding: { top: 0 } }) }),
    [outer],
  );
  return (
    <ViewContextSlot value={context}>
      <Column left={0} right={0} bottom={0} height={`${heightRatio * 100}%`} cross="stretch">
        {/* A page that does not fill its place stands at the bottom. */}
        <Box flex={1} />
        {children}
      </Column>
    </ViewContextSlot>
  );
}
