import { OfLearner, recordedStore, type Store } from "@/common/util/learner";
import { ReplyOrder } from "@/common/util/reply_order";
import { parseJson } from "@/toolkit/json";
import { Live } from "@/toolkit/live";

interface LastKnownOptions<T> {
  key: string;
  /** Answers a text when it fails. It may go on, as `askFor` does, while `mayGoOn` says yes. */
  ask: (mayGoOn: () => boolean) => Promise<T | string>;
  /** Undefined for what cannot be read. */
  read: (json: unknown) => T | undefined;
  /** What `read` understands, where the value itself is not. */
  write?: (value: T) => unknown;
}

interface Known<T> {
  readonly store: Promise<Store>;
  readonly value: Live<T | undefined>;
  readonly order: ReplyOrder;
  requests: number;
}

/**
 * What the service has said of the learner last, also before a start of the app: for views that
 * show it while there is no newer answer.
 */
export class LastKnown<T> {
  private readonly known = new OfLearner(() => this.open());

  constructor(private readonly options: LastKnownOptions<T>) {}

  private open(): Known<T> {
    const store = recordedStore();
    const value = new Live<T | undefined>(undefined);
    void store.then((kept) => (value.value ??= this.parse(kept.getString(this.options.key))));
    return { store, value, order: new ReplyOrder(), requests: 0 };
  }

  private parse(text: string | undefined): T | undefined {
    try {
      return text === undefined ? undefined : this.options.read(parseJson(text));
    } catch {
      return undefined;
    }
  }

  get value(): T | undefined {
    return this.known.value.value.value;
  }

  /** Asks for it anew. What is known stays until there is an answer. */
  async refresh(): Promise<void> {
    const { value: known } = this.known;
    const isLatest = known.order.next();
    const request = ++known.requests;
    const mayGoOn = () => known === this.known.value && request === known.requests;
    const answer = await this.options.ask(mayGoOn);
    if (typeof answer !== "string" && isLatest()) this.keep(known, answer);
  }

  /** For what was changed here: a reply that is on its way may not know of it. */
  change(by: (value: T) => T): void {
    const { value: known } = this.known;
    known.order.outdate();
    if (known.value.value !== undefined) this.keep(known, by(known.value.value));
  }

  private keep({ value: live, store }: Known<T>, value: T): void {
    live.value = value;
    const { key, write } = this.options;
    const text = JSON.stringify(write ? write(value) : value);
    void store.then((kept) => kept.setString(key, text));
  }
}
