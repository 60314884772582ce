import { beforeEach, expect, test } from "vitest";
import { webViewChannel } from "@/channels/web_view";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { openPageByUrl } from "@/common/util/page_links";
import {
  gotoClassOrChallengePageIfNeeded,
  gotoCourseDetailPage,
} from "@/common/util/upper_services";
import { showHome } from "@/main/testing_home";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
const opened: unknown[] = [];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await showHome();
  UserAccountManager.instance.initUserAccount();
  opened.length = 0;
  gotoCourseDetailPage.fill(async (id) => void opened.push(["course", id]));
  gotoClassOrChallengePageIfNeeded.fill(async (id, _, options) => {
    opened.push([options?.directly, id]);
  });
  phone.answer(webViewChannel.name, "openWebView", ({ url }: { url: string }) => {
    opened.push(url);
  });
});

const page = (url: string) => `WebViewPage?title=T&url=${encodeURIComponent(url)}`;

test.each([
  ["CourseDetailPage?courseId= 12 &x", [["course", "12"]]],
  ["DuetChallengePage?lessonId=3", [["challenge", "3"]]],
  [page("https://a.example/b?c=1&d=2"), ["https://a.example/b?c=1&d=2"]],
  [page("javascript:alert(1)"), []],
  [page("intent://x"), []],
  ["WebViewPage?url=%E0%A4%A", []],
  ["coursedetailpage?courseId=12", []],
  ["constructor", []],
  ["WithdrawPage", []],
])("%s", async (link, expected) => {
  await openPageByUrl(`plorbkit1555://${link}`, { enterFrom: "message_system" });
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(opened).toEqual(expected);
});
