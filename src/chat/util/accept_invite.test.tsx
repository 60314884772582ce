import { afterEach, beforeEach, expect, test } from "vitest";
import { currentCall } from "@/chat/manager/current_call";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { acceptVideoChatInvite } from "@/chat/util/accept_invite";
import { openVideoChatPage, startVideoChatByCalling } from "@/chat/util/chat_tools";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { targetUserOf } from "@/im/util/target_user";
import { buttonOf, showHome } from "@/main/testing_home";
import { Completer } from "@/toolkit/completer";
import type { Navigator } from "@/toolkit/navigator";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";
// On a busy machine its file comes later than an invitation waits for the page.
import "@/chat/container/video_chat_page";

const { init, joiningRoom, notConnected, chatting } = VideoChatState;
const emma = "10011";

let phone: Phone;
let screen: HTMLElement;
let navigator: Navigator;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  ({ screen, navigator } = await showHome());
  await signIn();
  await phone.im.online(emma, 1);
  // Two invitations at once are one.
  await wait(800);
});

afterEach(() => navigator.popUntil((route) => route.isFirst));

const text = () => screen.textContent;
const invitation = () => ({ targetUser: targetUserOf(emma), enterFrom: "message", roomId: "5" });
const state = () => currentCall.value?.chatState;

/** The service takes its time. */
function holdAnswer() {
  const [asked, answer] = [new Completer(), new Completer()];
  phone.respond("POST /qz_rtc/v1/accept_invite", async (_, real) => {
    asked.complete();
    await answer.promise;
    return real();
  });
  return { asked: asked.promise, answer: () => answer.complete() };
}

test("a link leads into no call before the learner has said so", async () => {
  await acceptVideoChatInvite({
    encryptUserId: Number(emma).toString(36),
    enterFrom: "video_chat_invite_link",
    roomId: "5",
  });
  await expect.poll(text).toContain("邀请你聊英文");
  expect(currentCall.value).toBeUndefined();
  buttonOf(screen, "立刻闪聊").click();
  await expect.poll(state).toBe(joiningRoom);
  await expect.poll(state).toBe(chatting);
  expect(currentCall.value?.partner?.userId).toBe(emma);
});

test("an inviter who has gone is not rung up once the learner has left", async () => {
  await phone.im.online(emma, 0);
  const { asked, answer } = holdAnswer();
  void acceptVideoChatInvite(invitation());
  await asked;
  await expect.poll(text).toContain("对方准备中，即将开始");
  navigator.pop();
  await expect.poll(() => currentCall.value).toBeUndefined();
  answer();
  await wait(1000);
  expect(phone.requests.some(({ path }) => path.endsWith("/video_chat"))).toBe(false);
  expect(navigator.routes).toHaveLength(1);
});

test("an invitation ends a call that is being placed, also when it leads nowhere", async () => {
  phone.respond("POST /qz_rtc/v1/accept_invite", { body: { code: 1001, msg: "出错了" } });
  phone.respond("POST /qz_rtc/v1/video_chat", { body: { code: 0, data: { in_chat: 0 } } });
  await openVideoChatPage();
  await startVideoChatByCalling({ targetUser: targetUserOf("10012"), enterFrom: "message" });
  await expect.poll(text).toContain("正在连接中...");
  await acceptVideoChatInvite(invitation());
  await expect.poll(text).toContain("网络出错");
  await expect.poll(text).not.toContain("正在连接中...");
  expect([state(), currentCall.value?.isCalling]).toEqual([init, false]);
});

test("who accepts gets into the call, although the first answer got lost", async () => {
  let tries = 0;
  phone.respond("POST /qz_rtc/v1/accept_invite", async (_, real) => {
    const reply = await real();
    return ++tries > 1 ? reply : new Promise(() => {});
  });
  void acceptVideoChatInvite(invitation());
  await expect.poll(state).toBe(chatting);
  expect(tries).toBe(2);
});

test("what has begun while the learner was asked for the camera goes on", async () => {
  await openVideoChatPage();
  await expect.poll(() => currentCall.value).toBeDefined();
  const permission = new Completer<string>();
  phone.answer("platform", "permissionStatus", () => permission.promise);
  const accepted = acceptVideoChatInvite(invitation());
  currentCall.value?.startPracticeWithMachine({ tid: "1101" });
  permission.complete("granted");
  await accepted;
  expect(currentCall.value?.isMachine).toBe(true);
});

test("who has refused the camera and then allows it gets into the call", async () => {
  const refusals = ["permissionStatus", "requestPermission"].map((method) =>
    phone.answer("platform", method, "denied"),
  );
  await openVideoChatPage();
  await expect.poll(() => phone.calls.map(({ method }) => method)).toContain("requestPermission");
  await expect.poll(() => screen.querySelector("[aria-label=打开相机]")).not.toBeNull();
  await wait(300);
  for (const end of refusals) end();
  await acceptVideoChatInvite(invitation());
  await expect.poll(state).toBe(chatting);
});

test("an inviter who talks to somebody else can be tried again", async () => {
  await phone.im.online(emma, 2);
  await acceptVideoChatInvite(invitation());
  await expect.poll(state).toBe(notConnected);
  expect(text()).toContain("对方已经在聊天中了");
});

test("a guest is shown who invites her before she signs in", async () => {
  await UserAccountManager.instance.logout();
  await acceptVideoChatInvite(invitation());
  await expect.poll(text).toContain("邀请你聊英文");
  buttonOf(screen, "关闭").click();
});
