import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { MessageType } from "@/channels/service/messages";
import { ChatDialogManager } from "@/chat/manager/chat_dialog_manager";
import { currentCall } from "@/chat/manager/current_call";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { standInCall } from "@/chat/testing_call";
import { startVideoChatByCalling } from "@/chat/util/chat_tools";
import { signIn } from "@/common/testing_learner";
import { homeKey } from "@/common/util/home_key";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { targetUserOf } from "@/im/util/target_user";
import { buttonOf, showHome } from "@/main/testing_home";
import { Message } from "@/packages/zr_im/model/im_message";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";
// On a busy machine its file comes later than a call waits for the page.
import "@/chat/container/video_chat_page";

let phone: Phone;
let screen: HTMLElement;
let hear: (msgType: MessageType, sender: string) => void;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  ({ screen } = await showHome());
  const listen = vi.spyOn(IMManager.instance, "addMessageListener").mockReturnValue(() => {});
  ChatDialogManager.instance.listenMessage();
  const tell = listen.mock.lastCall?.[0];
  listen.mockRestore();
  hear = (msgType, sender) => {
    const ext = { room_id: "5", scene: "1" };
    tell?.([new Message({ msgType, sender, ext, msgId: "1", createdAt: Date.now() })]);
  };
});

afterEach(() => {
  homeKey.context?.navigator.popUntil((route) => route.isFirst);
  currentCall.value = undefined;
});

test.for([
  ["12000002", "at once"],
  ["10011", "after 5 s"],
] as const)("an invitation of %s, whom she calls, is accepted %s", async ([id, when]) => {
  await signIn();
  phone.respond("POST /qz_rtc/v1/video_chat", { body: { code: 0, data: { in_chat: 0 } } });
  // Who has gone would be called back, in the middle of the next test.
  phone.respond("POST /qz_rtc/v1/accept_invite", { body: { code: 1 } });
  await startVideoChatByCalling({ targetUser: targetUserOf(id), enterFrom: "message" });
  await expect.poll(() => currentCall.value?.isCalling).toBe(true);
  await IMManager.instance.waitForLogin();
  const start = performance.now();
  hear(MessageType.chatInvitation, id);
  const isAccepted = () => phone.requests.some(({ path }) => path.endsWith("/accept_invite"));
  await expect.poll(isAccepted).toBe(true);
  expect(performance.now() - start < 5000 ? "at once" : "after 5 s").toBe(when);
  expect(screen.textContent).not.toContain("邀请你聊英文");
});

test("a friend request of whom she has asked herself is accepted, and anybody else's is shown", async () => {
  const accept = vi.spyOn(FriendManager.instance, "acceptFriendRequest").mockResolvedValue(null);
  const text = () => screen.textContent;
  currentCall.value = standInCall(VideoChatState.success, { facts: { askedFriend: "10001" } });
  hear(MessageType.friendRequest, "10001");
  await expect.poll(() => accept.mock.calls).toEqual([["10001"]]);
  await wait(300);
  expect(text()).not.toContain("想加你为好友");
  currentCall.value = standInCall(VideoChatState.success);
  hear(MessageType.friendRequest, "10001");
  await expect.poll(text).toContain("想加你为好友");
  buttonOf(screen, "拒绝").click();
  expect(accept).toHaveBeenCalledOnce();
});

test.for([
  [3, 1],
  [5, undefined],
  [6, 4],
])("who wants subtitles for star %i reads for one that has them", async ([challengeStar, star]) => {
  const onAction = vi.fn<(...action: unknown[]) => void>();
  const facts = { challengeStar };
  currentCall.value = standInCall(VideoChatState.freeChat, { onAction, facts });
  hear(MessageType.retryWithoutSubtitle, "10001");
  await expect.poll(() => screen.textContent).toContain("想关掉字幕重来一次");
  buttonOf(screen, "开字幕聊").click();
  const round = { withoutSubtitle: false, star };
  expect(onAction.mock.calls).toEqual([["agree", MessageType.retryWithoutSubtitle, round]]);
});
