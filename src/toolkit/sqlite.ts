import { Completer } from "@/toolkit/completer";
import type { JsonMap } from "@/toolkit/json";

export type SqlValue = string | number | null;

export interface Statement {
  sql: string;
  /** They take the places of the question marks. */
  values?: readonly SqlValue[];
}

/** The rows of each statement, or why they failed. */
export type SqlReply = { results: JsonMap[][] } | { error: string };

/**
 * An SQL database in the app's own files. While another page of the app has it open, this one works
 * on an empty database in memory.
 */
export class SqlDatabase {
  private readonly worker: Worker;
  // The worker answers in the order in which it is asked.
  private readonly waiting: Completer<JsonMap[][]>[] = [];
  private failure: Error | undefined;

  private constructor(name: string) {
    this.worker = new Worker(new URL("./sqlite_worker.ts", import.meta.url), {
      type: "module",
      name,
    });
    this.worker.onmessage = ({ data }: MessageEvent<SqlReply>) => this.receive(data);
    this.worker.onerror = () => this.end("The database has stopped");
  }

  static async open(name: string): Promise<SqlDatabase> {
    const database = new SqlDatabase(name);
    try {
      await database.transaction([]);
      return database;
    } catch (error) {
      database.close();
      throw error;
    }
  }

  get isOpen(): boolean {
    return !this.failure;
  }

  async execute(sql: string, values: readonly SqlValue[] = []): Promise<JsonMap[]> {
    const [rows = []] = await this.transaction([{ sql, values }]);
    return rows;
  }

  /** Runs all statements or, when one fails, none. Answers the rows of each. */
  transaction(statements: readonly Statement[]): Promise<JsonMap[][]> {
    if (this.failure) return Promise.reject(this.failure);
    const reply = new Completer<JsonMap[][]>();
    this.waiting.push(reply);
    this.worker.postMessage(statements);
    return reply.promise;
  }

  close(): void {
    this.end("The database is closed");
  }

  private receive(reply: SqlReply): void {
    const completer = this.waiting.shift();
    if ("error" in reply) completer?.completeError(new Error(reply.error));
    else completer?.complete(reply.results);
  }

  private end(reason: string): void {
    this.worker.terminate();
    this.failure ??= new Error(reason);
    for (const reply of this.waiting.splice(0)) reply.completeError(this.failure);
  }
}
