import type { ReactNode } from "react";
import { SafeState } from "@/common/component/safe_state";
import { dark } from "@/common/constant/colors";
import { dialogCompleter } from "@/common/util/dialog_queue";
import { Image } from "@/toolkit/image";
import { Row } from "@/toolkit/layout";
import { Timer } from "@/toolkit/timer";

const starCount = 6;
const fillInterval = 500;

/** The paint of the usual yellow stars. */
export const yellowStarGradient = "linear-gradient(#ffe064, #fdbd34)";

interface StarWidgetProps {
  filledCount: number;
  starSize?: number;
  starMargin?: number;
  starColor?: number;
  /** A CSS gradient that replaces `starColor`. */
  starGradient?: string | undefined;
  emptyStarColor?: number;
  /** Fills the stars one by one. */
  animate?: boolean;
  /** Drawn instead of a filled star. */
  starAssetPath?: string;
  emptyStarAssetPath?: string;
}

/** A row of stars, of which the first ones are filled. */
export class StarWidget extends SafeState<StarWidgetProps> {
  private shownCount = 0;
  private filling: Timer | undefined;
  private fillId = 0;

  protected override initState(): void {
    super.initState();
    this.show(0);
  }

  protected override didUpdateWidget(oldProps: Readonly<StarWidgetProps>): void {
    if (oldProps.filledCount !== this.props.filledCount) this.show(oldProps.filledCount);
  }

  private show(oldCount: number): void {
    const { filledCount, animate = false } = this.props;
    this.filling?.cancel();
    this.fillId++;
    const fills = animate && filledCount > oldCount;
    this.shownCount = fills ? oldCount : filledCount;
    if (fills) void this.fill(this.fillId);
  }

  private async fill(id: number): Promise<void> {
    await dialogCompleter?.promise;
    if (!this.mounted || id !== this.fillId) return;
    this.filling = this.own(
      Timer.periodic(fillInterval, (timer) => {
        this.setState(() => this.shownCount++);
        if (this.shownCount >= this.props.filledCount) timer.cancel();
      }),
    );
  }

  private star(index: number): ReactNode {
    const { starSize = 13, starMargin = 1, starColor = dark, starGradient } = this.props;
    const { emptyStarColor = 0x42000000, starAssetPath, emptyStarAssetPath } = this.props;
    const isFilled = index < this.shownCount;
    const picture = isFilled ? starAssetPath : emptyStarAssetPath;
    const place = {
      width: starSize,
      height: starSize,
      margin: { left: index === 0 ? 0 : starMargin },
    };
    if (picture) return <Image key={index} name={picture} {...place} />;
    return (
      <Image
        key={index}
        name="images/learning_value/ic_star.png"
        tint={isFilled ? starColor : emptyStarColor}
        background={isFilled ? starGradient : undefined}
        {...place}
      />
    );
  }

  protected build(): ReactNode {
    return (
      <Row width="fit-content">
        {Array.from({ length: starCount }, (_, index) => this.star(index))}
      </Row>
    );
  }
}
