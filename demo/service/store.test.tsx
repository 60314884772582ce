import { expect, test } from "vitest";
import { Table } from "./store";

interface Plant {
  id: string;
  height: number;
}

test("a table starts with its seed, and later with what was left in it", async () => {
  const open = async (seed: Plant[]) => {
    const table = new Table<Plant>("plants", () => seed);
    await table.load();
    return table;
  };
  const table = await open([{ id: "fern", height: 3 }]);
  table.put({ id: "oak", height: 1 });
  table.put({ id: "oak", height: 2 });
  table.delete("fern");
  await table.saved();

  const later = await open([{ id: "moss", height: 1 }]);
  expect(later.all()).toEqual([{ id: "oak", height: 2 }]);
});
