import { UserAccountManager } from "@/common/manager/user_account_manager";
import { DatabaseUtils } from "@/common/util/database_util";
import { NotificationCenter } from "@/common/util/notification_center";
import { Alog } from "@/packages/zr_alog/alog";
import { type JsonMap, parseJson } from "@/toolkit/json";
import type { SqlValue, Statement } from "@/toolkit/sqlite";
import { textOf } from "@/toolkit/text_of";

/** Somebody whose record is not there yet. */
const unknown = "unknown";

let learner: string | undefined;
let changes = 0;
let following: Promise<void> | undefined;

/**
 * Answers whether what is asked for now may still be kept when the answer comes. The cache says
 * what was bought: it is emptied when another learner signs in.
 */
export function mayBeKept(): () => boolean {
  following ??= followLearner();
  // Whoever asks may have heard of the new learner first.
  noteLearner();
  const asked = changes;
  return () => asked === changes;
}

async function followLearner(): Promise<void> {
  await UserAccountManager.instance.loginStatusReady.promise;
  noteLearner();
  NotificationCenter.instance.addObserverForName("loginStatusChange", noteLearner);
}

function noteLearner(): void {
  const { loginStatusReady, isLogin, user } = UserAccountManager.instance;
  const current = isLogin ? (user?.userId ?? unknown) : "nobody";
  if (!loginStatusReady.isCompleted || current === learner) return;
  const before = learner;
  learner = current;
  // A record that comes late is that of the same learner.
  if (before === undefined || (before === unknown && isLogin)) return;
  changes++;
  void runOnCourses([{ sql: "delete from course_info" }, { sql: "delete from CourseDetail" }]);
}

/** Runs statements on the cache of courses. It may fail: then there is nothing in the cache. */
export async function runOnCourses(statements: Statement[]): Promise<JsonMap[]> {
  try {
    await DatabaseUtils.instance.openDB();
    const results = await DatabaseUtils.instance.database?.transaction(statements);
    return results?.at(-1) ?? [];
  } catch (error) {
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
