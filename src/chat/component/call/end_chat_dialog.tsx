/*
 * Shows how a dialogue ended, as a celebration with stars or as a failure card, with the same
 * buttons and close button in both. In the celebration, FinishDialogueLottie reports when its
 * stars are out; that starts the flowers, which fade in, stay for a while and fade out. One
 * controller supplies the flowers' opacity, and its status decides whether they are mounted at
 * all.
 */
import type { ReactNode } from "react";
import {
  celebrationRatio,
  FinishDialogueLottie,
} from "@/chat/component/call/finish_dialogue_lottie";
import { CustomizedButton } from "@/common/component/customized_button";
import { SprinkleFlowerLottie } from "@/common/component/sprinkle_flower_lottie";
import { dark, white, yellow } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

/** Its action runs once the dialog has closed. */
export interface Button {
  text: string;
  onTap: () => void;
}

interface EndChatDialogProps {
  title: string;
  /** The stars that were earned; none for a dialogue that was not completed. */
  star: number | undefined;
  /** From one to three, the next step first. */
  buttons: readonly Button[];
}

/** The last is that of the card, which may be missing. */
const buttonColors = [yellow, 0xffededed, white];
/**
 * Milliseconds from the start of the fade-in to the start of the fade-out, so the 300 of the
 * fade-in are part of it.
 */
const flowerTime = 6000;

/** The result of a dialogue, and what can follow. */
export class EndChatDialog extends State<EndChatDialogProps> {
  private flowers!: AnimationController;

  protected override initState(): void {
    this.flowers = this.own(new AnimationController({ duration: 300 }));
  }

  /**
   * The run starts inside setState because build looks at the controller's status: the rebuild has
   * to find it no longer dismissed, or the flowers would not be mounted.
   */
  private readonly sprinkleFlowers = (): void => {
    this.setState(() => void this.flowers.forward());
    this.own(Timer.once(flowerTime, () => void this.fadeFlowers()));
  };

  /**
   * The empty setState makes build read the status again once the reverse run is over, which takes
   * the invisible flowers out of the tree.
   */
  private async fadeFlowers(): Promise<void> {
    await this.flowers.reverse();
    this.setState();
  }

  /**
   * Compares with undefined and not for truthiness, so 0 stars still lead to the celebration,
   * where withStars raises them to 1.
   */
  protected build(): ReactNode {
    const { star } = this.props;
    return star === undefined ? this.buildFailure() : this.buildSuccess(star);
  }

  /**
   * Positions are given in units of a 750 wide design. The width is limited by the height too, so
   * the whole animation fits: a screen of 800 by 420 gives a width of 300 and a unit of 0.4, and
   * the button area becomes 196 by 160.
   */
  private buildSuccess(star: number): ReactNode {
    const { screen } = this.context;
    const width = Math.min(screen.width, screen.height / celebrationRatio);
    const unit = width / 750;
    return (
      <>
        <div className="place-center">
          <Stack width={width}>
            <FinishDialogueLottie
              width={width}
              title={this.props.title}
              star={star}
              onStarShown={this.sprinkleFlowers}
            />
            <Box
              left={(width - 490 * unit) / 2}
              bottom={194 * unit}
              width={490 * unit}
              height={400 * unit}
            >
              {this.buildButtons()}
            </Box>
            <Box top={205 * unit} right={110 * unit}>
              {this.buildCloseButton()}
            </Box>
          </Stack>
        </div>
        {this.flowers.status !== "dismissed" && (
          <div className="fill" style={{ pointerEvents: "none" }}>
            <Animated by={this.flowers} style={(opacity) => ({ opacity, height: "100%" })}>
              <SprinkleFlowerLottie visible />
            </Animated>
          </div>
        )}
      </>
    );
  }

  /**
   * Has a fixed size, unlike the celebration. The animation takes the lower 373 of 411, leaving a
   * strip of 38 on top for the close button, which is 30 high.
   */
  private buildFailure(): ReactNode {
    return (
      <div className="place-center">
        <Stack width={260} height={411}>
          <Box left={0} bottom={0} width={260} height={373}>
            <Lottie name="assets/lottie/end_chat_fail_dialog.zip" height="100%" repeat />
          </Box>
          <Box left={0} right={0} top={70}>
            <Text size={20} weight={700} color={white} align="center">
              {this.props.title}
            </Text>
          </Box>
          <Box left={8} right={8} bottom={7} height={200}>
            {this.buildButtons()}
          </Box>
          <Box top={0} right={0}>
            {this.buildCloseButton()}
          </Box>
        </Stack>
      </div>
    );
  }

  /**
   * Place in the list decides the look: colour, weight and the gap below, which is 12 after the
   * first, 3 after a middle one and 0 after the last. Three buttons also get a spacer of 24 above
   * them, which moves the centred group down. The text serves as key, so no two buttons may share
   * one.
   */
  private buildButtons(): ReactNode {
    const { buttons } = this.props;
    return (
      <Column height="100%" main="center" padding={{ horizontal: 20 }}>
        {buttons.length === 3 && <Box height={24} />}
        {buttons.map(({ text, onTap }, index) => (
          <Box
            key={text}
            width="100%"
            margin={{ bottom: index === buttons.length - 1 ? 0 : index === 0 ? 12 : 3 }}
          >
            <CustomizedButton
              height={48}
              borderRadius={24}
              buttonColor={buttonColors[index]}
              title={text}
              titleStyle={{
                color: dark,
                size: 16,
                weight: index < 2 ? QZFonts.medium : 400,
              }}
              onTap={() => {
                // Without a route there is nothing to close, and the action still runs.
                this.context.route?.close();
                onTap();
              }}
            />
          </Box>
        ))}
      </Column>
    );
  }

  /**
   * Closes the dialog without running the action of any button.
   */
  private buildCloseButton(): ReactNode {
    return (
      <Tap radius={15} color={0x4dffffff} label="关闭" onTap={() => this.context.route?.close()}>
        <Image name="images/ic_dialog_close.png" width={30} height={30} />
      </Tap>
    );
  }
}
