import { existsSync, mkdtempSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { installPackages } from "./packages.js";
import { run } from "./run.js";

installPackages();
const { installChromium } = await import("./chromium.js");
const { isStartSmall } = await import("./start_size.js");
installChromium();

const vitest = "vitest/vitest.mjs";
const filters = process.argv.slice(2);
const isFine = filters.length > 0 ? run(vitest, "run", ...filters) : checkAll();
process.exitCode = isFine ? 0 : 1;

function checkAll() {
  let counts = "";
  const steps = {
    "the format (npm run format mends it)": () => run("oxfmt/bin/oxfmt", "--check"),
    "the lint": () => run("oxlint/bin/oxlint"),
    "the types": () =>
      run("typescript/bin/tsc", "-p", "tsconfig.json") &&
      run("typescript/bin/tsc", "-p", "tsconfig.node.json"),
    "the tests": () => {
      const result = runAllTests();
      counts = result.counts;
      return result.isPassed;
    },
    "the production build": () => run("vite/bin/vite.js", "build"),
    "the size of the start": isStartSmall,
  };
  const failed = Object.entries(steps).find(([, step]) => !step());
  if (failed) console.error(`\nFailed: ${failed[0]}`);
  if (counts) console.log(counts);
  return !failed;
}

function runAllTests() {
  const folder = mkdtempSync(join(tmpdir(), "mirelo-"));
  const report = join(folder, "report.json");
  const reporters = ["--reporter=default", "--reporter=json", `--outputFile.json=${report}`];
  const isPassed = run(vitest, "run", ...reporters);
  const counts = existsSync(report) ? countsOf(report) : "";
  rmSync(folder, { recursive: true });
  return { isPassed, counts };
}

/** @param {string} report */
function countsOf(report) {
  const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(report, "utf8"));
  return `${numPassedTests} passed, ${numFailedTests} failed`;
}
