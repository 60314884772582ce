import { beforeEach, expect, test, vi } from "vitest";
import { webViewChannel } from "@/channels/web_view";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { homeKey } from "@/common/util/home_key";
import { showCommonDialog } from "@/common/util/ui_utils";
import { gotoClassOrChallengePageIfNeeded, gotoCourseDetailPage } from "@/course/util/tools";
import { MainPage } from "@/main/container/main_tab_page";
import { showHome } from "@/main/testing_home";
import { openPageByUrl } from "@/main/util/page_links";
import { showApp } from "@/toolkit/testing";
import { type Phone, startPhone } from "../../../demo/phone/phone";

vi.mock("@/course/util/tools", { spy: true });

let phone: Phone;
const opened: unknown[] = [];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await showHome();
  UserAccountManager.instance.initUserAccount();
  opened.length = 0;
  vi.mocked(gotoCourseDetailPage).mockImplementation(
    async (id) => void opened.push(["course", id]),
  );
  vi.mocked(gotoClassOrChallengePageIfNeeded).mockImplementation(
    async (id) => void opened.push(["lesson", id]),
  );
  phone.answer(webViewChannel.name, "openWebView", ({ url }: { url: string }) => {
    opened.push(url);
  });
});

const page = (url: string) => `WebViewPage?title=T&url=${encodeURIComponent(url)}`;

test.each([
  ["CourseDetailPage?courseId= 12 &x", [["course", "12"]]],
  ["DuetChallengePage?lessonId=3", [["lesson", "3"]]],
  [page("https://a.example/b?c=1&d=2"), ["https://a.example/b?c=1&d=2"]],
  [page("javascript:alert(1)"), []],
  [page("intent://x"), []],
  ["WebViewPage?url=%E0%A4%A", []],
  ["coursedetailpage?courseId=12", []],
  ["constructor", []],
  ["WordHeroPage", []],
])("%s", async (link, expected) => {
  await openPageByUrl(`plorbkit1555://${link}`, { enterFrom: "message_system" });
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(opened).toEqual(expected);
});

test("a link to the titles shows their cards and reports where it stood", async () => {
  await openPageByUrl("plorbkit1555://showEnglishLevelCards", { enterFrom: "message_system" });
  await expect.poll(() => document.body.textContent).toContain("去闪聊");
  const reports = phone.calls.map(({ args }) => args as { event?: string; extJsonStr?: string });
  const opening = reports.find((report) => report?.event === "enter_user_class");
  expect(JSON.parse(opening?.extJsonStr ?? "{}")).toMatchObject({ enter_from: "message_system" });
  homeKey.context?.navigator.pop();
});

test("a link to a tab leaves alone what the learner must answer first", async () => {
  const { screen } = await showApp(<MainPage viewKey={homeKey} />);
  const { context } = homeKey;
  let answer: string | null | undefined;
  void showCommonDialog<string>({ context, mustBeAnswered: true, child: "立即更新" }).then(
    (value) => (answer = value),
  );
  await expect.poll(() => screen.textContent).toContain("立即更新");
  await openPageByUrl("plorbkit1555://MyTabPage", { enterFrom: "notification" });
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(answer).toBeUndefined();
  expect(homeKey.state?.selectedIndex).toBe(2);

  context?.navigator.pop("立即更新");
  await expect.poll(() => homeKey.state?.selectedIndex).toBe(4);
  expect(answer).toBe("立即更新");
});
