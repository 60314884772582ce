import { expect, test } from "vitest";
import { deviceChannel } from "@/channels/device";
import { readInstallInfo } from "@/common/manager/app_install_manager";
import { Preferences } from "@/toolkit/preferences";
import { startPhone } from "../../../demo/phone/phone";

async function start(version: string) {
  const phone = await startPhone({ frame: false });
  phone.answer(deviceChannel.name, "getVersionCode", version);
  return readInstallInfo();
}

test("the first run is remembered, and so is each new version", async () => {
  (await Preferences.instance()).clear();
  const first = await start("100");
  expect(first).toMatchObject({ firstInstall: true, versionChanged: true, installVersion: "100" });
  const { installTime } = first;
  expect(await start("100")).toMatchObject({
    firstInstall: false,
    versionChanged: false,
    installTime,
  });
  const updated = { firstInstall: false, versionChanged: true, installVersion: "100", installTime };
  expect(await start("101")).toMatchObject(updated);
});
