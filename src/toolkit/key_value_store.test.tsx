/*
 * Leaves a transaction open, plays the leaving of the page, and checks that a second store can
 * then be used.
 */
import { promisifyRequest } from "idb-keyval";
import { expect, test, vi } from "vitest";
import { openStore } from "@/toolkit/key_value_store";

test("whoever comes back does not wait for the page that was left", async () => {
  const begun = vi.fn<() => void>();
  const unfinished = openStore("probe", "rows")("readwrite", (rows) => {
    // Each finished `put` starts the next, so the transaction never completes by itself.
    const goOn = () => {
      begun();
      rows.put(1, "row").addEventListener("success", goOn);
    };
    goOn();
    return promisifyRequest(rows.transaction);
  });
  // The abort rejects this promise; without a handler it would count as an uncaught error.
  unfinished.catch(() => {});
  await vi.waitUntil(() => begun.mock.calls.length > 1);
  dispatchEvent(new PageTransitionEvent("pagehide"));

  // "readwrite" on the same rows has to wait for the open transaction, so it gets through only
  // after the abort, which has also undone the puts.
  const read = openStore("probe", "rows")("readwrite", (rows) => promisifyRequest(rows.get("row")));
  expect(await read).toBeUndefined();
});
