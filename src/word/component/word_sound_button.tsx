/*
 * Draws a speaker icon that plays a word's audio when it is tapped. The tap hands the word to the
 * audio player, whose start and complete callbacks turn the icon's animation on and off through a
 * view key. The icon therefore moves with the sound itself and not with the tap.
 */
import type { ReactNode } from "react";
import { AnimationImage } from "@/common/component/animation_image";
import { SafeState } from "@/common/component/safe_state";
import { playAudioById } from "@/common/util/audio_player";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";

interface WordSoundButtonProps {
  word: { readonly audioId?: string | undefined };
  size: number;
}

const frames = ["images/word_feed/ic_voice1_black.png", "images/word_feed/ic_voice2_black.png"];

/** Plays a word; nothing when it has no sound. */
export class WordSoundButton extends SafeState<WordSoundButtonProps> {
  private readonly icon = new ViewKey<AnimationImage>();

  /**
   * An arrow function, so `this` still holds when `Tap` calls it, and the word is read from the
   * props at the moment of the tap.
   */
  private readonly play = (): void =>
    playAudioById(this.props.word, {
      // `?.` skips the animation when the icon has no state, as the callbacks may come when it is
      // not mounted.
      onStart: () => this.icon.state?.startAnimation(),
      onComplete: () => this.icon.state?.stopAnimation(),
    });

  protected build(): ReactNode {
    const { word, size } = this.props;
    if (!word.audioId) return null;
    return (
      <Tap label="播放发音" onTap={this.play}>
        <AnimationImage
          viewKey={this.icon}
          imagesPath={frames}
          interval={250}
          staticImagePath="images/word_feed/ic_voice_black.png"
          width={size}
          height={size}
        />
      </Tap>
    );
  }
}
