import { type ReactNode, useContext, useMemo, useRef } from "react";
import { Boundary } from "@/toolkit/boundary";
import { Derived } from "@/toolkit/live";
import { State } from "@/toolkit/state";
import { ViewContextSlot } from "@/toolkit/view_context";

interface PartProps {
  /** For a page beside others: whether it is the one in front, as live values say. */
  isFront?: (() => boolean) | undefined;
  build: () => ReactNode;
}

/**
 * A piece of the screen that lives by itself: a tab, a page of a pager, a row. It is built again
 * only for another `build` or for what that has read, and one that throws costs only itself.
 */
export function Part({ isFront, build }: PartProps) {
  const outer = useContext(ViewContextSlot);
  const latest = useRef(isFront);
  latest.current = isFront;
  const isPage = isFront !== undefined;
  const context = useMemo(() => {
    if (!isPage) return outer;
    return outer.with({ front: new Derived(() => outer.front.value && !!latest.current?.()) });
  }, [outer, isPage]);
  return (
    <ViewContextSlot value={context}>
      <Boundary fallback={(error, tryAgain) => isPage && outer.errorView(error, tryAgain)}>
        <Content build={build} />
      </Boundary>
    </ViewContextSlot>
  );
}

interface ContentProps {
  build: () => ReactNode;
}

class Content extends State<ContentProps> {
  override shouldComponentUpdate(next: ContentProps): boolean {
    return next.build !== this.props.build;
  }

  protected build(): ReactNode {
    return this.props.build();
  }
}
