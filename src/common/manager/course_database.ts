import { DatabaseUtils } from "@/common/util/database_util";
import { learnerId, phoneStore, watchLearner } from "@/common/util/learner";
import { Alog } from "@/packages/zr_alog/alog";
import { type JsonMap, parseJson } from "@/toolkit/json";
import type { SqlValue, Statement } from "@/toolkit/sqlite";
import { textOf } from "@/toolkit/text_of";

const ownerKey = "owner_of_courses";
const emptying = [{ sql: "delete from course_info" }, { sql: "delete from CourseDetail" }];

/**
 * Runs statements on the cache of courses, which says what was bought: another learner finds it
 * empty. It may fail: then there is nothing in the cache.
 */
export async function runOnCourses(statements: Statement[]): Promise<JsonMap[]> {
  const isHere = watchLearner();
  const owner = await learnerId();
  const store = await phoneStore();
  await DatabaseUtils.instance.openDB();
  const { database } = DatabaseUtils.instance;
  if (!database || !isHere()) return [];
  const isForeign = store.getString(ownerKey) !== owner;
  if (isForeign) void store.setString(ownerKey, owner);
  try {
    const results = await database.transaction([...(isForeign ? emptying : []), ...statements]);
    return results.at(-1) ?? [];
  } catch (error) {
    // It may not have been emptied.
    store.remove(ownerKey);
    void Alog.error("CourseDatabase", textOf(error));
    return [];
  }
}

/** A row in which maps and lists stand as JSON. */
export function insertion(table: string, row: JsonMap): Statement {
  const columns = Object.keys(row);
  const places = columns.map(() => "?").join(", ");
  return {
    sql: `insert or replace into ${table} (${columns.join(", ")}) values (${places})`,
    values: Object.values(row).map(valueOf),
  };
}

/** The row as it was before `insertion`; undefined when it cannot be read. */
export function readRow(row: JsonMap, jsonColumns: readonly string[]): JsonMap | undefined {
  try {
    const parsed = jsonColumns.map((column) => [column, parseJson(textOf(row[column]))]);
    return { ...row, ...Object.fromEntries(parsed) };
  } catch {
    return undefined;
  }
}

function valueOf(value: unknown): SqlValue {
  if (typeof value === "string" || typeof value === "number") return value;
  return value === undefined ? null : JSON.stringify(value);
}
