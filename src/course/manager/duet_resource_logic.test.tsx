import { strToU8, zipSync } from "fflate";
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { downloaderChannel } from "@/channels/downloader";
import { ChallengeArchives } from "@/course/manager/duet_resource_logic";
import { deleteOldVersions, FileDownloadUtils } from "@/course/util/file_download_utils";
import { files } from "@/toolkit/files";
import { platform } from "@/toolkit/platform";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const address = (name: string) => `https://cdn1.mirelo.example/${name}`;
let phone: Phone;
let events: string[] = [];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  events = [];
});

function offer(name: string, content: Record<string, string>): string {
  const entries = Object.entries(content).map(([file, text]) => [file, strToU8(text)] as const);
  phone.respond(`GET /${name}`, { body: zipSync(Object.fromEntries(entries)) });
  return address(name);
}

const load = (...urls: string[]) =>
  new ChallengeArchives(urls, {
    onLoading: (index) => events.push(`loading ${index}`),
    onReady: (index) => events.push(`ready ${index}`),
    onError: () => events.push("error"),
  });

test.each([true, false])(
  "a clip is waited for until its archive has come (Android: %s)",
  async (isAndroid) => {
    const system = vi.spyOn(platform, "isAndroid", "get").mockReturnValue(isAndroid);
    onTestFinished(() => system.mockRestore());
    const archives = load(offer("a_v1.zip", { one: "1" }), offer("b_v1.zip", { two: "2" }));
    await expect.poll(() => events).toContain("ready 0");
    expect(await archives.find("two", () => {})).toBe(true);
    expect(await files.readText(archives.pathOf("two"))).toBe("2");
    expect(await archives.find("three", () => {})).toBe(false);
    expect(events).toEqual(["loading 0", "ready 0", "loading 1", "ready 1"]);
    await archives.dispose();
    expect(await files.exists(archives.pathOf("one"))).toBe(false);
  },
);

test("an archive that is damaged or reaches outside its folder is refused and fetched anew", async () => {
  const url = offer("a_v1.zip", { "../out": "1" });
  load(url);
  await expect.poll(() => events).toEqual(["loading 0", "error"]);
  expect(await files.exists("/temporary/out")).toBe(false);
  offer("a_v1.zip", { one: "1" });
  load(url);
  await expect.poll(() => events.slice(2)).toEqual(["loading 0", "ready 0"]);
});

test("the empty file of a broken download costs no challenge", async () => {
  await files.writeText("/temporary/a_v1.zip", "");
  load(offer("a_v1.zip", { one: "1" }));
  await expect.poll(() => events).toEqual(["loading 0", "ready 0"]);
});

test("downloads that break off leave nothing on the phone", async () => {
  type Download = { dstFile: string };
  phone.answer(downloaderChannel.name, "downloadFile", async ({ dstFile }: Download) => {
    await files.writeText(dstFile, "half");
    throw new Error("broken");
  });
  load(offer("a_v1.zip", { one: "1" }));
  await expect.poll(() => events).toEqual(["loading 0", "error"]);
  expect(await files.list("/temporary")).toEqual([]);
});

test("an archive may take a quarter of an hour, while two hosts at most send it", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  const minute = 60_000;
  const durations: Record<string, number> = { cdn1: 15 * minute, cdn2: minute, cdn3: 30 * minute };
  const asked: string[] = [];
  const sent: string[] = [];
  type Download = { url: string; dstFile: string };
  phone.answer(downloaderChannel.name, "downloadFile", async ({ url, dstFile }: Download, real) => {
    const [host = ""] = new URL(url).hostname.split(".");
    asked.push(host);
    await wait(durations[host] ?? 0);
    if (host === "cdn2") throw new Error("broken");
    await real();
    sent.push(host);
    return dstFile;
  });
  load(offer("a_v1.zip", { one: "1" }));
  await expect.poll(() => asked).toEqual(["cdn1"]);
  await vi.advanceTimersByTimeAsync(4 * minute);
  expect(asked).toEqual(["cdn1"]);
  await vi.advanceTimersByTimeAsync(minute);
  await expect.poll(() => asked).toEqual(["cdn1", "cdn2"]);
  await vi.advanceTimersByTimeAsync(minute);
  await expect.poll(() => asked).toEqual(["cdn1", "cdn2", "cdn3"]);
  await vi.advanceTimersByTimeAsync(9 * minute);
  await expect.poll(() => events).toEqual(["loading 0", "ready 0"]);
  await vi.advanceTimersByTimeAsync(30 * minute);
  await expect.poll(() => sent).toEqual(["cdn1", "cdn3"]);
  await expect.poll(() => files.list("/temporary")).toEqual(["a_v1.zip", "downloads", "unzip"]);
});

test("an archive that never comes holds up no other for long", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  phone.answer(downloaderChannel.name, "downloadFile", ({ url }: { url: string }, real) =>
    url.includes("a_v1") ? new Promise(() => {}) : real(),
  );
  const left = load(offer("a_v1.zip", { one: "1" }));
  await expect.poll(() => FileDownloadUtils.instance.isIdle).toBe(false);
  await left.dispose();
  load(offer("b_v1.zip", { two: "2" }));
  await expect.poll(() => events).toEqual(["loading 0", "loading 0"]);
  await vi.advanceTimersByTimeAsync(30_000);
  await expect.poll(() => events.at(-1)).toBe("ready 0");
  // The host gives up at last.
  await vi.advanceTimersByTimeAsync(1_800_000);
  await expect.poll(() => FileDownloadUtils.instance.isIdle).toBe(true);
});

test("who leaves a challenge takes nothing from the one that was opened after it", async () => {
  const url = offer("a_v1.zip", { one: "1" });
  const before = load(url);
  const after = load(url);
  await before.dispose();
  await expect.poll(() => events).toContain("ready 0");
  expect(await after.find("one", () => {})).toBe(true);
});

test("a damaged address among those to preload costs only itself", async () => {
  const downloads = FileDownloadUtils.instance;
  downloads.needStopPreload = false;
  await downloads.downloadFirstLessonResource([address(".."), offer("b_v1.zip", { two: "2" })]);
  expect(await files.exists("/temporary/b_v1.zip")).toBe(true);
});

test("only older versions of the same archive are deleted", async () => {
  const names = ["l_1_v1.zip", "l_1_v2.zip", "l_v1.zip", "plain.zip"];
  for (const name of names) await files.writeText(`/temporary/${name}`, "");
  await deleteOldVersions([address("l_1_v2.zip"), address("l_v1.zip"), address("plain2.zip")]);
  expect(await files.list("/temporary")).toEqual(["l_1_v2.zip", "l_v1.zip", "plain.zip"]);
});
