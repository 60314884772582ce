import { expect, test } from "vitest";
import { deviceInfoChannel } from "@/channels/device_info";
import { volumeChannel } from "@/channels/volume";
import { VolumeManager } from "@/common/component/volume_manager";
import { platform } from "@/toolkit/platform";
import { startPhone } from "../../../demo/phone/phone";

test("a phone that once could not say its version is asked again", async () => {
  const phone = await startPhone({ frame: false });
  phone.platform = "ios";
  await platform.start(async () => false);
  const manager = VolumeManager.instance;
  const started = () => phone.calls.filter(({ channel }) => channel === volumeChannel.name).length;

  phone.answer(deviceInfoChannel.name, "read", () => {
    throw new Error("broken");
  });
  await manager.startListeningDeviceVolume();
  expect(started()).toBe(0);

  phone.answer(deviceInfoChannel.name, "read", { systemVersion: "12.4" });
  await manager.startListeningDeviceVolume();
  await expect.poll(started).toBe(1);
});
