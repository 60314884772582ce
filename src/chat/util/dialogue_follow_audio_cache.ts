import { files } from "@/toolkit/files";
import { Preferences } from "@/toolkit/preferences";

let folder = "";

/** Finds out where recordings can lie. The host makes the folders. */
export async function createFollowAudioCache(): Promise<void> {
  folder = (await files.directories()).temporary;
}

/** Each recording of a sentence gets a file of its own. */
export const sentenceAudioPath = (topicId: string | undefined, index: number): string =>
  `${folder}/sentence_audio_cache/${fileNameOf(topicId ?? "")}_${index}_${Date.now()}.wav`;

/** The last recording of a word. */
export const wordAudioPath = (word: string): string =>
  `${folder}/word_audio_cache/${fileNameOf(word)}.wav`;

/** The name of a topic or a word may come from somebody else: it must not lead out of the folder. */
const fileNameOf = (name: string) =>
  name.replace(/[/\\%]|^\./g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`);

const scoreKeyOf = (word: string) => `${word}_score`;

/** Keeps how well a word was read last. */
export async function saveWordScore(word: string, score: number): Promise<void> {
  await (await Preferences.instance()).setInt(scoreKeyOf(word), score);
}

export async function getWordScore(word: string): Promise<number | undefined> {
  return (await Preferences.instance()).getInt(scoreKeyOf(word));
}
