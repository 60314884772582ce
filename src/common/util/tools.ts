import { asNumber, type JsonMap } from "@/toolkit/json";

type Maybe<T> = T | null | undefined;

/** How often pages saw the app pause without having taken note of its return. */
export const byPause = { count: 0 };

export function isEmptyList(list: Maybe<readonly unknown[]>): boolean {
  return !list?.length;
}

export function isNotEmptyList<T>(list: Maybe<readonly T[]>): list is readonly T[] {
  return !isEmptyList(list);
}

export function isEmptyMap(map: Maybe<JsonMap>): boolean {
  return !map || Object.keys(map).length === 0;
}

export function isNotEmptyMap(map: Maybe<JsonMap>): map is JsonMap {
  return !isEmptyMap(map);
}

export function isNotEmptyString(text: Maybe<string>): text is string {
  return !!text;
}

export function isNumeric(text: Maybe<string>): boolean {
  return asNumber(text) !== undefined;
}

/** Whether it is the name that the service gives to those who chose none. */
export function isInvalidNickname(name: string): boolean {
  return /^用户\d+$/.test(name);
}

/** A null value calls without an argument, so that the callback's default holds. */
export function safeCallback<T>(
  callback: Maybe<(value?: T) => void>,
  { value }: { value?: Maybe<T> } = {},
): void {
  if (value == null) callback?.();
  else callback?.(value);
}

export function dynamicToList<T>(value: Maybe<Iterable<T>>, defaultValue: T[]): T[] {
  return value ? [...value] : defaultValue;
}

/** "21:30" as "2130"; without a time, one that never comes. */
export function formatPushTime(time: Maybe<string>): string {
  return time ? time.replaceAll(":", "").slice(0, 4) : "9999";
}
