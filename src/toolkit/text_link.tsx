/*
 * Shows children in a focusable span whose click or Enter calls `onTap`; the click goes no further
 * up.
 */
import type { ReactNode } from "react";

/** A link within a text. */
export function TextLink({ onTap, children }: { onTap: () => void; children: ReactNode }) {
  return (
    <span
      role="link"
      tabIndex={0}
      onClick={(event) => {
        event.stopPropagation();
        onTap();
      }}
      onKeyDown={({ key }) => key === "Enter" && onTap()}
    >
      {children}
    </span>
  );
}
