/*
 * Fills its parent with an empty box and, if it still stands after two seconds, shows a progress
 * indicator in the middle.
 */
import type { ReactNode } from "react";
import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import { white } from "@/common/constant/colors";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";

/** Stands where a film will be; says that it loads when that takes long. */
export class CustomVideoPlaceHolder extends State {
  private showIndicator = false;

  protected override initState(): void {
    // A film that comes sooner replaces the box before the indicator has been seen, which avoids a
    // short flash.
    this.own(Timer.once(2000, () => this.setState(() => (this.showIndicator = true))));
  }

  protected build(): ReactNode {
    return (
      <Box width="100%" height="100%" align="center">
        {this.showIndicator && (
          <CustomizedProgressIndicator progressColor={white} strokeWidth={4} />
        )}
      </Box>
    );
  }
}
