import { createContext, useContext, useEffect, useMemo, useReducer } from "react";
import { Activity } from "@/toolkit/activity";
import { type Reader, stopFollowing } from "@/toolkit/follow";
import type { Navigator } from "@/toolkit/navigator";
import type { Overlay } from "@/toolkit/overlay";
import type { Route } from "@/toolkit/route";
import { Screen } from "@/toolkit/screen";

interface Place {
  navigator?: Navigator;
  overlay?: Overlay;
  route?: Route;
}

/** Where a view stands. It is one object for all views of a place and never changes. */
export class ViewContext {
  constructor(
    private readonly place: Place = {},
    readonly screen = new Screen(),
    readonly activity = new Activity(),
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

  with(changes: Place & { screen?: Screen; activity?: Activity }): ViewContext {
    const { screen = this.screen, activity = this.activity, ...place } = changes;
    return new ViewContext({ ...this.place, ...place }, screen, activity);
  }
}

export const ViewContextSlot = createContext(new ViewContext());

/** The context of a function component, which follows what it reads of the screen. */
export function useViewContext(): ViewContext {
  const context = useContext(ViewContextSlot);
  const [, rebuild] = useReducer((count: number) => count + 1, 0);
  const reader = useMemo<Reader>(() => ({ follows: new Set(), valueChanged: rebuild }), []);
  useEffect(() => () => stopFollowing(reader), [reader]);
  return useMemo(() => context.with({ screen: context.screen.readBy(reader) }), [context, reader]);
}
