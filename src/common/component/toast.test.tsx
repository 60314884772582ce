import { beforeEach, expect, test } from "vitest";
import { QZToast } from "@/common/component/toast";
import { homeKey } from "@/common/util/home_key";
import { buttonOf, showHome } from "@/main/testing_home";
import { PageRoute } from "@/toolkit/route";
import { nextFrame, type TestApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { useViewContext, type ViewContext } from "@/toolkit/view_context";
import { startPhone } from "../../../demo/phone/phone";

let app: TestApp;

beforeEach(async () => {
  await startPhone({ frame: false });
  app = await showHome();
  QZToast.dismissHud();
});

const texts = () => [...app.screen.querySelectorAll(".overlay")].map((view) => view.textContent);

/** Whether a tap beside the message reaches the page. */
async function pageTakesTaps(): Promise<boolean> {
  await nextFrame();
  const hit = document.elementFromPoint(195, 100);
  return hit !== null && !hit.closest(".overlay");
}

test("a toast takes the place of the one before and stays for its own time", async () => {
  QZToast.showToast("A", { duration: 400 });
  QZToast.showToast("B", { duration: 1500 });
  await wait(500);
  expect(texts()).toEqual(["B"]);
  expect(await pageTakesTaps()).toBe(true);
  await expect.poll(texts).toEqual([]);
  expect(QZToast.isVisible).toBe(false);
});

test("a HUD keeps taps from the page until it is dismissed, replaced or its time is up", async () => {
  QZToast.showProgressHud("提交中");
  expect(await pageTakesTaps()).toBe(false);
  QZToast.showToast("完成");
  expect(await pageTakesTaps()).toBe(true);
  expect(texts()).toEqual(["完成"]);

  QZToast.showCenterView("下载中");
  expect(await pageTakesTaps()).toBe(false);
  QZToast.dismissHud();
  expect(await pageTakesTaps()).toBe(true);

  QZToast.showHud("更新成功", { duration: 1000 });
  expect(await pageTakesTaps()).toBe(false);
  await expect.poll(texts).toEqual([]);
});

test("a busy sign goes with its page, and alone", async () => {
  const open = () => {
    const route = new PageRoute({ builder: () => "waiting" });
    void homeKey.context?.navigator.push(route);
    return route;
  };
  const left = open();
  const hideFirst = QZToast.showProgressHud("兑换中");
  left.close();
  await nextFrame();
  expect(texts()).toEqual([]);

  open();
  QZToast.showProgressHud("提交中");
  hideFirst();
  await nextFrame();
  expect(texts()).toEqual(["提交中"]);
});

test("the close button also closes the page that waits, but no other", async () => {
  let context: ViewContext | undefined;
  function Waiting() {
    context = useViewContext();
    return "waiting";
  }
  const route = new PageRoute({ builder: () => <Waiting /> });
  void homeKey.context?.navigator.push(route);
  await wait(400);
  for (const _ of ["page there", "page gone"]) {
    QZToast.showProgressHud("下载中", { closeBtn: true, context });
    await nextFrame();
    buttonOf(app.screen, "关闭").click();
    await nextFrame();
    expect(texts()).toEqual([]);
    expect(app.navigator.routes.length).toBe(1);
  }
});
