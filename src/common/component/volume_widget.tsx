import type { ReactNode } from "react";
import { volumeChannel } from "@/channels/volume";
import { SafeState } from "@/common/component/safe_state";
import { VolumeManager } from "@/common/component/volume_manager";
import { Image } from "@/toolkit/image";
import { Box, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";

const stay = 1500;
const lineWidth = 50;

/** Shows the phone's volume where the system's own display would cover the page. */
export class VolumeWidget extends State {
  private isNeeded = false;

  protected override initState(): void {
    void VolumeManager.instance.shouldReplaceSystemVolume().then((isNeeded) => {
      if (isNeeded && this.mounted) this.setState(() => (this.isNeeded = true));
    });
  }

  protected build(): ReactNode {
    return this.isNeeded && <VolumeBar />;
  }
}

class VolumeBar extends SafeState {
  private volume: number | undefined;
  private isShowing = false;
  private hiding: Timer | undefined;
  private readonly listener = (text: string): void => this.onChanged(Number.parseFloat(text));

  protected override initState(): void {
    super.initState();
    VolumeManager.instance.addListener(this.listener);
    void this.readVolume();
  }

  protected override dispose(): void {
    VolumeManager.instance.removeListener(this.listener);
    super.dispose();
  }

  private async readVolume(): Promise<void> {
    const volume = await volumeChannel.invoke("getCurrentVolume").catch(() => null);
    if (volume !== null) this.setState(() => (this.volume = volume));
  }

  private onChanged(volume: number): void {
    if (Number.isNaN(volume)) return;
    this.hiding?.cancel();
    this.hiding = this.own(Timer.once(stay, () => this.setState(() => (this.isShowing = false))));
    if (volume === this.volume && this.isShowing) return;
    this.setState(() => {
      this.volume = volume;
      this.isShowing = true;
    });
  }

  protected build(): ReactNode {
    if (!this.isShowing) return null;
    const { volume = 0 } = this;
    const look = volume > 0 ? "normal" : "mute";
    return (
      <Row width={98} height={24} radius={12} color={0x80000000} main="center" gap={5}>
        <Image name={`images/icon_volume_${look}.png`} width={13} height={10} />
        <Box width={lineWidth} height={1} radius={0.5} color={0x80ffffff}>
          <Box width={lineWidth * volume} height={1} radius={0.5} color={0xffffffff} />
        </Box>
      </Row>
    );
  }
}
