/*
 * Runs tables against IndexedDB and checks what a second table of the same name finds there. Each
 * test goes through open, which drops the finished load, registers a table, loads it and waits
 * until its seed is on disk. The tests then change rows and open the same name again with another
 * seed, so the rows they compare must have come from the disk. The tables share the one store, so
 * each is taken out of it when its test ends.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { clearStorage } from "../phone/storage";
import { store, Table } from "./store";

interface Plant {
  id: string;
  height: number;
}

/**
 * Opening a name twice stands for a restart. The seed counts only if the disk holds no entry for
 * that name; otherwise the stored rows win, which is why the tests pass a different seed the
 * second time.
 */
async function open(name: string, seed: Plant[]): Promise<Table<Plant>> {
  // Has to come before load: the store keeps its loading promise, and without dropping it load
  // would return at once and leave the new table empty. It also waits for pending writes, so the
  // next read sees them.
  await store.forget();
  const table = new Table<Plant>(name, () => seed);
  // The constructor has put the table into store.tables. Left there, it would be loaded again by
  // the tests that follow.
  onTestFinished(() => void store.tables.splice(store.tables.indexOf(table as never), 1));
  // Reads every registered table, so an earlier one of the same name from this test gets its rows
  // from the disk again too.
  await store.load();
  // A table without an entry on disk has just queued its seed. Waiting here keeps that write out
  // of what a test observes afterwards.
  await store.saved();
  return table;
}

test("a table starts with its seed, and later with what was left in it, in the same order", async () => {
  const table = await open("plants", [
    { id: "fern", height: 3 },
    { id: "moss", height: 1 },
  ]);
  // The ids 10 and 9 are put in this order on purpose to tell a Map from a plain object: an object
  // would list integer-like keys ascending, 9 before 10.
  table.put({ id: "oak", height: 1 });
  table.put({ id: "10", height: 5 });
  table.put({ id: "9", height: 5 });
  table.delete("fern");
  // Putting an id that exists replaces the row but keeps its place, so oak stays before 10. This
  // is the fifth change, number 4, and the next load goes on counting at 5.
  table.put({ id: "oak", height: 2 });

  const later = await open("plants", [{ id: "rose", height: 1 }]);
  expect(later.all()).toEqual([
    { id: "moss", height: 1 },
    { id: "oak", height: 2 },
    { id: "10", height: 5 },
    { id: "9", height: 5 },
  ]);
  // all returns a copy as an array, so rows can be deleted while looping over it.
  for (const { id } of later.all()) later.delete(id);
  // A table whose rows were all deleted still has its entry on disk, so it stays empty and does
  // not take the seed with the rose.
  expect((await open("plants", [{ id: "rose", height: 1 }])).all()).toEqual([]);
});

test("a change in a long table writes only its row, and thousands of changes are kept", async () => {
  const seed = Array.from({ length: 5000 }, (_, index) => ({ id: `${index}`, height: 0 }));
  const table = await open("forest", seed);
  // Set only after open, so the write of the 5000 seed rows is not among the recorded calls. The
  // spy still calls the real put.
  const put = vi.spyOn(IDBObjectStore.prototype, "put");
  onTestFinished(() => put.mockRestore());
  table.put({ id: "7", height: 1 });
  await store.saved();
  // The change with its key [forest, 0] comes to 66 characters as JSON, while the whole table
  // would take many thousands.
  expect(JSON.stringify(put.mock.calls).length).toBeLessThan(100);

  // With the put above, this makes 1800 changes, the height being the number of the change. More
  // than 500 cause a full write and a new count, so the table is written whole at heights 501,
  // 1002 and 1503. The last 297 changes lie beside it and must be applied on top when it is opened
  // again.
  for (let height = 2; height <= 1800; height++) {
    table.put({ id: `${height % 3}`, height });
    if (height % 100 === 0) await store.saved();
  }
  // The empty seed makes sure that the rows can only come from the disk.
  const later = await open("forest", []);
  expect(later.all()).toEqual(table.all());
  // Each id ends with the greatest height that leaves it as remainder by 3: 1800 leaves 0, 1798
  // leaves 1 and 1799 leaves 2.
  expect(later.all().slice(0, 3)).toEqual([
    { id: "0", height: 1800 },
    { id: "1", height: 1798 },
    { id: "2", height: 1799 },
  ]);
});

test("what is still written after all has been emptied does not come back", async () => {
  const seed = [{ id: "fern", height: 3 }];
  const table = await open("garden", seed);
  await clearStorage();
  // The table in memory knows nothing of the emptying, so this writes a single change with no
  // table entry beside it.
  table.put({ id: "weed", height: 9 });
  // Load finds no entry for the garden, so it takes the seed, skips the weed's change and writes
  // the table whole, which deletes that change from the disk.
  expect((await open("garden", seed)).all()).toEqual(seed);
  // The seed is empty this time, so the fern shows that the open before has written its rows, and
  // the missing weed that its change is gone.
  expect((await open("garden", [])).all()).toEqual(seed);
});
