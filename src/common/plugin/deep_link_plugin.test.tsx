/*
 * Emits links as the host would and collects in `opened` what they lead to. The upper services are
 * filled with functions that only take notes, and the toast is noted too, so one list shows pages,
 * calls and errors in their order. The first test starts the listening and completes `homeShown`;
 * the second does neither itself, so the order of the tests matters.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { deepLinkEvents } from "@/channels/deep_link";
import { showCustomizedDialog } from "@/common/component/customized_dialog";
import { QZToast } from "@/common/component/toast";
import { DeepLinkPlugin } from "@/common/plugin/deep_link_plugin";
import { homeShown } from "@/common/util/home_key";
import {
  acceptVideoChatInvite,
  appFlags,
  gotoChallengePageById,
  gotoClassOrChallengePageIfNeeded,
  gotoCourseDetailPage,
} from "@/common/util/upper_services";
import { buttonOf, showHome } from "@/main/testing_home";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
const opened: unknown[][] = [];

const open = (page?: string, params?: Record<string, unknown>) =>
  phone.emit(deepLinkEvents.name, { method: "deepLink", args: { page, params } });

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  opened.length = 0;
  // An error leaves a single text, which tells it apart from the pairs that the services note.
  vi.spyOn(QZToast, "showHud").mockImplementation((text) => void opened.push([text]));
  acceptVideoChatInvite.fill(async (args) => void opened.push(["call", args]));
  gotoCourseDetailPage.fill(async (id) => void opened.push(["course", id]));
  gotoClassOrChallengePageIfNeeded.fill(async (id) => void opened.push(["lesson", id]));
  gotoChallengePageById.fill(async (id) => void opened.push(["challenge", id]));
});

test("a link that starts the app waits for the main page, the live quiz's does not", async () => {
  DeepLinkPlugin.instance.startListenDeepLinks();
  open("coursepage", { course_id: "12" });
  open("hero_notice");
  // The second link sets its flag at once although the first is still waiting. Seeing the flag
  // also proves that both events have arrived, so the empty list below means something.
  await expect.poll(() => appFlags.routedToWordHero).toBe(true);
  expect(opened).toEqual([]);
  homeShown.complete();
  await expect.poll(() => opened).toEqual([["course", "12"]]);
});

test("links open what they name, and say so when something is missing", async () => {
  // These first three leave no trace: a foreign method, a page without a route and a jump from
  // elsewhere. None of them shows an error either.
  phone.emit(deepLinkEvents.name, { method: "other" });
  open("unknown", {});
  open("jump", { from: "other" });
  open("classpage", { lesson_id: "3" });
  open("challenge", { lesson_id: "4" });
  open("chat_invite", { room_id: "99", inviter: "ab" });
  // The last three are the errors expected below: an id that is a number, an invitation without an
  // inviter, and a link without a page.
  open("classpage", { lesson_id: 3 });
  open("video_chat", { room_id: "99" });
  open();
  const call = { encryptUserId: "ab", roomId: "99", scene: 3, topicId: undefined };
  await expect
    .poll(() => opened)
    .toEqual([
      ["lesson", "3"],
      ["challenge", "4"],
      ["call", { enterFrom: "video_chat_invite_link", ...call }],
      ["参数错误"],
      ["参数错误"],
      ["参数错误"],
    ]);
});

test("a link waits until the learner has read a notice that must be answered", async () => {
  const { screen } = await showHome();
  // Filled again after `showHome`, so that this function is the one in place whatever the home
  // page has set up.
  gotoCourseDetailPage.fill(async (id) => void opened.push(["course", id]));
  // Not awaited, since the dialog stays open until the click further down.
  void showCustomizedDialog({ subtext: "维护中", mustBeAnswered: true });
  await expect.poll(() => screen.textContent).toContain("维护中");
  open("coursepage", { course_id: "12" });
  // Gives a link that does not wait the time to show itself; without the pause the check would
  // pass too early.
  await wait(50);
  expect(opened).toEqual([]);
  buttonOf(screen, "确定").click();
  await expect.poll(() => opened).toEqual([["course", "12"]]);
});
