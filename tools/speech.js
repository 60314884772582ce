import { execFileSync, spawnSync } from "node:child_process";
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";

/** What flite misreads, spelled as it sounds. */
const sounds = new Map([
  ["Excuse", "Excuze"],
  ["latte", "latay"],
]);

/** Low enough to keep the breath of an "f". */
const trim = "silenceremove=start_periods=1:start_threshold=-56dB,areverse";
const withoutEnds = `${trim},${trim}`;
const usualLevel = -18;

/**
 * Reads a text aloud into a file, as loud as all others.
 * @param {string} text
 * @param {{ voice: string, path: string, slowness?: number, form?: string[] }} options
 */
export function speak(text, { voice, path, slowness = 1.1, form = [] }) {
  const work = mkdtempSync(join(tmpdir(), "speech-"));
  const raw = join(work, "raw.wav");
  const spelled = text.replace(/\w+/g, (word) => sounds.get(word) ?? word);
  const pace = ["--setf", `duration_stretch=${slowness}`];
  execFileSync("flite", ["-voice", voice, ...pace, "-t", spelled, "-o", raw]);
  const filters = `${withoutEnds},volume=${usualLevel - levelOf(raw)}dB,alimiter=limit=0.8:level=0`;
  execFileSync("ffmpeg", ["-v", "error", "-y", "-i", raw, "-af", filters, ...form, path]);
  rmSync(work, { recursive: true });
}

/** @param {string} sound */
function levelOf(sound) {
  const measure = ["-af", `${withoutEnds},volumedetect`, "-f", "null", "-"];
  const { stderr } = spawnSync("ffmpeg", ["-i", sound, ...measure], { encoding: "utf8" });
  return Number(/mean_volume: (\S+)/.exec(stderr)?.[1]);
}
