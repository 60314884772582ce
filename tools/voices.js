import { execFileSync, spawnSync } from "node:child_process";
import { existsSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { runnerImport } from "vite";

// Reads aloud what is new or has changed in the demo service. Needs flite and ffmpeg.

const folder = "assets/voices";
const speakers = { A: "slt", B: "rms" };
/** What flite misreads, spelled as it sounds. */
const sounds = new Map([
  ["Excuse", "Excuze"],
  ["latte", "latay"],
]);

/** Low enough to keep the breath of an "f". */
const trim = "silenceremove=start_periods=1:start_threshold=-56dB,areverse";
const withoutEnds = `${trim},${trim}`;
const usualLevel = -18;

/** @type {{ module: typeof import("../demo/service/content/voices") }} */
const { module } = await runnerImport("./demo/service/content/voices.ts");
const work = mkdtempSync(join(tmpdir(), "voices-"));
mkdirSync(folder, { recursive: true });

const files = new Set();
for (const { id, text, speaker } of module.voices) {
  const file = `${id}.mp3`;
  files.add(file);
  // The title of a sound is what it says.
  const title = `${speaker}: ${text}`;
  const path = join(folder, file);
  if (existsSync(path) && readFileSync(path).includes(`${title}\0`)) continue;
  const raw = join(work, "raw.wav");
  const spelled = text.replace(/\w+/g, (word) => sounds.get(word) ?? word);
  const slowly = ["--setf", "duration_stretch=1.1"];
  execFileSync("flite", ["-voice", speakers[speaker], ...slowly, "-t", spelled, "-o", raw]);
  const filters = `${withoutEnds},volume=${usualLevel - levelOf(raw)}dB,alimiter=limit=0.8:level=0`;
  const form = ["-b:a", "32k", "-metadata", `title=${title}`];
  execFileSync("ffmpeg", ["-v", "error", "-y", "-i", raw, "-af", filters, ...form, path]);
  console.log(title);
}
for (const file of readdirSync(folder)) if (!files.has(file)) rmSync(join(folder, file));
rmSync(work, { recursive: true });

/** @param {string} sound */
function levelOf(sound) {
  const measure = ["-af", `${withoutEnds},volumedetect`, "-f", "null", "-"];
  const { stderr } = spawnSync("ffmpeg", ["-i", sound, ...measure], { encoding: "utf8" });
  return Number(/mean_volume: (\S+)/.exec(stderr)?.[1]);
}
