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

test("a connected view follows the store, also when another takes its place", async () => {
  const store = counter(1);
  const page = new ViewKey<Page>();
  const { screen } = await showApp(
    <Page viewKey={page} store={store}>
      <StoreConnector
        storeKey={counterKey}
        converter={({ state }) => state * 2}
        builder={(double) => `now ${double}`}
      />
    </Page>,
  );
  expect(screen.textContent).toBe("now 2");
  store.dispatch(1);
  await nextFrame();
  expect(screen.textContent).toBe("now 4");

  const other = counter(10);
  page.state?.setState(() => (page.state!.store = other));
  await nextFrame();
  expect(screen.textContent).toBe("now 20");
  other.dispatch(-9);
  store.dispatch(50);
  await nextFrame();
  expect(screen.textContent).toBe("now 2");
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
