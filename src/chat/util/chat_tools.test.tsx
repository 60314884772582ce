import { expect, test, vi } from "vitest";
import { currentCall } from "@/chat/manager/current_call";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { standInCall } from "@/chat/testing_call";
import {
  acceptVideoChatInvite,
  callWithCameraAndMicrophonePermission,
  openVideoChatPage,
  startVideoChatByCalling,
} from "@/chat/util/chat_tools";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { executeWithPermissions } from "@/common/util/permission_guards";
import { TargetUser } from "@/im/model/call_records_match";
import { buttonOf, showHome } from "@/main/testing_home";
import { startPhone } from "../../../demo/phone/phone";

test("a practice begins with its page, and the camera goes off with it", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen, navigator } = await showHome();
  openVideoChatPage({ practiceWithMachine: true, tid: "1101" });
  const { chatting } = VideoChatState;
  await expect.poll(() => currentCall.value?.chatState).toBe(chatting);
  await expect.poll(() => screen.textContent).toContain("Hi! What can I get you?");
  expect(phone.surfaces.textures.has("RtcLocalView")).toBe(true);
  navigator.pop();
  await expect.poll(() => currentCall.value).toBeUndefined();
  await expect.poll(() => phone.surfaces.textures.has("RtcLocalView")).toBe(false);
});

test("a call waits for the permission that is being asked for elsewhere", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const call = vi.fn<() => void>();
  const photo = vi.fn<() => void>();
  void executeWithPermissions({ permissions: ["camera"], executeCallback: photo });
  await callWithCameraAndMicrophonePermission(call);
  expect([photo, call].map((each) => each.mock.calls.length)).toEqual([1, 1]);
});

async function signIn(): Promise<void> {
  const account = UserAccountManager.instance;
  if (!account.loginStatusReady.isCompleted) account.initUserAccount();
  await account.loginStatusReady.promise;
  await account.oneKeyLogin();
}

const somebody = () => {
  const user = new TargetUser();
  user.parseTargetUserId("12:10001");
  return user;
};

test("an impatient learner calls somebody once, and is told when it fails", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen } = await showHome();
  await signIn();
  let calls = 0;
  phone.respond("POST /qz_rtc/v1/video_chat", () => {
    calls++;
    return { status: 500, body: {} };
  });
  const call = () => startVideoChatByCalling({ targetUser: somebody(), enterFrom: "message" });
  await Promise.all([call(), call()]);
  expect(calls).toBe(1);
  await expect.poll(() => screen.textContent).toContain("网络出错");
  expect(currentCall.value).toBeUndefined();
});

test("who goes back while she rings somebody up no longer calls", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const { screen, navigator } = await showHome();
  await signIn();
  phone.respond("POST /qz_rtc/v1/video_chat", { body: { code: 0, data: { in_chat: 0 } } });
  const asked: string[] = [];
  const onAction = (name: string) => asked.push(name);
  currentCall.value = standInCall(VideoChatState.init, { onAction });
  await startVideoChatByCalling({ targetUser: somebody(), enterFrom: "message" });
  await expect.poll(() => screen.textContent).toContain("正在连接中...");
  void navigator.maybePop();
  await expect.poll(() => asked).toEqual(["directionalCall", "stopCalling"]);
  await expect.poll(() => screen.textContent).not.toContain("正在连接中...");
  currentCall.value = undefined;
});

test("an accepted invitation is dropped when the learner has found somebody else meanwhile", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  await showHome();
  await signIn();
  const room = JSON.stringify({ channel_id: "5" });
  phone.respond("POST /qz_rtc/v1/accept_invite", {
    body: { code: 0, data: { available: 1, live_core_params: room, inviter: "12:10001" } },
  });
  const asked: string[] = [];
  const onAction = (name: string) => asked.push(name);
  currentCall.value = standInCall(VideoChatState.lookingFor, { onAction });
  await acceptVideoChatInvite({ targetUser: somebody(), enterFrom: "message", roomId: "5" });
  await expect.poll(() => asked).toContain("cancelMatching");
  currentCall.value = standInCall(VideoChatState.joiningRoom, { onAction });
  await new Promise((resolve) => setTimeout(resolve, 1200));
  expect(asked).not.toContain("acceptInvite");
  currentCall.value = undefined;
});

test("a guest is shown who invites her before she signs in", async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const account = UserAccountManager.instance;
  if (account.isLogin) await account.logout();
  const { screen } = await showHome();
  await new Promise((resolve) => setTimeout(resolve, 800));
  await acceptVideoChatInvite({ targetUser: somebody(), enterFrom: "message", roomId: "5" });
  await expect.poll(() => screen.textContent).toContain("邀请你聊英文");
  buttonOf(screen, "关闭").click();
});
