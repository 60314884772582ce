import { useLayoutEffect, useRef } from "react";
import { type BoxStyle, boxStyle } from "@/toolkit/box_style";
import { messenger, type Surface } from "@/toolkit/channel";

/** A place in the page that the host fills: with a player's texture, or with a view of its own. */
export function HostSurface({ surface, ...style }: BoxStyle & { surface: Surface }) {
  const element = useRef<HTMLDivElement>(null);
  const key = JSON.stringify(surface);
  useLayoutEffect(() => {
    if (!element.current) return;
    try {
      return messenger.fill(element.current, surface);
    } catch {
      // A player may be gone already: its place stays empty.
      return;
    }
  }, [key]);
  return <div ref={element} style={{ position: "relative", ...boxStyle(style) }} />;
}
