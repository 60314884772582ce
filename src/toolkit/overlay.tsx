/*
 * Keeps the list of views that lie above the routes and draws them. `insert` and `remove` put a
 * new list in place and tell the listeners, whereupon `OverlayView` reads it again. A view that
 * throws draws nothing and leaves the others alone.
 */
import { type ReactNode, useSyncExternalStore } from "react";
import { Boundary } from "@/toolkit/boundary";

export interface OverlayEntry {
  remove(): void;
}

interface Entry {
  key: number;
  view: ReactNode;
}

/** Views above all routes, in the order in which they came. */
export class Overlay {
  private entries: readonly Entry[] = [];
  private nextKey = 1;
  private readonly listeners = new Set<() => void>();

  insert(view: ReactNode): OverlayEntry {
    const entry = { key: this.nextKey++, view };
    this.show([...this.entries, entry]);
    return { remove: () => this.show(this.entries.filter((each) => each !== entry)) };
  }

  get shown(): readonly Entry[] {
    return this.entries;
  }

  readonly listen = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  /**
   * Needs a new array each time: `useSyncExternalStore` compares by identity and would miss a
   * change made in place.
   */
  private show(entries: readonly Entry[]): void {
    this.entries = entries;
    for (const listener of [...this.listeners]) listener();
  }
}

export function OverlayView({ overlay }: { overlay: Overlay }) {
  const entries = useSyncExternalStore(overlay.listen, () => overlay.shown);
  return entries.map(({ key, view }) => (
    <div key={key} className="fill overlay">
      <Boundary fallback={() => null}>{view}</Boundary>
    </div>
  ));
}
