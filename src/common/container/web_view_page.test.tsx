import { beforeEach, expect, test } from "vitest";
import { urlLauncherChannel } from "@/channels/url_launcher";
import { webPageChannel } from "@/channels/web_page";
import { hosts } from "@/common/constant/hosts";
import { WebViewPage } from "@/common/container/web_view_page";
import { openPage } from "@/common/util/push_page_route";
import { buttonOf, showHome } from "@/main/testing_home";
import { pages } from "@/pages";
import { platform } from "@/toolkit/platform";
import { showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";
import { service } from "../../../demo/service/service";

const first = `${hosts.web}/test/first`;
const second = `${hosts.web}/test/second`;
const followLink = `<script>onmessage = () => document.querySelector("a").click()</script>`;
service.get("/test/:name", (context) => context.html(`<a href="second">Next</a>${followLink}`));

let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  return () => (phone.platform = "android");
});

test("the title bar goes back through the links that were followed, and then closes the page", async () => {
  const { screen } = await showHome();
  const loaded: string[] = [];
  const finishedCallback = (url: string) => void loaded.push(url);
  void openPage(pages.WebViewPage({ url: first, title: "活动", finishedCallback }));
  await expect.poll(() => loaded).toEqual([first]);
  const frame = screen.querySelector("iframe");
  frame?.contentWindow?.postMessage("follow", "*");
  await expect.poll(() => loaded).toEqual([first, second]);

  buttonOf(screen, "返回").click();
  await expect.poll(() => loaded).toEqual([first, second, first]);
  expect(frame?.isConnected).toBe(true);
  buttonOf(screen, "返回").click();
  await expect.poll(() => frame?.isConnected).toBe(false);
});

test("on iOS the store's pages open in the store, and all others in the page", async () => {
  phone.platform = "ios";
  await platform.start(async () => false);
  phone.answer(urlLauncherChannel.name, "canOpenURL", true);
  phone.answer(urlLauncherChannel.name, "openURL", true);
  await showApp(<WebViewPage url={first} />);
  const mayLoad = (url: string) => phone.call(webPageChannel.name, "mayLoad", { id: 0, url });
  const store = "https://apps.apple.com/app/id1";
  expect([await mayLoad(second), await mayLoad(store)]).toEqual([true, false]);
  const opened = phone.calls.filter(({ method }) => method === "openURL");
  expect(opened.map(({ args }) => args)).toEqual([{ url: store }]);
});
