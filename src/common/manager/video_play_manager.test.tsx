/*
 * Checks on a simulated phone when videos may start by themselves and who is told of a network
 * change. The manager and the preferences are shared, so the tests undo what they set.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { VideoPlayManager } from "@/common/manager/video_play_manager";
import { NetworkStatus } from "@/common/plugin/reachability_plugin";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const manager = VideoPlayManager.instance;

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
});

test("videos wait for the learner on mobile data only, until that is allowed", async () => {
  const preferences = await Preferences.instance();
  onTestFinished(() => void preferences.clear());
  const starts = async (connection: "none" | "wifi" | "mobile") => {
    phone.network(connection);
    return manager.autoPlayVideo();
  };
  expect(await starts("wifi")).toBe(true);
  // Being offline holds nothing back; mobile data is the one connection that needs consent.
  expect(await starts("none")).toBe(true);
  expect(await starts("mobile")).toBe(false);

  await preferences.setBool("autoPlayViaWWAN", true);
  expect(await starts("mobile")).toBe(true);
  // Taken back, so that the next yes on mobile data can come only from mobilePlayConfirmed.
  await preferences.setBool("autoPlayViaWWAN", false);

  manager.mobilePlayConfirmed = true;
  onTestFinished(() => void (manager.mobilePlayConfirmed = false));
  expect(await starts("mobile")).toBe(true);
});

test("only the last one who asked hears of another network", async () => {
  const first = vi.fn<(status: NetworkStatus) => void>();
  const last = vi.fn<(status: NetworkStatus) => void>();
  manager.detectNetworkChanged(first);
  // Listening again cancels the subscription of the first callback.
  manager.detectNetworkChanged(last);
  phone.network("mobile");
  await expect.poll(() => last).toHaveBeenCalledTimes(1);
  expect(last).toHaveBeenCalledWith(NetworkStatus.reachableViaWWAN);
  expect(first).not.toHaveBeenCalled();
  expect(manager.networkStatus).toBe(NetworkStatus.reachableViaWWAN);
  // Ends the subscription, which would otherwise stay on the shared manager after the test.
  manager.cancelNetworkDetection();
});
