/*
 * Checks what a page is told when another route covers it, when a dialog opens and when the app
 * goes to the background and returns. The watched views write each call into a shared log, which
 * `told` reads and empties, so every expectation covers just the time since the last reading. A
 * bare `told()` throws away entries that a test does not care about. Routes and lifecycle are
 * driven by hand, through the navigator and the simulated phone.
 */
import { beforeEach, expect, test } from "vitest";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { AllRouteAware, PageRouteAware } from "@/common/component/route_aware";
import { pageRouteObserver, routeObserver } from "@/common/util/global_route_aware";
import { platform } from "@/toolkit/platform";
import type { LifecycleState } from "@/toolkit/platform_channel";
import { DialogRoute, PageRoute } from "@/toolkit/route";
import { State } from "@/toolkit/state";
import { nextFrame, showApp, type TestApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const observers = [pageRouteObserver, routeObserver];
let phone: Phone;
let log: string[] = [];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await platform.start(async () => false);
  // The log outlives a test, so what an earlier one left behind has to go first.
  log = [];
});

/** The phone tells it a little later. */
async function lifecycle(...states: LifecycleState[]): Promise<void> {
  for (const state of states) phone.lifecycle(state);
  await wait(10);
}

/** What was told since the last call. */
function told(): string[] {
  // A new array takes the place of the old one instead of being cleared, so the returned entries
  // stay as they are.
  const entries = log;
  log = [];
  return entries;
}

/**
 * Tells the two hooks apart in the log: `seen` also changes with dialogs, `page` with pages and
 * the background.
 */
class Watched extends ObserveVisibilityState {
  protected override onVisibilityChange(visible: boolean): void {
    log.push(`seen ${visible}`);
  }

  protected override onVisibilityChangeOnlyObservePage(visible: boolean): void {
    log.push(`page ${visible}`);
  }

  protected build() {
    return "watched";
  }
}

/**
 * Logs through the same hooks as `Watched`, so the two can share one table of cases.
 */
class OnlyPages extends Watched {
  protected override get onlyObservePage(): boolean {
    return true;
  }
}

/**
 * Both kinds of route get the same content, so a difference in the log comes from the kind alone.
 */
const push = (app: TestApp, Route: typeof PageRoute | typeof DialogRoute) =>
  void app.navigator.push(new Route({ builder: () => "above" }));

test("a page learns when others cover it, and of dialogs apart", async () => {
  const app = await showApp(<Watched />, observers);
  expect(told()).toEqual(["seen true", "page true"]);
  push(app, PageRoute);
  expect(told()).toEqual(["seen false", "page false"]);
  push(app, PageRoute);
  app.navigator.pop();
  // The second page went over one that was covered already and has gone again, with the first
  // still on top. Nothing changed for the watched page, so it hears nothing.
  expect(told()).toEqual([]);
  app.navigator.pop();
  expect(told()).toEqual(["seen true", "page true"]);
  push(app, DialogRoute);
  // A dialog leaves the page behind it in place, hence no `page false`.
  expect(told()).toEqual(["seen false"]);
  app.navigator.pop();
  expect(told()).toEqual(["seen true"]);
});

test("in the background nothing is seen, and on return only what is on top", async () => {
  const app = await showApp(<Watched />, observers);
  told();
  await lifecycle("inactive", "paused");
  // Two lifecycle states, but one report of each kind: going from inactive to paused does not
  // repeat it.
  expect(told()).toEqual(["seen false", "page false"]);
  await lifecycle("resumed");
  expect(told()).toEqual(["seen true", "page true"]);
  push(app, PageRoute);
  told();
  await lifecycle("paused", "resumed");
  // The page above still covers it, so the return to the foreground must not be announced as being
  // seen.
  expect(told()).toEqual([]);
});

// The last column holds what the closing of the dialog alone brings.
test.each([
  ["a page", Watched, ["seen true", "page true"]],
  ["one that only heeds pages", OnlyPages, []],
])("%s is in front again after a dialog that outlived the background", async (_, View, back) => {
  const app = await showApp(<View />, observers);
  push(app, DialogRoute);
  await lifecycle("paused", "resumed");
  // Drops what the dialog and the trip to the background have logged, so that the pop stands by
  // itself.
  told();
  app.navigator.pop();
  expect(told()).toEqual(back);
});

test("a page that has gone is told nothing more", async () => {
  const app = await showApp("home", observers);
  void app.navigator.push(new PageRoute({ builder: () => <Watched /> }));
  await nextFrame();
  told();
  app.navigator.pop();
  // Waits until the popped page has left the screen. Entries from its closing are then thrown
  // away, and what follows could come only from a listener left behind.
  await expect.poll(() => app.screen.textContent).toBe("home");
  told();
  await lifecycle("paused", "resumed");
  expect(told()).toEqual([]);
});

test("of dialogs only those hear who asked for all routes", async () => {
  // Makes the same logging view on either base, so the two differ in nothing but the routes they
  // hear of.
  const aware = (name: string, Base: ReturnType<typeof PageRouteAware<typeof State>>) =>
    class extends Base {
      override didPushNext = () => void log.push(`${name} covered`);
      override didPopNext = () => void log.push(`${name} back`);
      protected build = () => name;
    };
  const Pages = aware("pages", PageRouteAware(State));
  const All = aware("all", AllRouteAware(State));
  const both = (
    <>
      <Pages />
      <All />
    </>
  );
  const app = await showApp(both, observers);
  push(app, DialogRoute);
  app.navigator.pop();
  // The view on `PageRouteAware` sits out the dialog, in opening as in closing.
  expect(told()).toEqual(["all covered", "all back"]);
  push(app, PageRoute);
  app.navigator.pop();
  // A page reaches both views, which shows that the silence before was due to the dialog and not
  // to a view that hears nothing at all.
  expect(told()).toEqual(["pages covered", "all covered", "pages back", "all back"]);
});
