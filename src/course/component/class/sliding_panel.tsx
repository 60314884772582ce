import type { ReactNode } from "react";
import { useViewContext } from "@/toolkit/view_context";
import "@/course/component/class/sliding_panel.css";

interface SlidingPanelProps {
  isVisible: boolean;
  /** A tap beside the panel. */
  onClose: () => void;
  children: ReactNode;
}

/** Of the screen's height. */
const share = 0.784;

/** A dark sheet at the right edge of a film. */
export function SlidingPanel({ isVisible, onClose, children }: SlidingPanelProps) {
  const { height } = useViewContext().screen;
  return (
    <div className={`sliding-panel${isVisible ? "" : " away"}`} inert={!isVisible}>
      <div style={{ flex: 1 }} onClick={onClose} />
      <div className="sheet" style={{ width: height * share }}>
        {children}
      </div>
    </div>
  );
}
