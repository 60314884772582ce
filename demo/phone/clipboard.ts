/** The system's clipboard, or a text of the phone's own where the browser keeps it closed. */
export class Clipboard {
  private text = "";
  private isOwn = false;

  async write(text: string): Promise<void> {
    this.text = text;
    try {
      await navigator.clipboard.writeText(text);
      this.isOwn = false;
    } catch {
      this.isOwn = true;
    }
  }

  async read(): Promise<string> {
    if (this.isOwn || !(await isReadable())) return this.text;
    try {
      return await navigator.clipboard.readText();
    } catch {
      return this.text;
    }
  }
}

/** Browsers that do not know this permission wait until their own button "粘贴" has been answered. */
async function isReadable(): Promise<boolean> {
  try {
    await navigator.permissions.query({ name: "clipboard-read" as PermissionName });
    return true;
  } catch {
    return false;
  }
}
