import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { white } from "@/common/constant/colors";
import { screenHeight } from "@/common/util/ui_utils";
import { afterFrame } from "@/toolkit/frame";
import { Box } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

/** Says that the words or videos of a page did not come, and tries again once there is a network. */
export class LoadRetryView extends SafeState<{ onTap: () => void }> {
  protected override initState(): void {
    super.initState();
    // Where the feed does so, too, this view has gone by the next frame.
    this.whenNetworkConnected(() => afterFrame(() => this.mounted && this.props.onTap()));
  }

  protected build(): ReactNode {
    return (
      <Tap height="100%" color={0xff000000} onTap={this.props.onTap}>
        <Box height="100%" padding={{ top: screenHeight() * 0.06 }} align="center">
          <Text color={white}>加载失败，点击重试</Text>
        </Box>
      </Tap>
    );
  }
}
