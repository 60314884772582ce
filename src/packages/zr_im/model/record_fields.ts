import { isMap, type JsonMap } from "@/toolkit/json";

type Reader<T> = (value: unknown) => T;

/** How each field of a record is read, in the order in which it is written. */
export type Readers<Fields> = { [Name in keyof Fields]-?: Reader<Fields[Name]> };

/** Fails on a value of the wrong kind: a damaged record must not pass for a sound one. */
export function readFields<Fields>(value: unknown, readers: Readers<Fields>): Fields {
  const map = mapOf(value);
  const names = Object.keys(readers) as (keyof Fields & string)[];
  return Object.fromEntries(
    names.map((name) => [name, readField(name, map[name], readers[name])]),
  ) as Fields;
}

function readField<T>(name: string, value: unknown, read: Reader<T>): T | undefined {
  try {
    return orNothing(read)(value);
  } catch (error) {
    throw new TypeError(`${name}: ${error instanceof Error ? error.message : "unreadable"}`);
  }
}

export function writeFields<Fields>(record: Fields, readers: Readers<Fields>): JsonMap {
  const names = Object.keys(readers) as (keyof Fields & string)[];
  return Object.fromEntries(names.map((name) => [name, written(record[name])]));
}

function written(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(written);
  return hasWriter(value) ? value.toJson() : (value ?? null);
}

function hasWriter(value: unknown): value is { toJson: () => JsonMap } {
  return isMap(value) && typeof value.toJson === "function";
}

export function textField(value: unknown): string {
  if (typeof value !== "string") throw new TypeError("not a text");
  return value;
}

export function intField(value: unknown): number {
  if (!Number.isInteger(value)) throw new TypeError("not an integer");
  return value as number;
}

/** A 64-bit number of the host's. `parseJson` hands the long ones over as text. */
export function idField(value: unknown): string {
  const isId = typeof value === "string" ? /^-?\d+$/.test(value) : Number.isInteger(value);
  if (!isId) throw new TypeError("not an id");
  return String(value);
}

export function boolField(value: unknown): boolean {
  if (typeof value !== "boolean") throw new TypeError("not a boolean");
  return value;
}

export function mapOf(value: unknown): JsonMap {
  if (!isMap(value)) throw new TypeError("not an object");
  return value;
}

export function textMapField(value: unknown): Record<string, string | undefined> {
  return Object.fromEntries(
    Object.entries(mapOf(value)).map(([key, text]) => [key, orNothing(textField)(text)]),
  );
}

export function listField<T>(read: Reader<T>): Reader<(T | undefined)[]> {
  return (value) => {
    if (!Array.isArray(value)) throw new TypeError("not a list");
    return value.map(orNothing(read));
  };
}

function orNothing<T>(read: Reader<T>): Reader<T | undefined> {
  return (value) => (value === undefined || value === null ? undefined : read(value));
}
