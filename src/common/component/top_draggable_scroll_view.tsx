import type { ReactNode } from "react";

/** Around a list in a sheet: pulled down at its top, the list gives the finger to the sheet. */
export function TopDraggableScrollView({ children }: { children: ReactNode }) {
  return (
    <div className="top-draggable" style={{ display: "contents" }}>
      {children}
    </div>
  );
}
