/*
 * Runs `files`, `join` and `basename` against a host kept in memory. A call goes out through
 * `send`, `answer` works it out from `stored`, and the message comes back through `receive` under
 * the same `id`. The map and the host are made anew before each test, so no file is left over from
 * the one before.
 */
import { beforeEach, expect, test } from "vitest";
import { type Host, HostError, type HostMessage } from "@/toolkit/channel";
import { basename, files, join } from "@/toolkit/files";

let stored: Map<string, Uint8Array>;

/** A host that only keeps files, and fails as a real one does where there is none. */
beforeEach(() => {
  stored = new Map();
  const host: Host = {
    send: (message) => {
      // The answer comes in a microtask, so `send` has returned before `receive` is called.
      if (message.type === "call") queueMicrotask(() => host.receive?.(answer(message)));
    },
    fill: () => () => {},
  };
  window.nativeHost = host;
});

function answer({ id, method, args }: HostMessage & { type: "call" }): HostMessage {
  const { path, bytes } = args as { path: string; bytes: Uint8Array };
  if (method === "write") stored.set(path, bytes);
  if (method !== "read") return { type: "reply", id, value: null };
  const value = stored.get(path);
  // An empty `Uint8Array` is truthy too, so an empty file is still a reply and not a failure.
  if (value) return { type: "reply", id, value };
  return { type: "failure", id, error: { code: "missing" } };
}

test("a text comes back as it was written", async () => {
  await files.writeText("/documents/a.txt", "早上好, \u{1F600}");
  expect(await files.readText("/documents/a.txt")).toBe("早上好, \u{1F600}");
});

test("a missing file is an error, never an empty text", async () => {
  await expect(files.readText("/documents/none")).rejects.toThrow(HostError);
});

test("paths are joined and taken apart", () => {
  // The empty part is dropped first, then "/documents///a/b.txt" has its runs of "/" made one.
  expect(join("/documents/", "/a", "", "b.txt")).toBe("/documents/a/b.txt");
  expect(join("", "a")).toBe("a");
  expect(["/a/b.txt", "/a/b/", "b", "/"].map(basename)).toEqual(["b.txt", "b", "b", ""]);
});
