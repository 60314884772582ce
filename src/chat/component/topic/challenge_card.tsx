/*
 * Draws the card of one star challenge: a background, a picture, an animated label and, in the
 * centre, a button and an icon for the kind of partner. One controller plays the label and another
 * fades it out. The label starts when the card is in the centre and its animation has loaded,
 * whichever comes last. A small card beside the centre is reduced to its picture and label.
 */
import type { ReactNode } from "react";
import { challengeTexts } from "@/chat/component/topic/topic_detail_bubble";
import { CustomizedButton } from "@/common/component/customized_button";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface ChallengeCardProps {
  /** The star that it is about, from 1 to 6. */
  level: number;
  /**
   * The partner icon is placed by it: at a width of 200 it starts 60 right of the middle and,
   * being 32 wide, ends 8 short of the card's right edge.
   */
  width: number;
  /** In the middle of the cards. */
  center: boolean;
  finish: boolean;
  /** In a call. */
  small: boolean;
  machine: boolean;
  onTap: () => void;
}

/**
 * Picture and label are widths and button is a height; the others are distances from the top or
 * bottom edge.
 */
const sizes = {
  small: { top: 5.3, picture: 81.6, above: 48, button: 32, below: 16, label: 56, icon: 12.8 },
  large: { top: 6.5, picture: 102, above: 78, button: 36, below: 20, label: 70, icon: 14 },
};

/** The challenge of a star. */
export class ChallengeCard extends State<ChallengeCardProps> {
  /**
   * Gets its duration from takeLabel. Until then startLottie finds 0 and leaves it alone.
   */
  private readonly label = this.own(new AnimationController());
  /**
   * At 0 the label is opaque, at 1 it is gone.
   */
  private readonly fade = this.own(new AnimationController({ duration: 300 }));

  /**
   * The argument holds the previous props. A card that was in the centre fades its label out,
   * while one that has just arrived there shows it at once and plays it from the start.
   */
  protected override didUpdateWidget({ center }: ChallengeCardProps): void {
    if (center === this.props.center) return;
    if (center) {
      void this.fade.forward();
    } else {
      this.fade.reset();
      this.startLottie();
    }
  }

  startLottie(): void {
    // A call before the animation has loaded is not lost for a card in the centre, because
    // takeLabel starts the label then.
    if (this.label.duration > 0) void this.label.forward({ from: 0 });
  }

  private readonly takeLabel = (duration: number): void => {
    this.label.duration = duration;
    // Beside the centre only the duration is noted, and the label waits until the card is moved
    // in.
    if (this.props.center) void this.label.forward();
  };

  protected build(): ReactNode {
    const { width, center, finish, small, machine, onTap } = this.props;
    const size = small ? sizes.small : sizes.large;
    // A finished small card gives bg_finish_s. An unfinished large one against a machine gives
    // bg_challenge_l and then takes the suffix _ai, which a finished card never gets.
    const ground = `bg_${finish ? "finish" : "challenge"}_${small ? "s" : "l"}`;
    return (
      <Tap height="100%" feedback={false} onTap={onTap}>
        <Stack height="100%">
          <Box left={0} right={0} top={size.top} align="center">
            <Box radius={16} clip>
              <Image
                name={`images/learning_value/${ground}${machine && !finish ? "_ai" : ""}.png`}
                width={width}
              />
            </Box>
          </Box>
          {small && !center ? (
            <div className="place-center">{this.buildPicture(size.picture)}</div>
          ) : (
            this.buildContent()
          )}
          <Box left={0} right={0} top={0} align="center">
            <Animated by={this.fade} style={(gone) => ({ opacity: 1 - gone })}>
              <Lottie
                name={`assets/lottie/label_${finish ? "finish" : "challenge"}.json`}
                width={size.label}
                controller={this.label}
                onLoaded={this.takeLabel}
              />
            </Animated>
          </Box>
          {center && (
            <Box left={`calc(50% + ${width / 2 - 40}px)`} top={size.icon}>
              <Image
                name={`images/learning_value/ic_${machine ? "ai" : "chat"}.png`}
                width={32}
                label={machine ? "机器对练" : "真人闪聊"}
              />
            </Box>
          )}
        </Stack>
      </Tap>
    );
  }

  private get inkColor(): number {
    // White goes with finished cards and with those against a machine; only an open challenge with
    // a person is drawn in black.
    return this.props.finish || this.props.machine ? white : 0xff000000;
  }

  private buildPicture(width: number): ReactNode {
    const { level, small } = this.props;
    const name = `images/learning_value/challenge${level}.png`;
    // A small card has no text that says it.
    const label = small ? challengeTexts[level - 1] : undefined;
    return <Image name={name} width={width} tint={this.inkColor} label={label} />;
  }

  /**
   * Serves the large cards and the small one in the centre. Levels count from 1 and the texts from
   * 0, so level 3 takes challengeTexts[2]. The flexible box pushes the button down to the lower
   * padding; at a width of 200 the button is 160 wide on a large card and 168 on a small one.
   */
  private buildContent(): ReactNode {
    const { level, width, center, finish, small, onTap } = this.props;
    const size = small ? sizes.small : sizes.large;
    return (
      <Column height="100%" padding={{ top: size.above, bottom: size.below }}>
        {this.buildPicture(size.picture)}
        {!small && (
          <Box margin={{ top: 12 }}>
            <Text size={14} weight={QZFonts.medium} color={this.inkColor} align="center">
              {challengeTexts[level - 1]}
            </Text>
          </Box>
        )}
        <Box flex={1} />
        {center && (
          <CustomizedButton.mainWhiteStyle
            width={width - (small ? 32 : 40)}
            height={size.button}
            title={finish ? "再来一次" : "立即挑战"}
            titleStyle={{ size: 14, weight: QZFonts.medium }}
            onTap={onTap}
          />
        )}
      </Column>
    );
  }
}
