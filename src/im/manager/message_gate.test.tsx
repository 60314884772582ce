import { beforeEach, expect, test, vi } from "vitest";
import { MessageType } from "@/channels/service/messages";
import { FriendManager } from "@/im/manager/friend_manager";
import { mayComeIn } from "@/im/manager/message_gate";
import { callFacts } from "@/im/util/im_services";
import { Message } from "@/packages/zr_im/model/im_message";
import { startPhone } from "../../../demo/phone/phone";

const noticeAccount = "111055423425";
const requestAccount = "1363021547705341";
const [partner, stranger, blocked] = ["8", "9", "10"];

beforeEach(async () => {
  const phone = await startPhone({ frame: false });
  await phone.reset();
  const data = { friends: [], black_list: [{ user_id: Number(blocked) }] };
  phone.respond("GET /qz_rtc/v1/friend", { body: { code: 0, data } });
  await FriendManager.instance.refresh();
  vi.spyOn(callFacts, "partner").mockReturnValue(partner);
});

const { text, chatInvitation, matchSuccess, friendRequest, score, retry } = MessageType;
const { civilityWarning, newCallId, notice, matchFailed, systemPopup } = MessageType;
const { chatForbidden, accountForbidden } = MessageType;
const later = 77_777;
const anybody = [text, chatInvitation, matchSuccess, friendRequest, matchFailed, later];
const call = [score, retry];
const either = [civilityWarning, newCallId];
const service = [notice, systemPopup, chatForbidden, accountForbidden];

const heardFrom = (sender: string | undefined, ext = {}) =>
  [...anybody, ...call, ...either, ...service].filter((msgType) =>
    mayComeIn(new Message({ sender, msgType, ext })),
  );

test.each([
  ["an account of the service", noticeAccount, {}, [...anybody, ...either, ...service]],
  ["the partner of the call", partner, {}, [...anybody, ...call, ...either]],
  ["a stranger, who may have no profile", stranger, {}, anybody],
  ["nobody", undefined, {}, anybody],
  ["who is blocked", blocked, {}, []],
  [
    "who is blocked, by an account of the service",
    requestAccount,
    { from_user: blocked },
    [...either, ...service],
  ],
])("%s sends only what is her matter", (_, sender, ext, expected) => {
  expect(heardFrom(sender, ext)).toEqual(expected);
});

test("who is blocked in a call goes on with it, but asks for nothing else", () => {
  vi.spyOn(callFacts, "partner").mockReturnValue(blocked);
  expect(heardFrom(blocked)).toEqual([...call, ...either]);
});
