import type { NoArguments } from "@/channels/no_arguments";
import { EventChannel, MethodChannel } from "@/toolkit/channel";

interface VideoUploadMethods {
  /** The signature and the user's key come from the service. */
  uploadVideo(args: { path: string; signature: string; userKey: string }): void;
  /**
   * Answers the paths of the kept films in the order of the dialogue, for who is signed in. The app
   * deletes them there once the service has them.
   */
  getVideosByLesson(args: { lessonId: string }): string[];
  /** Keeps the films of the attempt in place of the lesson's earlier ones, with their names. */
  moveVideo4Upload(args: { lessonId: string }): void;
  stopUpload(args: NoArguments): void;
}

export const videoUploadChannel = new MethodChannel<VideoUploadMethods>(
  "com.edu.qz.mirelo/video_upload_method",
);

export type VideoUploadEvent =
  | { event: "uploadDone"; path: string; vid: string }
  | { event: "uploadFailed" };

export const videoUploadEvents = new EventChannel<VideoUploadEvent>(
  "com.edu.qz.mirelo/video_upload_event",
);
