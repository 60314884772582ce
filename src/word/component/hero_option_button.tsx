/*
 * Draws one answer option with its colours, its count at the right end and a tag above the corner.
 * The given height is first limited to a fixed range, and the scale of fonts, radii and spacing
 * follows from that limited height. A look is picked from the verdict, the choice and the disabled
 * state, and an effect is wrapped around the finished row. The size helpers hang on the component
 * itself, so that a parent can plan its layout before drawing any button.
 */
import type { ReactNode } from "react";
import { AutoSizeText, measureTextWidth } from "@/common/component/auto_size_text";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { css, withOpacity } from "@/toolkit/color";
import { Box, Stack } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { AnswerWrongEffect } from "@/word/component/answer_wrong_effect";
import { OptionButtonEffect } from "@/word/component/option_button_effect";

interface HeroOptionButtonProps {
  title: string;
  /** At the right end: how many players chose the option. */
  titleRight?: string | undefined;
  /** On the upper right corner: how many players were revived. */
  label?: string | undefined;
  /** It is the player's choice. */
  isSelected?: boolean | undefined;
  /** Undefined while the option has no verdict. */
  isCorrect?: boolean | undefined;
  disable?: boolean | undefined;
  /** Somebody who only watches has just tapped the option. */
  clickWhenDisable?: boolean | undefined;
  onTap?: (() => void) | undefined;
  height?: number | undefined;
  /** Left and right of the button. */
  padding?: number | undefined;
}

const [smallest, full] = [42, 64];
/**
 * A height of 30 becomes 42, 50 stays 50, and 80 becomes 64.
 */
const bodyHeight = (height: number) => Math.min(Math.max(height, smallest), full);

/**
 * Colours are numbers with the opacity in the top byte: 0x59 in a shadow is about 35 percent.
 * `from` and `to` are the left and right ends of the gradient.
 */
interface Look {
  from: number;
  to: number;
  shadow: number;
}

const looks = {
  right: { from: 0xff28c0ff, to: 0xff3397ff, shadow: 0x5928bcff },
  wrong: { from: 0xffff678c, to: 0xffff4d6b, shadow: 0x33ff5050 },
  selected: { from: 0xffffdd0f, to: 0xffffd000, shadow: 0x59ffdb00 },
  disabled: { from: 0xffe1e3e9, to: 0xffe1e3e9, shadow: 0 },
  normal: { from: white, to: white, shadow: 0x66cdcbd8 },
} satisfies Record<string, Look>;

/**
 * A verdict outranks the player's choice, and the choice outranks the disabled state. A chosen
 * option thus turns from selected to right or wrong, and a disabled one can still show its
 * verdict.
 */
function lookOf({ isCorrect, isSelected, disable }: HeroOptionButtonProps): Look {
  if (isCorrect !== undefined) return isCorrect ? looks.right : looks.wrong;
  if (isSelected) return looks.selected;
  return disable ? looks.disabled : looks.normal;
}

/** One option of a question, and what came of it. */
export function HeroOptionButton(props: HeroOptionButtonProps) {
  const { isSelected, isCorrect, clickWhenDisable, label, height = full, padding = 16 } = props;
  // The margin on top belongs to the row and leaves room for the tag: a full button takes 14 + 64
  // = 78.
  const row = (
    <Stack
      height={HeroOptionButton.getMarginTop(height) + bodyHeight(height)}
      padding={{ top: HeroOptionButton.getMarginTop(height), horizontal: padding }}
    >
      <Body {...props} />
      {label && <Tag height={height}>{label}</Tag>}
    </Stack>
  );
  // A tap by a watcher takes the wrong-answer effect instead of the usual one. The usual effect
  // learns the verdict for the chosen option alone, so a right option that was not chosen gets
  // undefined.
  if (clickWhenDisable) return <AnswerWrongEffect>{row}</AnswerWrongEffect>;
  return (
    <OptionButtonEffect isRight={isSelected ? isCorrect : undefined}>{row}</OptionButtonEffect>
  );
}

