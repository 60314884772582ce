/*
 * Keeps files and folders as flat entries of one IndexedDB store, keyed by absolute path. A
 * folder's content is a range of keys, so listing, moving and deleting work on that range. Paths
 * pass through `checked` before they are used as keys, and the functions that write run inside
 * `change`, which gives all their steps one transaction.
 */
import { promisifyRequest } from "idb-keyval";
import { HostError } from "@/toolkit/channel";
import { openStore } from "@/toolkit/key_value_store";

/** The bytes of a file, or null for a folder, by its path. */
type Entry = Uint8Array | null;

const disk = openStore("phone_files", "entries");

export async function fileExists(path: string): Promise<boolean> {
  // Counting the key finds folders too, whose value is `null`.
  const at = checked(path);
  return (await disk("readonly", (entries) => promisifyRequest(entries.count(at)))) > 0;
}

export async function readFile(path: string): Promise<Uint8Array> {
  const at = checked(path);
  const entry: Entry | undefined = await disk("readonly", (entries) =>
    promisifyRequest(entries.get(at)),
  );
  if (!entry) throw new HostError({ code: "notFound", message: `No such file: ${path}` });
  return entry;
}

export function writeFile(path: string, bytes: Uint8Array): Promise<void> {
  const at = checked(path);
  return change(async (entries) => {
    await makeFolder(entries, parentOf(at));
    await refuse(entries, at, "folder");
    entries.put(bytes, at);
  });
}

export async function listFolder(path: string): Promise<string[]> {
  const at = checked(path);
  const keys = await disk("readonly", (entries) =>
    promisifyRequest(entries.getAllKeys(inside(at))),
  );
  // For "/d", the key "/d/a/deep" gives "a/deep", which the filter drops, while "/d/a" gives "a".
  // The root is the empty string here, so its names start after one character as well.
  const names = keys.map((key) => String(key).slice(at.length + 1));
  return names.filter((name) => !name.includes("/"));
}

export function createFolder(path: string): Promise<void> {
  const at = checked(path);
  return change((entries) => makeFolder(entries, at));
}

export function renameEntry(from: string, to: string): Promise<void> {
  const [source, target] = [checked(from), checked(to)];
  return change(async (entries) => {
    const entry: Entry | undefined = await promisifyRequest(entries.get(source));
    if (entry === undefined) {
      throw new HostError({ code: "notFound", message: `No such file: ${from}` });
    }
    if (source === target) return;
    if (target.startsWith(`${source}/`)) {
      throw new HostError({ code: "path", message: `${from} cannot move into itself` });
    }
    // Both lists come in key order, so an index pairs a key with its value. They are read before
    // anything is removed: moving "/a/b" onto "/a" deletes the source along with the target.
    const keys = await promisifyRequest(entries.getAllKeys(inside(source)));
    const values: Entry[] = await promisifyRequest(entries.getAll(inside(source)));
    await makeFolder(entries, parentOf(target));
    remove(entries, target);
    remove(entries, source);
    entries.put(entry, target);
    // Moving "/new" to "/old" turns "/new/in/a.txt" into "/old" plus "/in/a.txt".
    keys.forEach((key, index) => {
      entries.put(values[index], target + String(key).slice(source.length));
    });
  });
}

export function deleteEntry(path: string): Promise<void> {
  const at = checked(path);
  return change((entries) => remove(entries, at));
}

/** All of the changes happen, or none when one of them fails. */
function change(make: (entries: IDBObjectStore) => void | Promise<void>): Promise<void> {
  return disk("readwrite", async (entries) => {
    try {
      await make(entries);
    } catch (error) {
      // A thrown error does not undo puts already made; without the abort they would be committed.
      entries.transaction.abort();
      throw error;
    }
    // The puts and deletes are not awaited one by one, so the caller waits for the transaction
    // itself to complete.
    await promisifyRequest(entries.transaction);
  });
}

function remove(entries: IDBObjectStore, path: string): void {
  entries.delete(path);
  entries.delete(inside(path));
}

async function makeFolder(entries: IDBObjectStore, path: string): Promise<void> {
  // Goes up from "/d/a" to "/d" and stops at the empty string, so the root has no entry. A file on
  // the way ends the walk with an error.
  for (let at = path; at; at = parentOf(at)) {
    await refuse(entries, at, "file");
    entries.put(null, at);
  }
}

async function refuse(entries: IDBObjectStore, at: string, kind: "file" | "folder") {
  const entry: Entry | undefined = await promisifyRequest(entries.get(at));
  if (entry === undefined || (entry === null) !== (kind === "folder")) return;
  throw new HostError({ code: "exists", message: `There is a ${kind} at ${at}` });
}

/** Everything below a folder: "0" is the character after "/". */
function inside(path: string): IDBKeyRange {
  return IDBKeyRange.bound(`${path}/`, `${path}0`, true, true);
}

function parentOf(path: string): string {
  return path.slice(0, path.lastIndexOf("/"));
}

/** The path without a slash at its end; one that leaves its folder by ".." is refused. */
function checked(path: string): string {
  if (!path.startsWith("/") || path.split("/").includes("..")) {
    throw new HostError({ code: "path", message: `Not an absolute path: ${path}` });
  }
  // "//d//a/" becomes "/d/a", and "/" becomes the empty string.
  return path.replace(/\/+/g, "/").replace(/\/$/, "");
}
