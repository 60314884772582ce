import { beforeEach, expect, test, vi } from "vitest";
import { MessageType } from "@/channels/service/messages";
import { ChatDialogManager } from "@/chat/manager/chat_dialog_manager";
import { currentCall } from "@/chat/manager/current_call";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { standInCall } from "@/chat/testing_call";
import { homeKey } from "@/common/util/home_key";
import { setLearner } from "@/common/util/learner";
import { type LinkSource, openPageByUrl } from "@/common/util/upper_services";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { buttonOf, showHome } from "@/main/testing_home";
import { Message } from "@/packages/zr_im/model/im_message";
import { Completer } from "@/toolkit/completer";
import { platform } from "@/toolkit/platform";
import { wait } from "@/toolkit/timer";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;
let hear: (...messages: Partial<Message>[]) => void;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  phone.respond("POST /qz_user/v1/users", ({ body }) => {
    const { user_ids: ids } = body as { user_ids: number[] };
    const profiles = ids.filter((id) => id > 10_000).map((id) => [id, profileOf(id)]);
    return { body: { code: 0, data: { profiles: Object.fromEntries(profiles) } } };
  });
  ({ screen } = await showHome());
  currentCall.value = undefined;
  let tell: Parameters<IMManager["addMessageListener"]>[0] | undefined;
  const listen = vi.spyOn(IMManager.instance, "addMessageListener");
  listen.mockImplementation((listener) => {
    tell = listener;
    return () => {};
  });
  ChatDialogManager.instance.listenMessage();
  listen.mockRestore();
  hear = (...messages) =>
    tell?.(
      messages.map((fields, index) => {
        const fresh = { createdAt: Date.now(), msgId: String(index), sender: "1" };
        return new Message({ ...fresh, ...fields });
      }),
    );
});

const profileOf = (id: number) => ({ user_id: id, nick_name: `user ${id}` });

const invitation = (sender: string, ext: Record<string, string> = {}) => ({
  msgType: MessageType.chatInvitation,
  sender,
  ext: { nick_name: "a friend", buttons: "立刻闪聊", ...ext },
});

const close = () => buttonOf(screen, "关闭").click();

test("of several invitations a friend's is shown, and the others are gone with it", async () => {
  hear(invitation("10001"), invitation("10002", { is_friend: "1" }), invitation("10003"));
  await expect.poll(() => screen.textContent).toContain("user 10002");
  expect(screen.textContent).not.toContain("user 10001");
  close();
  await expect.poll(() => screen.textContent).not.toContain("user 10002");
  hear(invitation("10004"));
  await expect.poll(() => screen.textContent).toContain("user 10004");
  expect(screen.textContent).not.toContain("user 10003");
  close();
});

test("what was sent while the app was away shows only if its sender still waits", async () => {
  const waiting = new Set(["10007"]);
  phone.respond("POST /qz_rtc/v1/get_in_chat_status", ({ body }) => {
    const { target_user_id: id } = body as { target_user_id: string };
    const data = { in_video_chat_page: waiting.has(String(id)), in_chat: false };
    return { body: { code: 0, data } };
  });
  const createdAt = Date.now() - 60_000;
  hear({ ...invitation("10006"), createdAt }, { ...invitation("10007"), createdAt });
  await expect.poll(() => screen.textContent).toContain("user 10007");
  expect(screen.textContent).not.toContain("user 10006");
  close();
});

test("an invitation stays until it is answered, and the back key says no to the service as well", async () => {
  hear(invitation("10001"));
  await expect.poll(() => screen.textContent).toContain("user 10001");
  document.elementFromPoint(5, 5)?.dispatchEvent(new MouseEvent("click", { bubbles: true }));
  const isClosed = () => phone.requests.some(({ path }) => path.endsWith("close_popup_window"));
  expect(isClosed()).toBe(false);
  void homeKey.context?.navigator.maybePop();
  await expect.poll(isClosed).toBe(true);
  await expect.poll(() => screen.textContent).not.toContain("user 10001");
});

test("what was written to a learner who has gone is not shown to the next one", async () => {
  const [asked, answer] = [new Completer(), new Completer()];
  phone.respond("POST /qz_user/v1/users", async () => {
    asked.complete();
    await answer.promise;
    return { body: { code: 0, data: { profiles: { 10009: profileOf(10_009) } } } };
  });
  setLearner("1");
  hear(invitation("10009"));
  await asked.promise;
  setLearner("2");
  answer.complete();
  await wait(300);
  expect(screen.textContent).not.toContain("user 10009");
});

test("an invitation whose sender cannot be looked up pops up all the same", async () => {
  phone.respond("POST /qz_user/v1/users", () => new Promise<never>(() => {}));
  hear(invitation("10011"));
  await expect.poll(() => screen.textContent).toContain("Mirelo同学邀请你聊英文");
  close();
});

test("whose invitation was closed invites in vain for a while, unless he is a friend", async () => {
  const popups = () => screen.textContent?.match(/user \d+/g) ?? [];
  hear(invitation("10021"));
  await expect.poll(popups).toEqual(["user 10021"]);
  close();
  await expect.poll(popups).toEqual([]);
  hear(invitation("10021"));
  await wait(300);
  expect(popups()).toEqual([]);
  vi.spyOn(FriendManager.instance, "isFriend").mockReturnValue(true);
  hear(invitation("10021"));
  await expect.poll(popups).toEqual(["user 10021"]);
  close();
  await expect.poll(popups).toEqual([]);
});

