import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import type { Retries } from "@/common/util/retries";
import { screenHeight } from "@/common/util/ui_utils";
import { afterFrame } from "@/toolkit/frame";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface LoadRetryViewProps {
  /** When to try again without a tap; they outlive the view, which goes with each try. */
  retries: Retries;
  onTap: () => void;
}

/** Says that the words or videos of a page did not come, and tries again by itself. */
export class LoadRetryView extends State<LoadRetryViewProps> {
  protected override initState(): void {
    void this.tryAgain();
  }

  private async tryAgain(): Promise<void> {
    await this.props.retries.next();
    // Where the feed does so, too, this view has gone by the next frame.
    afterFrame(() => this.mounted && this.props.onTap());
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
