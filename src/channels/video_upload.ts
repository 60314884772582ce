import type { NoArguments } from "@/channels/no_arguments";
import { EventChannel, MethodChannel } from "@/toolkit/channel";

export interface VideoUploadMethods {
  /** The signature and the user's key come from the service. */
  uploadVideo(args: { path: string; signature: string; userKey: string }): void;
  /** Answers the paths of the videos that wait for their upload. */
  getVideosByLesson(args: { lessonId: string }): string[];
  /** Keeps the video that was recorded last until it is uploaded. */
  moveVideo4Upload(args: { lessonId: string }): void;
  stopUpload(args: NoArguments): void;
}

export const videoUploadChannel = new MethodChannel<VideoUploadMethods>(
  "com.edu.qz.mirelo/video_upload_method",
);

export type VideoUploadEvent =
  | { event: "progress"; path: string; progress: number }
  | { event: "success"; path: string; videoId: string }
  | { event: "fail"; path: string; message: string };

export const videoUploadEvents = new EventChannel<VideoUploadEvent>(
  "com.edu.qz.mirelo/video_upload_event",
);
