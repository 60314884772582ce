/*
 * Measures how fast the built app starts and how smoothly its pages move, in a Chromium shaped
 * like a phone. It builds and serves the app and two bench pages, compares the median start of the
 * app with that of a bare page, then plays the same gestures at full speed and four times slower.
 * The browser's trace tells how many pictures were dropped, and a screencast how many lacked rows.
 * The functions use `browser` and `address` from the top level, so they can run only once the
 * servers and the browser are up.
 */
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright";
import { build, preview } from "vite";
import { chromiumPath, quietFlags } from "./chromium.js";
import { isStartSmall } from "./start_size.js";

/** @typedef {import("playwright").Page} Page */
/** @typedef {import("playwright").CDPSession} Session */

const starts = 9;

// This build goes to Vite's usual folder, from which `product` is served below, so it has to come
// before that server.
await build({ logLevel: "error" });
isStartSmall();

const outDir = await mkdtemp(join(tmpdir(), "mirelo-"));
// Apart, or the bare page would share the scripts of the app.
for (const name of ["app", "bare"]) {
  // The built page keeps this path within its folder, hence addresses such as
  // `bare/bench/bare.html`.
  const input = `bench/${name}.html`;
  await build({
    logLevel: "error",
    build: { outDir: join(outDir, name), rollupOptions: { input } },
  });
}
/**
 * Port 0 lets the system choose a free one, so the address has to be asked of the server.
 */
const server = await preview({ build: { outDir }, preview: { port: 0 } });
const address = server.resolvedUrls?.local[0] ?? "";
const product = await preview({ preview: { port: 0 } });
const browser = await chromium.launch({ executablePath: chromiumPath(), args: quietFlags });
try {
  const app = await timeToStart(product.resolvedUrls?.local[0] ?? "");
  const bare = await timeToStart(`${address}bare/bench/bare.html`);
  console.log(`The main page shows after ${(app / bare).toFixed(1)} times as long as a bare page`);
  console.log(`(${Math.round(app)} ms and ${Math.round(bare)} ms, medians of ${starts} starts`);
  console.log("with a 4 times slower processor).");
  await measurePictures(1);
  await measurePictures(4);
} finally {
  // Reached also when a measurement throws: a server left open would keep the process from ending,
  // and the built pages would stay in the temporary folder.
  await browser.close();
  await server.close();
  await product.close();
  await rm(outDir, { recursive: true });
}

/** @param {string} url */
async function openPage(url, { slowdown = 1, isHosted = false } = {}) {
  // A new context has neither cache nor storage, so no start profits from the one before.
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    hasTouch: true,
    isMobile: true,
    locale: "zh-CN",
  });
  const page = await context.newPage();
  // The page counts its own frames: waiting for an element from outside would cost some.
  await page.addInitScript(() => {
    // Looks for the first tab once a frame. When it is there, the time is taken one frame later,
    // after the picture with the tab, and counts from the start of the navigation. The title
    // carries it out of the page.
    const look = () => {
      const isThere = document.querySelector('[role="tab"]') !== null;
      if (isThere) requestAnimationFrame(() => (document.title = String(performance.now())));
      else requestAnimationFrame(look);
    };
    requestAnimationFrame(look);
  });
  // Scripts added this way run before the page's own, so the app finds its host from the
  // beginning.
  if (isHosted) await page.addInitScript(hostThatAnswersAtOnce);
  const cdp = await page.context().newCDPSession(page);
  // Set before the page is opened, so that loading and running its scripts is slowed as well.
  await cdp.send("Emulation.setCPUThrottlingRate", { rate: slowdown });
  await page.goto(url);
  // The time already stands in the title, so looking only every 100 ms does not falsify it and
  // disturbs the page little.
  await page.waitForFunction(() => Number(document.title) > 0, null, { polling: 100 });
  return page;
}

/** Runs in the page. The demo phone's own scripts would hide those of the app. */
function hostThatAnswersAtOnce() {
  const insets = { top: 24, right: 0, bottom: 0, left: 0 };
  const screen = { padding: insets, keyboardHeight: 0, textScale: 1, accessibleNavigation: false };
  const start = { platform: "android", lifecycle: "resumed", screen };
  /** @type {any} */
  const host = {
    fill: () => () => {},
    send: (/** @type {any} */ { type, id, method }) => {
      // Calls other than `start` are answered with null. The timer lets `send` return before its
      // reply comes in, as the app would see it from a real host.
      const value = method === "start" ? start : null;
      if (type === "call") setTimeout(() => host.receive({ type: "reply", id, value }));
    },
  };
  window.nativeHost = host;
}

