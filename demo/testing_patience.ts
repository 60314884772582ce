import { vi } from "vitest";

const { waitUntil } = vi;

// By itself it gives up after a second, and no setting changes that as it does for `expect.poll`.
vi.waitUntil = (condition, options) =>
  waitUntil(condition, typeof options === "number" ? options : { timeout: 15_000, ...options });
