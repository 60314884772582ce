import { filesChannel } from "@/toolkit/files_channel";

/** The phone's file system, by absolute paths. What the host cannot do is thrown as its error. */
class Files {
  /** The folder that lasts, and the one that the system may empty. */
  directories(): Promise<{ documents: string; temporary: string }> {
    return answered(filesChannel.invoke("directories"));
  }

  async exists(path: string): Promise<boolean> {
    return (await filesChannel.invoke("exists", { path })) ?? false;
  }

  readBytes(path: string): Promise<Uint8Array> {
    return answered(filesChannel.invoke("read", { path }));
  }

  async readText(path: string): Promise<string> {
    return new TextDecoder().decode(await this.readBytes(path));
  }

  async writeBytes(path: string, bytes: Uint8Array): Promise<void> {
    await filesChannel.invoke("write", { path, bytes });
  }

  writeText(path: string, text: string): Promise<void> {
    return this.writeBytes(path, new TextEncoder().encode(text));
  }

  /** The names in a folder, sorted; none when there is no such folder. */
  async list(path: string): Promise<string[]> {
    return (await filesChannel.invoke("list", { path })) ?? [];
  }

  async createDirectory(path: string): Promise<void> {
    await filesChannel.invoke("createDirectory", { path });
  }

  /** Moves a file, or a folder with all that is in it, over whatever is there. */
  async rename(from: string, to: string): Promise<void> {
    await filesChannel.invoke("rename", { from, to });
  }

  /** Deletes a file, or a folder with all that is in it. */
  async delete(path: string): Promise<void> {
    await filesChannel.invoke("delete", { path });
  }

  /** An address under which the page can show or play the file. */
  address(path: string): Promise<string> {
    return answered(filesChannel.invoke("address", { path }));
  }
}

export const files = new Files();

async function answered<T>(reply: Promise<T | null>): Promise<T> {
  const value = await reply;
  if (value === null) throw new Error("The host gave no answer about a file");
  return value;
}

/** Puts one "/" between the parts. */
export function join(...parts: string[]): string {
  return parts.filter(Boolean).join("/").replace(/\/+/g, "/");
}

export function basename(path: string): string {
  return path.split("/").filter(Boolean).pop() ?? "";
}
