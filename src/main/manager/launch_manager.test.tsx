/*
 * Plays through the launch checks on a demo phone whose clipboard is a plain variable, so a test
 * can set what was copied and see whether the app took it. The tests cover the privacy notice,
 * redeem codes, invitation cards and shared links. An emptied clipboard means that the text was
 * used up; an unchanged one that it was left for later or was not the app's concern.
 */
import { beforeEach, expect, test } from "vitest";
import { ShareContentType, ShareManager } from "@/common/manager/share_manager";
import { QZClipboard } from "@/common/util/clipboard_utils";
import { learnerStore, nobody, setLearner } from "@/common/util/learner";
import { LaunchManager } from "@/main/manager/launch_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { platform } from "@/toolkit/platform";
import { platformChannel } from "@/toolkit/platform_channel";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const code = "MIRE-LO26-COFF-EE12";
let phone: Phone;
let screen: HTMLElement;
let clipboard = "";

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  // Without stored flags each test begins like a first start.
  (await Preferences.instance()).clear();
  setLearner(nobody);
  phone.answer(platformChannel.name, "readClipboard", () => clipboard);
  phone.answer(platformChannel.name, "writeClipboard", ({ text }: { text: string }) => {
    clipboard = text;
  });
  ({ screen } = await showHome());
});

test("the first start on Android shows no notice, the agreement's update shows one", async () => {
  const preferences = await Preferences.instance();
  // This also settles the privacyCheckCompleter that clipboardDialogCheck waits for; the later
  // tests call that method directly on the same instance.
  await LaunchManager.instance.launchDialogCheck();
  expect(screen.textContent).toBe("home");
  expect(preferences.getBool("app_launch_privacy_dialog_v2")).toBe(true);

  // The older flag stays, so the check takes this for a phone that has seen the notice before and
  // shows the update instead.
  preferences.remove("app_launch_privacy_dialog_v2");
  void LaunchManager.instance.launchDialogCheck();
  await expect.poll(() => screen.textContent).toContain("隐私政策已更新");
  // The flag is still unset while the notice is open, because it is written after the tap.
  expect(preferences.getBool("app_launch_privacy_dialog_v2")).toBeUndefined();
  buttonOf(screen, "我知道了").click();
  await expect.poll(() => preferences.getBool("app_launch_privacy_dialog_v2")).toBe(true);
});

test("a copied redeem code is taken from the clipboard and its course offered", async () => {
  // The line break shows that a code may have white space around it, as the text is trimmed before
  // the comparison.
  clipboard = `${code}\n`;
  // Not awaited yet, since the promise settles after the dialog has been closed further down.
  const check = LaunchManager.instance.clipboardDialogCheck();
  await expect.poll(() => screen.textContent).toContain("兑换课程，马上学习");
  expect(clipboard).toBe("");
  buttonOf(screen, "关闭").click();
  expect(await check).toBe(true);
});

// The last column counts requests over two checks: a failed lookup is repeated, an unknown code is
// not, and a code inside a sentence never leads to one.
test.each([
  ["that cannot be looked up now is asked for again", code, { status: 500 }, 2],
  ["that the service does not know is asked for once", "ABCD-1234-ABCD-1234", undefined, 1],
  ["within a longer text is nobody's business", `送你一门课 ${code} 快来学`, undefined, 0],
])("a code %s, and stays where it is", async (_, text, reply, count) => {
  clipboard = text;
  if (reply) phone.respond("GET /qz_pay/v1/redeem_code_info", reply);
  // Drops requests made during the setup, so that the count covers the two checks alone.
  phone.requests.length = 0;
  for (let checks = 0; checks < 2; checks++) await LaunchManager.instance.clipboardDialogCheck();
  const requests = phone.requests.filter(({ path }) => path === "/qz_pay/v1/redeem_code_info");
  expect([clipboard, requests.length]).toEqual([text, count]);
  phone.responses.clear();
});

test.each([
  ["an ordinary text", "下班一起吃饭"],
  ["the learner's own card", "送你一张vuva复活卡【0123456789A】"],
])("%s stays where it is", async (_, text) => {
  // Makes the card in the table the learner's own, since both carry the same invitation code.
  await (await learnerStore()).setString("invitation_code", "0123456789A");
  clipboard = text;
  expect(await LaunchManager.instance.clipboardDialogCheck()).toBe(false);
  expect(clipboard).toBe(text);
});

test("what the app itself has copied opens nothing", async () => {
  const shared = "打开【Mirelo英语】旅行口语 https://www.mirelo.example/s/coursepage 复制这段话";
  // Copying through QZClipboard lets the app recognise the text as its own later; setting the
  // variable directly would look like a friend's link.
  await QZClipboard.copy(shared);
  await LaunchManager.instance.clipboardDialogCheck();
  expect(await platform.readClipboard()).toBe(shared);
});

test("a friend's link that the service does not know is asked for once", async () => {
  const refusal = { body: { code: 1001, msg: "链接不存在" } };
  const stop = phone.respond("GET /qz_course/v1/long_url", refusal);
  clipboard = "打开【Mirelo英语】https://www.mirelo.example/s/gone 复制这段话";
  phone.requests.length = 0;
  for (let checks = 0; checks < 2; checks++) await LaunchManager.instance.clipboardDialogCheck();
  expect(phone.requests.filter(({ path }) => path === "/qz_course/v1/long_url")).toHaveLength(1);
  stop();
});

const withoutNetwork = () => phone.network("none");
const whileItStumbles = () => phone.respond("GET /qz_course/v1/course/11", { status: 500 });

// The last column is a link to put into the text as it is; where it is undefined, the text comes
// from the share model.
test.each([
  ["cannot be looked up", withoutNetwork, undefined],
  ["names a course that cannot be had", whileItStumbles, undefined],
  ["brings its whole link", withoutNetwork, "https://x/coursepage?course_id=11&from=share"],
])("a friend's text that %s now opens with the next network", async (_, hinder, link) => {
  const model = await ShareManager.instance.getCourseShareModel({
    courseId: "11",
    lessonId: undefined,
    shareContentType: ShareContentType.courseDetail,
  });
  // Built before hinder() runs, so that the hindrance meets the lookup and not the making of the
  // text.
  const text = link ? `打开【Mirelo英语】${link} 复制这段话` : (model?.copyLinkText ?? "");
  clipboard = text;
  hinder();
  await LaunchManager.instance.clipboardDialogCheck();
  expect(clipboard).toBe(text);
  // Lifts the failing course answer before the connection is reported, as that report sets off the
  // next check.
  phone.responses.clear();
  phone.network("wifi");
  await expect.poll(() => screen.textContent).toContain("查看详情");
  expect(clipboard).toBe("");
  buttonOf(screen, "关闭").click();
});
