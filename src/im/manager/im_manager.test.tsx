import { beforeEach, expect, test, vi } from "vitest";
import { imChannel } from "@/channels/im";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { FriendManager } from "@/im/manager/friend_manager";
import { IMManager } from "@/im/manager/im_manager";
import { ChatMessages } from "@/im/model/chat_messages";
import { parseConversationList } from "@/im/util/im_utils";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Message } from "@/packages/zr_im/model/im_message";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const account = UserAccountManager.instance;
const partner = "10001";
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await signIn();
  await IMManager.instance.login();
});

const textsOf = (messages: readonly Message[] = []) =>
  messages.map((message) => message.contentStr);

test("a text is sent and stored, and the partner's answer is pushed and stored", async () => {
  const { instance } = IMManager;
  const conversationId = (await IMClient.createSingleConversation(partner)) ?? "";
  const chat = new ChatMessages(conversationId);
  const stop = instance.addMessageListener((messages) => chat.receive(messages));
  const load = async () => {
    const number = chat.beginLoad();
    chat.takeNewest(number, (await instance.getInitMessages(conversationId)) ?? [], true);
  };
  await load();
  const [greeting] = textsOf(chat.list);

  const typed = chat.addLocal("See you tonight?", IMClient.userId);
  expect(await instance.sendMessage(conversationId, { text: "See you tonight?" })).toBe(true);
  await load();
  expect(textsOf(chat.list)).toEqual(["See you tonight?", greeting]);
  const [sent] = chat.list;
  expect(sent).toMatchObject({ sender: account.user?.userId, ext: { nick_name: "小米粒" } });
  expect(sent).not.toBe(typed);

  await expect.poll(() => chat.list[0]?.sender).toBe(partner);
  stop();
  const stored = await instance.getInitMessages(conversationId);
  expect(textsOf(stored)).toEqual(textsOf(chat.list));
  const [conversation] = parseConversationList(await IMClient.getAllConversations());
  expect(conversation).toMatchObject({ conversationId, unreadCount: 2 });
  expect(conversation?.lastMessage).toEqual(stored?.[0]);
});

test.each([[[1, 2, 2, 3]], [[3, 2, 2, 1]]])(
  "a page of %j begins with the newest",
  async (times) => {
    const page = times.map((createdAt, msgId) => ({ createdAt, msgId }));
    phone.answer(imChannel.name, "getOlderMessages", JSON.stringify(page));
    const read = await IMManager.instance.getOlderMessages("c");
    expect(read?.map(({ msgId }) => msgId)).toEqual(
      times[0] === 3 ? ["0", "1", "2", "3"] : ["3", "2", "1", "0"],
    );
  },
);

test("a text without a network fails, keeps its place in the chat and can be sent again", async () => {
  const conversationId = (await IMClient.createSingleConversation(partner)) ?? "";
  phone.network("none");
  expect(await IMManager.instance.sendMessage(conversationId, { text: "Hello?" })).toBe(false);
  const [failed] = (await IMManager.instance.getInitMessages(conversationId)) ?? [];
  expect(failed).toMatchObject({ msgId: "0", msgStatus: 3 });

  phone.network("wifi");
  expect(await IMClient.resendMessage(conversationId, failed?.uuid ?? "")).toBe(true);
  const [sent] = (await IMManager.instance.getInitMessages(conversationId)) ?? [];
  expect(sent).toMatchObject({ uuid: failed?.uuid, msgStatus: 2 });
  expect(sent?.msgId).not.toBe("0");
});

test("a damaged message or a listener that throws costs only itself", async () => {
  const heard: unknown[] = [];
  const report = vi.spyOn(window, "reportError").mockImplementation(() => {});
  const stops = [
    IMManager.instance.addMessageListener((messages) => heard.push(textsOf(messages))),
    IMManager.instance.addMessageListener(() => {
      throw new Error("broken");
    }),
  ];
  const batch = [{ msgId: "x" }, { sender: 9, msgType: 10001, content: '{"text":"fine"}' }];
  phone.line.push("messages", IMClient.userId ?? "", batch);
  await expect.poll(() => heard).toEqual([["fine"]]);
  expect(report).toHaveBeenCalledTimes(1);
  report.mockRestore();
  stops.forEach((stop) => stop());
});

test("the phone vibrates for friends and for requests, but not without pause", async () => {
  await FriendManager.instance.refresh();
  let heard = 0;
  const stop = IMManager.instance.addMessageListener(() => heard++);
  const time = vi.spyOn(performance, "now");
  const push = async (now: number, message: object) => {
    time.mockReturnValue(now);
    const before = heard;
    phone.line.push("messages", IMClient.userId ?? "", [message]);
    await expect.poll(() => heard).toBe(before + 1);
    return phone.calls.filter(({ method }) => method === "vibrate").length;
  };
  const start = performance.now() + 10_000;
  const text = { sender: Number(partner), msgType: 10001 };
  expect(await push(start, { msgType: 20018, sender: Number(IMClient.userId) })).toBe(0);
  expect(await push(start, { ...text, ext: { "s:do_not_increase_unread": "true" } })).toBe(0);
  expect(await push(start, { ...text, sender: 9 })).toBe(0);
  expect(await push(start, text)).toBe(1);
  expect(await push(start + 799, text)).toBe(1);
  expect(await push(start + 800, { sender: 9, msgType: 20001 })).toBe(2);
  time.mockRestore();
  stop();
});
