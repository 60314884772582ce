import type { CSSProperties, KeyboardEvent, MouseEvent } from "react";
import { boxStyle } from "@/toolkit/box_style";
import { css } from "@/toolkit/color";
import type { BoxProps } from "@/toolkit/layout";

interface TapProps extends BoxProps {
  /** Without it the view is shown as disabled. */
  onTap?: (() => void) | undefined;
  /** What the view says to those who do not see it, where its text does not say it. */
  label?: string | undefined;
  role?: "button" | "tab" | "checkbox" | "radio" | "link" | "switch" | undefined;
  selected?: boolean | undefined;
  /** Whether the view fades while it is pressed. */
  feedback?: boolean | undefined;
  /** Laid over its colour while it is pressed, in place of the fading. */
  highlight?: number | undefined;
}

/** Whatever can be tapped, by finger, mouse or keyboard. The innermost one takes the tap. */
export function Tap(props: TapProps) {
  const { ref, onTap, label, role = "button", selected, feedback = true, children } = props;
  const { highlight } = props;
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
  const isHighlighted = highlight !== undefined && onTap;
  const look = feedback && highlight === undefined ? "tap feedback" : "tap";
  const state = role === "tab" ? { "aria-selected": selected } : { "aria-checked": selected };
  return (
    <div
      ref={ref}
      className={isHighlighted ? "tap highlighted" : look}
      role={role}
      aria-label={label}
      aria-disabled={onTap ? undefined : true}
      {...(selected === undefined ? {} : state)}
      tabIndex={onTap ? 0 : -1}
      style={{ ...boxStyle(props), ...highlightStyle(highlight) }}
      onClick={tap}
      onKeyDown={pressKey}
    >
      {children}
    </div>
  );
}

/** The colour that the class "highlighted" lays over a view while it is pressed. */
export function highlightStyle(color: number | undefined): CSSProperties {
  return color === undefined ? {} : ({ "--highlight": css(color) } as CSSProperties);
}
