import { downloaderChannel, downloaderEvents } from "@/channels/downloader";
import { typedReply } from "@/common/plugin/host_reply";
import type { Subscription } from "@/toolkit/stream";

const appPackage = "Mirelo英语.apk";

/** Downloads that the host makes: files, and new versions of the app. */
export class DownloaderPlugin {
  static readonly instance = new DownloaderPlugin();

  private constructor() {}

  /** Answers the path of the file, or null without one. */
  async downloadFile(url: string, dstFile: string): Promise<string | null> {
    const reply = downloaderChannel.invoke("downloadFile", { url, dstFile });
    return (await typedReply(reply, "string")) || null;
  }

  async downloadApp(downloadUrl: string, { fileName = appPackage } = {}): Promise<void> {
    await downloaderChannel.invoke("downloadApp", { downloadUrl, fileName });
  }

  /** Without a notification on the phone. */
  async silentDownload(downloadUrl: string, { fileName = appPackage } = {}): Promise<void> {
    await downloaderChannel.invoke("silentDownload", { downloadUrl, fileName });
  }

  async installApp({ fileName = appPackage } = {}): Promise<boolean> {
    return (await downloaderChannel.invoke("installApp", { fileName })) === true;
  }

  async checkIfDownloaded(version: string): Promise<boolean> {
    return (await downloaderChannel.invoke("checkIfDownloaded", { version })) === true;
  }

  /** Tells of every download of the app whether it succeeded. */
  listenDownloadResult(callback: (succeeded: boolean) => void): Subscription {
    return downloaderEvents.stream.listen((result: unknown) => {
      if (typeof result === "boolean") callback(result);
    });
  }
}
