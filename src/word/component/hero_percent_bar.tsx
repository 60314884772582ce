/*
 * Draws a bar split between a red part for the fails and a blue part for the heroes, and slides
 * the split when the counts change. The props are turned into a target, whose share is limited so
 * that both labels keep their room. What is drawn is a blend of the old and the new target by the
 * controller's value, which runs from 0 to 1. Each tick of the controller asks for a rebuild, and
 * the build reads the blend again. The dimensions are worked out from the props whenever they are
 * needed, so nothing has to be kept in step with them.
 */
import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { getTextWidth, screenWidth } from "@/common/util/ui_utils";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Row, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { heroPicture } from "@/word/util/hero_picture";

interface HeroPercentBarProps {
  heroCount: number;
  failCount: number;
  /** From 24 to 33. */
  barHeight?: number;
  barWidth?: number;
}

interface Shown {
  heroes: number;
  fails: number;
  /** Of the red part. */
  share: number;
}

const between = (from: number, to: number, value: number) => from + (to - from) * value;
/**
 * The lower limit is applied last, so it wins should min ever be greater than max.
 */
const clamp = (value: number, min: number, max: number) => Math.max(min, Math.min(value, max));

/** The players who are out against those who are still in. It moves when the counts change. */
export class HeroPercentBar extends State<HeroPercentBarProps> {
  private move!: AnimationController;
  /**
   * The two ends of the current move. They are the same object until the counts first change.
   */
  private from!: Shown;
  private to!: Shown;

  protected override initState(): void {
    // A value of 1 means that the move is over, so the first build shows the target at rest.
    this.move = this.own(new AnimationController({ duration: 500, value: 1 }));
    this.move.addListener(() => this.setState());
    this.to = this.target;
    this.from = this.to;
  }

  protected override didUpdateWidget(): void {
    const { heroCount, failCount } = this.props;
    // The counts are compared with the target and not with the earlier props. A parent that
    // rebuilds with the same counts in mid-move therefore doesn't restart the move.
    if (heroCount === this.to.heroes && failCount === this.to.fails) return;
    // This has to come before the target is replaced, because the getter blends with it. A change
    // in mid-move then goes on from what is on the screen: on the way from 0 to 100 fails, at a
    // value of 0.5, the new start is 50.
    this.from = this.shown;
    this.to = this.target;
    void this.move.forward({ from: 0 });
  }

  private get shown(): Shown {
    const { from, to, move } = this;
    // Counts are rounded because they are printed, while the share stays exact so that the edge
    // moves smoothly. From 3 to 10 at a value of 0.5 gives 6.5, shown as 7.
    return {
      heroes: Math.round(between(from.heroes, to.heroes, move.value)),
      fails: Math.round(between(from.fails, to.fails, move.value)),
      share: between(from.share, to.share, move.value),
    };
  }

  private get target(): Shown {
    const { heroCount: heroes, failCount: fails } = this.props;
    const { scale, textSize, digitSize, room } = this.sizes;
    // The faces differ in width from phone to phone.
    const widthOf = (word: string, count: number) =>
      getTextWidth(word, textSize) +
      Math.max(
        getTextWidth(String(count), digitSize, "DINCondensed"),
        getTextWidth(String(count), digitSize, "DINAlternate"),
      ) +
      10 * scale;
    // The parts of the room that the labels take up are the limits of the share. With a room of
    // 239 and labels 60 wide, the share stays between about 0.25 and 0.75.
    const least = widthOf("淘汰", fails) / room;
    const most = 1 - widthOf("英雄", heroes) / room;
    const players = fails + heroes;
    // Without players the division would give NaN, so the share is 0 and the bar is drawn blue to
    // its left end. With 0 fails and 400 heroes the share is raised to the lower limit instead, so
    // a red part remains under its label.
    const share = players === 0 ? 0 : clamp(fails / players, least, most);
    return { heroes, fails, share };
  }

  private get sizes() {
    const { barHeight = 33, barWidth = screenWidth() - 84 } = this.props;
    // The height is limited first, since the scale and both text sizes follow from it. A height of
    // 28.5 lies half way and gives sizes 13 and 16, and the scale goes from about 0.73 to 1.
    const height = clamp(barHeight, 24, 33);
    const scale = height / 33;
    return {
      height,
      width: barWidth,
      scale,
      textSize: between(12, 14, (height - 24) / 9),
      digitSize: between(14, 18, (height - 24) / 9),
      /** Without the two ends and the joint. */
      room: barWidth - 52 * scale,
    };
  }

  protected build(): ReactNode {
    const { shown } = this;
    const { height, width, scale, room } = this.sizes;
    const redWidth = room * shown.share;
    // The shadow belongs to a change of the fails in either direction. When only the heroes
    // change, the bar moves without it.
    const isLosing = this.to.fails !== this.from.fails && this.move.value < 1;
    // Fades in over the first fifth of the move and out over the last: 0.1 gives 0.5, the middle
    // gives 1, and 0.9 gives 0.5 again.
    const shadow = Math.min(this.move.value, 1 - this.move.value, 0.2) / 0.2;
    return (
      <Stack width={width} height={79 * scale}>
        {isLosing && (
          <Image
            name={heroPicture("hero_bar_shadow")}
            height={79 * scale}
            left={redWidth - 35 * scale}
            top={0}
            opacity={shadow}
          />
        )}
        <Row height={79 * scale} padding={{ bottom: 5 * scale }}>
          {redWidth > 0 ? (
            this.buildRedPart(redWidth)
          ) : (
            <div style={{ transform: "scaleX(-1)", marginRight: -1 }}>
              <Image name={heroPicture("hero_half_blue")} height={height} />
            </div>
          )}
          <Image name={heroPicture("hero_blue_slice")} flex={1} height={height} fit="fill" />
          <Image name={heroPicture("hero_half_blue")} height={height} />
        </Row>
        <Box left={height / 2} top={0} height={72 * scale} align="left">
          {this.buildLabel("淘汰", shown.fails)}
        </Box>
        <Box right={height / 2} top={0} height={72 * scale} align="right">
          {this.buildLabel("英雄", shown.heroes)}
        </Box>
      </Stack>
    );
  }

  /**
   * The left end, a slice stretched to the given width, and a joint in which the two slanted
   * pictures share one box. The blue slice beside it takes what is left, so only the red width has
   * to be calculated.
   */
  private buildRedPart(width: number): ReactNode {
    const { height, scale } = this.sizes;
    return (
      <>
        <Image name={heroPicture("hero_half_red")} height={height} />
        <Image name={heroPicture("hero_red_slice")} width={width} height={height} fit="fill" />
        <Stack width={20 * scale} height={height}>
          <Image name={heroPicture("hero_tri_red")} height={height} left={0} top={0} />
          <Image name={heroPicture("hero_tri_blue")} height={height} right={0} top={0} />
        </Stack>
      </>
    );
  }

  /**
   * The target measures the count in two families and keeps the wider result. A change of family,
   * size or gap here has to be made there too, or the limits of the share no longer match the
   * labels.
   */
  private buildLabel(word: string, count: number): ReactNode {
    const { textSize, digitSize, scale } = this.sizes;
    return (
      <Row gap={5 * scale}>
        <Text size={textSize} weight={500} color={white}>
          {word}
        </Text>
        <Text size={digitSize} color={white} family="DINAlternate">
          {count}
        </Text>
      </Row>
    );
  }
}
