/*
 * Runs the navigator inside a rendered app and checks two things apart: the stack, which changes
 * within the call, and the routes on the screen, which follow as their animations end. Tests that
 * depend on the screen therefore wait with `settled` or a poll before they look or go on. The
 * later tests send clicks by a clock of their own, to check which taps are dropped after a tap has
 * changed what lies under the finger.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { DialogRoute, PageRoute, type Route } from "@/toolkit/route";
import { RouteObserver } from "@/toolkit/route_observer";
import { PopScope } from "@/toolkit/route_view";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { nextFrame, showApp, type TestApp } from "@/toolkit/testing";
import { tapAt } from "@/toolkit/testing_touch";
import { Text } from "@/toolkit/text";
import { TextField } from "@/toolkit/text_field";

const page = (name: string) => new PageRoute<string>({ name, builder: () => name });
const dialog = (name: string) => new DialogRoute<string>({ name, builder: () => name });
/**
 * The navigator covers lower routes and drops replaced ones when an animation is `completed`, so a
 * test that needs either waits here first.
 */
const settled = (route: Route) => expect.poll(() => route.animation.status).toBe("completed");
const names = (app: TestApp) => app.navigator.routes.map((route) => route.name);

test("the stack changes at once and a route answers the value that it is closed with", async () => {
  const app = await showApp("home");
  const answer = app.navigator.push(page("a"));
  // Nothing is awaited before this: the promise from `push` is for the closing value, not for the
  // change of the stack.
  expect(names(app)).toEqual(["/", "a"]);
  app.navigator.pop("done");
  expect(names(app)).toEqual(["/"]);
  expect(await answer).toBe("done");
  // Only the first route is left, and that one cannot be popped.
  expect(app.navigator.pop()).toBe(false);
});

test("a page hides what is below it once it is in place, a dialog does not", async () => {
  const app = await showApp("home");
  // The entry object stays the same while the stack changes, so `home` can be watched through the
  // whole test.
  const [home] = app.navigator.shownRoutes;
  const a = page("a");
  void app.navigator.push(a);
  // `a` is still on its way in, and until it is in place home has to be seen beside it.
  expect(home?.covered.value).toBe(false);
  await settled(a);
  expect(home?.covered.value).toBe(true);

  const b = dialog("b");
  void app.navigator.push(b);
  await settled(b);
  // Index 1 is `a`: the dialog above it has settled but is not opaque.
  expect(app.navigator.shownRoutes[1]?.covered.value).toBe(false);

  a.close();
  expect(names(app)).toEqual(["/", "b"]);
  // With `a` gone only the dialog stands above home, so home is seen again although it is not on
  // top.
  expect(home?.covered.value).toBe(false);
});

test("a dialog has a name and the focus, which goes back with it", async () => {
  const tap = () => void app.navigator.push(new DialogRoute({ builder: () => <Text>Sure?</Text> }));
  const app = await showApp(<Tap onTap={tap}>open</Tap>);
  const button = app.screen.querySelector<HTMLElement>("[role=button]")!;
  button.focus();
  button.click();
  await nextFrame();
  // The route was given no name, so the label expected here is the dialog's own text.
  expect([document.activeElement?.role, document.activeElement?.ariaLabel]).toEqual([
    "dialog",
    "Sure?",
  ]);
  app.navigator.pop();
  await expect.poll(() => document.activeElement).toBe(button);
});

test("after typing the focus goes back without a ring", async () => {
  const field = new PageRoute({ builder: () => <TextField autofocus /> });
  const app = await showApp(<Tap onTap={() => void app.navigator.push(field)}>open</Tap>);
  const button = app.screen.querySelector<HTMLElement>("[role=button]")!;
  await tapAt([20, 10]);
  await settled(field);
  // The page was opened by a tap, but after a key press browsers tend to show a ring on whatever
  // code focuses next. That is the case to be kept from the button.
  await userEvent.keyboard("1");
  app.navigator.pop();
  await expect.poll(() => document.activeElement).toBe(button);
  expect(getComputedStyle(button).outlineStyle).toBe("none");
  button.blur();
  // An ordinary focus shows the ring again, so its absence must not outlast the return.
  button.focus();
  expect(getComputedStyle(button).outlineStyle).toBe("solid");
});

test("a closed page leaves nothing behind where nothing had the focus", async () => {
  const app = await showApp("home");
  // Set only after `showApp`, so that it counts just the listeners added to the body while the
  // page comes and goes.
  const listen = vi.spyOn(document.body, "addEventListener");
  onTestFinished(() => listen.mockRestore());
  const a = page("a");
  void app.navigator.push(a);
  await settled(a);
  app.navigator.pop();
  await expect.poll(() => app.navigator.shownRoutes.length).toBe(1);
  expect(listen).not.toHaveBeenCalled();
});

