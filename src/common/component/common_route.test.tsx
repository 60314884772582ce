import { beforeAll, beforeEach, expect, test, vi } from "vitest";
import { alogChannel } from "@/channels/alog";
import { type BasePageRoute, SlideBottomRoute } from "@/common/component/base_page_route";
import { CommonPageRoute } from "@/common/component/common_route";
import { CommonPageObserver } from "@/common/util/common_page_observer";
import { DialogRoute, PageRoute } from "@/toolkit/route";
import { holdFrames, showApp, type TestApp } from "@/toolkit/testing";
import { drag, lift } from "@/toolkit/testing_touch";
import { TextField } from "@/toolkit/text_field";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let app: TestApp;

// The first touch of a page takes its time.
beforeAll(() => drag([100, 100], [100, 200]));

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  app = await showApp("home", [new CommonPageObserver()]);
});

const page = (name: string) => ({ name, markers: [], view: <div className="fill">{name}</div> });
const settled = (route: BasePageRoute) =>
  expect.poll(() => route.animation.status).toBe("completed");

async function open<R extends BasePageRoute>(route: R): Promise<R> {
  void app.navigator.push(route);
  await settled(route);
  return route;
}

const slowly = { duration: 300, rest: 150 };

test.each([
  ["most of the way closes the page", 300, false],
  ["less than half of the way leaves it open", 120, true],
])("a slow swipe over %s", async (_, end, stays) => {
  const route = await open(new CommonPageRoute({ page: page("A") }));
  await drag([5, 400], [end, 400], slowly);
  await expect.poll(() => route.animation.status).toBe(stays ? "completed" : "dismissed");
  await expect.poll(() => app.navigator.top === route).toBe(stays);
});

test("a page under the finger goes back into place when another one opens over it", async () => {
  const route = await open(new CommonPageRoute({ page: page("A") }));
  await drag([5, 400], [300, 400], { ...slowly, hold: true });
  const above = await open(new CommonPageRoute({ page: page("B") }));
  await lift();
  await settled(route);
  expect(app.navigator.top).toBe(above);
  expect([route.isSwiped, route.animation.value]).toEqual([false, 1]);
});

test("a page that rose from the bottom cannot be swiped to the side", async () => {
  const route = await open(new SlideBottomRoute({ page: page("A") }));
  await drag([5, 400], [300, 400], slowly);
  expect([app.navigator.top, route.animation.value]).toEqual([route, 1]);
});

test("each page is measured by itself and once, whatever stands over it", async () => {
  const lines = () =>
    phone.calls
      .filter(({ channel }) => channel === alogChannel.name)
      .map(({ args }) => args as { tag: string; message: string })
      .filter(({ tag }) => tag === "fps_monitor")
      .map(({ message }) => message);
  phone.calls.length = 0;
  await open(new CommonPageRoute({ page: page("A") }));
  void app.navigator.push(new DialogRoute({ builder: () => "dialog" }));
  app.navigator.pop();
  phone.textScale = 1.3;
  await wait(50);
  phone.textScale = 1;
  const second = new CommonPageRoute({ page: page("B") });
  void app.navigator.replace(second);
  await settled(second);
  app.navigator.pop();
  await expect
    .poll(lines)
    .toEqual(["退出 MainPage", "进入 A", "退出 A", "进入 B", "退出 B", "进入 MainPage"]);
});

const high = 844 * 0.6;

test.each([
  ["of one line", undefined, 20],
  ["that fills its place", "100%", high],
  ["that is too high", 2000, high],
])("a partial page %s lies at the bottom, and a tap above it asks to close it", async (...args) => {
  const [, height, shown] = args;
  const view = (
    <div id="partial" style={{ height }}>
      A
    </div>
  );
  const onClose = vi.fn<() => void>();
  const partial = { page: { ...page("A"), view }, pageHeightRatio: 0.6, onClose };
  const route = await open(new CommonPageRoute(partial));
  expect(route.opaque).toBe(false);
  const edge = app.screen.getBoundingClientRect().bottom - shown;
  expect(document.elementFromPoint(100, edge + 5)?.id).toBe("partial");
  const above = document.elementFromPoint(100, edge - 5) as HTMLElement;
  above.click();
  expect(onClose).toHaveBeenCalledTimes(1);
});

test("a tap into a text field leaves a partial page open", async () => {
  const onClose = vi.fn<() => void>();
  const view = <TextField label="name" />;
  const partial = { page: { ...page("A"), view }, pageHeightRatio: 0.6, onClose };
  await open(new CommonPageRoute(partial));
  app.screen.querySelector("input")?.click();
  expect(onClose).not.toHaveBeenCalled();
});

test.each([undefined, { begin: [0, 1], end: [0, 0] } as const])(
  "a page that is closed while it opens turns round where it is (%j)",
  async (enterAnim) => {
    const pass = holdFrames();
    const view = <div className="fill" id="moving" />;
    void app.navigator.push(new CommonPageRoute({ page: { ...page("A"), view }, enterAnim }));
    await pass(100);
    const place = () => {
      const { left, top } = document.getElementById("moving")!.getBoundingClientRect();
      return left + top;
    };
    const before = place();
    app.navigator.pop();
    await pass(16);
    expect(Math.abs(place() - before)).toBeLessThan(60);
    await pass(400);
  },
);

test("a page that is to leave at once does not slide out", async () => {
  const route = await open(new CommonPageRoute({ page: page("A") }));
  route.disableDismissAnimation = true;
  app.navigator.pop();
  await wait(50);
  expect(document.elementFromPoint(200, 400)?.textContent).not.toBe("A");
  expect(app.navigator.top).toBeInstanceOf(PageRoute);
});
