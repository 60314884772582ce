/*
 * Covers how the host's numbers become a status, and how the app keeps the last one. The shared
 * instance begins to listen in the second test and goes on doing so, which is why the third
 * constructs a plugin of its own.
 */
import { expect, test } from "vitest";
import { reachabilityChannel } from "@/channels/reachability";
import {
  isNetworkAvailable,
  NetworkStatus,
  parseStatusValue,
  ReachabilityPlugin,
} from "@/common/plugin/reachability_plugin";
import { Completer } from "@/toolkit/completer";
import { startPhone } from "../../../demo/phone/phone";

// Integers are clamped to the range 0 to 2, so -1 becomes 0 and 7 becomes 2. What is no integer,
// such as the string "1", counts as not reachable.
test.each([
  [0, NetworkStatus.notReachable],
  [1, NetworkStatus.reachableViaWiFi],
  [2, NetworkStatus.reachableViaWWAN],
  [-1, NetworkStatus.notReachable],
  [7, NetworkStatus.reachableViaWWAN],
  ["1", NetworkStatus.notReachable],
  [null, NetworkStatus.notReachable],
])("the host's %j is the status %i", (value, status) => {
  expect(parseStatusValue(value)).toBe(status);
});

test("the app follows the phone's connection once it listens", async () => {
  const phone = await startPhone({ frame: false });
  const plugin = ReachabilityPlugin.instance;
  phone.network("none");
  expect(await plugin.currentReachabilityStatus()).toBe(NetworkStatus.notReachable);
  // Asking the host does not store the answer. The status is still unset, and unset counts as
  // available.
  expect(isNetworkAvailable()).toBe(true);

  await plugin.listenNetStatusChange();
  expect(isNetworkAvailable()).toBe(false);
  const seen: NetworkStatus[] = [];
  const listener = plugin.onReachabilityChanged.listen((status) => seen.push(status));
  phone.network("mobile");
  await expect.poll(() => isNetworkAvailable()).toBe(true);
  // Ends this listener alone; the plugin's own goes on, so the next change still reaches
  // `networkStatus` but not `seen`.
  listener.cancel();
  phone.network("none");
  await expect.poll(() => isNetworkAvailable()).toBe(false);
  expect(seen).toEqual([NetworkStatus.reachableViaWWAN]);
});

test("a first answer that a change has overtaken does not count", async () => {
  const phone = await startPhone({ frame: false });
  const answer = new Completer<number>();
  // Holds the first answer back until the test releases it, so that a change can come in between.
  phone.answer(reachabilityChannel.name, "currentReachabilityStatus", () => answer.promise);
  const plugin: ReachabilityPlugin = Reflect.construct(ReachabilityPlugin, []);
  const listening = plugin.listenNetStatusChange();
  phone.network("wifi");
  await expect.poll(() => plugin.networkStatus).toBe(NetworkStatus.reachableViaWiFi);
  // The late answer says not reachable, but it may fill only an unset status, and WiFi is already
  // there.
  answer.complete(NetworkStatus.notReachable);
  await listening;
  expect(plugin.networkStatus).toBe(NetworkStatus.reachableViaWiFi);
});
