import { expect, test } from "vitest";
import { SafeState } from "@/common/component/safe_state";
import { PageRoute } from "@/toolkit/route";
import { ViewKey } from "@/toolkit/state";
import { showApp } from "@/toolkit/testing";
import { sleep } from "@/toolkit/testing_touch";

class Page extends SafeState {
  protected build() {
    return "page";
  }
}

test("no timer of a page runs once the page has gone", async () => {
  const ran: string[] = [];
  const key = new ViewKey<Page>();
  const { navigator, screen } = await showApp("home");
  void navigator.push(new PageRoute({ builder: () => <Page viewKey={key} /> }));
  await expect.poll(() => key.state).toBeDefined();
  const page = key.state;
  page?.createTimerBindingState(0, () => ran.push("while there"));
  await expect.poll(() => ran).toEqual(["while there"]);
  page?.createTimerBindingState(600, () => ran.push("before it went"));
  navigator.pop();
  await expect.poll(() => screen.textContent).not.toContain("page");
  page?.createTimerBindingState(0, () => ran.push("after it went"));
  await sleep(700);
  expect(ran).toEqual(["while there"]);
});
