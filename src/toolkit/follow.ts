/** Somebody that is built from values which may change, and is told when one of them has. */
export interface Reader {
  readonly follows: Set<Set<Reader>>;
  valueChanged(): void;
}

let current: Reader | undefined;

/** Runs `build`; `reader` follows every value that is read on the way. */
export function readAs<T>(reader: Reader, build: () => T): T {
  const outer = current;
  current = reader;
  try {
    return build();
  } finally {
    current = outer;
  }
}

export function stopFollowing(reader: Reader): void {
  for (const readers of reader.follows) readers.delete(reader);
  reader.follows.clear();
}

/** A value whose readers are told of its changes, so that only they are built again. */
export class Followed<T> {
  private readonly readers = new Set<Reader>();

  constructor(
    private value: T,
    private readonly equals: (a: T, b: T) => boolean = Object.is,
  ) {}

  read(reader = current): T {
    if (reader) {
      this.readers.add(reader);
      reader.follows.add(this.readers);
    }
    return this.value;
  }

  set(value: T): void {
    if (this.equals(value, this.value)) return;
    this.value = value;
    for (const reader of [...this.readers]) reader.valueChanged();
  }
}
