import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { type VideoEvent, videoEventsOf, videoPlayerChannel } from "@/channels/video_player";
import { startPhone } from "./phone";

beforeEach(() => startPhone({ frame: false }));

/** From now on only what was made ready by a touch may begin by itself. */
function playLikeSafari(): void {
  const ready = new WeakSet<HTMLMediaElement>();
  let isTouched = false;
  addEventListener("pointerup", () => (isTouched = true), { capture: true, once: true });
  const { load, play } = HTMLMediaElement.prototype;
  const loading = vi.spyOn(HTMLMediaElement.prototype, "load").mockImplementation(function (
    this: HTMLMediaElement,
  ) {
    if (isTouched) ready.add(this);
    load.call(this);
  });
  const playing = vi.spyOn(HTMLMediaElement.prototype, "play").mockImplementation(function (
    this: HTMLMediaElement,
  ) {
    if (isTouched) ready.add(this);
    if (ready.has(this)) return play.call(this);
    return Promise.reject(new DOMException("No touch", "NotAllowedError"));
  });
  document.body.dispatchEvent(new PointerEvent("pointerup", { bubbles: true }));
  isTouched = false;
  onTestFinished(() => [loading, playing].forEach((spy) => spy.mockRestore()));
}

test("after one touch any number of lines follow each other by themselves", async () => {
  playLikeSafari();
  for (let line = 0; line < 8; line++) {
    const source = { type: "videoId" as const, videoId: "word-rain" };
    const { textureId } = (await videoPlayerChannel.invoke("create", source))!;
    const events: VideoEvent[] = [];
    const { cancel } = videoEventsOf(textureId).stream.listen((event) => events.push(event));
    await videoPlayerChannel.invoke("play", { textureId });
    await expect.poll(() => events.map(({ event }) => event)).toContain("playbackState");
    cancel();
    await videoPlayerChannel.invoke("dispose", { textureId });
  }
});
