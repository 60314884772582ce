import { type ReactNode, useContext, useMemo } from "react";
import { Activity } from "@/toolkit/activity";
import { ViewContextSlot } from "@/toolkit/view_context";

/** Shows one of its children; the others keep their state, hidden and with resting animations. */
export function IndexedStack({ index, children }: { index: number; children: ReactNode[] }) {
  return children.map((child, each) => (
    <Layer key={each} shown={each === index}>
      {child}
    </Layer>
  ));
}

function Layer({ shown, children }: { shown: boolean; children: ReactNode }) {
  const outer = useContext(ViewContextSlot);
  const context = useMemo(() => outer.with({ activity: new Activity(outer.activity) }), [outer]);
  context.activity.setRunning(shown);
  return (
    <ViewContextSlot value={context}>
      <div className={shown ? "fill" : "fill hidden-place"}>{children}</div>
    </ViewContextSlot>
  );
}
