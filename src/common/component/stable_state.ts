import type { ReactNode } from "react";
import { State } from "@/toolkit/state";

/** For views that are expensive to build: they are built again only after `prepareRefresh`. */
export abstract class StableState<P extends object = {}> extends State<P> {
  private content: { view: ReactNode } | undefined;

  protected abstract buildContent(): ReactNode;

  prepareRefresh(): void {
    this.content = undefined;
  }

  protected build(): ReactNode {
    this.content ??= { view: this.buildContent() };
    return this.content.view;
  }
}
