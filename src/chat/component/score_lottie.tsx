import type { ReactNode } from "react";
import { Lottie } from "@/toolkit/lottie";
import { State } from "@/toolkit/state";

const highScore = 90;
const middleScore = 70;

function animationOf(score: number): string {
  const name = score >= highScore ? "high" : score >= middleScore ? "mid" : "low";
  return `assets/lottie/word_card_${name}_score.zip`;
}

/** Celebrates a score, the more the better it is. */
export class ScoreLottie extends State {
  private score: number | undefined;
  /** The same animation plays anew for another score. */
  private count = 0;

  startLottieAnimationWith(score: number): void {
    this.count++;
    this.setState(() => (this.score = score));
  }

  protected build(): ReactNode {
    const { score, count } = this;
    return score === undefined ? null : (
      <Lottie key={count} name={animationOf(score)} width="100%" />
    );
  }
}
