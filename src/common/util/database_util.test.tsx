import { expect, test, vi } from "vitest";
import { DatabaseUtils } from "@/common/util/database_util";
import { startPhone } from "../../../demo/phone/phone";

const utils = DatabaseUtils.instance;

test("rows of an earlier start are there when the database is opened again", async () => {
  await Promise.all([utils.openDB(), utils.openDB()]);
  const first = utils.database;
  await first?.execute(
    "insert or replace into CourseDetail (course_id, status) values ('12', 'new')",
  );
  await utils.openDB();
  expect(utils.database).toBe(first);

  first?.close();
  await utils.openDB();
  expect(await utils.database?.execute("select course_id, status from CourseDetail")).toEqual([
    { course_id: "12", status: "new" },
  ]);
  const tables = await utils.database?.execute("select name from sqlite_schema where sql > ''");
  expect(tables?.map(({ name }) => name)).toEqual([
    "class",
    "challenge",
    "course_info",
    "CourseDetail",
  ]);
  utils.database?.close();
});

test("a database that has lost its tables goes on with new ones", async () => {
  await utils.openDB();
  await utils.database?.execute("drop table CourseDetail");
  await utils.openDB();
  expect(await utils.database?.execute("select * from CourseDetail")).toEqual([]);
  utils.database?.close();
});

test("without a database the caller goes on, and the log says why", async () => {
  const phone = await startPhone({ frame: false });
  vi.stubGlobal("Worker", function () {
    throw new Error("no workers here");
  });
  utils.database = undefined;
  await utils.openDB();
  vi.unstubAllGlobals();
  expect(utils.database).toBeUndefined();
  expect(phone.calls.at(-1)?.args).toMatchObject({ message: "Error: no workers here" });
});
