/*
 * Wraps content in a box without layout of its own and turns a press that rests for `holdTime`
 * into one call of `onLongPress`. Pressing starts a timer, which moving too far or letting go
 * cancels; a context menu event calls directly unless the timer already answers for it.
 */
import type { PointerEvent, ReactNode, SyntheticEvent } from "react";
import { takeTouch } from "@/toolkit/drag";
import { State } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";

const holdTime = 500;
const slop = 18;

interface LongPressProps {
  onLongPress: (() => void) | undefined;
  children: ReactNode;
}

/** Tells when a finger or the mouse rests on the content; a right click and the menu key count too. */
export class LongPress extends State<LongPressProps> {
  private timer: Timer | undefined;
  private isHeld = false;
  private start = { x: 0, y: 0 };

  private readonly press = (event: PointerEvent): void => {
    // Comes before the check of the button, so a right click also clears an earlier hold and
    // `openMenu` can answer it.
    this.release();
    if (event.button !== 0 || !this.props.onLongPress) return;
    this.start = { x: event.clientX, y: event.clientY };
    this.timer = this.own(Timer.once(holdTime, this.hold));
  };

  private readonly hold = (): void => {
    // When the touch cannot be taken, the press counts for nothing.
    if (!takeTouch()) return;
    this.isHeld = true;
    this.props.onLongPress?.();
  };

  private readonly move = (event: PointerEvent): void => {
    const way = Math.hypot(event.clientX - this.start.x, event.clientY - this.start.y);
    // Measured from where the press began: 10 across and 14 down is about 17.2 and still rests, 10
    // and 16 is about 18.9 and does not.
    if (way > slop) this.timer?.cancel();
  };

  private readonly release = (): void => {
    this.timer?.cancel();
    this.isHeld = false;
  };

  private readonly openMenu = (event: SyntheticEvent): void => {
    if (!this.props.onLongPress) return;
    event.preventDefault();
    // A resting finger brings the browser's menu up too: the timer answers that.
    if (!this.isHeld && !this.timer?.isActive && takeTouch()) this.props.onLongPress();
  };

  protected build(): ReactNode {
    return (
      <div
        style={{ display: "contents" }}
        onPointerDown={this.press}
        onPointerMove={this.move}
        onPointerUp={this.release}
        onPointerCancel={this.release}
        onContextMenu={this.openMenu}
      >
        {this.props.children}
      </div>
    );
  }
}
