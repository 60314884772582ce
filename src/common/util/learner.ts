import { Completer } from "@/toolkit/completer";
import { Live } from "@/toolkit/live";
import { Preferences } from "@/toolkit/preferences";

export type Store = Preferences;

/** Who learns on the phone while nobody is signed in. */
export const nobody = "0";

/** The time from one change of learner to the next. */
interface Stay {
  /** Missing until the learner's record is there. */
  id: string | undefined;
  readonly recorded: Completer;
}

const stay = new Live<Stay>({ id: undefined, recorded: new Completer() });

const known = new Completer();

/** Only for the account, which says who is here before anybody else hears of it. */
export function setLearner(id: string | undefined): void {
  const before = stay.value.id;
  // A record that comes late is that of the same learner.
  const isLate = before === undefined && (id !== nobody || !known.isCompleted);
  if (isLate) stay.value.id = id;
  else if (id !== before) stay.value = { id, recorded: new Completer() };
  if (id !== undefined) stay.value.recorded.complete();
  known.complete();
}

export async function learnerId(): Promise<string> {
  await known.promise;
  return stay.value.id ?? "unknown";
}

/**
 * What the phone keeps for whoever is here. What ends later than it began asks for it at the
 * beginning, so that a late result is kept for the learner who waited for it.
 */
export async function learnerStore(): Promise<Store> {
  return Preferences.of(await learnerId());
}

/** False while the learner is signed in without her record: no store is hers yet. */
export const hasRecord = (): boolean => stay.value.recorded.isCompleted;

/** As `learnerStore`, but waits for a record that has yet to come. */
export async function recordedStore(): Promise<Store> {
  const now = stay.value;
  await now.recorded.promise;
  return Preferences.of(now.id ?? nobody);
}

/** What the phone keeps whoever uses it. */
export const phoneStore = (): Promise<Store> => Preferences.instance();

/** From now on the values of all keys that begin with `keyPrefix` lie encrypted. */
export const protectStored = (keyPrefix: string): void => Preferences.protect(keyPrefix);

/** Answers whether the learner of now is still here when it is asked later. */
export function watchLearner(): () => boolean {
  const begun = stay.value;
  return () => begun === stay.value;
}

/**
 * A value that belongs to the learner: the next one finds a new one. Who waits for something takes
 * the value before, so that a late result goes where it belongs.
 */
export class OfLearner<T> {
  private kept: { stay: Stay; value: T } | undefined;

  constructor(
    private readonly make: () => T,
    /** Ends what a value has begun. */
    private readonly end?: (value: T) => void,
  ) {
    stay.listen(() => this.drop());
  }

  /** A view that reads it in `build` is built again when the learner changes. */
  get value(): T {
    const now = stay.value;
    if (this.kept?.stay !== now) {
      this.drop();
      this.kept = { stay: now, value: this.make() };
    }
    return this.kept.value;
  }

  private drop(): void {
    const { kept } = this;
    this.kept = undefined;
    if (kept) this.end?.(kept.value);
  }
}
