import {
  type CSSProperties,
  type ReactNode,
  useContext,
  useLayoutEffect,
  useMemo,
  useRef,
} from "react";
import { attachSheetDrag } from "@/common/component/sheet_drag";
import { applyTextScaleFactor } from "@/common/component/text_scale";
import { type Scene, type SceneRoute, startFpsMonitor } from "@/common/util/common_page_observer";
import type { Showing, ShowOwner } from "@/common/util/show_owner";
import { Animated } from "@/toolkit/animated";
import { Box } from "@/toolkit/layout";
import { Route } from "@/toolkit/route";
import { useViewContext, type ViewContext, ViewContextSlot } from "@/toolkit/view_context";
import "@/common/component/common_bottom_sheet.css";

/** The share of the screen's height that a tall sheet takes: messages, or a list of topics. */
export const tallSheetRatio = 0.8950892857142857;

interface SheetOptions {
  /** The name of the content, under which its frame rate is reported. */
  name: string;
  builder: (context: ViewContext) => ReactNode;
  /** The largest share of the screen's height that the sheet takes. */
  heightRatio?: number | undefined;
  /** Lets the sheet take the whole height. */
  isScrollControlled?: boolean | undefined;
  /** Gives the content all the height that the sheet may take, as a page or a list needs it. */
  fill?: boolean | undefined;
  /** Whether a tap outside closes the sheet; a drag always does. */
  isDismissible?: boolean | undefined;
  /** Of the upper corners. */
  borderRadius?: number | undefined;
}

interface ShowSheetOptions extends SheetOptions {
  context: ViewContext | undefined;
  owner?: ShowOwner | undefined;
}

/** Answers what the sheet was closed with, and null when it was closed without a value. */
export async function showCommonModalBottomSheet<T>(options: ShowSheetOptions): Promise<T | null> {
  const { context, owner, ...sheet } = options;
  if (!context) return null;
  const route = new ModalBottomSheetRoute<T>(sheet);
  const showing: Showing = { route };
  owner?.add(showing);
  try {
    return (await context.navigator.push(route)) ?? null;
  } finally {
    owner?.remove(showing);
  }
}

class ModalBottomSheetRoute<T = unknown> extends Route<T> implements SceneRoute {
  readonly kind = "sheet";
  readonly scene: Scene;
  private isBuilt = false;

  constructor(private readonly options: SheetOptions) {
    super({ name: "bottom sheet" });
    this.scene = { name: options.name, markers: [] };
  }

  override get transitionDuration(): number {
    return 200;
  }

  override get barrierColor(): number {
    return 0x8a000000;
  }

  override get barrierDismissible(): boolean {
    return this.options.isDismissible ?? true;
  }

  override get barrierLabel(): string {
    return "关闭";
  }

  build(context: ViewContext): ReactNode {
    if (!this.isBuilt) startFpsMonitor(this.scene);
    this.isBuilt = true;
    return (
      <Sheet route={this} options={this.options}>
        {applyTextScaleFactor(this.options.builder(context))}
      </Sheet>
    );
  }
}

interface SheetProps {
  route: ModalBottomSheetRoute;
  options: SheetOptions;
  children: ReactNode;
}

function Sheet({ route, options, children }: SheetProps) {
  const { heightRatio = 9 / 16, isScrollControlled, fill, borderRadius = 0 } = options;
  const { accessibleNavigation } = useViewContext().screen;
  const outer = useContext(ViewContextSlot);
  const context = useMemo(
    () => outer.with({ screen: outer.screen.with({ padding: { top: 0 } }) }),
    [outer],
  );
  const surface = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (surface.current) return attachSheetDrag(surface.current, route);
  }, [route]);

  const height = isScrollControlled ? "100%" : `${heightRatio * 100}%`;
  const rise = (value: number) => ({
    transform: `translateY(${accessibleNavigation ? 0 : (1 - value) * 100}%)`,
  });
  return (
    <ViewContextSlot value={context}>
      <div className="place-bottom" style={{ "--sheet-height": height } as CSSProperties}>
        <Animated
          by={route.animation}
          className={`sheet-surface ${fill ? "filled" : ""}`}
          style={rise}
        >
          <Box ref={surface} radius={[borderRadius, borderRadius, 0, 0]}>
            {children}
          </Box>
        </Animated>
      </div>
    </ViewContextSlot>
  );
}
