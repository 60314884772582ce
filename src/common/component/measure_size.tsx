import { createRef, type ReactNode } from "react";
import { afterFrame } from "@/toolkit/frame";
import { rectOf } from "@/toolkit/measure";
import type { Size } from "@/toolkit/screen";
import { State } from "@/toolkit/state";

interface MeasureSizeProps {
  children: ReactNode;
  /** Told of the first size and of every other one. */
  onChange: (size: Size) => void;
  /** Told after every build where the upper left corner is on the screen. */
  onPosChange: (x: number, y: number) => void;
}

export class MeasureSize extends State<MeasureSizeProps> {
  private readonly box = createRef<HTMLDivElement>();
  private size: Size | undefined;

  private report(): void {
    const element = this.box.current;
    if (!element) return;
    const { left, top } = rectOf(element);
    this.props.onPosChange(left, top);
    const { offsetWidth: width, offsetHeight: height } = element;
    if (width === this.size?.width && height === this.size.height) return;
    this.size = { width, height };
    this.props.onChange(this.size);
  }

  protected build(): ReactNode {
    afterFrame(() => this.report());
    return <div ref={this.box}>{this.props.children}</div>;
  }
}
