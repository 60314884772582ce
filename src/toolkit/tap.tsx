import type { KeyboardEvent, MouseEvent } from "react";
import { boxStyle } from "@/toolkit/box_style";
import type { BoxProps } from "@/toolkit/layout";

interface TapProps extends BoxProps {
  /** Without it the view is shown as disabled. */
  onTap?: (() => void) | undefined;
  /** What the view says to those who do not see it, where its text does not say it. */
  label?: string | undefined;
  role?: "button" | "tab" | "checkbox" | "radio" | "link" | undefined;
  selected?: boolean | undefined;
  /** Whether the view fades while it is pressed. */
  feedback?: boolean | undefined;
}

/** Whatever can be tapped, by finger, mouse or keyboard. The innermost one takes the tap. */
export function Tap(props: TapProps) {
  const { ref, onTap, label, role = "button", selected, feedback = true, children } = props;
  const tap = (event: MouseEvent | KeyboardEvent) => {
    if (!onTap) return;
    event.stopPropagation();
    onTap();
  };
  const pressKey = (event: KeyboardEvent) => {
    if (event.target !== event.currentTarget || (event.key !== "Enter" && event.key !== " "))
      return;
    event.preventDefault();
    if (!event.repeat) tap(event);
  };
  const state = role === "tab" ? { "aria-selected": selected } : { "aria-checked": selected };
  return (
    <div
      ref={ref}
      className={feedback ? "tap feedback" : "tap"}
      role={role}
      aria-label={label}
      aria-disabled={onTap ? undefined : true}
      {...(selected === undefined ? {} : state)}
      tabIndex={onTap ? 0 : -1}
      style={boxStyle(props)}
      onClick={tap}
      onKeyDown={pressKey}
    >
      {children}
    </div>
  );
}
