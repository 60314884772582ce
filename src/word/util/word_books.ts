import type { WordBook } from "@/channels/service/words";
import { asInt, asText, fieldsOf } from "@/toolkit/json";

/** The tab of the short videos, which is no book. */
export const videoTag = "推荐";
const generalTag = "词库";
const generalId = 9999;

const tagToIdMap = new Map([[generalTag, generalId]]);
const idToTagMap = new Map([[generalId, generalTag]]);
/** A book's name as analytics know it. */
export const tagToEnglishMap = new Map<string, string | undefined>();

/** A book's tag is its name; one that is not known counts as the general book. */
export function getTagId(tag: string): number {
  return tagToIdMap.get(tag) ?? generalId;
}

export function getTagById(id: number): string {
  return idToTagMap.get(id) ?? "";
}

/** Notes the service's books, and answers the names of all tabs. */
export function decodeTags(books: unknown[]): string[] {
  const tags = new Set([videoTag, generalTag]);
  for (const book of books) {
    const { id, name, eng } = fieldsOf<WordBook>(book);
    const [bookId, tag] = [asInt(id), asText(name)];
    if (bookId === undefined || !tag) continue;
    tagToIdMap.set(tag, bookId);
    idToTagMap.set(bookId, tag);
    tagToEnglishMap.set(tag, asText(eng));
    tags.add(tag);
  }
  return [...tags];
}
