import { defineConfig } from "vite";

export default defineConfig({
  // Relative addresses, so that the native host can serve the app from any folder.
  base: "./",
  publicDir: "assets",
  resolve: { tsconfigPaths: true },
  server: {
    host: "127.0.0.1",
    port: Number(process.env.PORT ?? 5173),
    strictPort: true,
  },
  worker: { format: "es" },
  build: {
    target: ["chrome105", "safari16"],
    assetsInlineLimit: 0,
  },
});