test("what gets the focus while its page comes in does not move the page", async () => {
  const app = await showApp("home");
  void app.navigator.push(new PageRoute({ builder: () => <button>far right</button> }));
  await nextFrame();
  const button = app.screen.querySelector("button");
  // Focus makes the browser scroll an element into view. While the page is still coming in, that
  // could shift `.route` sideways.
  button?.focus();
  expect(button?.closest(".route")?.scrollLeft).toBe(0);
});

test("a double tap closes one route only", async () => {
  const app = await showApp("home");
  const close = () => void app.navigator.pop();
  const first = new PageRoute({ builder: () => <button onClick={close}>first</button> });
  const second = new PageRoute({ builder: () => <button onClick={close}>second</button> });
  void app.navigator.push(first);
  await settled(first);
  void app.navigator.push(second);
  await settled(second);

  const tap = () => (document.elementFromPoint(10, 10) as HTMLElement).click();
  tap();
  // Sent in the same turn, while `second` is on its way out. If it were heard, `first` would close
  // too and one route would be left instead of two.
  tap();
  await expect.poll(() => app.navigator.shownRoutes.length).toBe(2);
  tap();
  await expect.poll(() => app.navigator.shownRoutes.length).toBe(1);
});

test("the learner closes a route only when its guards allow it", async () => {
  const app = await showApp("home");
  let allowed = false;
  const guarded = <PopScope onPop={() => allowed}>guarded</PopScope>;
  void app.navigator.push(new PageRoute({ name: "a", builder: () => guarded }));
  // `PopScope` is a view, so its guard is not there before the page has been built.
  await nextFrame();
  // True although nothing has closed: the guard kept the route, and the request counts as dealt
  // with. False comes only at the end, when the first route alone is left.
  expect(await app.navigator.maybePop()).toBe(true);
  expect(names(app)).toEqual(["/", "a"]);
  allowed = true;
  expect(await app.navigator.maybePop()).toBe(true);
  expect(names(app)).toEqual(["/"]);
  expect(await app.navigator.maybePop()).toBe(false);
});

test("a replaced route goes when the new one is in place", async () => {
  const app = await showApp("home");
  const a = page("a");
  const answer = app.navigator.push(a);
  await settled(a);
  const b = page("b");
  void app.navigator.replace(b);
  expect(names(app)).toEqual(["/", "b"]);
  // The replaced route is answered at once, without waiting for `b` to be in place.
  expect(await answer).toBeUndefined();
  await settled(b);
  // Until `b` had settled, `a` was still shown below it, outside the stack.
  expect(app.navigator.shownRoutes.map((shown) => shown.route.name)).toEqual(["/", "b"]);
});

test("what would take the place of a page that has just been left leads back to the first one", async () => {
  const app = await showApp("home");
  void app.navigator.push(page("a"));
  app.navigator.pop();
  // The pop has left only home in the stack, so this replace acts as a push. Otherwise home would
  // be lost and the pop below would have nowhere to lead.
  void app.navigator.replace(page("b"));
  expect(names(app)).toEqual(["/", "b"]);
  expect(app.navigator.pop()).toBe(true);
  expect(names(app)).toEqual(["/"]);
});

test("observers tell a route when it is covered, page observers only of pages", async () => {
  const all = new RouteObserver();
  const pages = new RouteObserver((route) => route.kind === "page");
  // Observers are told in this order, which is why `pages` comes before `all` in the log whenever
  // both hear of a change.
  const app = await showApp("home", [pages, all]);
  const log: string[] = [];
  const aware = (name: string) => ({
    didPush: () => log.push(`${name} push`),
    didPushNext: () => log.push(`${name} covered`),
    didPopNext: () => log.push(`${name} back`),
  });
  const home = app.navigator.top!;
  // Subscribing reports a push by itself, so the first two entries follow the order of these two
  // calls.
  all.subscribe(aware("all"), home);
  pages.subscribe(aware("pages"), home);
  void app.navigator.push(dialog("d"));
  app.navigator.pop();
  void app.navigator.push(page("p"));
  app.navigator.pop();
  expect(log).toEqual([
    ...["all push", "pages push", "all covered", "all back"],
    ...["pages covered", "all covered", "pages back", "all back"],
  ]);
});

test("a route that replaced another may leave or be replaced before it is in place", async () => {
  const app = await showApp("home");
  const a = page("a");
  void app.navigator.push(a);
  await settled(a);
  void app.navigator.replace(page("b"));
  // `a` still waits below for `b`. This second replace makes `c` the successor of both, so that
  // neither is left waiting for a route that has gone.
  void app.navigator.replace(page("c"));
  await nextFrame();
  // `c` leaves before it is in place, and `a` and `b` have to go with it, or the count would never
  // come down to 1.
  app.navigator.pop();
  await expect.poll(() => app.navigator.shownRoutes.length).toBe(1);
});

