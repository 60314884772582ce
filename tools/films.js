import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright";
import { createServer } from "vite";
import { chromiumPath, quietFlags } from "./chromium.js";
import { speak } from "./speech.js";

// Draws the films of the demo service that are missing or have another text. Needs flite and ffmpeg.

/** @typedef {import("./film_page").ListedFilm} ListedFilm */

const folder = "demo/service/media";
const seconds = 9;
const rate = { pictures: 12, samples: 16_000 };
const sound = ["-f", "s16le", "-ar", String(rate.samples), "-ac", "1"];

const server = await createServer({ server: { port: 0, hmr: false } });
await server.listen();
const browser = await chromium.launch({ executablePath: chromiumPath(), args: quietFlags });
const page = await browser.newPage();
const cdp = await page.context().newCDPSession(page);
await page.goto(`${server.resolvedUrls?.local[0]}tools/film_page.html`);
await page.waitForFunction("window.filmPage");
const work = mkdtempSync(join(tmpdir(), "films-"));

/** @type {ListedFilm[]} */
const films = await page.evaluate("filmPage.list()");
/** @type {number[]} */
const saidAt = await page.evaluate("filmPage.saidAt");
for (const film of films) {
  const path = join(folder, `${film.id}.mp4`);
  // The title of a film is what is said.
  if (existsSync(path) && readFileSync(path).includes(film.english)) continue;
  await draw(film, path);
  console.log(`${film.id}: ${film.english}`);
}
const files = new Set(films.flatMap(({ id }) => [`${id}.mp4`, `${id}-small.mp4`]));
for (const file of readdirSync(folder)) {
  if (/^(feed|lesson)-/.test(file) && !files.has(file)) rmSync(join(folder, file));
}

rmSync(work, { recursive: true });
await browser.close();
await server.close();

/**
 * @param {ListedFilm} film
 * @param {string} path
 */
async function draw(film, path) {
  const samples = readAloud(film);
  const track = join(work, "track");
  writeFileSync(track, samples);
  const { width, height, english } = film;
  await page.setViewportSize({ width, height });
  await page.evaluate(`filmPage.show(${JSON.stringify(film)})`);

  const input = ["-f", "image2pipe", "-framerate", String(rate.pictures), "-i", "-"];
  const video = ["-c:v", "libx264", "-preset", "veryslow", "-tune", "animation", "-crf", "31"];
  const form = ["-pix_fmt", "yuv420p", "-b:a", "20k", "-movflags", "+faststart"];
  const title = ["-metadata", `title=${english}`];
  const output = [...video, ...form, ...title, path];
  const encoder = spawn(
    "ffmpeg",
    ["-v", "error", "-y", ...input, ...sound, "-i", track, ...output],
    {
      stdio: ["pipe", "inherit", "inherit"],
    },
  );
  for (const moment of momentsOf(samples)) {
    await page.evaluate(`filmPage.turnTo(${JSON.stringify(moment)})`);
    const { data } = await cdp.send("Page.captureScreenshot", { optimizeForSpeed: true });
    if (!encoder.stdin.write(data, "base64")) await once(encoder.stdin, "drain");
  }
  encoder.stdin.end();
  await once(encoder, "exit");

  // The feed is also watched on slow connections.
  if (width > height || film.isBare) return;
  const small = [
    "-vf",
    "scale=iw/2:-1",
    ...video,
    "-c:a",
    "copy",
    path.replace(".mp4", "-small.mp4"),
  ];
  execFileSync("ffmpeg", ["-v", "error", "-y", "-i", path, ...small]);
}

/**
 * The sentence twice, the second time slowly.
 * @param {ListedFilm} film
 */
function readAloud({ english, voice }) {
  const inputs = [1.1, 1.4].flatMap((slowness) => {
    const path = join(work, `${slowness}.wav`);
    speak(english, { voice, path, slowness });
    return ["-i", path];
  });
  const [first, second] = saidAt;
  const mix = `[0]adelay=${first}[a];[1]adelay=${second}[b];[a][b]amix=normalize=0,apad`;
  const output = ["-t", String(seconds), ...sound, "-"];
  return execFileSync("ffmpeg", ["-v", "error", ...inputs, "-filter_complex", mix, ...output]);
}

/**
 * The mouth follows the voice, and so do the words.
 * @param {Buffer} samples
 */
function momentsOf(samples) {
  const length = Math.floor(rate.samples / rate.pictures);
  const times = Array.from({ length: seconds * rate.pictures }, (_, index) => index);
  const moments = times.map((index) => {
    let sum = 0;
    for (let place = index * length; place < (index + 1) * length; place++) {
      sum += samples.readInt16LE(2 * place) ** 2;
    }
    const mouth = Math.min(Math.sqrt(sum / length) / 6000, 1);
    return { time: (1000 * index) / rate.pictures, mouth };
  });
  const [, again = 0] = saidAt;
  return moments.map((moment) => {
    const turn = moments.filter(
      ({ time, mouth }) => mouth > 0.05 && time >= again === moment.time >= again,
    );
    const said = turn.filter(({ time }) => time <= moment.time).length / turn.length;
    return { ...moment, said };
  });
}
