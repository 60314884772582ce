import { expect, test } from "vitest";
import {
  combineReducers,
  type Middleware,
  Store,
  typedMiddleware,
  typedReducer,
} from "@/packages/kw_redux/store";

interface Counter {
  count: number;
}

class Add {
  constructor(readonly amount: number) {}
}
class Reset {}

const reducer = combineReducers<Counter>([
  typedReducer(Add, ({ count }, { amount }) => ({ count: count + amount })),
  typedReducer(Reset, () => ({ count: 0 })),
]);
const initialState = { count: 1 };

test("actions replace the state at once; listeners of that moment learn of it afterwards", async () => {
  const store = new Store(reducer, { initialState });
  const seen: number[] = [];
  store.onChange.listen(({ count }) => seen.push(count));
  store.dispatch(new Add(2));
  store.dispatch(new Reset());
  store.onChange.listen(() => seen.push(-1));
  expect([store.state.count, seen]).toEqual([0, []]);
  await Promise.resolve();
  expect(seen).toEqual([3, 0]);
});

test.each([
  [true, 0],
  [false, 1],
])(
  "with distinct %s an action that nobody handles is heard of %i times",
  async (distinct, times) => {
    const store = new Store(reducer, { initialState, distinct });
    let heard = 0;
    store.onChange.listen(() => heard++);
    store.dispatch("unknown");
    await Promise.resolve();
    expect(store.state).toBe(initialState);
    expect(heard).toBe(times);
  },
);

test("middleware sees an action in order, and may change, drop or add actions", () => {
  const log: string[] = [];
  const first: Middleware<Counter> = (store, action, next) => {
    log.push(`first ${store.state.count}`);
    next(action);
    log.push(`first ${store.state.count}`);
  };
  const double = typedMiddleware<Counter, Add>(Add, (store, { amount }, next) => {
    log.push("second");
    if (amount > 10) store.dispatch(new Reset());
    else next(new Add(amount * 2));
  });
  const store = new Store(reducer, { initialState, middleware: [first, double] });
  store.dispatch(new Add(3));
  expect(log).toEqual(["first 1", "second", "first 7"]);
  store.dispatch(new Add(11));
  expect(store.state.count).toBe(0);
});

test("without an initial state the reducers begin with none", () => {
  const store = new Store<number | undefined>((state) => (state ?? 0) + 1);
  expect(store.state).toBeUndefined();
  store.dispatch("count");
  expect(store.state).toBe(1);
  expect(combineReducers<number>([])(5, "count")).toBe(5);
});
