import { archiveHosts } from "@/common/constant/hosts";
import { DownloaderPlugin } from "@/common/plugin/downloader_plugin";
import { NetworkStatus, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { phoneStore } from "@/common/util/learner";
import { LocalSemaphore } from "@/common/util/semaphore";
import { Alog } from "@/packages/zr_alog/alog";
import { downloadFile } from "@/packages/zr_network/network";
import { basename, files, join } from "@/toolkit/files";
import { asList, asText } from "@/toolkit/json";
import { platform } from "@/toolkit/platform";
import { textOf } from "@/toolkit/text_of";
import { insist, wait, within } from "@/toolkit/timer";

const tag = "FileDownloadUtils";
/** For one archive, from whichever host. */
const patience = 1_800_000;
/** Before the next host is asked beside a slow one. */
const slowPauses = [300_000];
/** So long others wait for an archive: it may hang, and somebody waits for theirs. */
const longestTurn = 30_000;
const firstInstallKey = "first_time_install_for_preload";

const info = (text: string) => void Alog.info(tag, text);

/** Fetches the archives of challenges, one at a time. They stay for the next time. */
export class FileDownloadUtils {
  static readonly instance = new FileDownloadUtils();

  /** Whoever opens a challenge needs its archives first. */
  needStopPreload = false;
  private readonly turns = new LocalSemaphore(1);
  private readonly underWay = new Map<string, Promise<void>>();

  private constructor() {}

  get isIdle(): boolean {
    return this.underWay.size === 0;
  }

  isDownloading(url: string): boolean {
    return this.underWay.has(url);
  }

  /** Answers the path of the file, which is not there when it could not be had. */
  async downloadFile(url: string): Promise<string> {
    info(`start download file :${url}`);
    const path = join((await files.directories()).temporary, basename(url));
    if (!this.isIdle) info("waiting last file,return.");
    await this.turns.run(() => Promise.race([this.fetch(url, path), wait(longestTurn)]));
    await this.underWay.get(url);
    return path;
  }

  private fetch(url: string, path: string): Promise<void> {
    const known = this.underWay.get(url);
    if (known) return known;
    const fetching = (async () => {
      if (await files.exists(path)) info("file exists,return.");
      else await fetchArchive(url, path);
    })().finally(() => this.underWay.delete(url));
    this.underWay.set(url, fetching);
    return fetching;
  }

  /** Fetches what the first lessons need, once per installation and only by Wi-Fi. */
  async downloadFirstLessonResource(resources: unknown[]): Promise<void> {
    const status = await ReachabilityPlugin.instance.currentReachabilityStatus();
    info(`start  downloadFirstLessonResource:${NetworkStatus[status]}`);
    const urls = asList(resources, asText) ?? [];
    if (urls.length === 0 || status !== NetworkStatus.reachableViaWiFi) return;
    const store = await phoneStore();
    if (store.getBool(firstInstallKey) === false) {
      info("not first install.");
      return;
    }
    await store.setBool(firstInstallKey, false);
    await deleteOldVersions(urls);
    for (const url of urls) {
      if (this.needStopPreload) break;
      await this.downloadFile(url).catch((error: unknown) => Alog.error(tag, textOf(error)));
    }
    info(`download first lesson done: ${this.needStopPreload}`);
  }
}

/** Deletes other versions of the archives: "l12_v1.zip" when "l12_v2.zip" is listed. */
export async function deleteOldVersions(urls: readonly string[]): Promise<void> {
  const names = urls.map(basename);
  const resources = new Set(names.map(resourceOf));
  const { temporary } = await files.directories();
  for (const name of await files.list(temporary).catch(() => [])) {
    const resource = resourceOf(name);
    if (!resource || !resources.has(resource) || names.includes(name)) continue;
    info(`delete duplicate resource:${name}`);
    await files.delete(join(temporary, name)).catch(() => void Alog.error(tag, "删除文件失败"));
  }
}

/** An archive's name up to its version; empty for a name without one. */
const resourceOf = (name: string) => name.slice(0, name.lastIndexOf("_") + 1);

async function fetchArchive(url: string, path: string): Promise<void> {
  let next: string | undefined = url;
  const askHosts = async (): Promise<true> => {
    for (let from = next; from; from = next) {
      next = onNextHost(from);
      if (from !== url) info(`retry url:${from}`);
      if (await transfer(from, path)) return true;
      void Alog.error(tag, `download file failed: url->${from}`);
    }
    throw new Error(`No further host has ${basename(path)}`);
  };
  try {
    await within(patience, insist(slowPauses, askHosts));
    info(`download file done:${basename(path)}`);
  } catch (error) {
    void Alog.error(tag, textOf(error));
  } finally {
    next = undefined;
  }
}

function onNextHost(url: string): string | undefined {
  const place = archiveHosts.findIndex((host) => url.includes(host));
  const next = archiveHosts[place + 1];
  return place >= 0 && next ? url.replace(archiveHosts[place] ?? "", next) : undefined;
}

async function transfer(url: string, path: string): Promise<boolean> {
  // Of its own, and without "_": an older version of an archive would be deleted.
  const name = crypto.randomUUID();
  const place = join((await files.directories()).temporary, name);
  try {
    const file = platform.isAndroid
      ? await DownloaderPlugin.instance.downloadFile(url, place)
      : await downloadFile(url, name, { path: "duet_challenge" });
    if (file === null || !(await files.exists(file))) return false;
    // Another host may have been faster.
    if (await files.exists(path)) await files.delete(file);
    else await files.rename(file, path);
    return true;
  } catch {
    return false;
  } finally {
    // A download that broke off has left what it had.
    await files.delete(place).catch(() => {});
  }
}
