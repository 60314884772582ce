import {
  type VideoUploadEvent,
  videoUploadChannel,
  videoUploadEvents,
} from "@/channels/video_upload";
import { wait } from "@/toolkit/timer";
import { signedInAccount } from "./account";
import { attemptFolder } from "./duet_record";
import { deleteEntry, listFolder, readFile, writeFile } from "./file_store";
import { documents } from "./files";
import type { Phone } from "./host";
import { sentFilms } from "./sent_films";

const uploadTime = 600;
const folderOf = (lessonId: string) =>
  `${documents}/uploads/${signedInAccount() ?? "0"}/${lessonId}`;

export function serveVideoUpload(phone: Phone): void {
  let uploads = new AbortController();

  const upload = async (path: string, signal: AbortSignal) => {
    let event: VideoUploadEvent;
    try {
      await wait(uploadTime);
      if (phone.connection === "none") throw new Error("No network");
      event = { event: "uploadDone", path, vid: await sentFilms.take(path) };
    } catch {
      event = { event: "uploadFailed" };
    }
    if (!signal.aborted) phone.emit(videoUploadEvents, event);
  };

  phone.serve(videoUploadChannel, {
    uploadVideo: ({ path }) => void upload(path, uploads.signal),
    getVideosByLesson: async ({ lessonId }) => {
      const folder = folderOf(lessonId);
      return (await listFolder(folder)).map((name) => `${folder}/${name}`);
    },
    moveVideo4Upload: async ({ lessonId }) => {
      const folder = folderOf(lessonId);
      await deleteEntry(folder);
      for (const name of await listFolder(attemptFolder)) {
        await writeFile(`${folder}/${name}`, await readFile(`${attemptFolder}/${name}`));
      }
    },
    stopUpload: () => {
      uploads.abort();
      uploads = new AbortController();
    },
  });
}
