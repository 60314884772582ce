/*
 * Sends statements through a real worker to a database in files, which outlast its closing. Only
 * one open database can hold those files, so each test closes its own at the end, and the table is
 * emptied before use.
 */
import { expect, onTestFinished, test } from "vitest";
import { SqlDatabase } from "@/toolkit/sqlite";

async function open(name: string): Promise<SqlDatabase> {
  const database = await SqlDatabase.open(name);
  onTestFinished(() => database.close());
  return database;
}

async function openAnimals(): Promise<SqlDatabase> {
  const database = await open("animals");
  await database.execute("create table if not exists animal (name text primary key, legs integer)");
  await database.execute("delete from animal");
  return database;
}

test("bound values are stored as they are and kept for the next start", async () => {
  const database = await openAnimals();
  const name = "小鸟'); drop table animal; --";
  await database.execute("insert into animal values (?, ?), ('fish', ?)", [name, 2, null]);
  database.close();
  expect(database.isOpen).toBe(false);
  await expect(database.execute("select 1")).rejects.toThrow("The database is closed");

  const later = await open("animals");
  // SQLite counts null as smaller than any number, so descending order puts the fish last.
  expect(await later.execute("select * from animal order by legs desc")).toEqual([
    { name, legs: 2 },
    { name: "fish", legs: null },
  ]);
});

test("a transaction that fails half-way changes nothing", async () => {
  const database = await openAnimals();
  const insert = { sql: "insert into animal values (?, ?)", values: ["cat", 4] };
  // The second insert repeats the primary key and fails, and the first is rolled back with it.
  await expect(database.transaction([insert, insert])).rejects.toThrow("UNIQUE");
  expect(await database.execute("select * from animal")).toEqual([]);

  const select = { sql: "select legs from animal" };
  // An insert has no rows to give but keeps its place in the answer, as an empty list.
  expect(await database.transaction([insert, select])).toEqual([[], [{ legs: 4 }]]);
});

test("a second page works on a database of its own and leaves the first one's alone", async () => {
  const first = await openAnimals();
  await first.execute("insert into animal values ('cat', 4)");
  const second = await open("animals");
  // Without `if not exists` this would fail on the first page's files, where the table already
  // stands.
  await second.execute("create table animal (name text)");
  expect(await second.execute("select * from animal")).toEqual([]);
  expect(await first.execute("select name from animal")).toEqual([{ name: "cat" }]);
});
