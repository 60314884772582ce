/*
 * Opens web pages inside the app on the demo phone, with small pages from the demo service in the
 * frame. Each of these holds one link and a script that clicks it when a message arrives, so that
 * a test can follow links from outside the frame. The tests cover going back, the closing swipe
 * and the hand-over of store addresses. They mostly poll, since loads and animations end in their
 * own time.
 */
import { beforeEach, expect, test } from "vitest";
import { urlLauncherChannel } from "@/channels/url_launcher";
import { hosts } from "@/common/constant/hosts";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { platform } from "@/toolkit/platform";
import { drag } from "@/toolkit/testing_touch";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";
import { service } from "../../../demo/service/service";

const first = `${hosts.web}/test/first`;
const second = `${hosts.web}/test/second`;
const toStore = `${hosts.web}/test/store`;
const store = "https://apps.apple.com/app/id1";
const followLink = `<script>onmessage = () => document.querySelector("a").click()</script>`;
// Only the name `store` links to the store; from `/test/first` the relative `second` leads to
// `/test/second`.
service.get("/test/:name", (context) => {
  const href = context.req.param("name") === "store" ? store : "second";
  return context.html(`<a href="${href}">Next</a>${followLink}`);
});

let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  // Vitest runs the returned function after each test; the store test leaves the platform on iOS.
  return () => (phone.platform = "android");
});

test("the title bar goes back through the links that were followed, and then closes the page", async () => {
  const { screen } = await showHome();
  const loaded: string[] = [];
  const finishedCallback = (url: string) => void loaded.push(url);
  void openPage(pages.WebViewPage({ url: first, title: "活动", finishedCallback }));
  // Before the page has loaded, its script would not be there to hear the message.
  await expect.poll(() => loaded).toEqual([first]);
  const frame = screen.querySelector("iframe");
  frame?.contentWindow?.postMessage("follow", "*");
  await expect.poll(() => loaded).toEqual([first, second]);

  buttonOf(screen, "返回").click();
  // Going back loads the first page again in the same frame, so its address is reported twice.
  await expect.poll(() => loaded).toEqual([first, second, first]);
  expect(frame?.isConnected).toBe(true);
  buttonOf(screen, "返回").click();
  await expect.poll(() => frame?.isConnected).toBe(false);
});

test("a swipe from the left edge closes a web page, as any other", async () => {
  const { screen, navigator } = await showHome();
  void openPage(pages.WebViewPage({ url: first }), { mayRepeat: true });
  // The two routes are the home page and the web page.
  await expect.poll(() => navigator.routes.length).toBe(2);
  await expect.poll(() => navigator.top?.animation.status).toBe("completed");
  // What a finger does on the frame itself, the app never hears of.
  expect(document.elementFromPoint(5, 400)).not.toBe(screen.querySelector("iframe"));
  await drag([5, 400], [300, 400]);
  await expect.poll(() => screen.querySelector("iframe")).toBeNull();
});

test("on iOS the store's pages open in the store, and leave no empty page behind", async () => {
  phone.platform = "ios";
  await platform.start(async () => false);
  // The page opens an address only after `canOpenURL` has answered true, so both calls need an
  // answer.
  phone.answer(urlLauncherChannel.name, "canOpenURL", true);
  phone.answer(urlLauncherChannel.name, "openURL", true);
  const opened = () => phone.calls.filter(({ method }) => method === "openURL");
  const { screen } = await showHome();
  const frame = () => screen.querySelector("iframe");

  void openPage(pages.WebViewPage({ url: store }));
  await expect.poll(opened).toMatchObject([{ args: { url: store } }]);
  // No other address was let through before the store's, so the page closes itself.
  await expect.poll(frame).toBeNull();

  const loaded: string[] = [];
  const finishedCallback = (url: string) => void loaded.push(url);
  void openPage(pages.WebViewPage({ url: toStore, finishedCallback }), { mayRepeat: true });
  await expect.poll(() => loaded).toEqual([toStore]);
  frame()?.contentWindow?.postMessage("follow", "*");
  await expect.poll(opened).toHaveLength(2);
  // Polling shows that something happens, not that nothing does; hence a fixed wait before
  // checking that the page has stayed.
  await wait(400);
  expect(frame()).not.toBeNull();
  expect(loaded).toEqual([toStore]);
});
