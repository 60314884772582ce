import { type CSSProperties, type ReactNode, useContext, useMemo } from "react";
import { ViewContextSlot } from "@/toolkit/view_context";

const unscaled = { display: "contents", "--text-scale": 1 } as CSSProperties;

/** All screens are made for texts of their own size, whatever the phone's font size is. */
export function applyTextScaleFactor(view: ReactNode): ReactNode {
  return <Unscaled>{view}</Unscaled>;
}

function Unscaled({ children }: { children: ReactNode }) {
  const outer = useContext(ViewContextSlot);
  const context = useMemo(
    () => outer.with({ screen: outer.screen.with({ textScale: 1 }) }),
    [outer],
  );
  return (
    <ViewContextSlot value={context}>
      <div style={unscaled}>{children}</div>
    </ViewContextSlot>
  );
}
