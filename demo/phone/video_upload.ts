import {
  type VideoUploadEvent,
  videoUploadChannel,
  videoUploadEvents,
} from "@/channels/video_upload";
import { latestFilm } from "./duet_record";
import { fileExists, listFolder, renameEntry } from "./file_store";
import { documents } from "./files";
import type { Phone } from "./host";

const folderOf = (lessonId: string) => `${documents}/uploads/${lessonId}`;

/** Uploads take their time and end nowhere: the film stays on the phone. */
export function serveVideoUpload(phone: Phone): void {
  let uploads = new AbortController();

  const upload = async (path: string, end: AbortSignal) => {
    const tell = (event: VideoUploadEvent) => {
      if (!end.aborted) phone.emit(videoUploadEvents, event);
    };
    for (const progress of [0.25, 0.5, 0.75, 1]) {
      await new Promise((resolve) => setTimeout(resolve, 300));
      if (phone.connection === "none") {
        tell({ event: "fail", path, message: "网络不可用" });
        return;
      }
      tell({ event: "progress", path, progress });
    }
    tell({ event: "success", path, videoId: crypto.randomUUID() });
  };

  phone.serve(videoUploadChannel, {
    uploadVideo: async ({ path }) => {
      if (await fileExists(path)) void upload(path, uploads.signal);
      else phone.emit(videoUploadEvents, { event: "fail", path, message: "没有这个视频" });
    },
    getVideosByLesson: async ({ lessonId }) => {
      const names = await listFolder(folderOf(lessonId));
      return names.map((name) => `${folderOf(lessonId)}/${name}`);
    },
    moveVideo4Upload: async ({ lessonId }) => {
      const film = await latestFilm();
      if (film) await renameEntry(film, `${folderOf(lessonId)}/${film.split("/").at(-1)}`);
    },
    stopUpload: () => {
      uploads.abort();
      uploads = new AbortController();
    },
  });
}
