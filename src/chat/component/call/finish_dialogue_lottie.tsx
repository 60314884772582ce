/*
 * Plays the success animation cut down to the stars that were earned, and fades the title in once
 * they are out. withStars edits the animation's JSON before it plays; afterwards the progress
 * reports drive follow, which starts the title's fade and informs the parent a single time.
 */
import type { ReactNode } from "react";
import { CelebrationLottie } from "@/chat/component/celebration_lottie";
import { white } from "@/common/constant/colors";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Box, Stack } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

interface FinishDialogueLottieProps {
  width: number;
  title: string;
  star: number;
  onStarShown: () => void;
}

/**
 * Star counts without an entry keep the stamp picture that the file already names.
 */
const tags: Record<number, string> = { 5: "mastery_tag2_2x.png", 6: "mastery_tag3_2x.png" };
/**
 * Compared with the progress that the animation reports to follow.
 */
const starsShown = 0.3;
/** Of its height to its width. */
export const celebrationRatio = 1050 / 750;

/** The animation for so many stars, and not for others. The first comes without a stamp. */
export function withStars(text: string, wanted: number): string {
  const star = Math.min(Math.max(wanted, 1), 6);
  const animation = JSON.parse(text) as { layers: { nm: string }[] };
  // With 3 stars, “star 3” stays and “star 4” goes, as the number is read from the sixth character
  // on. Layers with other names are kept.
  animation.layers = animation.layers.filter(({ nm: name }) =>
    name === "stamp" ? star > 1 : !name.startsWith("star ") || Number(name.slice(5)) <= star,
  );
  // Replacing in the serialized text changes the file name wherever it occurs, without a search
  // through the assets.
  return JSON.stringify(animation).replaceAll("passzhang_2x.png", tags[star] ?? "passzhang_2x.png");
}

/** Celebrates the stars of a dialogue; the title comes with them. */
export class FinishDialogueLottie extends State<FinishDialogueLottieProps> {
  private fade!: AnimationController;
  private isStarShown = false;

  protected override initState(): void {
    this.fade = this.own(new AnimationController({ duration: 100 }));
  }

  /**
   * Progress keeps coming after the threshold, so the flag lets the fade and the callback happen
   * once.
   */
  private readonly follow = (value: number): void => {
    if (this.isStarShown || value <= starsShown) return;
    this.isStarShown = true;
    void this.fade.forward();
    this.props.onStarShown();
  };

  protected build(): ReactNode {
    const { width, title, star } = this.props;
    return (
      <Stack width={width} height={width * celebrationRatio}>
        <CelebrationLottie
          name="assets/lottie/end_chat_success.json"
          change={(text) => withStars(text, star)}
          pictures="images/lottie"
          onProgress={this.follow}
        />
        <Box left={0} right={0} top={(362 * width) / 750}>
          <Animated by={this.fade} style={(opacity) => ({ opacity })}>
            <Text size={20} weight={700} color={white} align="center">
              {title}
            </Text>
          </Animated>
        </Box>
      </Stack>
    );
  }
}
