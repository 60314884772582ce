import { spawnSync } from "node:child_process";

/**
 * Runs a program of the packages, "vite/bin/vite.js", and answers whether it succeeded.
 * @param {string} program
 * @param {string[]} args
 */
export function run(program, ...args) {
  const { status } = spawnSync(process.execPath, [`node_modules/${program}`, ...args], {
    stdio: "inherit",
  });
  return status === 0;
}
