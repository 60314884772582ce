/*
 * Checks that `Clipboard` falls back to its own text in a browser that does not know the
 * permission to read.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { Clipboard } from "./clipboard";

test("where the browser would ask the learner, the phone gives its own text", async () => {
  const query = vi.spyOn(navigator.permissions, "query").mockRejectedValue(new TypeError());
  // Never settles, like a browser waiting for the learner: if `read` asked it, the test would time
  // out.
  const read = vi.spyOn(navigator.clipboard, "readText").mockReturnValue(new Promise(() => {}));
  const write = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValue();
  onTestFinished(() => [query, read, write].forEach((spy) => spy.mockRestore()));
  const clipboard = new Clipboard();
  expect(await clipboard.read()).toBe("");
  await clipboard.write("hello");
  expect(await clipboard.read()).toBe("hello");
});
