import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { currentPageRoutes, openPage, tryLogin } from "@/common/util/push_page_route";
import { openLoginPage } from "@/common/util/upper_services";
import { showHome } from "@/main/testing_home";
import type { TestApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

let app: TestApp;
let ahead = 0;
const realNow = performance.now.bind(performance);

beforeEach(async () => {
  await startPhone({ frame: false });
  app = await showHome();
  vi.spyOn(performance, "now").mockImplementation(() => realNow() + ahead);
  pass(10_000);
});

afterEach(async () => {
  while (app.navigator.pop()) await wait(0);
  vi.restoreAllMocks();
});

const pass = (milliseconds: number) => void (ahead += milliseconds);

const page = (name: string) => ({ name, markers: [], view: name });

/** The routes over the main page: the names of pages, and "dialog". */
const routes = () =>
  app.navigator.routes
    .slice(1)
    .map((route) => currentPageRoutes.find((each) => each === route)?.scene.name ?? route.kind);

function ask(options: { mustBeAnswered?: boolean } = {}): Promise<unknown> {
  return showCommonDialog({ context: homeKey.context, child: "?", ...options });
}

test("a page opens at once, but not twice by a double tap", async () => {
  const first = openPage(page("A"));
  expect(routes()).toEqual(["A"]);
  pass(400);
  expect(await openPage(page("A"))).toBeUndefined();
  void openPage(page("B"));
  void openPage(page("A"));
  expect(routes()).toEqual(["A", "B", "A"]);
  pass(600);
  void openPage(page("A"), { replace: true });
  expect(routes()).toEqual(["A", "B", "A"]);

  app.navigator.popUntil((route) => route === currentPageRoutes[0]);
  app.navigator.pop("value");
  expect(await first).toBe("value");
  await wait(0);
  expect(currentPageRoutes).toEqual([]);
});

test("a page closes the dialog that is up, and the next one comes over the page", async () => {
  const first = ask();
  void ask();
  await expect.poll(routes).toEqual(["dialog"]);
  void openPage(page("A"));
  expect(routes()).toEqual(["dialog"]);
  await expect.poll(routes).toEqual(["A", "dialog"]);
  expect(await first).toBeNull();
});

test("a dialog that goes by itself leaves the one below it alone", async () => {
  const closed = ask();
  await expect.poll(routes).toEqual(["dialog"]);
  app.navigator.pop();
  void openPage(page("A"));
  await closed;
  await expect.poll(routes).toEqual(["A"]);
});

test("a page that opens over a dialog can still ask something", async () => {
  void ask();
  void ask();
  await expect.poll(routes).toEqual(["dialog"]);
  app.navigator.pop();
  void openPage(page("A"));
  await expect.poll(routes).toEqual(["dialog", "A"]);
  const answer = ask();
  await expect.poll(routes).toEqual(["dialog", "A", "dialog"]);
  app.navigator.pop("yes");
  expect(await answer).toBe("yes");

  app.navigator.popUntil((route) => route.isFirst);
  void ask();
  void ask();
  await wait(20);
  expect(routes()).toEqual(["dialog"]);
});

test.each([
  ["that is up", [true]],
  ["that comes after another", [false, true]],
  ["that comes after another such", [true, true]],
])("a page waits for the answer to a dialog %s", async (_, dialogs) => {
  const answers = dialogs.map((mustBeAnswered) => ask({ mustBeAnswered }));
  await wait(20);
  void openPage(page("A"));
  await wait(150);
  for (const mustBeAnswered of dialogs) {
    if (!mustBeAnswered) continue;
    await expect.poll(routes).toEqual(["dialog"]);
    app.navigator.pop("yes");
  }
  await expect.poll(routes).toEqual(["A"]);
  const expected = dialogs.map((mustBeAnswered) => (mustBeAnswered ? "yes" : null));
  expect(await Promise.all(answers)).toEqual(expected);
});

test("a page also waits when such a dialog came up after its turn in the queue", async () => {
  void ask();
  void ask({ mustBeAnswered: true });
  await wait(20);
  app.navigator.pop();
  await wait(20);
  void openPage(page("A"));
  await wait(150);
  expect(routes()).toEqual(["dialog"]);
  app.navigator.pop();
  await expect.poll(routes).toEqual(["A"]);
});

test("whoever closes the sign-in page is not signed in", async () => {
  const outcomes = [true, false, null];
  for (const outcome of outcomes) {
    openLoginPage.fill(async () => outcome);
    expect(await tryLogin("test")).toBe(outcome === true);
  }
});
