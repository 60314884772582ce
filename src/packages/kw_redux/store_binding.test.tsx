import type { ReactNode } from "react";
import { expect, test } from "vitest";
import { Store } from "@/packages/kw_redux/store";
import { StoreConnector, StoreKey, StoreProvider } from "@/packages/kw_redux/store_binding";
import { State, ViewKey } from "@/toolkit/state";
import { nextFrame, showApp } from "@/toolkit/testing";

const counterKey = new StoreKey<number>("Counter");

const counter = (initialState: number) =>
  new Store<number>((state, action) => state + (action as number), { initialState });

class Page extends State<{ store: Store<number>; children: ReactNode }> {
  store = this.props.store;

  protected build(): ReactNode {
    return (
      <StoreProvider storeKey={counterKey} store={this.store}>
        {this.props.children}
      </StoreProvider>
    );
  }
}

test("connected views follow the store, each as it asked to", async () => {
  const builds = { all: 0, distinct: 0 };
  const store = counter(1);
  const page = new ViewKey<Page>();
  const { screen } = await showApp(
    <Page viewKey={page} store={store}>
      <StoreConnector
        storeKey={counterKey}
        converter={({ state }) => state}
        builder={(count) => {
          builds.all++;
          return `now ${count}, `;
        }}
      />
      <StoreConnector
        storeKey={counterKey}
        distinct
        converter={({ state }) => state > 2}
        builder={(isMany) => {
          builds.distinct++;
          return `many ${isMany}, `;
        }}
      />
      <StoreConnector
        storeKey={counterKey}
        rebuildOnChange={false}
        converter={({ state }) => state}
        builder={(count) => `first ${count}`}
      />
    </Page>,
  );
  expect(screen.textContent).toContain("now 1, many false, first 1");

  store.dispatch(1);
  await nextFrame();
  expect(screen.textContent).toContain("now 2, many false, first 1");
  expect(builds).toEqual({ all: 2, distinct: 1 });

  store.dispatch(1);
  await nextFrame();
  expect(screen.textContent).toContain("now 3, many true, first 1");

  const other = counter(10);
  page.state?.setState(() => (page.state!.store = other));
  await nextFrame();
  expect(screen.textContent).toContain("now 10, many true, first 10");
  other.dispatch(-9);
  store.dispatch(50);
  await nextFrame();
  expect(screen.textContent).toContain("now 1, many false, first 10");
});

test("a view without a provider of its kind of store says what is missing", async () => {
  const { errors } = await showApp(
    <Page store={counter(1)}>
      <StoreConnector
        storeKey={new StoreKey<number>("Other")}
        converter={({ state }) => state}
        builder={String}
      />
    </Page>,
  );
  expect(String(errors[0])).toMatch(/^Error: No StoreProvider<Other> found\. To fix, please try:/);
});
