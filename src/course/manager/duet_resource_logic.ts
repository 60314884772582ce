import { fetchChallengeDetail } from "@/course/util/challenge_api";
import { deleteOldVersions, FileDownloadUtils } from "@/course/util/file_download_utils";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { basename, files, join } from "@/toolkit/files";
import { textOf } from "@/toolkit/text_of";

const tag = "duet_challenge";
const folderName = "unzip";

interface ArchivesCallbacks {
  /** The archive of this number must still be fetched. */
  onLoading: (index: number) => void;
  onReady: (index: number) => void;
  /** One cannot be had; the later ones are not asked for. */
  onError: () => void;
}

/** The clips of a challenge: fetched, and unpacked into the one folder that all challenges share. */
export class ChallengeArchives {
  /** Whose the folder is. */
  private static latest: ChallengeArchives | undefined;

  private folder = "";
  private news = new Completer();
  private isOver = false;

  constructor(
    private readonly urls: readonly string[],
    private readonly callbacks: ArchivesCallbacks,
  ) {
    ChallengeArchives.latest = this;
    FileDownloadUtils.instance.needStopPreload = true;
    void this.load();
  }

  pathOf(videoName: string): string {
    return join(this.folder, videoName);
  }

  /**
   * Waits until the clip is there; false when no archive brings it. `onWait` is told when it takes
   * its time.
   */
  async find(videoName: string, onWait: () => void): Promise<boolean> {
    for (;;) {
      // As they are before the look: an archive may come during it.
      const { isOver, news } = this;
      if (await files.exists(this.pathOf(videoName))) return true;
      if (isOver) return false;
      onWait();
      await news.promise;
    }
  }

  /** Deletes the clips, unless a later challenge has the folder. */
  async dispose(): Promise<void> {
    this.end();
    if (ChallengeArchives.latest !== this) return;
    ChallengeArchives.latest = undefined;
    if (!this.folder) return;
    await files.delete(this.folder).catch(() => void Alog.error(tag, "删除文件失败"));
  }

  private get isCurrent(): boolean {
    return ChallengeArchives.latest === this && !this.isOver;
  }

  private async load(): Promise<void> {
    void Alog.info(tag, `start download ${this.urls.length} files.`);
    try {
      this.folder = join((await files.directories()).temporary, folderName);
      await files.delete(this.folder);
    } catch {
      void Alog.error(tag, "删除旧的解压素材失败");
    }
    for (const [index, url] of this.urls.entries()) {
      if (!this.isCurrent) return;
      if (!(await this.loadArchive(index, url))) {
        const wasCurrent = this.isCurrent;
        this.end();
        if (wasCurrent) this.callbacks.onError();
        return;
      }
      if (!this.isCurrent) return;
      this.tellNews();
      this.callbacks.onReady(index);
    }
    this.end();
  }

  private async loadArchive(index: number, url: string): Promise<boolean> {
    const downloads = FileDownloadUtils.instance;
    const { temporary } = await files.directories();
    const path = join(temporary, basename(url));
    try {
      const isThere = (await files.exists(path)) && !downloads.isDownloading(url);
      if (!isThere) this.callbacks.onLoading(index);
      await downloads.downloadFile(url);
      let archive = await files.readBytes(path);
      if (isThere && archive.length === 0) {
        // A download that was cut short has left it.
        await files.delete(path);
        this.callbacks.onLoading(index);
        await downloads.downloadFile(url);
        archive = await files.readBytes(path);
      }
      await this.unpack(archive);
      return true;
    } catch (error) {
      void Alog.error(tag, `${url}: ${textOf(error)}`);
      // The next challenge fetches it anew.
      await files.delete(path).catch(() => void Alog.error(tag, "删除 Zip File 失败"));
      return false;
    }
  }

  private async unpack(archive: Uint8Array): Promise<void> {
    const { unzipSync } = await import("fflate");
    const entries = Object.entries(unzipSync(archive));
    for (const [name, bytes] of entries) {
      if (!this.isCurrent) return;
      // It would be written outside the folder.
      if (name.startsWith("/") || name.split(/[/\\]/).includes("..")) {
        throw new Error(`The archive holds ${name}`);
      }
      if (!name.endsWith("/")) await files.writeBytes(this.pathOf(name), bytes);
    }
  }

  /** Who waits for a clip looks again. */
  private tellNews(): void {
    this.news.complete();
    this.news = new Completer();
  }

  private end(): void {
    this.isOver = true;
    this.tellNews();
  }
}

/** Deletes what older versions of a lesson's challenge have left on the phone. */
export async function checkDuetResource(lessonId: string): Promise<void> {
  const detail = await fetchChallengeDetail(lessonId);
  if (typeof detail !== "string") await deleteOldVersions(detail.archives);
}
