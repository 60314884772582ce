/*
 * Draws the machine partner as an animated avatar on a card, with its name below. One animation
 * holds both moods: a waiting part, which loops from the start while the machine is silent, and a
 * talking part, which loops near the end while it speaks. The listeners on the controller do the
 * looping, and didUpdateWidget jumps to the talking part as soon as speech begins.
 */
import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Stack } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { State } from "@/toolkit/state";
import { Text } from "@/toolkit/text";

interface MachineCardProps {
  width: number;
  height: number;
  radius: number;
  isSpeaking: boolean;
  /** Whether a label lies in a lower corner. */
  hasLabel: boolean;
}

// Of the animation's length: until then it waits, and from then on it talks.
const talkStart = 0.635;
/**
 * Later rounds of talking start here, which skips the stretch from 0.635 to 0.679 that is played
 * when speech begins.
 */
const talkLoopStart = 0.679;
const labelHeight = 40;

/** The machine in the partner's place. Its mouth moves while it speaks. */
export class MachineCard extends State<MachineCardProps> {
  private avatar!: AnimationController;

  protected override initState(): void {
    const avatar = this.own(new AnimationController({ duration: 1000 }));
    // Closes the waiting loop, and also ends the talking: once isSpeaking is false, the next tick
    // past 0.635 goes back to 0.
    avatar.addListener(() => {
      if (avatar.value > talkStart && !this.props.isSpeaking) void avatar.forward({ from: 0 });
    });
    // Continued speech reaches the end and goes on from 0.679, so the waiting part is not seen in
    // between.
    avatar.addStatusListener((status) => {
      if (status === "completed") void avatar.forward({ from: talkLoopStart });
    });
    this.avatar = avatar;
  }

  /**
   * Handles the beginning of speech alone; its end is left to the value listener.
   */
  protected override didUpdateWidget({ isSpeaking }: MachineCardProps): void {
    if (this.props.isSpeaking && !isSpeaking) void this.avatar.forward({ from: talkStart });
  }

  /**
   * Runs when the file has loaded, as its real duration then replaces the provisional 1000. Speech
   * may have begun by then, hence the choice of start.
   */
  private play(duration: number): void {
    this.avatar.duration = duration;
    void this.avatar.forward({ from: this.props.isSpeaking ? talkStart : 0 });
  }

  protected build(): ReactNode {
    const { width, height, radius, hasLabel } = this.props;
    return (
      <Stack
        width={width}
        height={height}
        radius={radius}
        color={0xff0b1533}
        border={{ width: 0.5, color: 0x807fb2ff }}
        clip
      >
        <div className="place-center">
          <Image name="images/chat/ai_bg.png" width={width} />
        </div>
        <div className="place-center">
          <Box width={0.6 * width} height={0.8 * width} radius={6} color={0xe6ffffff} clip>
            <Lottie
              name="assets/lottie/mirelo.json"
              controller={this.avatar}
              height="100%"
              onLoaded={(duration) => this.play(duration)}
            />
          </Box>
        </div>
        <Box left={0} right={0} bottom={hasLabel ? labelHeight : (16 * width) / 226}>
          <Text size={(11 * width) / 165} weight={QZFonts.medium} color={white} align="center">
            AI·Tovin
          </Text>
        </Box>
      </Stack>
    );
  }
}
