import type { ReactNode } from "react";
import { ProgressRing } from "@/common/component/progress_ring";
import { VolumeEffect } from "@/common/component/volume_effect";
import { AnimationController } from "@/toolkit/animation";
import { Stack } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";

interface DuetRecordEffectProps {
  /** The time for the recording. */
  duration: number;
  radius?: number;
  color?: number;
  progressBgColor?: number;
  progressStrokeWidth?: number;
  /** Told the share of the time that is left, at every frame. */
  progressCallback?: ((remaining: number) => void) | undefined;
  volumeStrokeWidth?: number;
  volumePadding?: number;
}

// The round end of the arc then begins right at the top.
const ringStyle = { rotate: "0.03rad", strokeLinecap: "round" } as const;

/** A ring that fills while the learner speaks, around bars that swing. */
export class DuetRecordEffect extends State<DuetRecordEffectProps> {
  private readonly volume = new ViewKey<VolumeEffect>();
  private progress!: AnimationController;

  protected override initState(): void {
    this.progress = this.own(new AnimationController({ duration: this.props.duration }));
    this.progress.addListener(() => this.props.progressCallback?.(1 - this.progress.value));
    this.progress.addStatusListener((status) => {
      if (status === "completed") this.volume.state?.pauseAnim();
    });
    void this.progress.forward();
  }

  /** Ends the run where it is; it cannot go on. */
  pause(): void {
    this.progress.stop();
    this.volume.state?.pauseAnim();
  }

  protected build(): ReactNode {
    const { radius = 25, color = 0xffffffff, progressBgColor = 0 } = this.props;
    const { progressStrokeWidth = 1.5, volumeStrokeWidth = 2, volumePadding = 5 } = this.props;
    return (
      <Stack width={2 * radius} height={2 * radius}>
        <div style={ringStyle}>
          <ProgressRing
            by={this.progress}
            radius={radius}
            strokeWidth={progressStrokeWidth}
            progressColor={color}
            backgroundColor={progressBgColor}
            showsStart={false}
          />
        </div>
        <div className="place-center">
          <VolumeEffect
            viewKey={this.volume}
            color={color}
            volumePadding={volumePadding}
            volumeStrokeWidth={volumeStrokeWidth}
          />
        </div>
      </Stack>
    );
  }
}
