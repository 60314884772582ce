import type { ReactNode } from "react";
import { white, yellow } from "@/common/constant/colors";
import { hasPushPermission } from "@/common/manager/push_config_manager";
import { Box } from "@/toolkit/layout";
import { platform } from "@/toolkit/platform";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";

/** Shows whether notifications are allowed. Only the phone's settings can change that. */
export class PushSwitchButton extends State<{ onChanged: () => void }> {
  private switchedOn = false;

  protected override initState(): void {
    const changes = platform.lifecycleChanges.listen((state) => {
      if (state === "resumed") void this.checkPushPermission();
    });
    this.own(changes);
  }

  private async checkPushPermission(): Promise<void> {
    const isOn = await hasPushPermission().catch(() => this.switchedOn);
    this.setState(() => (this.switchedOn = isOn));
  }

  protected build(): ReactNode {
    const { switchedOn } = this;
    const shadow = { color: switchedOn ? 0xffedd42d : 0x26000000, y: 2, blur: 4 };
    return (
      <Tap
        role="switch"
        selected={switchedOn}
        label="提醒我"
        width={52}
        height={30}
        radius={26}
        padding={2}
        color={switchedOn ? yellow : 0xffe9e9ea}
        onTap={this.props.onChanged}
      >
        <Box
          width={26}
          height={26}
          radius={13}
          color={white}
          shadow={shadow}
          margin={{ left: switchedOn ? 22 : 0 }}
        />
      </Tap>
    );
  }
}
