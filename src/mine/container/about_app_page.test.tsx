/*
 * Checks that five taps on the logo show the ids of the phone, and which of them reach the
 * clipboard.
 */
import { expect, test } from "vitest";
import { deviceChannel } from "@/channels/device";
import { buttonOf, showHome } from "@/main/testing_home";
import { AboutAppPage } from "@/mine/container/about_app_page";
import { platform } from "@/toolkit/platform";
import { showApp } from "@/toolkit/testing";
import { startPhone } from "../../../demo/phone/phone";

// The install id is shown but not copied, so the second case, which has no other id, expects the
// clipboard to keep its earlier text.
test.each([
  [{ deviceID: "d1", installID: "i1", userID: "7" }, "did = d1\nuid = 7"],
  [{ installID: "i1" }, "own text"],
])("five taps on the logo show the ids of the phone: %j", async (ids, copied) => {
  const phone = await startPhone({ frame: false });
  phone.answer(deviceChannel.name, "getDeviceInfo", ids);
  await showHome();
  const { screen } = await showApp(<AboutAppPage />);
  await platform.writeClipboard("own text");
  for (let taps = 0; taps < 5; taps++) buttonOf(screen, "Mirelo英语").click();
  await expect.poll(() => screen.textContent).toContain("Install ID：i1");
  await expect.poll(() => platform.readClipboard()).toBe(copied);
});
