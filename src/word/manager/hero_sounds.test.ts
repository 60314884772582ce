/*
 * Plays a page's music against a fake audio player that keeps its running loops in a set, so that
 * the test can read which tunes are heard and how loud.
 */
import { expect, test, vi } from "vitest";
import { HeroSounds } from "@/word/manager/hero_sounds";

interface Player {
  name: string;
  volume: number;
}

/**
 * The set holds player objects, not names, so a tune started twice without a stop would be heard
 * twice.
 */
const playing = vi.hoisted(() => new Set<Player>());
let finish = () => {};

vi.mock("@/common/util/audio_player", () => ({
  playSpecificSoundEffectLoop: (name: string, { volume }: { volume: number }) => {
    const player = { name, volume };
    playing.add(player);
    const setVolume = (value: number) => (player.volume = value);
    return { stop: () => playing.delete(player), setVolume };
  },
  // Keeps the error callback of the latest sound: calling finish shows that the music comes back
  // even when a sound fails.
  playSpecificSoundEffect: (_: string, { onError }: { onError: () => void }) => (finish = onError),
}));

test("there is one tune at most, none on a hidden page, and it steps back for a sound", () => {
  const sounds = new HeroSounds();
  const heard = () => [...playing].map(({ name, volume }) => `${name} ${volume}`);
  sounds.show(true);
  sounds.music("review.mp3");
  sounds.music("game.mp3");
  sounds.music("game.mp3");
  expect(heard()).toEqual(["game.mp3 0.5"]);
  sounds.sound("right.mp3");
  expect(heard()).toEqual(["game.mp3 0.1"]);
  finish();
  expect(heard()).toEqual(["game.mp3 0.5"]);
  sounds.show(false);
  // On a hidden page the tune is only remembered; show(true) starts it.
  sounds.music("end.mp3");
  expect(heard()).toEqual([]);
  sounds.show(true);
  expect(heard()).toEqual(["end.mp3 0.5"]);
  sounds.music(null);
  expect(heard()).toEqual([]);
});
