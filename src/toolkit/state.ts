import { Component, type ReactNode } from "react";
import { requestBuild, requestDisposal, whileBuilding } from "@/toolkit/build_queue";
import { guarded } from "@/toolkit/guarded";
import { type Reader, readAs, stopFollowing } from "@/toolkit/live";
import { ViewContextSlot, type ViewContext } from "@/toolkit/view_context";

/** Reaches a view from outside: `state` is there from its `initState` to its `dispose`. */
export class ViewKey<S extends State = State> {
  private bound: S | undefined;

  get state(): S | undefined {
    return this.bound;
  }

  get context(): ViewContext | undefined {
    return this.bound?.context;
  }

  bind(state: S): void {
    this.bound = state;
  }

  release(state: S): void {
    if (this.bound === state) this.bound = undefined;
  }
}

interface KeyProps {
  viewKey?: ViewKey | undefined;
}

/** What a view starts and must end: a timer, an animation, a player, a subscription. */
export interface Ownable {
  cancel?(): void;
  dispose?(): void;
  /** Waits while the view is not in front. */
  rest?(): void;
  goOn?(): void;
  /** False once it has ended by itself. */
  readonly isActive?: boolean;
}

type Owned = Ownable | (() => void);

function end(thing: Owned): void {
  if (typeof thing === "function") thing();
  else if (thing.dispose) thing.dispose();
  else thing.cancel?.();
}

const waitingForMount = new Set<State<object>>();

/** Ends what React built but never put on the page, as it does when a neighbour threw. */
function dropUnmounted(): void {
  const dropped = [...waitingForMount];
  waitingForMount.clear();
  for (const state of dropped) state.finish();
}

/**
 * A view that keeps something. `initState` runs once, before the first `build`; `dispose` once, at
 * the end. `didChangeDependencies` follows `initState` and every change of what the view has read
 * of its context and of live values; `didUpdateWidget` a change of its arguments.
 */
export abstract class State<P extends object = {}> extends Component<P & KeyProps, any> {
  static override contextType = ViewContextSlot;
  declare readonly context: ViewContext;

  private stage: "created" | "mounted" | "disposed" = "created";
  private preparing = false;
  private dependenciesChanged = false;
  private builtProps: Readonly<P & KeyProps> | undefined;
  private builtContext: ViewContext | undefined;
  private readonly owned = new Set<Owned>();
  private stopFront: (() => void) | undefined;
  private readonly reader: Reader = {
    follows: new Set(),
    valueChanged: () => {
      this.dependenciesChanged = true;
      this.rebuild();
    },
  };

  get mounted(): boolean {
    return this.stage === "mounted";
  }

  protected initState(): void {}
  protected didChangeDependencies(): void {}
  protected didUpdateWidget(_oldProps: Readonly<P>): void {}
  protected abstract build(): ReactNode;
  protected dispose(): void {}
  /** The view has come to the front or left it, as `context.front` says. */
  protected frontChanged(_isFront: boolean): void {}

  /** `thing` ends with the view, and rests while the view is not in front. */
  protected own<T extends Owned>(thing: T): T {
    const owned: Owned = thing;
    // What was awaited may come after the view has gone.
    if (this.stage === "disposed") {
      end(owned);
      return thing;
    }
    for (const each of this.owned) {
      if ("isActive" in each && !each.isActive) this.owned.delete(each);
    }
    this.owned.add(owned);
    if ("rest" in owned) {
      this.followFront();
      if (!this.isFront) owned.rest?.();
    }
    return thing;
  }

  /** Does not build the view again when it changes, as `context.front.value` does. */
  protected get isFront(): boolean {
    return readAs(undefined, () => this.context.front.value);
  }

  /** Runs `change` at once and builds the view again; does nothing after disposal. */
  override setState(change?: () => void): void {
    if (!this.mounted) return;
    change?.();
    this.rebuild();
  }

  private rebuild(): void {
    // The build that follows the preparation shows its changes anyway.
    if (this.mounted && !this.preparing) requestBuild(this);
  }

  /** @internal */
  buildNow(): void {
    if (this.mounted) this.forceUpdate();
  }

  /** @internal */
  finish(): void {
    if (!this.mounted) return;
    guarded(() => this.dispose());
    this.stage = "disposed";
    this.stopFront?.();
    for (const thing of [...this.owned].reverse()) guarded(() => end(thing));
    this.owned.clear();
    this.props.viewKey?.release(this);
    stopFollowing(this.reader);
  }

  private followFront(): void {
    this.stopFront ??= this.context.front.listen((isFront) => {
      for (const thing of [...this.owned]) {
        if ("rest" in thing) guarded(() => (isFront ? thing.goOn?.() : thing.rest?.()));
      }
      this.frontChanged(isFront);
    });
  }

  override render(): ReactNode {
    return whileBuilding(() =>
      readAs(this.reader, () => {
        this.preparing = true;
        this.prepare();
        this.preparing = false;
        return this.build();
      }),
    );
  }

  override componentDidMount(): void {
    waitingForMount.delete(this);
  }

  override componentWillUnmount(): void {
    requestDisposal(this);
  }

  private prepare(): void {
    const { props, context, builtProps } = this;
    const dependenciesChanged = this.dependenciesChanged || context !== this.builtContext;
    this.builtProps = props;
    this.builtContext = context;
    this.dependenciesChanged = false;

    if (this.stage === "created") {
      this.stage = "mounted";
      if (waitingForMount.size === 0) queueMicrotask(dropUnmounted);
      waitingForMount.add(this);
      props.viewKey?.bind(this);
      if (this.frontChanged !== State.prototype.frontChanged) this.followFront();
      this.initState();
    } else if (builtProps && builtProps !== props) {
      if (builtProps.viewKey !== props.viewKey) {
        builtProps.viewKey?.release(this);
        props.viewKey?.bind(this);
      }
      this.didUpdateWidget(builtProps);
    }
    if (dependenciesChanged) this.didChangeDependencies();
  }
}
