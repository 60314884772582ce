import { promisifyRequest } from "idb-keyval";
import { openStore } from "@/toolkit/key_value_store";

const disk = openStore("service", "tables");

/** How many changes lie beside a table before they are written into it. */
const mostChanges = 500;

interface Row {
  readonly id: string;
}

interface Change<T> {
  number: number;
  id: string;
  /** Left out when it was deleted. */
  row?: T;
}

/**
 * Rows in memory. Each change is on disk a moment later: by itself, since the whole table would take
 * long to write, and so would thousands of single rows to read at the next start.
 */
export class Table<T extends Row> {
  private rows = new Map<string, T>();
  private changes = 0;

  constructor(
    private readonly name: string,
    private readonly seed: () => readonly T[],
  ) {
    store.tables.push(this);
  }

  get(id: string): Readonly<T> | undefined {
    return this.rows.get(id);
  }

  all(): Readonly<T>[] {
    return [...this.rows.values()];
  }

  put(row: T): void {
    this.rows.set(row.id, row);
    this.write({ number: this.changes, id: row.id, row });
  }

  delete(id: string): void {
    if (this.rows.delete(id)) this.write({ number: this.changes, id });
  }

  async load(entries: IDBObjectStore): Promise<void> {
    const [kept, changes] = await Promise.all([
      promisifyRequest<T[] | undefined>(entries.get([this.name])),
      promisifyRequest<Change<T>[]>(entries.getAll(this.changeKeys)),
    ]);
    this.rows = new Map((kept ?? this.seed()).map((row) => [row.id, row]));
    // Changes without their table were still under way when the phone was made as new.
    if (!kept) return this.writeAll();
    for (const { id, row } of changes) {
      if (row) this.rows.set(id, row);
      else this.rows.delete(id);
    }
    this.changes = (changes.at(-1)?.number ?? -1) + 1;
  }

  private get changeKeys(): IDBKeyRange {
    return IDBKeyRange.bound([this.name, 0], [this.name, Infinity]);
  }

  private write(change: Change<T>): void {
    this.changes++;
    if (this.changes > mostChanges) this.writeAll();
    else store.write((entries) => entries.put(change, [this.name, change.number]));
  }

  private writeAll(): void {
    this.changes = 0;
    const rows = this.all();
    store.write((entries) => {
      entries.delete(this.changeKeys);
      entries.put(rows, [this.name]);
    });
  }
}

/** The service's database. */
class Store {
  readonly tables: Table<Row>[] = [];
  private waiting: ((entries: IDBObjectStore) => void)[] = [];
  private written: Promise<void> = Promise.resolve();
  private loading: Promise<unknown> | undefined;

  async load(): Promise<void> {
    this.loading ??= disk("readonly", (entries) =>
      Promise.all(this.tables.map((table) => table.load(entries))),
    );
    await this.loading;
  }

  /** One transaction takes all writes of a moment with it. */
  write(write: (entries: IDBObjectStore) => void): void {
    this.waiting.push(write);
    if (this.waiting.length > 1) return;
    this.written = disk("readwrite", (entries) => {
      for (const next of this.waiting.splice(0)) next(entries);
      return promisifyRequest(entries.transaction);
    }).catch((error: unknown) => {
      this.waiting = [];
      console.error("The service's tables were not written:", error);
    });
  }

  /** Until the changes made so far are on disk. */
  saved(): Promise<void> {
    return this.written;
  }

  /** Reads the disk again at the next request. */
  async forget(): Promise<void> {
    await this.saved();
    this.loading = undefined;
  }
}

export const store = new Store();
