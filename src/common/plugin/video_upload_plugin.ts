/*
 * Passes upload calls on to the host unchanged, typed just like the channel's own invoke, and
 * exposes the host's upload events.
 */
import { videoUploadChannel, videoUploadEvents } from "@/channels/video_upload";

/** Uploads the videos that learners record. */
export class VideoUploadPlugin {
  static readonly instance = new VideoUploadPlugin();

  readonly eventStream = videoUploadEvents.stream;

  readonly callMethodWithParams: typeof videoUploadChannel.invoke = (method, ...args) =>
    videoUploadChannel.invoke(method, ...args);

  private constructor() {}
}
