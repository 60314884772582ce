import { expect, test, vi } from "vitest";
import type { Slot } from "@/common/util/slot";
import * as asked from "@/common/util/upper_services";
import { offerUpperServices } from "@/main/upper_services";

const isSlot = (value: unknown): value is Slot<() => unknown> =>
  typeof value === "function" && "fill" in value;

test("all that lower modules ask for is offered after the start", () => {
  const missing = new Set<string>();
  for (const [name, slot] of Object.entries<unknown>(asked)) {
    if (!isSlot(slot)) continue;
    missing.add(name);
    vi.spyOn(slot, "fill").mockImplementation(() => missing.delete(name));
  }
  expect(missing.size).toBeGreaterThan(0);
  offerUpperServices();
  expect([...missing]).toEqual([]);
});
