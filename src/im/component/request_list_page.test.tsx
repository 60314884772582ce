import { afterEach, expect, test, vi } from "vitest";
import { imChannel } from "@/channels/im";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import { accounts, chatWith, showMessages } from "@/im/testing_messages";
import { imServices } from "@/im/util/im_services";
import { buttonOf } from "@/main/testing_home";
import { Conversation } from "@/packages/zr_im/model/im_conversation";
import { pages } from "@/pages";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;
let screen: HTMLElement;

afterEach(async () => {
  homeKey.context?.navigator.popUntil((route) => route.isFirst);
  await UserAccountManager.instance.logout();
});

/** Opens the page for requests that the host hands out in these pages, each named by its sender. */
async function open(
  name: "IMNewFriendPage" | "IMInviteHistoryPage",
  unreadCount: number,
  newest: readonly object[],
  ...older: (readonly object[])[]
): Promise<void> {
  phone = await startPhone({ frame: false });
  ({ screen } = await showMessages(phone, () => ({ 7: {} })));
  phone.answer(imChannel.name, "getInitMessages", JSON.stringify(newest));
  phone.answer(imChannel.name, "getOlderMessages", () => JSON.stringify(older.shift() ?? []));
  const conversation = new Conversation({
    conversationId: chatWith(accounts.requests),
    unreadCount,
  });
  void openPage(pages[name]({ conversation }), { mayRepeat: true });
}

let lastId = 0;
const from = (user: number, fields: object = {}) => ({
  ...{ msgId: ++lastId, msgType: 20004, ext: { from_user: String(user) } },
  ...fields,
});

const texts = () =>
  [...screen.querySelectorAll("section")].map((section) =>
    [...section.querySelectorAll(".sticky, .list-row")].map((row) => row.textContent),
  );
const rowCount = () => texts().flat().length;

test("each who asks stands once among the new requests and once among the earlier ones", async () => {
  await open(
    "IMNewFriendPage",
    3,
    [20, 20, 21, 20, 404, 22, 22].map((id) => from(id)),
  );
  const row = (id: number) => `user ${id}[在线] 想加你为好友添加`;
  await expect.poll(texts).toEqual([
    ["新请求", row(20), row(21)],
    ["以前的请求", row(20), row(22)],
  ]);
});

test("who could not be had for want of a network gets a row as soon as there is one", async () => {
  await open("IMNewFriendPage", 1, []);
  homeKey.context?.navigator.pop();
  phone.network("none");
  phone.answer(imChannel.name, "getInitMessages", JSON.stringify([from(51), from(52)]));
  const conversation = new Conversation({ conversationId: chatWith(accounts.requests) });
  void openPage(pages.IMNewFriendPage({ conversation }), { mayRepeat: true });
  await expect.poll(() => screen.textContent).toContain("新的朋友");
  expect(rowCount()).toBe(0);
  phone.network("wifi");
  await expect.poll(rowCount).toBe(3);
});

