/*
 * Runs the downloads against the simulated phone. Commands and results travel separately: a
 * download is asked for through the channel, while its success arrives later as an event, so the
 * tests poll for it. Files are then read back to show that they really arrived.
 */
import { expect, test } from "vitest";
import { downloaderChannel, downloaderEvents } from "@/channels/downloader";
import { DownloaderPlugin } from "@/common/plugin/downloader_plugin";
import { files } from "@/toolkit/files";
import { startPhone } from "../../../demo/phone/phone";

const downloader = DownloaderPlugin.instance;
const address = "https://www.mirelo.example/download/mirelo.apk";

test("a new version of the app is downloaded in the background", async () => {
  const phone = await startPhone({ frame: false });
  const results: boolean[] = [];
  const listener = downloader.listenDownloadResult((succeeded) => results.push(succeeded));
  expect(await downloader.checkIfDownloaded("1.0.0")).toBe(false);
  // An event that is no boolean is dropped, so this one must leave no entry in the results.
  phone.emit(downloaderEvents, null as never);
  phone.network("none");
  await downloader.downloadApp(address);
  await expect.poll(() => results).toEqual([false]);
  phone.network("wifi");
  // Silent downloads report through the same events as the others, hence one listener sees false,
  // then true.
  await downloader.silentDownload(address);
  await expect.poll(() => results).toEqual([false, true]);
  listener.cancel();
  expect(await downloader.checkIfDownloaded("1.0.0")).toBe(true);
  // The answer depends on the version asked for, not just on there being some downloaded package.
  expect(await downloader.checkIfDownloaded("1.0.1")).toBe(false);
});

test("a file arrives where it was asked for; without one there is no path", async () => {
  const phone = await startPhone({ frame: false });
  const path = "/temporary/lesson/film.mp4";
  phone.respond("GET /film.mp4", { body: "film" });
  expect(await downloader.downloadFile("https://www.mirelo.example/film.mp4", path)).toBe(path);
  expect(await files.readText(path)).toBe("film");

  phone.answer(downloaderChannel.name, "downloadFile", "");
  expect(await downloader.downloadFile(address, path)).toBeNull();
});
