import { Stream } from "@/toolkit/stream";

export type Reducer<S> = (state: S, action: unknown) => S;
export type Dispatcher = (action: unknown) => void;
/** Decides what becomes of an action: only `next` passes it, or another one, on. */
export type Middleware<S> = (store: Store<S>, action: unknown, next: Dispatcher) => void;

type ActionType<A> = abstract new (...args: never[]) => A;

/** Holds one state, which only actions replace. */
export class Store<S> {
  /** Every new state, after the dispatch that brought it. */
  readonly onChange = new Stream<S>();
  readonly dispatch: Dispatcher;
  private readonly distinct: boolean;
  private current: S;

  constructor(
    readonly reducer: Reducer<S>,
    options: {
      initialState?: S;
      middleware?: readonly Middleware<S>[];
      /** Whether an action that leaves the state as it is goes unnoticed. */
      distinct?: boolean;
    } = {},
  ) {
    const { initialState, middleware = [], distinct = false } = options;
    this.current = initialState as S;
    this.distinct = distinct;
    this.dispatch = middleware.reduceRight<Dispatcher>(
      (next, each) => (action) => each(this, action, next),
      (action) => this.reduce(action),
    );
  }

  get state(): S {
    return this.current;
  }

  private reduce(action: unknown): void {
    const state = this.reducer(this.current, action);
    if (this.distinct && state === this.current) return;
    this.current = state;
    this.onChange.add(state);
  }
}

export function combineReducers<S>(reducers: readonly Reducer<S>[]): Reducer<S> {
  return (state, action) => reducers.reduce((result, reducer) => reducer(result, action), state);
}

/** A reducer for the actions of one class, which leaves the state as it is for all others. */
export function typedReducer<S, A>(
  type: ActionType<A>,
  reducer: (state: S, action: A) => S,
): Reducer<S> {
  return (state, action) => (action instanceof type ? reducer(state, action) : state);
}

/** A middleware for the actions of one class, which lets all others pass. */
export function typedMiddleware<S, A>(
  type: ActionType<A>,
  middleware: (store: Store<S>, action: A, next: Dispatcher) => void,
): Middleware<S> {
  return (store, action, next) => {
    if (action instanceof type) middleware(store, action, next);
    else next(action);
  };
}
