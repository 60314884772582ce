/*
 * Supplies the tabbed card behind the hero views, in a plain white form and a dark one with a
 * picture and a border, and builds on the dark one to say that an event is running. Both forms
 * take their shape from one path function, so they agree at any size. The running notice adds
 * three bars that one repeating animation moves together.
 */
import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { assetAddress } from "@/toolkit/assets";
import { Box, Row, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { heroPicture } from "@/word/util/hero_picture";

export interface HeroCardSize {
  width: number;
  height: number;
}

/** A card whose upper edge rises to a tab in its middle. */
function outlineOf(width: number, height: number): string {
  // The tab is 104 wide and centred: at a width of 350 it spans 123 to 227 and rises from 30 to 0.
  // Below a width of 128 its flanks would run into the rounded corners.
  const middle = width / 2;
  return [
    "M0 42 A12 12 0 0 1 12 30",
    `L${middle - 52} 30`,
    `C${middle - 23.5} 30 ${middle - 27.5} 0 ${middle} 0`,
    `C${middle + 27.5} 0 ${middle + 23.5} 30 ${middle + 52} 30`,
    `L${width - 12} 30 A12 12 0 0 1 ${width} 40`,
    `L${width} ${height - 12} A12 12 0 0 1 ${width - 12} ${height}`,
    `L12 ${height} A12 12 0 0 1 0 ${height - 12} Z`,
  ].join(" ");
}

export function HeroOngoingBg({
  isWhite = false,
  width,
  height,
}: HeroCardSize & { isWhite?: boolean }) {
  if (isWhite) {
    const outline = `path("${outlineOf(width, height)}")`;
    return <div className="fill" style={{ clipPath: outline, backgroundColor: "white" }} />;
  }
  // One pixel smaller than the card, so that the picture does not cover the border on the right
  // and lower sides.
  const inner = `path("${outlineOf(width - 1, height - 1)}")`;
  const picture = `url("${assetAddress(heroPicture("count_down_bg"))}")`;
  const cover = `${picture} 50% 25% / ${width - 1}px auto no-repeat`;
  // The border is drawn half outside the path, and without visible overflow the svg would cut that
  // half off.
  return (
    <>
      <svg className="fill" width={width} height={height} style={{ overflow: "visible" }}>
        <path d={outlineOf(width, height)} fill="#0e0c37" stroke="#472a83" />
      </svg>
      <div className="fill" style={{ clipPath: inner, background: cover }} />
    </>
  );
}

/** Says that an event runs. */
export function HeroOngoing(size: HeroCardSize) {
  return (
    <Stack {...size}>
      <HeroOngoingBg {...size} />
      <Row {...size} left={0} top={0} main="center" gap={8}>
        <OnGoingEffect />
        <Text size={18} weight={600} color={white}>
          答题进行中
        </Text>
      </Row>
    </Stack>
  );
}

/** The heights of three bars, while `value` runs from 0 to 8 and back. */
const bars = [
  (value: number) => 8 + value,
  (value: number) => 16 - value,
  (value: number) => (value < 8 / 3 ? 12 + 1.5 * value : 20 - 1.5 * value),
];

/**
 * At 0 the bars are 8, 16 and 12 high, and at 8 they are 16, 8 and 8. The third peaks at 16 where
 * its two formulas meet, at 8/3. All stay between 8 and 16, the height of the row.
 */
class OnGoingEffect extends State {
  /**
   * The upper bound of 8 lets the bars use the value directly, without scaling it.
   */
  private readonly move = this.own(new AnimationController({ duration: 300, upperBound: 8 }));

  protected override initState(): void {
    void this.move.repeat({ reverse: true });
  }

  protected build(): ReactNode {
    return (
      <Row width={16} height={16} main="center" cross="end" gap={3}>
        {bars.map((heightAt, place) => (
          <Animated
            key={place}
            by={this.move}
            style={(value) => ({ height: `${heightAt(value)}px` })}
          >
            <Box width={2} height="100%" radius={1} color={white} />
          </Animated>
        ))}
      </Row>
    );
  }
}
