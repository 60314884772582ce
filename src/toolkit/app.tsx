import type { CSSProperties, ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { Navigator, type NavigatorObserver } from "@/toolkit/navigator";
import { Overlay, OverlayView } from "@/toolkit/overlay";
import { platform } from "@/toolkit/platform";
import { PageRoute } from "@/toolkit/route";
import { NavigatorView } from "@/toolkit/route_view";
import { setScreenSize } from "@/toolkit/screen";
import { dropStrayTaps } from "@/toolkit/stray_taps";
import { textFamilies } from "@/toolkit/text";
import {
  type ErrorView,
  useViewContext,
  ViewContext,
  ViewContextSlot,
} from "@/toolkit/view_context";
import "@/toolkit/toolkit.css";

export interface AppOptions {
  /** The element that the app fills. */
  screen: HTMLElement;
  home: () => ReactNode;
  observers?: readonly NavigatorObserver[];
  errorView: ErrorView;
  /** Is told of every error that a view threw. */
  onViewError: (error: unknown) => void;
}

export interface App {
  navigator: Navigator;
  overlay: Overlay;
  close(): void;
}

/** Shows the app: its first route is named "/" and carries `home`. */
export function runApp(options: AppOptions): App {
  const { screen, home, observers, errorView, onViewError } = options;
  const navigator = new Navigator(observers);
  const overlay = new Overlay();
  const context = new ViewContext(
    { navigator, overlay, errorView },
    undefined,
    platform.isInForeground,
  );

  const measure = () => {
    setScreenSize({ width: screen.clientWidth, height: screen.clientHeight });
  };
  const resizes = new ResizeObserver(measure);
  resizes.observe(screen);
  measure();

  void navigator.push(new PageRoute({ name: "/", builder: home }));
  // Before the views hear of a tap.
  const endGuard = dropStrayTaps(screen, navigator);
  const root = createRoot(screen, { onCaughtError: onViewError, onUncaughtError: onViewError });
  const view = (
    <ViewContextSlot value={context}>
      <Texts>
        <NavigatorView navigator={navigator} />
        <OverlayView overlay={overlay} />
      </Texts>
    </ViewContextSlot>
  );
  flushSync(() => root.render(view));
  return {
    navigator,
    overlay,
    close: () => {
      resizes.disconnect();
      endGuard();
      root.unmount();
    },
  };
}

/** Gives all texts their face and the size that the phone asks for. */
function Texts({ children }: { children: ReactNode }) {
  const { textScale } = useViewContext().screen;
  const style = { "--font": textFamilies, "--text-scale": textScale } as CSSProperties;
  return (
    <div className="fill app" style={style}>
      {children}
    </div>
  );
}

/** The back key closes the top route, and the app when nothing is left to close. */
export function startPlatform(app: () => App | undefined): Promise<void> {
  return platform.start(async () => (await app()?.navigator.maybePop()) ?? false);
}
