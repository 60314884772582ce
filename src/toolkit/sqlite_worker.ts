import startSqlite, { type Database } from "@sqlite.org/sqlite-wasm";
import type { JsonMap } from "@/toolkit/json";
import type { SqlReply, Statement } from "@/toolkit/sqlite";

const opened = open(self.name);

self.onmessage = async ({ data }: MessageEvent<Statement[]>) => {
  self.postMessage(await answer(data));
};

async function open(name: string): Promise<Database> {
  const sqlite = await startSqlite();
  try {
    const files = await sqlite.installOpfsSAHPoolVfs({
      directory: `sqlite/${name}`,
      // The files that cannot be opened are those of another page.
      preserveOnInitFailure: true,
    });
    return new files.OpfsSAHPoolDb(`/${name}`);
  } catch {
    // Another page holds the files, or the browser has none: Chrome before 109.
    return new sqlite.oo1.DB(":memory:");
  }
}

async function answer(statements: Statement[]): Promise<SqlReply> {
  try {
    const database = await opened;
    return { results: database.transaction(() => statements.map((each) => run(database, each))) };
  } catch (error) {
    return { error: String(error) };
  }
}

function run(database: Database, { sql, values }: Statement): JsonMap[] {
  return database.exec(sql, { bind: values, rowMode: "object", returnValue: "resultRows" });
}
