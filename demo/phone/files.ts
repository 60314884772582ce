/*
 * Serves the files channel from the file store and adds object URLs, by which the page can load a
 * file. An address is made at the first request and handed out again until its path is touched.
 * Writing, renaming and deleting change the store first and then revoke the addresses concerned,
 * so a change that fails leaves them valid.
 */
import { getMimeType } from "hono/utils/mime";
import { filesChannel } from "@/toolkit/files_channel";
import {
  createFolder,
  deleteEntry,
  fileExists,
  listFolder,
  readFile,
  renameEntry,
  writeFile,
} from "./file_store";
import type { Phone } from "./host";

export const documents = "/documents";
export const temporary = "/temporary";

export function serveFiles(phone: Phone): void {
  const addresses = new Map<string, string>();

  const forgetAddresses = (path: string) => {
    // A map allows deletion while it is walked. The added slash keeps "/d-2/x.txt" when "/d" is
    // forgotten.
    for (const [file, address] of addresses) {
      if (file !== path && !file.startsWith(`${path}/`)) continue;
      URL.revokeObjectURL(address);
      addresses.delete(file);
    }
  };

  phone.serve(filesChannel, {
    directories: async () => {
      await createFolder(documents);
      await createFolder(temporary);
      return { documents, temporary };
    },
    exists: ({ path }) => fileExists(path),
    read: ({ path }) => readFile(path),
    write: async ({ path, bytes }) => {
      await writeFile(path, bytes);
      forgetAddresses(path);
    },
    list: ({ path }) => listFolder(path),
    createDirectory: ({ path }) => createFolder(path),
    rename: async ({ from, to }) => {
      await renameEntry(from, to);
      forgetAddresses(from);
      // The file that stood here was replaced, and its old address would still give the old bytes.
      forgetAddresses(to);
    },
    delete: async ({ path }) => {
      await deleteEntry(path);
      forgetAddresses(path);
    },
    address: async ({ path }) => {
      // Read even when an address is known, so that a missing file is an error.
      const bytes = await readFile(path);
      const known = addresses.get(path);
      if (known) return known;
      const file = new Blob([new Uint8Array(bytes)], { type: getMimeType(path) ?? "" });
      const address = URL.createObjectURL(file);
      addresses.set(path, address);
      return address;
    },
  });
}