/** @param {string} url */
async function timeToStart(url) {
  const times = [];
  for (let start = 0; start < starts; start++) {
    const page = await openPage(url, { slowdown: 4, isHosted: true });
    times.push(Number(await page.title()));
    await page.context().close();
  }
  // Of nine sorted times the one at index 4 is the median, so a single slow start does not shift
  // the result.
  return times.toSorted((a, b) => a - b)[Math.floor(starts / 2)] ?? 0;
}

/** @param {number} slowdown */
async function measurePictures(slowdown) {
  console.log(slowdown === 1 ? "At full speed:" : `With a ${slowdown} times slower processor:`);
  const page = await openPage(`${address}app/bench/app.html`);
  const cdp = await page.context().newCDPSession(page);
  // The page loads and settles at full speed; only what is measured below is slowed.
  await page.waitForTimeout(2000);
  await cdp.send("Emulation.setCPUThrottlingRate", { rate: slowdown });

  /** @param {string} command */
  const bench = (command) => page.evaluate(`window.bench.${command}`);
  /** @param {string} what @param {() => Promise<unknown>} act */
  const watch = async (what, act) => {
    // Each act has a trace of its own, so its count holds no pictures of the steps before. These
    // categories contain the frame reports that `picturesIn` reads.
    await browser.startTracing(page, { categories: ["cc", "benchmark"] });
    await act();
    console.log(`  ${what}: ${picturesIn(await browser.stopTracing())}`);
  };
  /** @param {() => Promise<unknown>} act */
  const move = async (act) => {
    // A gesture that misses the list would drop no pictures and look perfect, so the place must
    // differ afterwards. The wait lets a fling run out before the trace ends.
    const before = await bench("place()");
    await act();
    await page.waitForTimeout(2500);
    if ((await bench("place()")) === before) throw new Error("The finger has moved nothing");
  };
  /** @param {string} command */
  const turn = async (command) => {
    await bench(command);
    await page.waitForTimeout(1000);
  };

  await watch("an idle second", () => page.waitForTimeout(1000));
  await watch("an empty pager opens", () => turn('openPage("pager")'));
  await watch("it is swiped", () =>
    move(() =>
      cdp.send("Input.synthesizeScrollGesture", {
        x: 330,
        y: 400,
        xDistance: -280,
        speed: 2000,
        gestureSourceType: "touch",
      }),
    ),
  );
  await watch("it closes", () => turn("closePage()"));
  await watch("500 conversations open", () => turn('openPage("talks")'));
  await watch("they are flung", () => move(() => fling(cdp, -1)));
  // Filmed in a second fling, so that taking the pictures does not weigh on the count of the
  // traced one.
  console.log(`  and again: ${await emptyIn(cdp, () => move(() => fling(cdp, -1)))}`);
  await watch("they close", () => turn("closePage()"));
  await watch("5000 messages open", () => turn('openPage("messages")'));
  await watch("they are flung while older ones come in", () => move(() => fling(cdp, 1)));
  console.log(`  and again: ${await emptyIn(cdp, () => move(() => fling(cdp, 1)))}`);
  await turn("closePage()");
  await bench("signIn()");
  await page.waitForTimeout(3000);
  await watch("the messages of 500 friends show", () => turn("showMessages()"));
  await watch("they are flung", () => move(() => fling(cdp, -1)));
  await watch("a chat of 5000 messages opens", () => turn("openChat()"));
  await watch("it is flung", () => move(() => fling(cdp, 1)));
  await turn("closePage()");
  await turn("openSheet()");
  await watch("a sheet is dragged", () =>
    cdp.send("Input.synthesizeScrollGesture", {
      x: 195,
      y: 250,
      yDistance: 150,
      speed: 200,
      gestureSourceType: "touch",
    }),
  );
  await turn("closePage()");
  await turn('openPage("cards")');
  await watch("ten empty cards are swiped", () => move(() => swipeCards(page, cdp)));
  await turn("closePage()");
  await turn("showWords()");
  await watch("ten word cards are swiped", () => move(() => swipeCards(page, cdp)));
  await page.context().close();
}

