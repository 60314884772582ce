import { playSpecificSoundEffect, playSpecificSoundEffectLoop } from "@/common/util/audio_player";
import type { SoundPlayer } from "@/toolkit/sound";

const musicVolume = 0.5;

/** The music and the sounds of a page of the live quiz. */
export class HeroSounds {
  private tune: string | null = null;
  private player: SoundPlayer | null = null;
  private isVisible = true;

  /** Plays a tune over and over, in place of the one before; null is silence. */
  music(name: string | null): void {
    if (name === this.tune) return;
    this.tune = name;
    this.restart();
  }

  /** A page that is hidden has no music. */
  show(isVisible: boolean): void {
    if (isVisible === this.isVisible) return;
    this.isVisible = isVisible;
    this.restart();
  }

  /** The music steps back while a sound plays. */
  sound(name: string, volume = 1): void {
    this.player?.setVolume(0.1);
    const comeBack = () => this.player?.setVolume(musicVolume);
    playSpecificSoundEffect(name, { volume, onComplete: comeBack, onError: comeBack });
  }

  private restart(): void {
    this.player?.stop();
    const name = this.isVisible && this.tune;
    this.player = name ? playSpecificSoundEffectLoop(name, { volume: musicVolume }) : null;
  }
}
