import { textOf } from "@/toolkit/text_of";

interface Types {
  string: string;
  number: number;
  boolean: boolean;
}

/** Lets a reply through when it has its type, or when there is none. */
export async function typedReply<T extends keyof Types>(
  reply: Promise<unknown>,
  type: T,
): Promise<Types[T] | null> {
  const value = await reply;
  if (value !== null && typeof value !== type) {
    throw new TypeError(`The host answered ${textOf(value)} instead of a ${type}`);
  }
  return value as Types[T] | null;
}

/** As `typedReply`; no reply is false. */
export async function booleanReply(reply: Promise<unknown>): Promise<boolean> {
  return (await typedReply(reply, "boolean")) ?? false;
}
