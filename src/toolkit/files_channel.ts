import { MethodChannel } from "@/toolkit/channel";

/** Paths are absolute, with "/" between their names. A missing folder above a file is made. */
interface FilesMethods {
  directories(): { documents: string; temporary: string };
  exists(args: { path: string }): boolean;
  read(args: { path: string }): Uint8Array;
  write(args: { path: string; bytes: Uint8Array }): void;
  /** The names in a folder, sorted; none when there is no such folder. */
  list(args: { path: string }): string[];
  createDirectory(args: { path: string }): void;
  /** Moves a file, or a folder with all that is in it, over whatever is there. */
  rename(args: { from: string; to: string }): void;
  /** Deletes a file, or a folder with all that is in it. */
  delete(args: { path: string }): void;
  /** An address under which the page can show or play the file. */
  address(args: { path: string }): string;
}

export const filesChannel = new MethodChannel<FilesMethods>("files");
