/*
 * Checks how a message list, newest first, is folded in place and how unsent text is stored per
 * learner. The builders set just the fields that merging reads, and the merge runs on a copy so
 * the result can be compared with the input. The draft test works on the current learner and
 * localStorage, so its steps depend on their order.
 */
import { expect, test } from "vitest";
import { learnerStore, setLearner } from "@/common/util/learner";
import {
  getConversationDraft,
  saveConversationDraft,
  tryMergeChatMessage,
} from "@/im/util/chat_msg_utils";
import { Message } from "@/packages/zr_im/model/im_message";

const invitation = (sender: string, msgId: string) =>
  new Message({ msgType: 20001, sender, msgId });
const ended = (sender: string, createdAt: number, invitationId?: string) =>
  new Message({ msgType: 20018, sender, createdAt, ext: { "a:msg_id": invitationId } });
const ofType = (msgType: number) => new Message({ msgType, sender: "A" });

function merged(messages: Message[], range?: { fromIndex?: number; toIndex?: number }): Message[] {
  const list = [...messages];
  tryMergeChatMessage(list, range);
  return list;
}

test("the two ends and the invitation of one chat become one card of the inviter", () => {
  const card = ended("A", 10_000);
  // B's end lies 1500 ms from A's, so A's card takes over id 77, and the invitation with that id
  // then hands it sender B.
  const list = merged([card, ofType(10001), ended("B", 8500, "77"), invitation("B", "77")]);
  expect(list.map((message) => message.msgType)).toEqual([20018, 10001]);
  expect(list[0]).toMatchObject({ sender: "B", ext: { msg_id: "77" } });
  // The others to whom the message was handed keep it as it came.
  expect(card).toEqual(ended("A", 10_000));
});

test("ends and invitations of different chats stay apart", () => {
  // In turn: a gap of exactly 3000 ms is too long, both ends share a sender, invitation 78 closes
  // the search before B's end, the end names no invitation, and two missing ids don't count as
  // equal.
  const separate = [
    [ended("A", 10_000), ended("B", 7000)],
    [ended("A", 10_000), ended("A", 9999)],
    [ended("A", 10_000, "77"), invitation("B", "78"), ended("B", 9000)],
    [ended("A", 10_000), invitation("B", "77")],
    [ended("A", 10_000, ""), new Message({ msgType: 20001, sender: "B" })],
  ];
  for (const messages of separate) expect(merged(messages)).toEqual(messages);
});

test("only the oldest mutual like within the range stays", () => {
  const [text, like] = [10001, 20014];
  const messages = [like, text, like, text, text, like].map(ofType);
  expect(merged(messages)).toEqual([1, 3, 4, 5].map((index) => messages[index]));
  // The range covers indexes 0 to 2, so the like at 2 is its oldest and the one at 0 goes.
  expect(merged(messages, { toIndex: 3 })).toEqual(messages.slice(1));
  expect(merged(messages, { fromIndex: 3, toIndex: 99 })).toEqual(messages);
});

test("a message without a sender goes, wherever it stands", () => {
  // The senderless message stands at index 1, outside the range, because that removal covers the
  // whole list.
  const messages = [ofType(10001), new Message({ msgType: 10001 })];
  expect(merged(messages, { toIndex: 1 })).toEqual([messages[0]]);
});

test("a draft is kept for whoever has opened the chat, and an empty one leaves nothing", async () => {
  setLearner("7");
  // Taken while 7 is the learner, so the later save still lands with 7 although 8 is current by
  // then.
  const store = learnerStore();
  expect(await getConversationDraft("0:1:7:9")).toBe("");
  setLearner("8");
  await saveConversationDraft("0:1:7:9", "Nice to", store);
  expect(await getConversationDraft("0:1:7:9")).toBe("");
  setLearner("7");
  expect(await getConversationDraft("0:1:7:9")).toBe("Nice to");
  await saveConversationDraft("0:1:7:9", "");
  expect(Object.keys(localStorage).filter((key) => key.includes("draft"))).toEqual([]);
});
