import { playwright } from "@vitest/browser-playwright";
import { join } from "node:path";
import { defineConfig } from "vitest/config";
import { chromiumPath, quietFlags } from "./tools/chromium.js";

const phone = { width: 390, height: 844 };

export default defineConfig({
  publicDir: "assets",
  resolve: { alias: { "@": join(import.meta.dirname, "src") } },
  // Found late, by a worker, it can have running tests loaded again.
  optimizeDeps: { include: ["@sqlite.org/sqlite-wasm"] },
  test: {
    // A busy machine is slow to show the first page. Only here does it count.
    browser: { connectTimeout: 300_000 },
    projects: [
      {
        extends: true,
        test: {
          name: "node",
          include: ["src/**/*.test.ts", "demo/**/*.test.ts", "tools/**/*.test.ts"],
        },
      },
      {
        extends: true,
        test: {
          name: "browser",
          include: ["src/**/*.test.tsx", "demo/**/*.test.tsx"],
          setupFiles: ["demo/testing_storage.ts", "demo/testing_patience.ts"],
          // A busy machine may take its time.
          testTimeout: 40_000,
          expect: { poll: { timeout: 15_000 } },
          // More pages than this only fight for the machine.
          maxWorkers: "50%",
          sequence: { groupOrder: 1 },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            viewport: phone,
            instances: [{ browser: "chromium" }],
            provider: playwright({
              launchOptions: {
                executablePath: chromiumPath(),
                args: [
                  ...quietFlags,
                  "--use-fake-device-for-media-stream",
                  "--use-fake-ui-for-media-stream",
                  "--autoplay-policy=no-user-gesture-required",
                ],
              },
              contextOptions: { viewport: phone, hasTouch: true },
            }),
          },
        },
      },
      {
        extends: true,
        test: {
          name: "journeys",
          include: ["journeys/**/*.test.ts"],
          globalSetup: "tools/served_app.js",
          testTimeout: 120_000,
          expect: { poll: { timeout: 20_000 } },
          // Each runs a browser of its own, after the other tests.
          maxWorkers: "50%",
          sequence: { groupOrder: 2 },
        },
      },
    ],
  },
});
