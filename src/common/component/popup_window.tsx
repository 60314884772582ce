import type { ReactNode } from "react";
import { homeKey } from "@/common/util/home_key";
import { rectOf } from "@/toolkit/measure";
import type { OverlayEntry } from "@/toolkit/overlay";
import { Timer } from "@/toolkit/timer";

interface PopupOptions {
  /** The popup's upper left corner, seen from that of the anchor. */
  offset: { x: number; y: number };
  /** Null keeps the popup until `dismiss`. */
  duration?: number | null;
}

let shown: OverlayEntry | undefined;
let end: Timer | undefined;

/** Shows one small view at a time beside another view, above all pages. */
export const PopupWindow = {
  showPopupWindow(view: ReactNode, anchor: Element, options: PopupOptions): void {
    const { offset, duration = 500 } = options;
    PopupWindow.dismiss();
    const { left, top } = rectOf(anchor);
    const place = { left: left + offset.x, top: top + offset.y };
    shown = homeKey.context?.overlay.insert(
      <div style={{ ...place, position: "absolute", width: "max-content" }}>{view}</div>,
    );
    if (duration !== null) PopupWindow.dismissIn(duration);
  },

  /** Ends what is shown now, and none that comes later. */
  dismissIn(time: number): void {
    end?.cancel();
    end = Timer.once(time, PopupWindow.dismiss);
  },

  dismiss(): void {
    end?.cancel();
    shown?.remove();
    shown = undefined;
  },
};
