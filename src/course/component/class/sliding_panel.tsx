import type { ReactNode } from "react";
import "@/course/component/class/sliding_panel.css";

interface SlidingPanelProps {
  isVisible: boolean;
  /** A tap beside the panel. */
  onClose: () => void;
  children: ReactNode;
}

/** A dark sheet at the right edge of a film. */
export function SlidingPanel({ isVisible, onClose, children }: SlidingPanelProps) {
  return (
    <div className={`sliding-panel${isVisible ? "" : " away"}`} inert={!isVisible}>
      <div style={{ flex: 1 }} onClick={onClose} />
      <div className="sheet">{children}</div>
    </div>
  );
}
