import { createStore, get, set } from "idb-keyval";

const disk = createStore("demo_service", "tables");

interface Row {
  readonly id: string;
}

/** Rows in memory. Each change is on disk a moment later. */
export class Table<T extends Row> {
  private rows = new Map<string, T>();
  private isWaiting = false;
  private written: Promise<void> = Promise.resolve();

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
    this.write();
  }

  delete(id: string): void {
    if (this.rows.delete(id)) this.write();
  }

  async load(): Promise<void> {
    const kept: T[] | undefined = await get(this.name, disk);
    this.rows = new Map((kept ?? this.seed()).map((row) => [row.id, row]));
    if (!kept) this.write();
  }

  /** Until the changes made so far are on disk. */
  saved(): Promise<void> {
    return this.written;
  }

  /** One write takes all changes of a moment with it. */
  private write(): void {
    if (this.isWaiting) return;
    this.isWaiting = true;
    this.written = new Promise((resolve) => setTimeout(resolve))
      .then(() => {
        this.isWaiting = false;
        return set(this.name, this.all(), disk);
      })
      .catch((error: unknown) => console.error(`The table ${this.name} was not written:`, error));
  }
}

/** The service's database. */
class Store {
  readonly tables: Table<Row>[] = [];
  private loading: Promise<unknown> | undefined;

  async load(): Promise<void> {
    this.loading ??= Promise.all(this.tables.map((table) => table.load()));
    await this.loading;
  }

  async saved(): Promise<void> {
    await Promise.all(this.tables.map((table) => table.saved()));
  }

  /** Reads the disk again at the next request. */
  async forget(): Promise<void> {
    await this.saved();
    this.loading = undefined;
  }
}

export const store = new Store();
