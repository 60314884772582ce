/*
 * Checks that a reply whose id belongs to no open call is dropped, using a fake host that only
 * records what the app sends.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { type Host, type HostMessage, MethodChannel } from "@/toolkit/channel";

test("a late reply to the page before does not reach this one's first call", async () => {
  const sent: HostMessage[] = [];
  const host: Host = { send: (message) => sent.push(message), fill: () => () => {} };
  vi.stubGlobal("window", { nativeHost: host });
  onTestFinished(() => void vi.unstubAllGlobals());
  const reply = new MethodChannel<{ start(): string }>("platform").invoke("start");
  // Ids count up from a random start, so 1 almost surely finds no call.
  host.receive?.({ type: "reply", id: 1, value: "late" });
  const [call] = sent;
  if (call?.type === "call") host.receive?.({ type: "reply", id: call.id, value: "own" });
  expect(await reply).toBe("own");
});
