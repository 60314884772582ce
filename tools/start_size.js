import { readFileSync } from "node:fs";
import { dirname, join } from "node:path";
import { gzipSync } from "node:zlib";
import { parseSync } from "vite";

const limit = 150_000;

/** Whether the scripts that a phone loads before it shows the main page are small enough. */
export function isStartSmall() {
  const size = startScripts()
    .map((file) => gzipSync(readFileSync(file)).length)
    .reduce((sum, length) => sum + length, 0);
  const kilobytes = (size / 1000).toFixed(1);
  console.log(`The start loads ${kilobytes} KB of scripts; ${limit / 1000} KB are allowed.`);
  return size < limit;
}

function startScripts() {
  const page = readFileSync("dist/index.html", "utf8");
  const files = new Set(
    [...page.matchAll(/(?:src|href)="([^"]+\.js)"/g)].map(([, address = ""]) =>
      join("dist", address),
    ),
  );
  if (files.size === 0) throw new Error("dist/index.html loads no script");
  for (const file of files) {
    for (const address of staticImports(file)) files.add(join(dirname(file), address));
  }
  return [...files];
}

/** @param {string} file */
function staticImports(file) {
  const { module } = parseSync(file, readFileSync(file, "utf8"));
  const exported = module.staticExports.flatMap(({ entries }) => entries);
  return [
    ...module.staticImports.map(({ moduleRequest }) => moduleRequest.value),
    ...exported.flatMap(({ moduleRequest }) => moduleRequest?.value ?? []),
  ];
}
