import { execSync } from "node:child_process";
import { existsSync, readFileSync } from "node:fs";

/** Installs the packages of the lock file, unless they are there. */
export function installPackages() {
  if (arePackagesInstalled()) return;
  console.log("Installing the packages …");
  try {
    execSync("npm ci", { stdio: "inherit" });
  } catch {
    console.error("The packages could not be installed; npm says why above.");
    process.exit(1);
  }
}

function arePackagesInstalled() {
  // npm's own record, which it also keeps when somebody adds a package by hand.
  const record = "node_modules/.package-lock.json";
  if (!existsSync(record)) return false;
  const installed = packagesOf(record);
  return Object.entries(packagesOf("package-lock.json")).every(
    ([path, { version, optional }]) =>
      path === "" || optional || installed[path]?.version === version,
  );
}

/**
 * @param {string} lockFile
 * @returns {Record<string, { version?: string, optional?: boolean }>}
 */
function packagesOf(lockFile) {
  return JSON.parse(readFileSync(lockFile, "utf8")).packages;
}
