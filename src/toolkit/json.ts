import { textOf } from "@/toolkit/text_of";

export type JsonMap = Record<string, unknown>;

/** A `T` as it comes from outside: which of its fields are there, and hold what, is not known. */
export type Unread<T> = { readonly [Field in keyof T]?: unknown };

/** As `JSON.parse`, but whole numbers too large for a number arrive as text, digit for digit. */
export function parseJson(text: string): unknown {
  const value: unknown = JSON.parse(text);
  return hasLongNumber(text) ? JSON.parse(quoteLargeNumbers(text)) : value;
}

// Sixteen digits in a row always cover one of the places looked at.
function hasLongNumber(json: string): boolean {
  for (let index = 15; index < json.length; index += 16) {
    const code = json.charCodeAt(index);
    const isDigit = code >= 48 && code <= 57;
    if (isDigit && /\d{16}/.test(json.slice(index - 15, index + 16))) return true;
  }
  return false;
}

/** `json` is known to be valid. */
function quoteLargeNumbers(json: string): string {
  const stringOrLongNumber = /"|-?\d[\d.eE+-]{15,}/g;
  let result = "";
  let copied = 0;
  for (;;) {
    const match = stringOrLongNumber.exec(json);
    if (!match) return result + json.slice(copied);
    const [token] = match;
    if (token === '"') {
      stringOrLongNumber.lastIndex = endOfString(json, match.index + 1);
    } else if (/^-?\d+$/.test(token) && !Number.isSafeInteger(Number(token))) {
      result += `${json.slice(copied, match.index)}"${token}"`;
      copied = stringOrLongNumber.lastIndex;
    }
  }
}

// One expression for a whole string would overflow the stack on a long one.
function endOfString(json: string, start: number): number {
  let quote = json.indexOf('"', start);
  while (isEscaped(json, quote)) quote = json.indexOf('"', quote + 1);
  return quote + 1;
}

function isEscaped(json: string, index: number): boolean {
  let start = index;
  while (json[start - 1] === "\\") start--;
  return (index - start) % 2 === 1;
}

// No text that is meant to be read begins like this.
const bigintMark = "\0bigint:";

/** The JSON text of a value, a `bigint` as a number; null for what JSON cannot hold. */
export function jsonOrNull(value: unknown): string | null {
  const mark = (_: string, item: unknown) =>
    typeof item === "bigint" ? `${bigintMark}${item}` : item;
  try {
    const json = JSON.stringify(value, mark) as string | undefined;
    return json?.replace(/"\\u0000bigint:(-?\d+)"/g, "$1") ?? null;
  } catch {
    return null;
  }
}

export function isMap<T extends object = JsonMap>(value: unknown): value is Unread<T> {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/** Of what is no map, none. */
export function fieldsOf<T = JsonMap>(value: unknown): Unread<NonNullable<T>> {
  return isMap(value) ? (value as Unread<NonNullable<T>>) : {};
}

/** A text, or a number as text: an id comes as either. */
export function asText(value: unknown): string | undefined {
  return typeof value === "string" || typeof value === "number" ? textOf(value) : undefined;
}

/** A number, or a text that holds one. */
export function asNumber(value: unknown): number | undefined {
  const number = typeof value === "string" && value.trim() ? Number(value) : value;
  return typeof number === "number" && Number.isFinite(number) ? number : undefined;
}

/** As `asNumber`, without the fraction. */
export function asInt(value: unknown): number | undefined {
  const number = asNumber(value);
  return number === undefined ? undefined : Math.trunc(number);
}

/** Bytes: a host may send them as a list of numbers. */
export function asBytes(value: unknown): Uint8Array | undefined {
  if (value instanceof Uint8Array) return value;
  const isList = Array.isArray(value) && value.every(Number.isInteger);
  return isList ? Uint8Array.from(value) : undefined;
}

export function asBool(value: unknown): boolean | undefined {
  return typeof value === "boolean" ? value : undefined;
}

/** What `build` makes of each item: `asText`, say, or a record's `fromJson`. Leaves out undefined. */
export function asList<T>(
  value: unknown,
  build: (item: unknown) => T | undefined,
): T[] | undefined {
  if (!Array.isArray(value)) return undefined;
  return value.map((item) => build(item)).filter((item): item is T => item !== undefined);
}

/** A member of the enumeration `members`, by its number. */
export function asEnum<T extends number>(
  value: unknown,
  members: Record<string, string | number>,
  fallback: T,
): T {
  return typeof value === "number" && typeof members[value] === "string" ? (value as T) : fallback;
}
