/*
 * Checks which replies about updates bring up the dialog, and what its buttons set off. The
 * simulated phone answers both the service's route and the native methods, so the tests can follow
 * an answer down to the download, the market or the closing of the app.
 */
import { beforeEach, expect, test } from "vitest";
import { downloaderChannel } from "@/channels/downloader";
import { urlLauncherChannel } from "@/channels/url_launcher";
import { AppUpgradeManager } from "@/common/manager/app_upgrade_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { platformChannel } from "@/toolkit/platform_channel";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  ({ screen } = await showHome());
});

const offer = (data: object) =>
  phone.respond("GET /qz_user/v1/update_info", { body: { code: 0, msg: "success", data } });

// A forced version is offered at once, while a recommended one must also pass mayOffer. In both
// cases the missing labels have to end in a button that reads 立即更新.
test.each([
  ["forced", 3, undefined],
  ["recommended", 2, []],
])("a %s version without labels is offered and can be loaded", async (_, status, labels) => {
  await (await Preferences.instance()).setInt("install_time", 1);
  offer({
    version: "9.0",
    status,
    button_text: labels,
    desc: "更快了",
    download_addr: "https://x.example/a.apk",
  });
  // With true here, accepting would install the package and never reach downloadApp.
  phone.answer(downloaderChannel.name, "checkIfDownloaded", false);
  const loaded: unknown[] = [];
  phone.answer(downloaderChannel.name, "downloadApp", (args: unknown) => void loaded.push(args));
  await AppUpgradeManager.checkUpgradeIfNeeded();
  await expect.poll(() => screen.textContent).toContain("新版本更新提示(V9.0)");
  buttonOf(screen, "立即更新").click();
  await expect.poll(() => loaded).toHaveLength(1);
  expect(loaded[0]).toMatchObject({ downloadUrl: "https://x.example/a.apk" });
});

test("a version that does not come by https is left to the phone's market", async () => {
  // accept turns to the market only when downloadAddr is empty, so this address must not survive
  // the reading of the reply.
  offer({ version: "9.0", status: 3, download_addr: "http://x.example/a.apk" });
  phone.answer(urlLauncherChannel.name, "openAppMarket", true);
  await AppUpgradeManager.checkUpgradeIfNeeded();
  await expect.poll(() => screen.textContent).toContain("新版本更新提示(V9.0)");
  buttonOf(screen, "立即更新").click();
  await expect.poll(() => phone.calls.map(({ method }) => method)).toContain("openAppMarket");
  expect(phone.calls.filter(({ method }) => method === "downloadApp")).toHaveLength(0);
});

test("a forced version has the labels that the service gives it", async () => {
  // The single label takes the place of 立即更新, so this dialog has no button to upgrade. Its answer
  // counts as declining, which closes the app when the version is forced.
  offer({ version: "9.0", status: 3, button_text: ["退出"] });
  let isClosed = false;
  phone.answer(platformChannel.name, "closeApp", () => (isClosed = true));
  await AppUpgradeManager.checkUpgradeIfNeeded();
  await expect.poll(() => screen.textContent).toContain("退出");
  buttonOf(screen, "退出").click();
  await expect.poll(() => isClosed).toBe(true);
});

// The cases are a status that offers nothing, a reply without a status and a reply without data.
test.each([{ status: 1 }, {}, null])("nothing is offered for %j", async (data) => {
  offer(data as object);
  await AppUpgradeManager.checkUpgradeIfNeeded();
  expect(screen.textContent).not.toContain("新版本");
});
