import { beforeEach, expect, test, vi } from "vitest";
import { webViewChannel } from "@/channels/web_view";
import { hosts } from "@/common/constant/hosts";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { imServices } from "@/im/util/im_services";
import { MainPage } from "@/main/container/main_tab_page";
import { openedPages, showHome } from "@/main/testing_home";
import { openPageByUrl } from "@/main/util/page_links";
import { showApp } from "@/toolkit/testing";
import { wait } from "@/toolkit/timer";
import { WordHeroManager } from "@/word/manager/word_hero_manager";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let webPages: string[];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await showHome();
  UserAccountManager.instance.initUserAccount();
  webPages = [];
  phone.answer(webViewChannel.name, "openWebView", ({ url }: { url: string }) => {
    webPages.push(url);
  });
});

const page = (url: string) => `WebViewPage?title=T&url=${encodeURIComponent(url)}`;

test.each([
  ["CourseDetailPage?courseId= 12 &x", [{ name: "CourseDetailPage", courseId: "12" }]],
  ["DuetChallengePage?lessonId=1201", [{ name: "ClassDetailPage", directly: "challenge" }]],
  [page("javascript:alert(1)"), []],
  [page("intent://x"), []],
  ["WebViewPage?url=%E0%A4%A", []],
  ["coursedetailpage?courseId=12", []],
  ["constructor", []],
  ["WordHeroPage", []],
])("%s", async (link, expected) => {
  await openPageByUrl(`plorbkit1555://${link}`, { enterFrom: "message_system" });
  await expect.poll(openedPages).toMatchObject(expected);
  await wait(10);
  expect(openedPages()).toHaveLength(expected.length);
  expect(webPages).toEqual([]);
});

test("a web page opens in the host's own window", async () => {
  const url = "https://a.example/b?c=1&d=2";
  await openPageByUrl(`plorbkit1555://${page(url)}`, { enterFrom: "message_system" });
  await expect.poll(() => webPages).toEqual([url]);
});

test("a link that another learner sends leads into no call or chat, and to no page of hers", async () => {
  const open = (link: string) =>
    openPageByUrl(`plorbkit1555://${link}`, { enterFrom: "message_system", isFromService: false });
  const accept = vi.spyOn(imServices, "acceptVideoChatInvite").mockResolvedValue();
  await open("VideoChat?inviterId=12:10001&roomId=r");
  await open("VideoChatPage?autoMatch=true");
  await open("IMChatPage?conversationId=0:1:7:10001");
  await open(page(`${hosts.web}.example.com/prize`));
  await open(page(`${hosts.web}/terms`));
  await open("SettingsPage");
  await expect.poll(openedPages).toMatchObject([{ name: "SettingsPage" }]);
  expect(webPages).toEqual([`${hosts.web}/terms`]);
  expect(accept).not.toHaveBeenCalled();
});

test("who comes for the live quiz is told when there is none, but not before a look", async () => {
  const manager = WordHeroManager.instance;
  manager.heroEvents = [];
  const come = () => openPageByUrl("plorbkit1555://WordHeroPage", { enterFrom: "notification" });
  await come();
  await expect.poll(() => manager.hasEvents).toBe(true);
  expect(document.body.textContent).not.toContain("vuva活动已下线");
  const data = { timestamp: 1, events: [] };
  phone.respond("GET /qz_word/v1/event", { body: { code: 0, data } });
  await come();
  await expect.poll(() => document.body.textContent).toContain("vuva活动已下线");
});

test("an invitation and a chat report where the link came from", async () => {
  const accept = vi.spyOn(imServices, "acceptVideoChatInvite").mockResolvedValue();
  const open = (link: string) =>
    openPageByUrl(`plorbkit1555://${link}`, { enterFrom: "notification" });
  await open("VideoChat?inviterId=12:10001&roomId=r&msgId=5&fromApp=yes");
  await open("IMChatPage?msgType=20014");
  await expect.poll(() => accept.mock.calls).toHaveLength(1);
  expect(accept.mock.calls[0]?.[0]).toMatchObject({
    ...{ enterFrom: "notification", roomId: "r", scene: 3, msgId: "5" },
    targetUser: { id: "12:10001", uid: "10001" },
  });
  const reports = phone.calls
    .map(({ args }) => args as { event?: string; extJsonStr?: string })
    .filter((report) => report?.event === "click_push")
    .map(({ extJsonStr = "" }) => JSON.parse(extJsonStr));
  expect(reports).toMatchObject([
    { type: "video_chat", source: "APP" },
    { type: "match", source: "server" },
  ]);
});

test("a link to the titles shows their cards and reports where it stood", async () => {
  await openPageByUrl("plorbkit1555://showEnglishLevelCards", { enterFrom: "message_system" });
  await expect.poll(() => document.body.textContent).toContain("去闪聊");
  const reports = phone.calls.map(({ args }) => args as { event?: string; extJsonStr?: string });
  const opening = reports.find((report) => report?.event === "enter_user_class");
  expect(JSON.parse(opening?.extJsonStr ?? "{}")).toMatchObject({ enter_from: "message_system" });
  homeKey.context?.navigator.pop();
});

test.each([
  ["a dialog", false],
  ["a notice over all dialogs", true],
])("links wait for %s that the learner must answer", async (_, forceShow) => {
  const { screen } = await showApp(<MainPage viewKey={homeKey} />);
  const { context } = homeKey;
  let answer: string | null | undefined;
  const child = "立即更新";
  void showCommonDialog<string>({ context, mustBeAnswered: true, forceShow, child }).then(
    (value) => (answer = value),
  );
  await expect.poll(() => screen.textContent).toContain("立即更新");
  void openPageByUrl("plorbkit1555://MyTabPage", { enterFrom: "notification" });
  void openPageByUrl(`plorbkit1555://${page("https://a.example")}`, { enterFrom: "notification" });
  await wait(50);
  expect([answer, homeKey.state?.selectedIndex, webPages]).toEqual([undefined, 2, []]);

  context?.navigator.pop("立即更新");
  await expect.poll(() => homeKey.state?.selectedIndex).toBe(4);
  expect([answer, webPages]).toEqual(["立即更新", ["https://a.example"]]);
});
