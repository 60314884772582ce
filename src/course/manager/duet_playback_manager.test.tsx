import { expect, test } from "vitest";
import { videoPlayerChannel, type VideoSource } from "@/channels/video_player";
import { DuetPlaybackManager } from "@/course/manager/duet_playback_manager";
import { files } from "@/toolkit/files";
import { startPhone } from "../../../demo/phone/phone";

test("a player that has failed to show a still picture is not taken for the replay", async () => {
  const phone = await startPhone({ frame: false });
  const path = "/temporary/film";
  await files.writeText(path, "");
  const sources: VideoSource[] = [];
  phone.answer(videoPlayerChannel.name, "create", (source: VideoSource, real) => {
    sources.push(source);
    return sources.length === 1 ? Promise.reject(new Error("busy")) : real();
  });
  const replay = new DuetPlaybackManager();
  replay.showStill(path);
  await expect.poll(() => sources).toHaveLength(1);
  await new Promise((resolve) => setTimeout(resolve));
  await replay.start({ lessonId: "1", videos: [path], isLocal: true, lines: [] });
  await expect.poll(() => sources).toHaveLength(2);
  replay.release();
});
