/** The phone's end of the line. */
export interface PushLine {
  push(kind: string, account: string, content: unknown): void;
}

let line: PushLine | undefined;

export function connectLine(to: PushLine): void {
  line = to;
}

/** One kind of what the service sends without being asked. */
export class Push<T> {
  constructor(readonly kind: string) {}

  send(account: string, content: T): void {
    line?.push(this.kind, account, content);
  }
}