test("a view that throws, on a route or above all, leaves the rest of the app alone", async () => {
  const app = await showApp("home");
  const broken = () => {
    throw new Error("broken");
  };
  void app.navigator.push(new PageRoute({ builder: broken }));
  const Broken = broken as () => null;
  app.overlay.insert(<Broken />);
  await nextFrame();
  expect(app.screen.textContent).toContain("failed");
  app.navigator.pop();
  // The overlay's view is still inserted, but its fallback draws nothing, so home's text is all
  // that remains.
  await expect.poll(() => app.screen.textContent).toBe("home");
});

/** Taps so many milliseconds after the last tap. */
function startTapping() {
  let time = 1000;
  // Events read their time from this clock, so the pauses are exact however long the test really
  // takes.
  vi.spyOn(Event.prototype, "timeStamp", "get").mockImplementation(() => time);
  onTestFinished(() => void vi.restoreAllMocks());
  return (pause: number, clientY = 100) => {
    time += pause;
    // A pointer's click has a `detail` of 1, one from the keyboard 0. It must bubble to reach
    // handlers further up.
    const place = { clientX: 100, clientY, detail: 1, bubbles: true };
    // Looked up at each tap, so the click goes to whatever has just been opened or bared at that
    // point.
    document.elementFromPoint(100, clientY)?.dispatchEvent(new MouseEvent("click", place));
  };
}

test("quick taps after the first reach neither what the first has opened nor what it has bared", async () => {
  const tapAfter = startTapping();
  const taps: string[] = [];
  const button = (name: string, act: () => void) => {
    const tap = () => {
      taps.push(name);
      act();
    };
    return (
      <Tap height="100%" onTap={tap}>
        {name}
      </Tap>
    );
  };
  // Set anew by each tap on home, so the second wait for `opened` is for the second page.
  let opened!: Route;
  const open = () => {
    opened = new PageRoute({ builder: () => button("opened", () => app.navigator.pop()) });
    void app.navigator.push(opened);
  };
  const app = await showApp(button("home", open));
  tapAfter(1000);
  await settled(opened);
  // The first tap came at 2000. These come at 2200 and 2400 and are dropped, the one at 2900 is
  // heard.
  tapAfter(200);
  tapAfter(200);
  expect(taps).toEqual(["home"]);
  tapAfter(500);
  await expect.poll(() => app.navigator.shownRoutes.length).toBe(1);
  // Home is bared again under the finger, 200 ms after the tap that closed the page.
  tapAfter(200);
  expect(taps).toEqual(["home", "opened"]);
  // A tap elsewhere is one of its own.
  tapAfter(100, 300);
  expect(taps).toEqual(["home", "opened", "home"]);

  // Whoever taps on and on is heard in the end.
  await settled(opened);
  // The last heard tap was at 3200, these are at 3550, 3900 and 4250. Exactly one of them gets
  // through.
  for (let count = 0; count < 3; count++) tapAfter(350, 300);
  expect(taps).toEqual(["home", "opened", "home", "opened"]);
});

test("a double tap does not reach what lies under a button that has gone with the first tap", async () => {
  const tapAfter = startTapping();
  const taps: string[] = [];
  let isAdded = false;
  const add = () => {
    taps.push("add");
    isAdded = true;
    key.state?.setState();
  };
  class Row extends State {
    protected build() {
      // The inner tap fills the outer one, so once `add` is gone the same point belongs to the
      // row.
      return (
        <Tap height="100%" onTap={() => taps.push("open")}>
          {!isAdded && (
            <Tap height="100%" onTap={add}>
              add
            </Tap>
          )}
        </Tap>
      );
    }
  }
  const key = new ViewKey<Row>();
  await showApp(<Row viewKey={key} />);
  tapAfter(1000);
  // The rebuild has to be through, or the second tap would still hit `add`.
  await nextFrame();
  tapAfter(200);
  // This also shows that the first tap did not go on to the row around the button.
  expect(taps).toEqual(["add"]);
  tapAfter(500);
  expect(taps).toEqual(["add", "open"]);
});

test("who taps one button after the other is heard, also when the first has gone", async () => {
  const tapAfter = startTapping();
  const taps: string[] = [];
  const key = new ViewKey<Buttons>();
  class Buttons extends State {
    protected build() {
      const add = () => {
        taps.push("add");
        key.state?.setState();
      };
      return (
        <>
          <Tap height={120} onTap={taps.length > 0 ? undefined : add} />
          <Tap height={120} onTap={() => taps.push("next")} />
        </>
      );
    }
  }
  await showApp(<Buttons viewKey={key} />);
  tapAfter(1000);
  await nextFrame();
  // The buttons are 120 high, one below the other: 100 hits the first and 130 the second, so
  // neither the short pause nor the 30 pixels between them may swallow this tap.
  tapAfter(200, 130);
  expect(taps).toEqual(["add", "next"]);
});
