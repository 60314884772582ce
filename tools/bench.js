import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright";
import { build, preview } from "vite";
import { chromiumPath, quietFlags } from "./chromium.js";
import { isStartSmall } from "./start_size.js";

/** @typedef {import("playwright").Page} Page */

const starts = 9;
const frame = 1000 / 60;

await build({ logLevel: "error" });
isStartSmall();

const outDir = await mkdtemp(join(tmpdir(), "mirelo-"));
await build({
  logLevel: "error",
  build: { outDir, rollupOptions: { input: ["bench/app.html", "bench/bare.html"] } },
});
const server = await preview({ build: { outDir }, preview: { port: 0 } });
const address = `${server.resolvedUrls?.local[0] ?? ""}bench/`;
const browser = await chromium.launch({ executablePath: chromiumPath(), args: quietFlags });
try {
  const app = await timeToStart("app.html");
  const bare = await timeToStart("bare.html");
  console.log(`The main page shows after ${(app / bare).toFixed(1)} times as long as a bare page`);
  console.log(`(${Math.round(app)} ms and ${Math.round(bare)} ms, medians of ${starts} starts).`);
  await measureFrames();
} finally {
  await browser.close();
  await server.close();
  await rm(outDir, { recursive: true });
}

/** @param {string} file */
async function openPage(file) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: "zh-CN",
  });
  const page = await context.newPage();
  // The page counts its own frames: waiting for an element from outside would cost some.
  await page.addInitScript(() => {
    const look = () => {
      const isThere = document.querySelector('[role="tab"]') !== null;
      if (isThere) requestAnimationFrame(() => (document.title = String(performance.now())));
      else requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  });
  await page.goto(address + file);
  await page.waitForFunction(() => Number(document.title) > 0, null, { polling: 100 });
  return page;
}

/** @param {string} file */
async function timeToStart(file) {
  const times = [];
  for (let start = 0; start < starts; start++) {
    const page = await openPage(file);
    times.push(Number(await page.title()));
    await page.context().close();
  }
  return times.toSorted((a, b) => a - b)[Math.floor(starts / 2)] ?? 0;
}

async function measureFrames() {
  const page = await openPage("app.html");
  await page.waitForTimeout(1500);
  const cdp = await page.context().newCDPSession(page);
  /** @param {number} distance @param {number} speed */
  const scroll = (distance, speed) =>
    cdp.send("Input.synthesizeScrollGesture", {
      x: 195,
      y: distance > 0 ? 250 : 650,
      yDistance: distance,
      speed,
      gestureSourceType: "touch",
      preventFling: false,
    });

  await watch(page, "a page is pushed", async () => {
    await page.evaluate(() => /** @type {any} */ (window).bench.openPage());
    await page.waitForTimeout(500);
  });
  await watch(page, "a list of 1,000 rows is flung", async () => {
    await scroll(-400, 4000);
    await page.waitForTimeout(1500);
  });
  await watch(page, "the page is popped", async () => {
    await page.evaluate(() => /** @type {any} */ (window).bench.closePage());
    await page.waitForTimeout(500);
  });
  await page.evaluate(() => /** @type {any} */ (window).bench.openSheet());
  await page.waitForTimeout(800);
  await watch(page, "a sheet is dragged", async () => {
    await scroll(150, 200);
    await page.waitForTimeout(500);
  });
}

/**
 * @param {Page} page
 * @param {string} what
 * @param {() => Promise<void>} act
 */
async function watch(page, what, act) {
  await page.evaluate(() => {
    /** @type {number[]} */
    const times = [];
    const note = (/** @type {number} */ time) => {
      times.push(time);
      requestAnimationFrame(note);
    };
    requestAnimationFrame(note);
    Object.assign(window, { frameTimes: times });
  });
  await act();
  const times = await page.evaluate(() => /** @type {any} */ (window).frameTimes.splice(0));
  const gaps = times
    .slice(1)
    .map((/** @type {number} */ time, /** @type {number} */ index) => time - times[index]);
  const dropped = gaps
    .map((/** @type {number} */ gap) => Math.max(0, Math.round(gap / frame) - 1))
    .reduce((/** @type {number} */ sum, /** @type {number} */ count) => sum + count, 0);
  const longest = Math.round(Math.max(...gaps));
  console.log(
    `While ${what}: ${dropped} of ${gaps.length} frames dropped, the longest ${longest} ms.`,
  );
}
