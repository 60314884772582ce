import { beforeEach, expect, test, vi } from "vitest";
import { FriendManager } from "@/im/manager/friend_manager";
import { letIn } from "@/im/manager/message_gate";
import { MessageType } from "@/im/model/message_type";
import { callFacts } from "@/im/util/im_services";
import { Message } from "@/packages/zr_im/model/im_message";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const noticeAccount = "111055423425";
const requestAccount = "1363021547705341";
const [partner, stranger, blocked, nobody] = ["8", "9", "10", "404"];
let phone: Phone;

const card = (id: unknown) => [id, { user_id: id, nick_name: `user ${String(id)}` }];

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  phone.respond("POST /qz_user/v1/users", ({ body }) => {
    const ids = (body as { user_ids: unknown[] }).user_ids.map(String);
    const profiles = Object.fromEntries(ids.filter((id) => id !== nobody).map(card));
    return { body: { code: 0, data: { profiles } } };
  });
  const data = { friends: [], black_list: [{ user_id: Number(blocked) }] };
  phone.respond("GET /qz_rtc/v1/friend", { body: { code: 0, data } });
  await FriendManager.instance.refresh();
  vi.spyOn(callFacts, "partner").mockReturnValue(partner);
});

const { text, chatInvitation, matchSuccess, friendRequest, score, retry } = MessageType;
const { civilityWarning, newCallId, notice, matchFailed, systemPopup } = MessageType;
const later = 77_777;
const types = [
  ...[text, chatInvitation, matchSuccess, friendRequest, score, retry],
  ...[civilityWarning, newCallId, notice, matchFailed, systemPopup, later],
];
const anybody = [text, chatInvitation, matchSuccess, friendRequest];
const either = [civilityWarning, newCallId];
const service = [notice, matchFailed, systemPopup];

test.each([
  ["an account of the service", noticeAccount, {}, [...anybody, ...either, ...service]],
  ["the partner of the call", partner, {}, [...anybody, score, retry, ...either]],
  ["a stranger", stranger, {}, anybody],
  ["who is blocked", blocked, {}, []],
  ["who has no account", nobody, {}, [...anybody, ...either, ...service]],
  [
    "who is blocked, by an account of the service",
    requestAccount,
    { from_user: blocked },
    [...either, ...service],
  ],
])("%s sends only what is her matter", async (_, sender, ext, expected) => {
  const all = types.map((msgType) => new Message({ sender, msgType, ext }));
  const messages = await letIn(all);
  expect(messages.map(({ msgType }) => msgType)).toEqual([...expected, later]);
});

test("who is blocked in a call goes on with it, but asks for nothing else", () => {
  vi.spyOn(callFacts, "partner").mockReturnValue(blocked);
  const all = types.map((msgType) => new Message({ sender: blocked, msgType }));
  const messages = letIn(all) as Message[];
  expect(messages.map(({ msgType }) => msgType)).toEqual([score, retry, ...either, later]);
});

test("without an answer of the service a search still ends", async () => {
  phone.respond("POST /qz_user/v1/users", { status: 500 });
  const all = types.map((msgType) => new Message({ sender: "500", msgType }));
  const messages = await letIn(all);
  expect(messages.map(({ msgType }) => msgType)).toEqual([...anybody, matchFailed, later]);
});
