/*
 * Draws a credit total beside a coin and announces a rise before counting it. On a rise the total
 * stays as it was while “+n” fades out beneath it over 3000 ms, and the end of that run moves the
 * new credit into the total. A fall is taken over at once, without a fade. The number on screen is
 * therefore kept apart from the prop and can lag behind it.
 */
import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Row, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface CreditAmountWidgetProps {
  credit: number;
  onTap: () => void;
}

const orange = 0xfff59b14;
const family = "DINCondensed";

/** The learner's points. What is added shows below them for a moment, before it counts. */
export class CreditAmountWidget extends State<CreditAmountWidgetProps> {
  private shown = 0;
  private increase = 0;
  private fade!: AnimationController;

  protected override initState(): void {
    this.shown = this.props.credit;
    this.fade = this.own(new AnimationController({ duration: 3000 }));
    // Reads the props when the run ends, so the total lands on the newest credit and not on the
    // one that started the fade.
    this.fade.addStatusListener((status) => {
      if (status === "completed") this.setState(() => this.settle(this.props.credit));
    });
  }

  /**
   * From 100 to 120 the total stays 100 with “+20” below. If 150 arrives during that fade, the
   * total becomes 120 and “+30” starts afresh.
   */
  protected override didUpdateWidget({ credit: old }: CreditAmountWidgetProps): void {
    const { credit } = this.props;
    if (credit === old) return;
    if (credit < old) {
      this.settle(credit);
      this.fade.reset();
      return;
    }
    // The restart below replaces the pending increase, so it has to be counted here or the total
    // would lag by it until the new run ends.
    if (this.fade.isAnimating) this.shown = old;
    this.increase = credit - old;
    void this.fade.forward({ from: 0 });
  }

  /**
   * Leaves the rebuild to its caller, which is why the status listener wraps it in setState.
   */
  private settle(credit: number): void {
    this.shown = credit;
    this.increase = 0;
  }

  protected build(): ReactNode {
    return (
      <Tap label={`${this.shown} 积分`} onTap={this.props.onTap}>
        <Stack height={30}>
          <Box
            height={26}
            margin={{ left: 15, vertical: 2 }}
            padding={{ left: 25, right: 12 }}
            radius={[0, 13, 13, 0]}
            color={0x33f59b14}
            align="left"
          >
            <Text size={20} weight={700} lineHeight={1} family={family} color={orange}>
              {this.shown}
            </Text>
          </Box>
          <Box left={0} top={0}>
            <Image name="images/credit/ic_credit_gold_coin.png" width={30} height={30} />
          </Box>
          {this.increase > 0 && (
            <Box right={12} top={33}>
              <Animated by={this.fade} style={(value) => ({ opacity: 1 - value })}>
                <Row gap={2}>
                  <Text size={16} weight={700} lineHeight={1} family={family} color={0xfff58c14}>
                    {`+${this.increase}`}
                  </Text>
                  <Image
                    name="images/credit/ic_credit_gold_coin_small.png"
                    width={13}
                    height={13}
                  />
                </Row>
              </Animated>
            </Box>
          )}
        </Stack>
      </Tap>
    );
  }
}
