import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { currentCall } from "@/chat/manager/current_call";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { standInCall } from "@/chat/testing_call";
import { signIn } from "@/common/testing_learner";
import { homeKey } from "@/common/util/home_key";
import { imServices } from "@/im/util/im_services";
import { targetUserOf } from "@/im/util/target_user";
import { buttonOf, showHome } from "@/main/testing_home";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  ({ screen } = await showHome());
  await signIn();
  phone.respond("GET /api/v1/game/user_topic/get", { body: { code: 0, data: [{ status: 2 }] } });
});

afterEach(() => (currentCall.value = undefined));

const invite = (userId: string, closePicker: () => boolean) =>
  imServices.inviteFriend({ targetUser: targetUserOf(userId), enterFrom: "message", closePicker });

test("who closes the picker before the service has answered calls nobody", async () => {
  const called: unknown[] = [];
  phone.respond("POST /qz_rtc/v1/video_chat", ({ body }) => {
    called.push((body as { target_user_id: string }).target_user_id);
    return { status: 500, body: {} };
  });
  const closed = vi.fn<() => boolean>(() => false);
  await invite("10001", closed);
  await expect.poll(() => closed.mock.calls.length).toBe(1);
  await invite("10002", () => true);
  await expect.poll(() => called).toEqual(["10002"]);
});

test("a double tap shows what can be done about somebody once", async () => {
  const args = { userId: "10001", enterFrom: "message_person", afterBlockFriend: () => {} };
  void imServices.showChatMore(args);
  void imServices.showChatMore(args);
  await expect.poll(() => screen.textContent).toContain("屏蔽此人");
  homeKey.context?.navigator.pop();
  await expect.poll(() => screen.textContent).not.toContain("屏蔽此人");
});

test("inviting somebody during a call ends it, if the learner wants that", async () => {
  const asked: unknown[] = [];
  const onAction = (...action: unknown[]) => asked.push(action);
  currentCall.value = standInCall(VideoChatState.chatting, { onAction });
  const closePicker = vi.fn<() => boolean>(() => true);
  void invite("10001", closePicker);
  await expect.poll(() => screen.textContent).toContain("正在聊天中，确定离开？");
  buttonOf(screen, "算了").click();
  await expect.poll(() => screen.textContent).not.toContain("正在聊天中，确定离开？");
  void invite("10001", closePicker);
  await expect.poll(() => screen.textContent).toContain("正在聊天中，确定离开？");
  buttonOf(screen, "确定").click();
  await expect.poll(() => asked).toEqual([["resetChatState", { popDialog: false }]]);
  expect(closePicker).toHaveBeenCalledOnce();
});
