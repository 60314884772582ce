import { createContext, type ReactNode, useContext } from "react";
import type { Store } from "@/packages/kw_redux/store";
import { State } from "@/toolkit/state";
import type { Subscription } from "@/toolkit/stream";

/** Joins a provider and its readers: each kind of store has one of its own. */
export class StoreKey<S> {
  readonly slot = createContext<Store<S> | undefined>(undefined);

  constructor(readonly stateName: string) {}
}

export class StoreProviderError extends Error {
  constructor(readonly type: string) {
    super(
      `No ${type} found. To fix, please try:
  * Wrapping the app's root view, rather than a single route, with the StoreProvider
  * Giving the Store, the StoreProvider and the StoreConnector the same StoreKey
  * Importing that StoreKey from the same file everywhere
If none of these helps, please tell the maintainers of kw_redux.`,
    );
  }
}

/** Makes a store known to all views in it. */
export function StoreProvider<S>(props: {
  storeKey: StoreKey<S>;
  store: Store<S>;
  children: ReactNode;
}) {
  const Slot = props.storeKey.slot;
  return <Slot value={props.store}>{props.children}</Slot>;
}

/** The store of the nearest provider. The view is built again when another takes its place. */
function useStore<S>({ slot, stateName }: StoreKey<S>): Store<S> {
  const store = useContext(slot);
  if (!store) throw new StoreProviderError(`StoreProvider<${stateName}>`);
  return store;
}

interface ConnectorProps<S, ViewModel> {
  converter: (store: Store<S>) => ViewModel;
  builder: (viewModel: ViewModel) => ReactNode;
}

/** Shows what `converter` makes of the store, anew after each of its changes. */
export function StoreConnector<S, ViewModel>({
  storeKey,
  ...props
}: ConnectorProps<S, ViewModel> & { storeKey: StoreKey<S> }) {
  return <StoreListener store={useStore(storeKey)} {...props} />;
}

class StoreListener<S, ViewModel> extends State<
  ConnectorProps<S, ViewModel> & { store: Store<S> }
> {
  private subscription: Subscription | undefined;

  protected override initState(): void {
    this.bind();
  }

  protected override didUpdateWidget(old: { store: Store<S> }): void {
    if (old.store !== this.props.store) this.bind();
  }

  protected override dispose(): void {
    this.subscription?.cancel();
  }

  protected build(): ReactNode {
    const { store, converter, builder } = this.props;
    return builder(converter(store));
  }

  private bind(): void {
    this.subscription?.cancel();
    this.subscription = this.props.store.onChange.listen(() => this.setState());
  }
}