test("whom the service could not tell at first gets her place a moment later", async () => {
  await open("IMNewFriendPage", 0, [from(52)]);
  await expect.poll(rowCount).toBe(2);
  homeKey.context?.navigator.pop();
  const answerAgain = phone.respond("POST /qz_user/v1/users", { status: 500 });
  phone.answer(imChannel.name, "getInitMessages", JSON.stringify([from(10012), from(52)]));
  const conversation = new Conversation({ conversationId: chatWith(accounts.requests) });
  void openPage(pages.IMNewFriendPage({ conversation }), { mayRepeat: true });
  const names = () => texts().map((rows) => rows.map((row) => row?.replace(/\[.*/, "")));
  await expect.poll(() => screen.querySelectorAll("section")).toHaveLength(1);
  await expect.poll(names).toEqual([["以前的请求", "user 52"]]);
  answerAgain();
  await expect.poll(() => names()[0]?.length).toBe(3);
  expect(names()[0]?.[2]).toBe("user 52");
});

test("requests that cannot be had for a while come with the network", async () => {
  await open("IMNewFriendPage", 0, [from(20)]);
  await expect.poll(rowCount).toBe(2);
  homeKey.context?.navigator.pop();
  let failures = 0;
  const answer = (method: string, ...records: object[][]) =>
    phone.answer(imChannel.name, method, () => {
      if (phone.connection !== "none") return JSON.stringify(records.shift() ?? []);
      failures++;
      throw new Error("no network");
    });
  answer("getInitMessages", [from(21)]);
  answer("getOlderMessages", [from(22)]);
  phone.network("none");
  const conversation = new Conversation({ conversationId: chatWith(accounts.requests) });
  void openPage(pages.IMNewFriendPage({ conversation }), { mayRepeat: true });
  await expect.poll(() => failures).toBeGreaterThan(2);
  phone.network("wifi");
  await expect.poll(rowCount).toBe(3);
});

test("the friend page befriends who is accepted, and says why it could not", async () => {
  await open("IMNewFriendPage", 0, [from(20)]);
  await expect.poll(rowCount).toBe(2);
  const failing = { body: { code: 1001, msg: "too many friends" } };
  const answerAgain = phone.respond("POST /qz_rtc/v1/friend_invite", failing);
  buttonOf(screen, "添加").click();
  await expect.poll(() => screen.textContent).toContain("too many friends");
  answerAgain();
  phone.respond("POST /qz_rtc/v1/friend_invite", { body: { code: 0 } });
  const data = { friends: [{ user_id: 20 }] };
  phone.respond("GET /qz_rtc/v1/friend", { body: { code: 0, data } });
  buttonOf(screen, "添加").click();
  await expect.poll(() => texts()[0]?.[1]).toContain("已添加");
});

test("older pages come in until the screen is full, then as the learner scrolls", async () => {
  const newest = [from(20), from(21)];
  const page = (first: number) => Array.from({ length: 20 }, (_, index) => from(first + index));
  // The host may have been set back to what is there.
  await open("IMNewFriendPage", 0, newest, newest, page(100), page(200), page(300), page(500));
  const list = () => screen.querySelector(".scroll-view:has(section)");
  await expect.poll(() => list()?.scrollHeight).toBe(40 + 42 * 76);
  list()!.scrollTop = 1e6;
  await expect.poll(() => list()?.scrollHeight).toBe(40 + 82 * 76);
});

test("an invitation is accepted, and where there is none the other one is called", async () => {
  const accept = vi.spyOn(imServices, "acceptVideoChatInvite").mockResolvedValue();
  const call = vi.spyOn(imServices, "startVideoChatByCalling").mockResolvedValue();
  const ended = from(21, { msgType: 20018 });
  const invitation = from(20, { msgType: 20001, ext: { from_user: "20", room_id: "5" } });
  await open("IMInviteHistoryPage", 1, [from(20, { msgType: 20018 }), ended, invitation]);
  await expect.poll(rowCount).toBe(5);
  expect(texts()[0]?.[1]).toBe("user 20[在线] 邀请你闪聊再次闪聊");
  const buttons = [...screen.querySelectorAll<HTMLElement>("section [role=button]")];
  const [again, other, now] = buttons.filter(({ textContent }) =>
    /^..闪聊$/.test(textContent ?? ""),
  );
  again?.click();
  now?.click();
  other?.click();
  expect(accept).toHaveBeenCalledTimes(2);
  expect(accept.mock.lastCall?.[0]).toMatchObject({
    roomId: "5",
    scene: 1,
    targetUser: { id: "12:20" },
  });
  expect(call.mock.calls).toMatchObject([[{ targetUser: { id: "12:21" } }]]);
});

test("the page goes when the account changes", async () => {
  await open("IMNewFriendPage", 0, [from(20)]);
  await expect.poll(rowCount).toBe(2);
  await UserAccountManager.instance.logout();
  await expect.poll(() => homeKey.context?.navigator.routes.length).toBe(1);
});
