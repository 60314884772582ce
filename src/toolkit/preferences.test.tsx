/*
 * Checks what Preferences promises across restarts: values keep their type, protected ones lie
 * encrypted, and damaged or unreachable entries cost only themselves. Preferences.open() plays the
 * restart, since it fills a new instance from localStorage alone. localStorage is emptied before
 * each test, but the protected prefixes and the loaded key live in the module and carry over from
 * one test to the next.
 */
import { createStore, get } from "idb-keyval";
import { beforeEach, expect, test, vi } from "vitest";
import { Preferences } from "@/toolkit/preferences";

beforeEach(() => localStorage.clear());

const stored = () => JSON.stringify(localStorage);

test("values of every type are there again after a start, and only as their type", async () => {
  const before = await Preferences.open();
  // Nothing is awaited: without a protected prefix, set reaches localStorage before its first
  // await, so the open below already finds the entry.
  void before.setBool("bool", false);
  void before.setInt("int", 7);
  // JSON.stringify escapes the NUL and the lone surrogate, so both come back unchanged.
  void before.setString("text", "早\u0000\ud83d");
  void before.setStringList("list", ["a", ""]);

  const after = await Preferences.open();
  for (const preferences of [before, after]) {
    expect(preferences.getBool("bool")).toBe(false);
    expect(preferences.getInt("int")).toBe(7);
    expect(preferences.getString("text")).toBe("早\u0000\ud83d");
    expect(preferences.getStringList("list")).toEqual(["a", ""]);
    expect(preferences.getString("int")).toBeUndefined();
    expect(preferences.getBool("none")).toBeUndefined();
  }
});

test("removing takes one value, clearing all, and neither what others keep", async () => {
  localStorage.setItem("other", "stays");
  const preferences = await Preferences.open();
  for (const key of ["a", "b", "c"]) void preferences.setInt(key, 1);
  preferences.remove("a");
  expect(preferences.containsKey("a")).toBe(false);
  expect((await Preferences.open()).keys().sort()).toEqual(["b", "c"]);
  preferences.clear();
  expect(preferences.keys()).toEqual([]);
  expect((await Preferences.open()).keys()).toEqual([]);
  expect(localStorage.getItem("other")).toBe("stays");
});

test("a value that finds no room is reported as not stored", async () => {
  const preferences = await Preferences.open();
  expect(await preferences.setString("small", "x")).toBe(true);
  // Twenty million characters exceed the browser's quota; setItem throws, and set turns that into
  // false.
  expect(await preferences.setString("large", "x".repeat(20_000_000))).toBe(false);
});

test("a start without secrets leaves the database alone", async () => {
  // The spy lets calls through and only records them. A key loaded earlier would be reused without
  // opening the database, so this runs ahead of the tests that store secrets.
  const open = vi.spyOn(indexedDB, "open");
  await (await Preferences.open()).setString("name", "x");
  await Preferences.open();
  expect(open).not.toHaveBeenCalled();
  open.mockRestore();
});

test("a secret is readable at once and after a start, but not in the storage", async () => {
  Preferences.protect("TOKEN_");
  const preferences = await Preferences.open();
  const write = preferences.setString("TOKEN_1", "open sesame");
  expect(preferences.getString("TOKEN_1")).toBe("open sesame");
  expect(await write).toBe(true);
  const first = stored();
  expect(first).toContain("TOKEN_1");
  expect(first).not.toContain("sesame");
  expect((await Preferences.open()).getString("TOKEN_1")).toBe("open sesame");

  await preferences.setString("TOKEN_1", "open sesame");
  // Every encryption draws a new random IV, so even the same text gives another entry.
  expect(stored()).not.toBe(first);
});

test("the last of several quick writes of a secret counts", async () => {
  Preferences.protect("TOKEN_");
  const preferences = await Preferences.open();
  // The 400,000 characters are still being encrypted when "new" replaces them in the map; set then
  // sees a value other than its own and skips the write.
  const long = preferences.setString("TOKEN_1", "long".repeat(100_000));
  await Promise.all([long, preferences.setString("TOKEN_1", "new")]);
  expect((await Preferences.open()).getString("TOKEN_1")).toBe("new");

  const late = preferences.setString("TOKEN_1", "late");
  preferences.remove("TOKEN_1");
  await late;
  expect((await Preferences.open()).containsKey("TOKEN_1")).toBe(false);
});

test("protecting a prefix encrypts what was written before", async () => {
  // The shared instance is needed here, because protect encrypts anew only what that one holds.
  const preferences = await Preferences.instance();
  await preferences.setString("LATE_1", "open sesame");
  expect(stored()).toContain("sesame");
  Preferences.protect("LATE_");
  // protect returns before the encryption is done, hence the polling.
  await expect.poll(stored).not.toContain("sesame");
  expect(preferences.getString("LATE_1")).toBe("open sesame");
  expect((await Preferences.open()).getString("LATE_1")).toBe("open sesame");
});

test("a secret under another key's name, or a damaged value, is absent and removed", async () => {
  Preferences.protect("TOKEN_");
  const preferences = await Preferences.open();
  await preferences.setString("TOKEN_1", "mine");
  await preferences.setString("name", "x");
  const [secret] = Object.keys(localStorage).filter((name) => name.endsWith("TOKEN_1"));
  const entry = localStorage.getItem(secret ?? "") ?? "";
  // The copy fails to decrypt under TOKEN_2, because the key's name is authenticated along with
  // the text.
  localStorage.setItem((secret ?? "").replace("TOKEN_1", "TOKEN_2"), entry);
  localStorage.setItem((secret ?? "").replace("TOKEN_1", "broken"), "{");
  const after = await Preferences.open();
  expect(after.keys().sort()).toEqual(["TOKEN_1", "name"]);
  expect(Object.keys(localStorage)).toHaveLength(2);
});

test("a database that never answers costs a start its secrets alone, and only for now", async () => {
  Preferences.protect("TOKEN_");
  const preferences = await Preferences.open();
  await preferences.setString("TOKEN_1", "mine");
  await preferences.setString("name", "x");
  // This request never fires an event, so the wait for the key ends after 3000 ms and load passes
  // over the secret without removing it.
  const open = vi.spyOn(indexedDB, "open").mockReturnValue({} as IDBOpenDBRequest);
  // A start of its own, which knows no key yet.
  const start = "/src/toolkit/preferences.ts?start";
  const { Preferences: Other } = (await import(start)) as { Preferences: typeof Preferences };
  expect((await Other.open()).keys()).toEqual(["name"]);
  open.mockRestore();
  // A failed attempt clears loadedKey, so this open asks the database again.
  expect((await Other.open()).getString("TOKEN_1")).toBe("mine");
});

test("the key of the secrets cannot be read", async () => {
  Preferences.protect("TOKEN_");
  await (await Preferences.open()).setString("TOKEN_1", "x");
  const key = await get<CryptoKey>("secrets", createStore("preferences", "keys"));
  expect(key?.extractable).toBe(false);
});
