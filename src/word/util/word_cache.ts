import { Preferences } from "@/toolkit/preferences";

const placeKey = (tag: string) => `key_tag_last_gid_${tag}`;

/** Where the learner is in a book's feed. */
export async function getTagLastGid(tag: string): Promise<string> {
  return (await Preferences.instance()).getString(placeKey(tag)) ?? "0";
}

export async function saveTagLastGid(tag: string, offset: string): Promise<void> {
  await (await Preferences.instance()).setString(placeKey(tag), offset);
}
