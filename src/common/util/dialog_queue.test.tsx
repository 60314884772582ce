import { afterEach, beforeEach, expect, test } from "vitest";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { dialogCompleter, showCommonDialog, showPopup } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { setLearner } from "@/common/util/learner";
import { ShowOwner } from "@/common/util/show_owner";
import { showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import type { TestApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let app: TestApp;
let answers: unknown[];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  app = await showHome();
  answers = [];
});

afterEach(async () => {
  while (app.navigator.pop()) await wait(0);
  phone.platform = "android";
});

type Options = Omit<Parameters<typeof showCommonDialog>[0], "context" | "child">;

function ask(text: string, options: Options = {}): void {
  const dialog = showCommonDialog({ context: homeKey.context, child: text, ...options });
  void dialog.then((answer) => answers.push([text, answer]));
}

function rise(text: string, barrier: boolean): void {
  const popup = showPopup({ context: homeKey.context, barrier, builder: () => text });
  void popup.then((answer) => answers.push([text, answer]));
}

/** What stands over the page once nothing moves any more, from the bottom to the top. */
async function shown(): Promise<(string | null)[]> {
  await wait(300);
  const leaving = () => app.screen.querySelectorAll(".route").length - app.navigator.routes.length;
  await expect.poll(leaving).toBe(0);
  const routes = [...app.screen.querySelectorAll(".route:is(.dialog, .popup)")];
  return routes.map((route) => route.textContent);
}

test("dialogs and popups come one at a time, in the order in which they were asked for", async () => {
  ask("A");
  rise("B", true);
  ask("C");
  expect(await shown()).toEqual(["A"]);
  app.navigator.pop("a");
  expect(await shown()).toEqual(["B"]);
  expect(dialogCompleter).toBeDefined();
  app.navigator.pop();
  expect(await shown()).toEqual(["C"]);
  app.navigator.pop("c");
  expect(await shown()).toEqual([]);
  expect(answers).toEqual([
    ["A", "a"],
    ["B", null],
    ["C", "c"],
  ]);
  expect(dialogCompleter).toBeUndefined();
});

test("the second tap of a double tap does not close the dialog that the first has opened", async () => {
  ask("A");
  const barrier = () => app.screen.querySelector<HTMLElement>("[aria-label=关闭]");
  await expect.poll(barrier).toBeTruthy();
  barrier()?.click();
  expect(await shown()).toEqual(["A"]);
  barrier()?.click();
  expect(await shown()).toEqual([]);
});

test("what does not queue stands over the dialog that is up, and gives no turn away", async () => {
  ask("A");
  ask("B");
  await shown();
  ask("forced", { forceShow: true });
  await shown();
  rise("popup", false);
  expect(await shown()).toEqual(["A", "forced", "popup"]);
  app.navigator.pop();
  app.navigator.pop();
  expect(await shown()).toEqual(["A"]);
  app.navigator.pop();
  expect(await shown()).toEqual(["B"]);
});

test("an owner closes its own dialogs, also one that waits, and the queue goes on", async () => {
  const owner = new ShowOwner();
  ask("A", { owner });
  ask("B", { owner });
  ask("C");
  expect(await shown()).toEqual(["A"]);
  owner.closeAll();
  expect(await shown()).toEqual(["C"]);
  expect(answers).toEqual([
    ["A", null],
    ["B", null],
  ]);
});

test("on an iPhone dialogs wait while the system asks about notifications", async () => {
  phone.platform = "ios";
  await platform.start(async () => false);
  const prompt = new Completer();
  DevicePlugin.instance.pushDialogCompleter = prompt;
  ask("A");
  expect(await shown()).toEqual([]);
  prompt.complete();
  expect(await shown()).toEqual(["A"]);
});

test("what waits for its turn goes with the learner, but for what concerns the phone", async () => {
  setLearner("anna");
  ask("A");
  ask("B");
  rise("C", true);
  ask("notice", { mustBeAnswered: true });
  ask("version", { isOfPhone: true });
  expect(await shown()).toEqual(["A"]);
  setLearner("bella");
  app.navigator.pop();
  expect(await shown()).toEqual(["notice"]);
  app.navigator.pop();
  expect(await shown()).toEqual(["version"]);
  app.navigator.pop();
  expect(await shown()).toEqual([]);
  expect(answers).toHaveLength(5);
});
