/*
 * Fades in a word of praise with a Lottie beside it and, for a positive count, the number of right
 * answers as pictures of digits. The number swells from 100 to 400 ms, so its bounce begins while
 * the fade of 250 ms is still running. Both animations start in `initState`; a new count in the
 * same instance changes the digits without playing them again.
 */
import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Row } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { State } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";

const pictures = "images/word_feed/";
/**
 * Keeps the number at three digits at most: 1234 is shown as 999.
 */
const mostRightAnswers = 999;

/** "Great", and how many answers in a row were right. */
export class EncourageEffectWidget extends State<{ count?: number }> {
  private readonly fade = this.own(new AnimationController({ duration: 250 }));
  private readonly bounce = this.own(new AnimationController({ duration: 150 }));

  protected override initState(): void {
    void this.fade.forward();
    this.own(Timer.once(100, () => void this.swell()));
  }

  private async swell(): Promise<void> {
    // The way back must wait for the way up. Each takes 150 ms, and the scale peaks at 1.2 between
    // them.
    await this.bounce.forward();
    await this.bounce.reverse();
  }

  protected build(): ReactNode {
    const { count = 0 } = this.props;
    return (
      <Row>
        <Animated by={this.fade} style={(opacity) => ({ opacity })}>
          <Row height={32} cross="end">
            <Image name={`${pictures}ic_greate_symbol.png`} height={24} />
            {count > 0 && (
              <Animated
                by={this.bounce}
                style={(value) => ({ transform: `scale(${1 + value / 5})` })}
              >
                <Row cross="end">
                  <Image name={`${pictures}ic_multi_symbol.png`} height={24} />
                  {[...String(Math.min(count, mostRightAnswers))].map((digit, index) => (
                    <Image key={index} name={`${pictures}ic_number_${digit}.png`} height={32} />
                  ))}
                </Row>
              </Animated>
            )}
          </Row>
        </Animated>
        <Lottie name="assets/lottie/encourage.zip" width={52.25} height={38} />
      </Row>
    );
  }
}