/** @param {Page} page @param {Session} cdp */
async function swipeCards(page, cdp) {
  // The pause lets one card come to rest before the next flick.
  for (let card = 0; card < 10; card++) {
    await fling(cdp, -1);
    await page.waitForTimeout(700);
  }
}

/**
 * A quick flick. The browser's own gesture flings nothing.
 * @param {Session} cdp
 * @param {1 | -1} direction
 */
async function fling(cdp, direction) {
  // Seven points, 80 pixels and 12 ms apart: with direction 1 the finger goes down from y 182 to
  // 662, with -1 up from 662 to 182. The timestamps are given, so the speed does not depend on how
  // long the sending takes.
  const start = Date.now() / 1000;
  for (let step = 0; step <= 6; step++) {
    await cdp.send("Input.dispatchTouchEvent", {
      type: step === 0 ? "touchStart" : "touchMove",
      touchPoints: [{ x: 195, y: 422 + direction * (step * 80 - 240) }],
      timestamp: start + step * 0.012,
    });
  }
  // The finger lifts at the time of its last move. A later time would look like a rest before
  // lifting and weaken the flick.
  const timestamp = start + 6 * 0.012;
  await cdp.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [], timestamp });
}

/**
 * The browser scrolls without the page's scripts, so only its own trace knows what was shown.
 * @param {Buffer} trace
 */
function picturesIn(trace) {
  /** @type {Map<number, { state: string, affects_smoothness: boolean }[]>} */
  const frames = new Map();
  // One frame may be reported several times, so the reports are gathered by their sequence number
  // before anything is counted.
  for (const { name, args } of JSON.parse(String(trace)).traceEvents) {
    const report = name === "PipelineReporter" && args.frame_reporter;
    if (!report) continue;
    const reports = frames.get(report.frame_sequence) ?? [];
    frames.set(report.frame_sequence, [...reports, report]);
  }
  const all = [...frames.values()];
  const shown = all.filter((reports) =>
    reports.some(({ state }) => state.startsWith("STATE_PRESENTED")),
  );
  // A frame with both a dropped and a presented report counts as shown. One that was dropped
  // without harm to smoothness counts on neither side, so the total can be smaller than the number
  // of frames.
  const dropped = all.filter(
    (reports) =>
      !shown.includes(reports) &&
      reports.some((report) => report.state === "STATE_DROPPED" && report.affects_smoothness),
  );
  return `${dropped.length} of ${shown.length + dropped.length} pictures dropped`;
}

/**
 * How much of a list was not there yet: its rows are dark at their left edge.
 * @param {Session} cdp
 * @param {() => Promise<unknown>} act
 */
async function emptyIn(cdp, act) {
  /** @type {string[]} */
  const pictures = [];
  // The browser holds back further pictures until those it sent are acknowledged.
  const take = (/** @type {{ data: string, sessionId: number }} */ { data, sessionId }) => {
    pictures.push(data);
    void cdp.send("Page.screencastFrameAck", { sessionId });
  };
  cdp.on("Page.screencastFrame", take);
  await cdp.send("Page.startScreencast", { format: "jpeg", quality: 50, maxHeight: 422 });
  await act();
  await cdp.send("Page.stopScreencast");
  cdp.off("Page.screencastFrame", take);

  // Node has no canvas of its own, so an empty page decodes the pictures.
  const looker = await browser.newPage();
  const heights = await looker.evaluate(
    (all) =>
      Promise.all(
        all.map(async (data) => {
          const file = await fetch(`data:image/jpeg;base64,${data}`);
          const picture = await createImageBitmap(await file.blob());
          // The canvas is one pixel wide and the picture is drawn one pixel to the left, so it
          // holds just the picture's second column.
          const canvas = new OffscreenCanvas(1, picture.height).getContext("2d");
          canvas?.drawImage(picture, -1, 0);
          const pixels = canvas?.getImageData(0, 0, 1, picture.height).data ?? [];
          // Every fourth value is the red of a pixel; above 128 the spot is bright, so no row
          // covers it. Pictures are at most 422 high for a screen of 844, so 20 such pixels are
          // about 40 on the page.
          return pixels.filter((value, index) => index % 4 === 0 && value > 128).length;
        }),
      ),
    pictures,
  );
  await looker.close();
  // At the edge a row may come in a picture late, in part.
  const empty = heights.filter((height) => height > 20);
  return `rows were missing in ${empty.length} of ${pictures.length} pictures`;
}
