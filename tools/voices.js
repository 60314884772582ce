import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync } from "node:fs";
import { join } from "node:path";
import { runnerImport } from "vite";
import { speak } from "./speech.js";

// Reads aloud what is new or has changed in the demo service. Needs flite and ffmpeg.

const folder = "assets/voices";
const speakers = { A: "slt", B: "rms" };

/** @type {{ module: typeof import("../demo/service/content/voices") }} */
const { module } = await runnerImport("./demo/service/content/voices.ts");
mkdirSync(folder, { recursive: true });

const files = new Set();
for (const { id, text, speaker } of module.voices) {
  const file = `${id}.mp3`;
  files.add(file);
  // The title of a sound is what it says.
  const title = `${speaker}: ${text}`;
  const path = join(folder, file);
  if (existsSync(path) && readFileSync(path).includes(`${title}\0`)) continue;
  const form = ["-b:a", "32k", "-metadata", `title=${title}`];
  speak(text, { voice: speakers[speaker], path, form });
  console.log(title);
}
for (const file of readdirSync(folder)) if (!files.has(file)) rmSync(join(folder, file));
