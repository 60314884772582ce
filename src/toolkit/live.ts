import * as React from "react";
import { guarded } from "@/toolkit/guarded";

/** Somebody who uses values that may change, and is told when one of them has. */
export interface Reader {
  readonly follows: Set<{ leave(reader: Reader): void }>;
  valueChanged(): void;
  /** A value made from others is told before all else, so that nobody reads the old one. */
  readonly isValue?: boolean;
}

/** For whom values are being read just now. */
let reading: Reader | undefined;

/** Runs `build`; `reader` follows every live value that is read on the way. */
export function readAs<T>(reader: Reader | undefined, build: () => T): T {
  const outer = reading;
  reading = reader;
  try {
    return build();
  } finally {
    reading = outer;
  }
}

export function stopFollowing(reader: Reader): void {
  for (const live of reader.follows) live.leave(reader);
  reader.follows.clear();
}

/** A value that several look at: a view that reads it in `build` is built again when it changes. */
export class Live<T> {
  protected readonly readers = new Set<Reader>();

  constructor(
    protected current: T,
    private readonly equals: (a: T, b: T) => boolean = Object.is,
  ) {}

  get value(): T {
    if (import.meta.env.DEV && !reading) refuseFunctionView();
    return this.read();
  }

  set value(value: T) {
    if (this.equals(value, this.current)) return;
    this.current = value;
    this.changed();
  }

  /** Tells of a change within the value, a map or a record. */
  changed(): void {
    const readers = [...this.readers];
    const values = readers.filter((reader) => reader.isValue);
    const others = readers.filter((reader) => !reader.isValue);
    for (const reader of [...values, ...others]) {
      if (this.readers.has(reader)) guarded(() => reader.valueChanged());
    }
  }

  /** Calls `listener` at once at every change, until the returned function is called. */
  listen(listener: (value: T) => void): () => void {
    const reader: Reader = { follows: new Set(), valueChanged: () => listener(this.current) };
    this.read(reader);
    return () => stopFollowing(reader);
  }

  /** @internal */
  read(reader = reading): T {
    if (reader) {
      this.readers.add(reader);
      reader.follows.add(this);
    }
    return this.current;
  }

  /** @internal */
  leave(reader: Reader): void {
    this.readers.delete(reader);
  }
}

/** A value worked out from live ones. It tells only of another result. */
export class Derived<T> extends Live<T> {
  private readonly sources: Reader = {
    follows: new Set(),
    isValue: true,
    valueChanged: () => {
      this.value = readAs(this.sources, this.compute);
    },
  };

  constructor(private readonly compute: () => T) {
    super(undefined as T);
  }

  /** @internal */
  override read(reader = reading): T {
    // While nobody follows it, nobody tells it of changes.
    if (this.readers.size === 0) this.current = readAs(reader && this.sources, this.compute);
    return super.read(reader);
  }

  /** @internal */
  override leave(reader: Reader): void {
    super.leave(reader);
    if (this.readers.size === 0) stopFollowing(this.sources);
  }
}

interface Hooks {
  useState: unknown;
  useReducer: unknown;
}

const internals = (
  React as unknown as {
    __CLIENT_INTERNALS_DO_NOT_USE_OR_WARN_USERS_THEY_CANNOT_UPGRADE?: { H?: Hooks | null };
  }
).__CLIENT_INTERNALS_DO_NOT_USE_OR_WARN_USERS_THEY_CANNOT_UPGRADE;

/** It would show the first value for ever. React has hooks ready only for function views. */
function refuseFunctionView(): void {
  const hooks = internals?.H;
  if (!hooks || hooks.useState === hooks.useReducer) return;
  throw new Error("A function view reads live values by useLive");
}
