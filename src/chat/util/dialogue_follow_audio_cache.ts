import { learnerId, learnerStore } from "@/common/util/learner";
import { files } from "@/toolkit/files";

// What a learner has read after. The host makes the folders.

let folder: Promise<string> | undefined;

/** Nobody can play the sentences of the last run any more: only their cards knew them. */
async function createFollowAudioCache(): Promise<string> {
  const { temporary } = await files.directories();
  await files.delete(`${temporary}/sentence_audio_cache`).catch(() => {});
  return temporary;
}

/** Each recording of a sentence gets a file of its own. */
export async function sentenceAudioPath(topicId = "", index = 0): Promise<string> {
  const name = `${fileNameOf(topicId)}_${index}_${Date.now()}.wav`;
  return `${await (folder ??= createFollowAudioCache())}/sentence_audio_cache/${name}`;
}

/** The learner's last recording of a word. */
export async function wordAudioPath(word: string): Promise<string> {
  const learner = fileNameOf(await learnerId());
  const { temporary } = await files.directories();
  return `${temporary}/word_audio_cache/${learner}/${fileNameOf(word)}.wav`;
}

/** The name of a topic or a word may come from somebody else: it must not lead out of the folder. */
const fileNameOf = (name: string) =>
  name.replace(/[/\\%]|^\./g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`);

const scoreKeyOf = (word: string) => `${word}_score`;

/** Keeps how well the learner has read a word last. */
export async function saveWordScore(word: string, score: number): Promise<void> {
  await (await learnerStore()).setInt(scoreKeyOf(word), score);
}

export async function getWordScore(word: string): Promise<number | undefined> {
  return (await learnerStore()).getInt(scoreKeyOf(word));
}
