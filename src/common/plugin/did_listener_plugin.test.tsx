/*
 * Checks how long the first requests are held back on each system. The tests construct their own
 * plugins instead of taking the shared instance, so each one starts with nothing known about the
 * id. The platform has to be chosen before a plugin is made, because the constructor decides there
 * whether to listen for events.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { deviceIdEvents } from "@/channels/device_id";
import { DIDListenerPlugin } from "@/common/plugin/did_listener_plugin";
import { platform } from "@/toolkit/platform";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;

async function useSystem(system: "android" | "ios"): Promise<void> {
  phone.platform = system;
  await platform.start(async () => false);
}

/** The plugin as a new start of the app makes it. */
const startPlugin = (): DIDListenerPlugin => Reflect.construct(DIDListenerPlugin, []);

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  // A mark stored by an earlier test would turn the long first wait into a short one.
  (await Preferences.instance()).clear();
});
afterEach(async () => {
  vi.useRealTimers();
  // The platform is module state that outlives a test, so it is set back here.
  await useSystem("android");
});

test("on Android only the first wait of an installation is long", async () => {
  await useSystem("android");
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const waited = async (time: number) => {
    let isOver = false;
    void startPlugin()
      .waitingForFetchingDid()
      .then(() => (isOver = true));
    // One millisecond before the limit the wait must still hold: at 2499 of 2500, then at 99 of
    // 100.
    await vi.advanceTimersByTimeAsync(time - 1);
    expect(isOver).toBe(false);
    await vi.advanceTimersByTimeAsync(1);
    expect(isOver).toBe(true);
  };
  await waited(2500);
  await waited(100);
});

test("on an iPhone the wait lasts until the phone tells its id, whatever it says", async () => {
  await useSystem("ios");
  const plugin = startPlugin();
  let isOver = false;
  const wait = plugin.waitingForFetchingDid().then(() => (isOver = true));
  phone.emitError(deviceIdEvents, { code: "not yet" });
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(isOver).toBe(false);
  phone.emit(deviceIdEvents, null);
  await wait;
  // The id stays known, so a second wait needs no further event.
  await plugin.waitingForFetchingDid();
});

test("an iPhone also tells an app that listens late", async () => {
  phone.platform = "ios";
  phone = await startPhone({ frame: false });
  await useSystem("ios");
  for (let start = 0; start < 2; start++) {
    await expect(startPlugin().waitingForFetchingDid()).resolves.toBeUndefined();
  }
});

test("an iPhone whose host never tells is not waited for without end", async () => {
  await useSystem("ios");
  // The constructor starts the time limit, so the timer has to be faked before the plugin is made.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const waited = startPlugin().waitingForFetchingDid();
  await vi.advanceTimersByTimeAsync(5000);
  await expect(waited).resolves.toBeUndefined();
});
