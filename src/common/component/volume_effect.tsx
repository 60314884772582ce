import { createRef, type ReactNode } from "react";
import { SimpleButton } from "@/common/component/customized_button";
import { blue } from "@/common/constant/colors";
import { endRecording } from "@/common/util/upper_services";
import { AnimationController } from "@/toolkit/animation";
import { css } from "@/toolkit/color";
import { State } from "@/toolkit/state";

interface VolumeEffectProps {
  color?: number;
  /** From the middle bar to each of the others. */
  volumePadding?: number;
  volumeStrokeWidth?: number;
}

const side = 25;
const swing = 10;

/** Three bars that swing while the learner speaks. A tap ends the recording. */
export class VolumeEffect extends State<VolumeEffectProps> {
  private animation!: AnimationController;
  private readonly bars = createRef<SVGPathElement>();

  protected override initState(): void {
    this.animation = this.own(new AnimationController({ duration: 300 }));
    this.animation.addListener(() => this.bars.current?.setAttribute("d", this.path()));
    void this.animation.repeat({ reverse: true });
  }

  pauseAnim(): void {
    this.animation.stop();
  }

  private path(): string {
    const { volumePadding = 5 } = this.props;
    const offset = this.animation.value * swing;
    const rise = 1.5 * offset;
    const bar = (x: number, length: number) => `M${side / 2 + x} ${(side - length) / 2}v${length}`;
    return [
      bar(-volumePadding, 8 + offset),
      bar(0, 18 - offset),
      bar(volumePadding, 15 + rise < 20 ? 13 + rise : 23 - rise),
    ].join("");
  }

  protected build(): ReactNode {
    const { color = blue, volumeStrokeWidth = 2 } = this.props;
    return (
      <SimpleButton onPressed={() => void endRecording()} highlightColor={0}>
        <svg width={side} height={side} style={{ display: "block" }} aria-label="结束录音">
          <path
            ref={this.bars}
            d={this.path()}
            stroke={css(color)}
            strokeWidth={volumeStrokeWidth}
            strokeLinecap="round"
          />
        </svg>
      </SimpleButton>
    );
  }
}
