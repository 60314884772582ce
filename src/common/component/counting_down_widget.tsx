import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { light } from "@/common/constant/colors";
import { Alog } from "@/packages/zr_alog/alog";
import { afterFrame } from "@/toolkit/frame";
import { Box } from "@/toolkit/layout";
import { Text, type TextStyle } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

interface CountingDownWidgetProps {
  /** The seconds to count. */
  startValue?: number;
  textStyle?: TextStyle;
  countDownComplete?: () => void;
}

const plainStyle: TextStyle = { size: 18, weight: 300, color: light };
const log = (text: string) => void Alog.info("counting down", text);

/** The seconds until something can be done again. They pass also while the page is covered. */
export class CountingDownWidget extends SafeState<CountingDownWidgetProps> {
  private left = 0;
  private end = 0;

  protected override initState(): void {
    super.initState();
    const { startValue = 60 } = this.props;
    this.left = startValue;
    this.end = performance.now() + startValue * 1000;
    afterFrame(() => this.mounted && this.show());
    this.own(Timer.periodic(1000, (timer) => this.tick(timer)));
  }

  private tick(timer: Timer): void {
    if (performance.now() < this.end) return this.show();
    timer.cancel();
    const { countDownComplete } = this.props;
    log(`completed, ${countDownComplete !== undefined}`);
    countDownComplete?.();
  }

  private show(): void {
    const left = Math.max(Math.ceil((this.end - performance.now()) / 1000) - 1, 0);
    if (left === this.left) return;
    log(`count ${left}`);
    this.setState(() => (this.left = left));
  }

  protected build(): ReactNode {
    return (
      <Box height="100%" align="right">
        <Text {...(this.props.textStyle ?? plainStyle)}>{`${this.left}s`}</Text>
      </Box>
    );
  }
}
