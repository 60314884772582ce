import { execFileSync, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { chromium } from "playwright";
import { createServer, runnerImport } from "vite";
import { chromiumPath, quietFlags } from "./chromium.js";
import { speak } from "./speech.js";

// Draws the films of the demo service that are missing or have another text. Needs flite and ffmpeg.

/** @typedef {import("./film_files").FilmFile} FilmFile */

const seconds = 9;
const rate = { pictures: 12, samples: 16_000 };
const sound = ["-f", "s16le", "-ar", String(rate.samples), "-ac", "1"];
const picture = ["-c:v", "libx264", "-preset", "veryslow", "-tune", "animation", "-crf", "31"];

/** @type {{ module: typeof import("./film_files") }} */
const { module } = await runnerImport("./tools/film_files.ts");
const { missingFilms, oldFilms, saidAt } = module;

const server = await createServer({ server: { port: 0, hmr: false } });
await server.listen();
const browser = await chromium.launch({ executablePath: chromiumPath(), args: quietFlags });
const page = await browser.newPage();
const cdp = await page.context().newCDPSession(page);
await page.goto(`${server.resolvedUrls?.local[0]}tools/film_page.html`);
await page.waitForFunction("window.filmPage");
const work = mkdtempSync(join(tmpdir(), "films-"));

for (const file of missingFilms) {
  if (file.form === "small") shrink(file.path);
  else await draw(file);
  console.log(`${file.path}: ${file.film.english}`);
}
for (const path of oldFilms) rmSync(path);

rmSync(work, { recursive: true });
await browser.close();
await server.close();

/** @param {FilmFile} file */
async function draw(file) {
  const { width, height, english } = file.film;
  await page.setViewportSize({ width, height });
  /** @type {string} */
  const voice = await page.evaluate(`filmPage.show(${JSON.stringify(file)})`);
  const samples = readAloud(english, voice);
  const track = join(work, "track");
  writeFileSync(track, samples);

  const pictures = ["-f", "image2pipe", "-framerate", String(rate.pictures), "-i", "-"];
  const form = ["-pix_fmt", "yuv420p", "-b:a", "20k", "-movflags", "+faststart"];
  const title = ["-metadata", `title=${english}`];
  const output = [...picture, ...form, ...title, file.path];
  const encoder = spawn(
    "ffmpeg",
    ["-v", "error", "-y", ...pictures, ...sound, "-i", track, ...output],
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
  const [code] = await once(encoder, "exit");
  if (code !== 0) throw new Error(`No film ${file.path}`);
}

/** @param {string} path */
function shrink(path) {
  const input = ["-i", path.replace("-small", "")];
  const output = ["-vf", "scale=iw/2:-1", ...picture, "-c:a", "copy", path];
  execFileSync("ffmpeg", ["-v", "error", "-y", ...input, ...output]);
}

/**
 * The sentence twice, the second time slowly.
 * @param {string} text
 * @param {string} voice
 */
function readAloud(text, voice) {
  const inputs = [1.1, 1.4].flatMap((slowness) => {
    const path = join(work, `${slowness}.wav`);
    speak(text, { voice, path, slowness });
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
