/*
 * Runs the ways into a call on the demo phone, with phone.respond deciding what the service
 * answers. Tests that ring somebody up sign in first, since startVideoChatByCalling stops at the
 * login check otherwise. Results are read from currentCall, the text on the screen and the
 * navigator's routes, mostly by polling, because pages and calls arrive some time after the
 * function that asks for them. Completers fix the order where a late reply matters.
 */
import { afterEach, expect, test, vi } from "vitest";
import { currentCall } from "@/chat/manager/current_call";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { mayFilm, openVideoChatPage, startVideoChatByCalling } from "@/chat/util/chat_tools";
import { signIn } from "@/common/testing_learner";
import { homeKey } from "@/common/util/home_key";
import { executeWithPermissions } from "@/common/util/permission_guards";
import { TargetUser } from "@/im/model/call_records_match";
import { showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import type { Navigator } from "@/toolkit/navigator";
import { wait } from "@/toolkit/timer";
import { startPhone } from "../../../demo/phone/phone";

// The call page has to go after each test: isPageWanted in chat_tools stays true until the page
// closes, and the next test would then come back to an old page instead of opening its own.
afterEach(() => homeKey.context?.navigator.popUntil((route) => route.isFirst));

test("a practice begins with its page, and the camera goes off with it", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen, navigator } = await showHome();
  void openVideoChatPage({ practiceWithMachine: true, tid: "1101" });
  const { chatting } = VideoChatState;
  await expect.poll(() => currentCall.value).toBeDefined();
  await expect.poll(() => currentCall.value?.chatState).toBe(chatting);
  await expect.poll(() => screen.textContent).toContain("Hi! What can I get you?");
  // The texture of the local view shows that the camera picture is there; after the pop it must
  // vanish along with the call.
  await expect.poll(() => phone.surfaces.textures.has("RtcLocalView")).toBe(true);
  navigator.pop();
  await expect.poll(() => currentCall.value).toBeUndefined();
  await expect.poll(() => phone.surfaces.textures.has("RtcLocalView")).toBe(false);
});

test("a call waits for the permission that is being asked for elsewhere", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const photo = vi.fn<() => void>();
  // Not awaited, so that its question is still open when mayFilm starts. mayFilm has to wait for
  // that one to be settled before it asks for camera and microphone itself.
  void executeWithPermissions({ permissions: ["camera"], executeCallback: photo });
  expect(await mayFilm()).toBe(true);
  expect(photo).toHaveBeenCalledOnce();
});

const somebody = () => {
  const user = new TargetUser();
  user.parseTargetUserId("12:10001");
  return user;
};

test("an impatient learner calls somebody once, and is told when it cannot be", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen } = await showHome();
  await signIn();
  let calls = 0;
  phone.respond("POST /qz_rtc/v1/video_chat", () => {
    calls++;
    return { body: { code: 1001, msg: "出错了" } };
  });
  const call = () => startVideoChatByCalling({ targetUser: somebody(), enterFrom: "message" });
  // The first call sets isPlacingCall before it waits for anything, so the second returns at once.
  await Promise.all([call(), call()]);
  await expect.poll(() => screen.textContent).toContain("网络出错");
  await expect.poll(() => currentCall.value).toBeUndefined();
  // One request also means that a reply with an error code counts as an answer and is not sent
  // again.
  expect(calls).toBe(1);
});

test("a call shows at once, and does not come back once the learner has left", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen, navigator } = await showHome();
  await signIn();
  // The first tells that the request has reached the service, the second holds the reply back
  // until the learner has left.
  const [asked, answer] = [new Completer(), new Completer()];
  phone.respond("POST /qz_rtc/v1/video_chat", async () => {
    asked.complete();
    await answer.promise;
    return { body: { code: 0, data: { in_chat: 1 } } };
  });
  const ring = () => startVideoChatByCalling({ targetUser: somebody(), enterFrom: "message" });
  await ring();
  await asked.promise;
  await expect.poll(() => screen.textContent).toContain("正在连接中...");
  navigator.pop();
  await expect.poll(() => currentCall.value).toBeUndefined();
  answer.complete();
  // Gives the late reply time to arrive. By then isWanted() in ring is false, so nothing may be
  // opened and only the home page is left.
  await wait(300);
  expect(navigator.routes).toHaveLength(1);
  // The same reply does count for a call that is still wanted: in_chat is 1, and the learner is
  // told that the partner is busy.
  await ring();
  await expect.poll(() => screen.textContent).toContain("对方已经在聊天中了");
});

test("the late failure of a call does not end the next one to the same person", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  await showHome();
  await signIn();
  const [asked, answer, failed] = [new Completer(), new Completer(), new Completer()];
  phone.respond("POST /qz_rtc/v1/video_chat", async () => {
    // Only the first request is held back and fails; the one of the second call is answered at
    // once.
    if (asked.isCompleted) return { body: { code: 0, data: { in_chat: 0 } } };
    asked.complete();
    await answer.promise;
    // Started before the reply is returned, so that the failure has had time to reach the first
    // ring when the test looks at the call.
    setTimeout(() => failed.complete(), 300);
    return { body: { code: 1001, msg: "出错了" } };
  });
  // With the page already open, both calls go through the same engine. Engine and partner being
  // equal, only the check from watchCalling can tell the first ring that it is over.
  await openVideoChatPage();
  const calling = { targetUser: somebody(), enterFrom: "message" };
  await startVideoChatByCalling(calling);
  await asked.promise;
  currentCall.value?.stopCalling({ popConnectingPage: true });
  await startVideoChatByCalling(calling);
  answer.complete();
  await failed.promise;
  expect(currentCall.value?.isCalling).toBe(true);
});

// Both ways close the calling page: the first pops it, the second finds an open call page and pops
// whatever lies over it. The calling then stops because showCalling waits for its page to close.
test.for([
  ["goes back", (navigator: Navigator) => void navigator.maybePop()],
  ["follows a link to the call page", () => void openVideoChatPage()],
] as const)("who %s while she rings somebody up no longer calls", async ([, leave]) => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen, navigator } = await showHome();
  await signIn();
  phone.respond("POST /qz_rtc/v1/video_chat", { body: { code: 0, data: { in_chat: 0 } } });
  await openVideoChatPage();
  await expect.poll(() => currentCall.value).toBeDefined();
  await startVideoChatByCalling({ targetUser: somebody(), enterFrom: "message" });
  expect(currentCall.value?.isCalling).toBe(true);
  await expect.poll(() => screen.textContent).toContain("正在连接中...");
  leave(navigator);
  await expect.poll(() => screen.textContent).not.toContain("正在连接中...");
  expect(currentCall.value?.isCalling).toBe(false);
});

test("whoever wants a call while the page is being opened finds the one page", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { navigator } = await showHome();
  void openVideoChatPage();
  await wait(700);
  // Leaves the page open but without a call, so that only isPageWanted can tell the next request
  // that a page exists.
  currentCall.value = undefined;
  void openVideoChatPage({ practiceWithMachine: true, tid: "1101" });
  await wait(300);
  // The home page and one call page; a second call page would make three.
  expect(navigator.routes).toHaveLength(2);
});
