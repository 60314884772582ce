/*
 * Finds the Chromium that the tools and tests run, and installs one when there is none. `CHROMIUM`
 * goes before the programs on the path, and those before Playwright's own. The search is made anew
 * at each call, so a browser that was just installed is found by the next check.
 */
import { execSync } from "node:child_process";
import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";
import { chromium } from "playwright";
import { run } from "./run.js";

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];

/** Keeps Chromium from calling home and from asking questions. */
export const quietFlags = [
  "--disable-background-networking",
  "--disable-component-update",
  "--disable-sync",
  "--no-first-run",
];

/** The Chromium that the tests run in, which may still have to be installed. */
export function chromiumPath() {
  return process.env.CHROMIUM || findOnPath(names) || chromium.executablePath();
}

/** Installs Chromium, unless one is there. */
export function installChromium() {
  if (isChromiumThere()) return;
  console.log("Installing Chromium …");
  // The package needs root. `getuid` does not exist on Windows, hence the optional call.
  if (process.getuid?.() === 0 && findOnPath(["apt-get"])) installDebianPackage();
  if (isChromiumThere() || run("playwright/cli.js", "install", "chromium")) return;
  console.error("Chromium could not be installed: install it, or set CHROMIUM to its path.");
  process.exit(1);
}

/**
 * Playwright names the place of its browser even when nothing is installed there, so the file
 * itself has to be looked for.
 */
function isChromiumThere() {
  return existsSync(chromiumPath());
}

function installDebianPackage() {
  try {
    execSync("apt-get update && apt-get install --yes chromium", {
      stdio: "inherit",
      env: { ...process.env, DEBIAN_FRONTEND: "noninteractive" },
    });
  } catch {
    console.log("Debian's package cannot be had here.");
  }
}

/** @param {string[]} programs */
function findOnPath(programs) {
  const ending = process.platform === "win32" ? ".exe" : "";
  const folders = (process.env.PATH ?? "").split(delimiter);
  // The order of the names outweighs that of the folders: `chromium` in the last folder wins over
  // `google-chrome` in the first.
  return programs
    .flatMap((program) => folders.map((folder) => join(folder, program + ending)))
    .find((path) => existsSync(path));
}
