import type { PointerEvent, ReactNode, SyntheticEvent } from "react";
import { State } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";

const holdTime = 500;
const slop = 18;
/** The browser may make a click of the release somewhat later. */
const clickDelay = 100;

interface LongPressProps {
  onLongPress: (() => void) | undefined;
  children: ReactNode;
}

/** Tells when a finger or the mouse rests on the content; a right click and the menu key count too. */
export class LongPress extends State<LongPressProps> {
  private timer: Timer | undefined;
  private isHeld = false;
  private start = { x: 0, y: 0 };
  private quietUntil = 0;

  protected override dispose(): void {
    this.timer?.cancel();
  }

  private readonly press = (event: PointerEvent): void => {
    this.release();
    if (event.button !== 0 || !this.props.onLongPress) return;
    this.start = { x: event.clientX, y: event.clientY };
    this.timer = Timer.once(holdTime, () => {
      this.isHeld = true;
      this.props.onLongPress?.();
    });
  };

  private readonly move = (event: PointerEvent): void => {
    const way = Math.hypot(event.clientX - this.start.x, event.clientY - this.start.y);
    if (way > slop) this.timer?.cancel();
  };

  private readonly lift = (event: PointerEvent): void => {
    if (this.isHeld) this.quietUntil = event.timeStamp + clickDelay;
    this.release();
  };

  private readonly release = (): void => {
    this.timer?.cancel();
    this.isHeld = false;
  };

  private readonly click = (event: SyntheticEvent): void => {
    if (event.timeStamp < this.quietUntil) event.stopPropagation();
  };

  private readonly openMenu = (event: SyntheticEvent): void => {
    if (!this.props.onLongPress) return;
    event.preventDefault();
    // A resting finger brings the browser's menu up too: the timer answers that.
    if (!this.isHeld && !this.timer?.isActive) this.props.onLongPress();
  };

  protected build(): ReactNode {
    return (
      <div
        style={{ display: "contents" }}
        onPointerDown={this.press}
        onPointerMove={this.move}
        onPointerUp={this.lift}
        onPointerCancel={this.release}
        onClickCapture={this.click}
        onContextMenu={this.openMenu}
      >
        {this.props.children}
      </div>
    );
  }
}
