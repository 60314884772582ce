/*
 * Searches the app's sources for quoted names of pictures, sounds and other assets, and fails with
 * the file and the name of those that are not on the disk.
 */
import { existsSync, readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { assetAddress } from "@/toolkit/assets";

/**
 * A name put together at run time, with `${…}` in it, does not match and goes unchecked.
 */
const assetName =
  /["'`](images\/[\w/.-]+\.(?:png|jpe?g|svg)|assets\/[\w/.-]+\.\w+|[\w-]+\.(?:mp3|wav))["'`]/g;

test("every asset that the app names is there", () => {
  const files = readdirSync("src", { recursive: true, encoding: "utf8" })
    .filter((file) => /(?<!\.test)\.tsx?$/.test(file))
    .map((file) => join("src", file));
  const missing = files.flatMap((file) =>
    [...readFileSync(file, "utf8").matchAll(assetName)]
      .map(([, name = ""]) => name)
      .filter((name) => !existsSync(`assets${assetAddress(name)}`))
      .map((name) => `${file} names ${name}`),
  );
  expect(missing).toEqual([]);
});