test("who says that he likes her back pops up once the service knows of it", async () => {
  const answer = new Completer<boolean>();
  const isFriend = vi.spyOn(FriendManager.instance, "hasBecomeFriend");
  isFriend.mockResolvedValueOnce(false).mockReturnValueOnce(answer.promise);
  hear({ msgType: MessageType.mutualLike, sender: "10022" });
  hear({ msgType: MessageType.mutualLike, sender: "10023" });
  await wait(300);
  expect(screen.textContent).not.toContain("也喜欢你");
  answer.complete(true);
  await expect.poll(() => screen.textContent).toContain("user 10023也喜欢你");
  close();
  await expect.poll(() => screen.textContent).not.toContain("也喜欢你");
});

test("a notice without a button can still be closed", async () => {
  hear({ msgType: MessageType.systemPopup, content: "维护通知", ext: {} });
  await expect.poll(() => screen.textContent).toContain("维护通知");
  buttonOf(screen, "知道了").click();
  await expect.poll(() => screen.textContent).not.toContain("维护通知");
});

test("a learner is asked in the app's own words, and a no is a no", async () => {
  currentCall.value = standInCall(VideoChatState.freeChat);
  const accept = vi.spyOn(FriendManager.instance, "acceptFriendRequest");
  const ext = { nick_name: "系统通知", pop_window_title: "领取奖金", buttons: "同意,拒绝" };
  hear({ msgType: MessageType.friendRequest, sender: "10001", ext });
  await expect.poll(() => screen.textContent).toContain("user 10001想加你为好友拒绝同意");
  buttonOf(screen, "拒绝").click();
  await expect.poll(() => screen.textContent).not.toContain("user 10001");
  expect(accept).not.toHaveBeenCalled();
});

test("the service speaks with a picture, in its own words, and its links lead everywhere", async () => {
  const opened = vi.fn<(url: string, source: LinkSource) => Promise<void>>();
  openPageByUrl.fill(opened);
  const ext = {
    avatar: "a.svg",
    nick_name: "Mirelo",
    pop_window_title: "新课上线",
    buttons: "去看看",
  };
  const notice = { msgType: MessageType.linkNotice, ext: { ...ext, schema: "link" } };
  for (const [sender, name, isFromService] of [
    ["111055423425", "Mirelo", true],
    // Who has no account could be anybody.
    ["404", "Mirelo同学", false],
  ] as const) {
    hear({ ...notice, sender });
    await expect.poll(() => screen.textContent).toContain(`${name}新课上线去看看`);
    buttonOf(screen, "去看看").click();
    expect(opened).toHaveBeenLastCalledWith("link", expect.objectContaining({ isFromService }));
    await expect.poll(() => screen.textContent).not.toContain("新课上线");
  }
});

test("a long notice with a picture fits the screen, with its buttons and its cross", async () => {
  const ext = { avatar: "a.svg", pop_window_title: "很长".repeat(250), buttons: "去看看" };
  hear({ msgType: MessageType.linkNotice, sender: "111055423425", ext });
  await expect.poll(() => screen.textContent).toContain("很长");
  const places = ["关闭", "去看看"].map((text) => buttonOf(screen, text).getBoundingClientRect());
  const { top, bottom } = screen.getBoundingClientRect();
  expect(Math.min(...places.map((place) => place.top))).toBeGreaterThan(top);
  expect(Math.max(...places.map((place) => place.bottom))).toBeLessThan(bottom);
  close();
});

test("what is handed over while the app is away pops up when the learner is back", async () => {
  const data = { in_video_chat_page: true, in_chat: false };
  phone.respond("POST /qz_rtc/v1/get_in_chat_status", { body: { code: 0, data } });
  await platform.start(async () => false);
  phone.lifecycle("paused");
  await expect.poll(() => platform.isInForeground.value).toBe(false);
  hear(invitation("10005"));
  await wait(100);
  expect(screen.textContent).not.toContain("user 10005");
  phone.lifecycle("resumed");
  await expect.poll(() => screen.textContent).toContain("user 10005");
  close();
});

test("who is met elsewhere is told so, and nobody whom her message names", async () => {
  const toldTo = () =>
    phone.requests
      .filter(({ path }) => path.endsWith("send_message"))
      .map(({ body }) => (body as { target_user: string }).target_user);
  const match = (target_user: string) => ({
    msgType: MessageType.matchSuccess,
    ext: { target_user },
  });
  hear({ ...match("11:abc"), sender: "10002" });
  hear({ ...match("12:10002"), sender: "10001" });
  hear({ ...match("22:10003"), sender: "10003" });
  await expect.poll(toldTo).toEqual(["12:10001", "22:10003"]);
});

test("only the partner asks for another round, and only after the dialogue", async () => {
  const asked: unknown[][] = [];
  const onAction = (...action: unknown[]) => asked.push(action);
  const request = (sender: string) => ({
    msgType: MessageType.retry,
    sender,
    ext: { buttons: "拒绝,同意", from_user: sender },
  });
  currentCall.value = standInCall(VideoChatState.chatting, { onAction });
  hear(request("10001"));
  // Hers is over a moment earlier.
  currentCall.value = standInCall(VideoChatState.chatting, {
    onAction,
    facts: { isFinishing: true },
  });
  hear(request("10002"));
  hear(request("10001"));
  await expect.poll(() => screen.textContent).toContain("user 10001");
  expect(screen.textContent).not.toContain("user 10002");
  buttonOf(screen, "同意").click();
  expect(asked).toEqual([["agree", MessageType.retry]]);
  await expect.poll(() => screen.textContent).not.toContain("user 10001");

  hear(request("10001"));
  await expect.poll(() => screen.textContent).toContain("user 10001");
  // The partner has left.
  ChatDialogManager.instance.removeChattingStateDialog();
  await expect.poll(() => screen.textContent).not.toContain("user 10001");
});
