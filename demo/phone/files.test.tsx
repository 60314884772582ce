/*
 * Tests the phone's files through the same channel that the app uses, down to the stored entries.
 * A fresh phone is started and reset before each test, because the listings of "/" expect only
 * what the test itself has written.
 */
import { beforeEach, expect, test } from "vitest";
import { filesChannel } from "@/toolkit/files_channel";
import { startPhone } from "./phone";

const text = (value: string) => new TextEncoder().encode(value);
const write = (path: string, value = path) =>
  filesChannel.invoke("write", { path, bytes: text(value) });
/**
 * A reply of `null` becomes `undefined`, which `decode` turns into an empty text.
 */
const read = async (path: string) =>
  new TextDecoder().decode((await filesChannel.invoke("read", { path })) ?? undefined);
const list = (path: string) => filesChannel.invoke("list", { path });

beforeEach(async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
});

test("a file is still there on a phone started later", async () => {
  await write("/documents/notes/a.txt", "你好");
  // This phone is started without a reset, so the text must come from what the first one stored.
  await startPhone({ frame: false });
  expect(await read("/documents/notes/a.txt")).toBe("你好");
});

test("a folder lists what is directly in it and outlives its files", async () => {
  await write("/d/b.txt");
  await write("/d/a/deep/c.txt");
  // "/d-2" begins like "/d" but is its neighbor: it must neither be listed in "/d" nor be deleted
  // with it.
  await write("/d-2/x.txt");
  expect(await list("/d")).toEqual(["a", "b.txt"]);
  await filesChannel.invoke("delete", { path: "/d/a/deep/c.txt" });
  expect(await filesChannel.invoke("exists", { path: "/d/a/deep" })).toBe(true);
  await filesChannel.invoke("delete", { path: "/d" });
  expect(await list("/")).toEqual(["d-2"]);
});

test("a folder moves with all that is in it over what was there", async () => {
  // The two folders hold different names, so a merge instead of a replacement would show "b.txt"
  // beside "in".
  await write("/new/in/a.txt", "new");
  await write("/old/b.txt", "old");
  await filesChannel.invoke("rename", { from: "/new", to: "/old" });
  expect(await list("/")).toEqual(["old"]);
  expect(await list("/old")).toEqual(["in"]);
  expect(await read("/old/in/a.txt")).toBe("new");
});

test("a change that fails changes nothing", async () => {
  await write("/a.txt", "kept");
  // A folder entry for "/a.txt/b" is already put when the walk upward meets the file "/a.txt", so
  // the abort has something to undo.
  await expect(write("/a.txt/b/c.txt")).rejects.toMatchObject({ code: "exists" });
  await expect(read("/none.txt")).rejects.toMatchObject({ code: "notFound" });
  await expect(write("/../a.txt")).rejects.toMatchObject({ code: "path" });
  await expect(
    filesChannel.invoke("rename", { from: "/none.txt", to: "/a.txt" }),
  ).rejects.toMatchObject({ code: "notFound" });
  expect(await list("/")).toEqual(["a.txt"]);
  expect(await read("/a.txt")).toBe("kept");
});

test("the address of a file changes with what is in it", async () => {
  const address = () => filesChannel.invoke("address", { path: "/a.txt" });
  await write("/a.txt", "first");
  const first = await address();
  expect(await address()).toBe(first);
  await write("/a.txt", "second");
  const second = await address();
  expect(second).not.toBe(first);
  expect(await (await fetch(second ?? "")).text()).toBe("second");
});
