/*
 * Checks that disposing of a duet lets go of what it took: the clip's object URL is revoked and
 * its audio context is suspended. The spies still call the browser's own functions, so a real
 * recording runs while they note which URL and context it used.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { duetRecordChannel } from "@/channels/duet_record";
import { media } from "../service/media";
import { writeFile } from "./file_store";
import { startPhone } from "./phone";

test("a closed challenge keeps neither its clip nor the sound", async () => {
  await startPhone({ frame: false });
  const made = vi.spyOn(URL, "createObjectURL");
  const freed = vi.spyOn(URL, "revokeObjectURL");
  const sounding = vi.spyOn(AudioContext.prototype, "resume");
  onTestFinished(() => [made, freed, sounding].forEach((spy) => spy.mockRestore()));
  const clip = await fetch(media.get("scene-coffee-opening")!);
  const videoPath = "/temporary/clip.mp4";
  await writeFile(videoPath, new Uint8Array(await clip.arrayBuffer()));

  await duetRecordChannel.invoke("initDuetView", { videoPath, audioPath: "" });
  await duetRecordChannel.invoke("startRecord", {});
  await duetRecordChannel.invoke("dispose", {});
  expect(made.mock.results).toHaveLength(1);
  expect(freed).toHaveBeenCalledWith(made.mock.results[0]?.value);
  // `contexts` holds the `this` of each `resume` call, here the audio context itself. It is
  // suspended asynchronously, hence the poll.
  const [audio] = sounding.mock.contexts as AudioContext[];
  await expect.poll(() => audio?.state).toBe("suspended");
});