// At the smallest height this is 42 / 64, about 0.66, which shrinks the top margin from 14 to
// 9.19.
HeroOptionButton.getScale = (height: number) => bodyHeight(height) / full;
/** The room for the tag above the button. */
HeroOptionButton.getMarginTop = (height: number) => 14 * HeroOptionButton.getScale(height);
/** Of the whole row. */
HeroOptionButton.getTotalHeight = (height: number) =>
  height + HeroOptionButton.getMarginTop(height);

/** `small` on the lowest button, `large` on the full one. */
const sizeAt = (height: number, small: number, large: number) =>
  small + ((large - small) * (bodyHeight(height) - smallest)) / (full - smallest);

function Body(props: HeroOptionButtonProps) {
  const { title, titleRight, isCorrect, disable, onTap, height = full } = props;
  const { from, to, shadow } = lookOf(props);
  // Blends evenly between both ends: at a height of 53, halfway from 42 to 64, a radius of 8 to 10
  // becomes 9.
  const size = (small: number, large: number) => sizeAt(height, small, large);
  // Font limits are not blended like the other sizes. They step up to 15 and 17 at the full height
  // alone.
  const isFull = bodyHeight(height) === full;
  // The looks with a verdict are strong blue or red and need white text, while the others are
  // light and take black.
  const color = isCorrect === undefined ? 0xff000000 : white;
  return (
    <Tap
      onTap={onTap}
      feedback={false}
      height={bodyHeight(height)}
      radius={size(8, 10)}
      background={`linear-gradient(90deg, ${css(from)}, ${css(to)})`}
      shadow={disable ? undefined : { color: shadow, y: 4, blur: size(12, 14) }}
    >
      <Stack height="100%" radius={size(8, 10)} clip>
        <Box height="100%" align="center" padding={{ horizontal: size(12, 16) }}>
          <AutoSizeText
            minFontSize={isFull ? 15 : 14}
            maxFontSize={isFull ? 17 : 16}
            textAlign="center"
            style={{ color, weight: QZFonts.medium }}
          >
            {title}
          </AutoSizeText>
        </Box>
        {titleRight && <Count {...props} />}
      </Stack>
    </Tap>
  );
}

/** It covers the end of a long title. */
function Count({ titleRight, isCorrect, disable, height = full }: HeroOptionButtonProps) {
  const { to } = lookOf({ title: "", isCorrect, disable });
  const size = sizeAt(height, 12, 17);
  // The button's own colour at zero opacity, so the title fades out under the count without
  // another tint in between.
  const clear = css(withOpacity(to, 0));
  // The width follows the font size: 80 at size 17, about 56 at size 12.
  return (
    <Box
      right={0}
      top={0}
      width={(80 * size) / 17}
      height="100%"
      align="right"
      padding={{ right: sizeAt(height, 12, 16) }}
      background={`linear-gradient(90deg, ${clear}, ${css(to)} 40%)`}
    >
      <Text
        size={size}
        weight={QZFonts.medium}
        color={isCorrect === undefined ? 0x99343545 : 0x99ffffff}
      >
        {titleRight}
      </Text>
    </Box>
  );
}

function Tag({ height, children }: { height: number; children: ReactNode }) {
  const radius = sizeAt(height, 10, 12);
  const size = sizeAt(height, 11, 13);
  // Adds a radius on either side and 2 to spare, so a full button's tag is 26 wider than its text.
  // Size and family must match those of the Text below, and the children must be plain text, since
  // String would not give the words of an element.
  const width = measureTextWidth(String(children), size, "DINAlternate") + 2 * radius + 2;
  return (
    <Box
      top={2}
      right={24}
      width={width}
      height={2 * radius}
      radius={[radius, radius, radius, 0]}
      background="linear-gradient(90deg, #ffc83d, #ff8a1f)"
      align="center"
    >
      <Text size={size} weight={700} family="DINAlternate" color={white}>
        {children}
      </Text>
    </Box>
  );
}
