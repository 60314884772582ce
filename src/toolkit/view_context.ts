import { createContext, type ReactNode, useContext, useEffect, useMemo, useReducer } from "react";
import { requestBuild } from "@/toolkit/build_queue";
import { Live, type Reader, stopFollowing } from "@/toolkit/live";
import type { Navigator } from "@/toolkit/navigator";
import type { Overlay } from "@/toolkit/overlay";
import type { Route } from "@/toolkit/route";
import { Screen } from "@/toolkit/screen";

/** Stands in the place of a page in which a view threw; `tryAgain` builds the page anew. */
export type ErrorView = (error: unknown, tryAgain: () => void) => ReactNode;

interface Place {
  navigator?: Navigator;
  overlay?: Overlay;
  route?: Route;
  errorView?: ErrorView;
}

/** Where a view stands. It is one object for all views of a place and never changes. */
export class ViewContext {
  constructor(
    private readonly place: Place = {},
    readonly screen = new Screen(),
    /**
     * Whether the learner has the view before her: the app is not in the background, no page lies
     * over the view, its tab is chosen and its pager is bound for it. A dialog covers nothing.
     */
    readonly front: Readonly<Live<boolean>> = new Live(true),
  ) {}

  get navigator(): Navigator {
    if (!this.place.navigator) throw new Error("This view stands in no navigator");
    return this.place.navigator;
  }

  /** Holds what is shown above all routes. */
  get overlay(): Overlay {
    if (!this.place.overlay) throw new Error("This view stands in no app");
    return this.place.overlay;
  }

  /** The route that the view is a part of; none for what lies above all routes. */
  get route(): Route | undefined {
    return this.place.route;
  }

  get errorView(): ErrorView {
    return this.place.errorView ?? (() => null);
  }

  with(changes: Place & { screen?: Screen; front?: Readonly<Live<boolean>> }): ViewContext {
    const { screen = this.screen, front = this.front, ...place } = changes;
    return new ViewContext({ ...this.place, ...place }, screen, front);
  }
}

export const ViewContextSlot = createContext(new ViewContext());

/** Builds a function component again when what it reads with the answer has changed. */
function useReader(): Reader {
  const [, buildNow] = useReducer((count: number) => count + 1, 0);
  const reader = useMemo<Reader>(() => {
    const view = { buildNow };
    return { follows: new Set(), valueChanged: () => requestBuild(view) };
  }, []);
  useEffect(() => () => stopFollowing(reader), [reader]);
  return reader;
}

/** The value as a function component sees it. */
export function useLive<T>(live: Readonly<Live<T>>): T {
  return live.read(useReader());
}

/** The context of a function component, which follows what it reads of the screen. */
export function useViewContext(): ViewContext {
  const context = useContext(ViewContextSlot);
  const reader = useReader();
  return useMemo(() => context.with({ screen: context.screen.readBy(reader) }), [context, reader]);
}
