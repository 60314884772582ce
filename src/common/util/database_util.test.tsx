import { expect, test, vi } from "vitest";
import { cdp } from "vitest/browser";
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

test("a database whose files the browser has deleted goes on with new ones", async () => {
  await startPhone({ frame: false });
  await utils.openDB();
  const session = cdp() as unknown as { send(method: string, params: object): Promise<unknown> };
  const { origin } = location;
  await session.send("Storage.clearDataForOrigin", { origin, storageTypes: "file_systems" });
  await utils.openDB();
  await utils.database?.execute("insert into CourseDetail (course_id) values ('13')");
  utils.database?.close();
  await utils.openDB();
  expect(await utils.database?.execute("select course_id from CourseDetail")).toEqual([
    { course_id: "13" },
  ]);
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
