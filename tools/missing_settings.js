/**
 * Names the settings that a build lacks: with the addresses of the demo the app finds no service.
 * @returns {import("vite").Plugin}
 */
export function tellMissingSettings() {
  /** @type {Record<string, unknown>} */
  let env = {};
  /** @type {Set<string>} */
  const missing = new Set();
  return {
    name: "missing-settings",
    apply: "build",
    configResolved: (config) => void (env = config.env),
    transform: {
      filter: { id: /\/src\/.*\.ts$/, code: "import.meta.env.VITE_" },
      handler(code) {
        for (const [, name = ""] of code.matchAll(/import\.meta\.env\.(VITE_\w+)/g)) {
          if (!(name in env)) missing.add(name);
        }
      },
    },
    buildEnd() {
      if (missing.size === 0) return;
      const names = [...missing].sort().join(", ");
      this.warn(`Not set: ${names}. docs/native_host.md says what they are.`);
    },
  };
}
