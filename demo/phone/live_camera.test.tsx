import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { duetEffectChannel } from "@/channels/duet_effect";
import { rtcChannel } from "@/channels/rtc";
import { messenger } from "@/toolkit/channel";
import { LiveCamera } from "./live_camera";
import { startPhone } from "./phone";

const context = document.createElement("canvas").getContext("2d")!;
const folderOf = (id: string) => `/documents/effects/${id}`;
let camera: LiveCamera;

/** The colour in the middle of the picture, where the face would be. */
function middle(): number[] {
  context.reset();
  camera.draw(context, { x: 100, y: 0, width: 90, height: 150 });
  return [...context.getImageData(145, 75, 1, 1).data.slice(0, 3)];
}

const maskColor = [0x34, 0x31, 0x3f];

beforeEach(async () => {
  await (await startPhone({ frame: false })).reset();
  await duetEffectChannel.invoke("getEffectList", {});
  await duetEffectChannel.invoke("downloadEffect", { id: "grey" });
  camera = new LiveCamera();
  await camera.start();
  onTestFinished(() => camera.stop());
  await vi.waitUntil(() => middle()[1]);
});

test("stickers and filters are drawn into the picture", async () => {
  const [red, green] = middle();
  expect(red).not.toBe(green);
  await camera.switchFilter({ path: folderOf("grey") });
  const [first, ...others] = middle();
  expect(others).toEqual([first, first]);
  await camera.setEffect({ path: folderOf("mask") });
  expect(middle()).toEqual(maskColor);
  // Nothing outside its place.
  expect(context.getImageData(99, 75, 1, 1).data[3]).toBe(0);
});

test("a sticker that was taken off while it was still being read stays off", async () => {
  const late = camera.setEffect({ path: folderOf("mask") });
  await camera.setEffect({ path: "" });
  await late;
  expect(middle()).not.toEqual(maskColor);
});

test("the camera goes off when it is put away, also while it is still starting", async () => {
  const [track] = camera.stream!.getVideoTracks();
  const start = camera.start();
  camera.stop();
  await start;
  expect(track?.readyState).toBe("ended");
  expect(camera.stream).toBeUndefined();
});

test("a call's own tile shows the picture, in one place at a time", async () => {
  const place = () => document.body.appendChild(document.createElement("div"));
  const [first, second] = [place(), place()];
  await rtcChannel.invoke("initRtcLocalView", { myUid: null, ratio: 1.7 });
  const leaveFirst = messenger.fill(first, { viewType: "RtcLocalView" });
  const leaveSecond = messenger.fill(second, { viewType: "RtcLocalView" });
  const canvas = second.querySelector("canvas")!;
  const pixel = () => canvas.getContext("2d")!.getImageData(270, 480, 1, 1).data[3];
  await expect.poll(pixel).toBe(255);
  leaveSecond();
  expect(canvas.closest("div.phone-live-camera")?.parentElement).toBe(first);
  leaveFirst();
  await rtcChannel.invoke("dispose", {});
  first.remove();
  second.remove();
});
