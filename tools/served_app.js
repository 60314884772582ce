import { spawnSync } from "node:child_process";
import { mkdtemp, rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { createServer, preview } from "vite";

/**
 * Serves the app until the journeys have ended.
 * @param {import("vitest/node").TestProject} project
 */
export default async function serveApp(project) {
  const outDir = await mkdtemp(join(tmpdir(), "mirelo-"));
  const server = build(outDir) ? await serveBuild(outDir) : await serveSource();
  project.provide("appAddress", server.resolvedUrls?.local[0] ?? "");
  return async () => {
    await server.close();
    await rm(outDir, { recursive: true });
  };
}

/** @param {string} outDir */
function build(outDir) {
  const options = ["--outDir", outDir, "--emptyOutDir", "--logLevel", "error"];
  const { status } = spawnSync(
    process.execPath,
    ["node_modules/vite/bin/vite.js", "build", ...options],
    { stdio: "inherit", env: { ...process.env, NODE_ENV: "production" } },
  );
  return status === 0;
}

/** @param {string} outDir */
function serveBuild(outDir) {
  return preview({ build: { outDir }, preview: { port: 0 } });
}

/** A half-written page breaks the build, but need not stop the journeys through the others. */
function serveSource() {
  console.warn("The app cannot be built: the journeys run on its source.");
  return createServer({ server: { port: 0, hmr: false, watch: null } }).then((server) =>
    server.listen(),
  );
}
