import { EventChannel, MethodChannel } from "@/toolkit/channel";

interface DownloaderMethods {
  /** Answers the path of the file; an empty one without it. */
  downloadFile(args: { url: string; dstFile: string }): string;
  downloadApp(args: { downloadUrl: string; fileName: string }): void;
  silentDownload(args: { downloadUrl: string; fileName: string }): void;
  installApp(args: { fileName: string }): boolean;
  checkIfDownloaded(args: { version: string }): boolean;
}

export const downloaderChannel = new MethodChannel<DownloaderMethods>(
  "com.edu.qz.mirelo/downloader_method_plugin",
);

/** Whether a download of the app's package succeeded. */
export const downloaderEvents = new EventChannel<boolean>(
  "com.edu.qz.mirelo/downloader_event_plugin",
);
