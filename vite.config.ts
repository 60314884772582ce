import { defineConfig } from "vite";
import { tellMissingSettings } from "./tools/missing_settings.js";

/**
 * What is loaded together, in this order; each takes along what it needs and no earlier one has. A
 * phone fetches a few large files much sooner than many small ones.
 */
const loadedTogether = [
  { name: "speaking", test: /challenge_cards_page/ },
  { name: "services", test: /upper_services|launch_checks/ },
  { name: "words", test: /word_tags_page/ },
  { name: "messages", test: /im_tab_page/ },
  { name: "mine", test: /my_tab_page/ },
  { name: "courses", test: /home_page/ },
  { name: "call", test: /video_chat_page/ },
];

const safari16_4 = (16 << 16) | (4 << 8);

export default defineConfig({
  // Relative addresses, so that the native host can serve the app from any folder.
  base: "./",
  publicDir: "assets",
  plugins: [tellMissingSettings()],
  resolve: { tsconfigPaths: true },
  css: {
    // `npm start` lowers styles as well: Safari before 17.2 knows no nested rules.
    transformer: "lightningcss",
    // Those of `build.target`, as Lightning CSS counts versions.
    lightningcss: { targets: { chrome: 105 << 16, safari: safari16_4, ios_saf: safari16_4 } },
  },
  server: {
    host: "127.0.0.1",
    port: Number(process.env.PORT ?? 5173),
    strictPort: true,
  },
  worker: { format: "es" },
  build: {
    target: ["chrome105", "safari16.4", "ios16.4"],
    assetsInlineLimit: 0,
    rolldownOptions: {
      output: {
        codeSplitting: {
          groups: [
            { name: "start", tags: ["$initial"], priority: loadedTogether.length + 1 },
            ...loadedTogether.map((group, index) => ({
              ...group,
              priority: loadedTogether.length - index,
            })),
          ],
        },
      },
    },
  },
});
