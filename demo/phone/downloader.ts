/*
 * Answers the app's requests to fetch files and to install packages, keeping the packages as files
 * in one folder of the phone's store. `downloadApp` and `silentDownload` share one function that
 * starts a fetch and returns at once, so the app learns the outcome only from a later boolean
 * event. Installing and checking versions read that folder afresh.
 */
import { downloaderChannel, downloaderEvents } from "@/channels/downloader";
import { fetchTo } from "./fetch_to";
import { fileExists, listFolder, readFile } from "./file_store";
import { documents } from "./files";
import type { Phone } from "./host";
import { showSystemPage } from "./system_page";

const packages = `${documents}/packages`;

export function serveDownloader(phone: Phone): void {
  // One `then` takes both outcomes, so a failed fetch becomes a `false` event and not an unhandled
  // rejection.
  const downloadPackage = (args: { downloadUrl: string; fileName: string }) => {
    fetchTo(phone, args.downloadUrl, `${packages}/${args.fileName}`).then(
      () => phone.emit(downloaderEvents, true),
      () => phone.emit(downloaderEvents, false),
    );
  };

  phone.serve(downloaderChannel, {
    downloadFile: async ({ url, dstFile }) => {
      await fetchTo(phone, url, dstFile);
      return dstFile;
    },
    downloadApp: downloadPackage,
    silentDownload: downloadPackage,
    installApp: async ({ fileName }) => {
      if (!(await fileExists(`${packages}/${fileName}`))) return false;
      const done = document.createElement("p");
      done.textContent = `Mirelo英语 ${await versionOf(fileName)} 已安装`;
      showSystemPage(phone, "安装应用", done);
      return true;
    },
    checkIfDownloaded: async ({ version }) => {
      // What counts is a file's trimmed text, not its name: one holding "2.1" and a line break
      // matches "2.1".
      for (const fileName of await listFolder(packages)) {
        if ((await versionOf(fileName)) === version) return true;
      }
      return false;
    },
  });
}

/** The service's packages hold nothing but their version. */
async function versionOf(fileName: string): Promise<string> {
  return new TextDecoder().decode(await readFile(`${packages}/${fileName}`)).trim();
}
