/*
 * Lays a title and the 3, 2, 1 countdown over a background that fills the screen. The panel takes
 * no callback: `HeroCountDown` makes the end known itself through its "hero_start" notification,
 * so whoever shows the panel has to listen for that.
 */
import type { ReactNode } from "react";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Box } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { HeroBackground } from "@/word/component/hero_common_widgets";
import { HeroCountDown } from "@/word/component/hero_count_down";

/** Covers the screen for the last three seconds before something that all wait for. */
export function HeroCountdownPanel({ title }: { title: string }) {
  // The background comes first so that the countdown and the title are painted above it.
  return (
    <div className="fill">
      <HeroBackground />
      <Box left={0} right={0} top="33.3%" align="top">
        <HeroCountDown />
      </Box>
      <Box left={0} right={0} top="20%">
        <HeroCountDownTitle text={title} />
      </Box>
    </div>
  );
}

class HeroCountDownTitle extends State<{ text: string }> {
  private readonly fade = this.own(new AnimationController({ duration: 600 }));

  protected override initState(): void {
    // Runs once per mounted title, over 600 ms; a new `text` in the same panel appears without a
    // fade.
    void this.fade.forward();
  }

  protected build(): ReactNode {
    return (
      <Animated by={this.fade} style={(opacity) => ({ opacity })}>
        <Text size={24} weight={700} letterSpacing={1.33} color={0xccffffff} align="center">
          {this.props.text}
        </Text>
      </Animated>
    );
  }
}
