/*
 * Feeds chats with built pages, pushes and typed texts in awkward orders, and compares the list
 * that comes out. Messages are numbered so that a higher number is a later one, and most results
 * are read as one string with the newest first. Loads are numbered by `beginLoad`, and much
 * depends on whether a text or push arrived before or after that call. For this reason some tests
 * hold a load open while others begin and answer it in one step.
 */
import { expect, test } from "vitest";
import { ChatMessages } from "@/im/model/chat_messages";
import { sendFailed } from "@/im/util/im_utils";
import { Message } from "@/packages/zr_im/model/im_message";

const me = "7";
const partner = "9";
const conversationId = "0:1:7:9";

interface Fields {
  from?: string;
  type?: number;
  at?: number;
  ext?: Record<string, string>;
  status?: number;
}

/** A message as the host has it; `id` is 0 until it has been sent. */
function stored(id: number, text: string, fields: Fields = {}): Message {
  // Time follows the number unless `at` is given. Status 2 is neither being sent (0) nor failed
  // (3), so a default message counts as settled.
  const { from = partner, type = 10001, at = id, ext, status = 2 } = fields;
  return new Message({
    conversationId,
    uuid: id ? `uuid-${id}` : `uuid-${text}`,
    msgId: String(id),
    msgType: type,
    sender: from,
    createdAt: at,
    content: JSON.stringify({ text }),
    msgStatus: status,
    ext,
  });
}

const own = (id: number, text: string) => stored(id, text, { from: me });
/**
 * Newest first: a chat of the messages 2 and 1 reads "2 1".
 */
const textsOf = (chat: ChatMessages) => chat.list.map((message) => message.contentStr).join(" ");
/** The messages from the number `newest` down to `oldest`, as a page. */
const page = (newest: number, oldest: number) =>
  Array.from({ length: newest - oldest + 1 }, (_, index) =>
    stored(newest - index, `${newest - index}`),
  );

function chatWith(messages: readonly Message[]): ChatMessages {
  const chat = new ChatMessages(conversationId);
  // This is load 1, so what a test types or pushes next has `arrived` 1 and counts as older than
  // load 2.
  chat.takeNewest(chat.beginLoad(), messages, true);
  return chat;
}

/**
 * Number and answer in one step: nothing can arrive between them, so all that is in the chat came
 * before this load.
 */
const reload = (chat: ChatMessages, messages: readonly Message[], atEnd = true) =>
  chat.takeNewest(chat.beginLoad(), messages, atEnd);

test("a typed text shows at once, and the host's copy takes its place on the screen", () => {
  const chat = chatWith(page(2, 1));
  const typed = chat.addLocal(" hi ", me);
  expect([textsOf(chat), sendFailed(typed)]).toEqual(["hi 2 1", false]);
  const key = chat.keyOf(typed);

  reload(chat, [own(3, " hi "), ...page(2, 1)]);
  // The typed copy was trimmed, the host's is not: its blanks show here, and matching has to trim
  // them first.
  expect(textsOf(chat)).toBe(" hi  2 1");
  expect(chat.list[0]?.msgId).toBe("3");
  // The page's message was given the row of the typed text, and the key belongs to the row.
  expect(chat.keyOf(chat.list[0]!)).toBe(key);
});

test("the same text typed twice is neither lost nor doubled", () => {
  const chat = chatWith(page(1, 1));
  const [first, second] = [chat.addLocal("ok", me), chat.addLocal("ok", me)];
  const keys = [second, first].map((message) => chat.keyOf(message));

  reload(chat, [own(2, "ok"), ...page(1, 1)]);
  // The page holds one "ok" so far. It goes to the text typed first, so the second stays on top,
  // still with the id 0.
  expect(chat.list.map(({ msgId }) => msgId)).toEqual(["0", "2", "1"]);
  reload(chat, [own(3, "ok"), own(2, "ok"), ...page(1, 1)]);
  expect(chat.list.map(({ msgId }) => msgId)).toEqual(["3", "2", "1"]);
  expect(chat.list.slice(0, 2).map((message) => chat.keyOf(message))).toEqual(keys);
});

test("a text that failed keeps its place through reloads and does not hide the next try", () => {
  const chat = chatWith(page(1, 1));
  // `change` answers a new object, and only that one is in the list from here on; the object from
  // `addLocal` is out of date.
  const failed = chat.change(chat.addLocal("ok", me), { msgStatus: 3 });
  chat.receive([stored(2, "2")]);
  chat.addLocal("ok", me);
  expect(sendFailed(failed)).toBe(true);

  reload(chat, [own(3, "ok"), ...page(2, 1)]);
  // Both texts match the words of 3, but one still being sent is preferred to a failed one. The
  // failed one is put back right above 1, its neighbour below.
  expect(chat.list.map(({ msgId }) => msgId)).toEqual(["3", "2", "0", "1"]);
  expect(chat.list[2]).toBe(failed);
});

test("an old text with the same words is not taken for one that is typed while the chat loads", () => {
  const chat = new ChatMessages(conversationId);
  const load = chat.beginLoad();
  chat.addLocal("hi", me);
  // The text arrived during load 1 and nothing in the page is known, so the host's "hi" cannot be
  // told to be new. Both stay, the typed one on top.
  chat.takeNewest(load, [stored(2, "2"), own(1, "hi")], true);
  expect(textsOf(chat)).toBe("hi 2 hi");
});

test("a text that is typed while a page is fetched may already be in it", () => {
  const chat = chatWith(page(1, 1));
  const load = chat.beginLoad();
  chat.addLocal("hi", me);
  // Here 1 is known and "hi" comes after it in time, so it is surely new and may be the typed
  // text.
  chat.takeNewest(load, [own(2, "hi"), ...page(1, 1)], true);
  expect(textsOf(chat)).toBe("hi 1");

  const opened = new ChatMessages(conversationId);
  const first = opened.beginLoad();
  opened.addLocal("hi", me);
  // With no known message to go by, the status tells: the copy being sent takes the typed text's
  // place, while the settled 1 remains a message of its own.
  opened.takeNewest(first, [stored(0, "hi", { from: me, status: 0 }), own(1, "hi")], true);
  expect(textsOf(opened)).toBe("hi hi");
});

test("older pages keep their order after a newest page of hidden messages", () => {
  const chat = chatWith([stored(9, "", { type: 20005 })]);
  chat.addOlder(page(8, 7));
  chat.addOlder(page(6, 5));
  // Nothing here is visible, so the list stays, but the place where the next older page follows is
  // reset to the top. Otherwise 8 and 7 would be looked for behind 5.
  reload(chat, [stored(9, "", { type: 20005 })]);
  chat.addOlder(page(8, 7));
  expect(textsOf(chat)).toBe("8 7 6 5");
});

test("what is pushed while a page is fetched stays on top and is not doubled", () => {
  const chat = chatWith(page(1, 1));
  const load = chat.beginLoad();
  // Two clocks: the later message seems to be the older one.
  chat.receive([stored(4, "4", { at: 2 }), stored(3, "3", { at: 1 })]);
  // Neither may show: the first belongs to another chat, the second is of a hidden type.
  chat.receive([
    new Message({ ...stored(5, "5"), conversationId: "0:1:7:8" }),
    stored(6, "", { type: 20005 }),
  ]);
  // The page ends at 3, but 4 arrived after the load had begun, so it is set on top instead of
  // being taken for an older message.
  chat.takeNewest(load, page(3, 1), true);
  expect(textsOf(chat)).toBe("4 3 2 1");
  // The uuid is known, so the copy is replaced where it stands.
  chat.receive([stored(4, "4")]);
  expect(textsOf(chat)).toBe("4 3 2 1");
});

test("a late answer does not undo a newer one, an empty one nothing", () => {
  const chat = chatWith(page(1, 1));
  const [early, late] = [chat.beginLoad(), chat.beginLoad()];
  expect(chat.takeNewest(late, page(3, 1), true)).toBe(true);
  // True although the page is ignored: the answer tells whether the chat has something to show,
  // and 3 2 1 is still there.
  expect(chat.takeNewest(early, page(2, 1), true)).toBe(true);
  expect(reload(chat, [])).toBe(false);
  expect(textsOf(chat)).toBe("3 2 1");
  // An answer that is older than the latest load, but newer than what is shown, counts.
  const [answered] = [chat.beginLoad(), chat.beginLoad()];
  // Load 5 answers while 6 is open. It is compared with the load shown last, which is 3, since the
  // empty answer to 4 did not count.
  chat.takeNewest(answered, page(4, 1), true);
  expect(textsOf(chat)).toBe("4 3 2 1");
});

test("at the end of the chat a new page replaces the list, and older pages come again", () => {
  const chat = chatWith(page(6, 5));
  expect(chat.addOlder(page(4, 3))).toBe(true);
  reload(chat, page(7, 6));
  expect(textsOf(chat)).toBe("7 6");
  // 5 was dropped from the list by the reload, so it counts as new again although its row is still
  // known.
  expect(chat.addOlder(page(5, 4))).toBe(true);
  expect(textsOf(chat)).toBe("7 6 5 4");
});

test("further up a new page is merged in, and what is known of older pages is skipped", () => {
  const chat = chatWith(page(6, 5));
  chat.addOlder(page(4, 3));
  const before = [...chat.list];
  reload(chat, page(7, 6), false);
  expect(textsOf(chat)).toBe("7 6 5 4 3");
  // Cells are built again only for another object.
  expect(chat.list.slice(1)).toEqual(before);
  // The page brought another object for 6 with the same content, and the old one was kept.
  // `toEqual` alone would not notice a swap.
  expect(chat.list.slice(1).every((message, index) => message === before[index])).toBe(true);

  // False tells the caller to ask for the next page. The place still moves on to 4, so that 3 to 1
  // follow it.
  expect(chat.addOlder(page(5, 4))).toBe(false);
  expect(chat.addOlder(page(3, 1))).toBe(true);
  expect(textsOf(chat)).toBe("7 6 5 4 3 2 1");
});

test("a page that does not reach the list replaces it, so that nothing is missing between them", () => {
  const chat = chatWith(page(2, 1));
  // Merging would give "9 8 2 1" and hide that 7 to 3 have not been loaded.
  reload(chat, page(9, 8), false);
  expect(textsOf(chat)).toBe("9 8");
  chat.addOlder(page(7, 1));
  expect(textsOf(chat)).toBe("9 8 7 6 5 4 3 2 1");
});

test("late pushes of older messages find their places as the pages come", () => {
  const chat = chatWith(page(9, 8));
  chat.receive([stored(5, "5"), stored(7, "7")]);
  reload(chat, page(9, 8), false);
  // The pushes stood on top until this later load came without them, which shows that they are
  // older than its page.
  expect(textsOf(chat)).toBe("9 8 7 5");
  chat.addOlder(page(7, 4));
  expect(textsOf(chat)).toBe("9 8 7 6 5 4");
});

test("a failed message of the host's that is sent again moves without tearing a hole", () => {
  const failed = stored(0, "oops", { from: me, status: 3 });
  const chat = chatWith(page(5, 4));
  chat.addOlder([stored(3, "3"), failed, ...page(2, 1)]);
  const sending = chat.change(failed, { msgStatus: 0 });
  const sent = new Message({ ...own(6, "oops"), uuid: failed.uuid });
  // The page shares 5 and the resent message with the list. The latter still has the id 0 when the
  // joint is looked for, so only 5 marks it, and 4 to 1 follow.
  reload(chat, [sent, stored(5, "5")], false);
  expect(textsOf(chat)).toBe("oops 5 4 3 2 1");
  // The late answer to the first try finds another copy.
  expect(chat.change(sending, { msgStatus: 3 })).toBe(sending);
  expect(chat.list[0]).toBe(sent);
});

test("a call becomes one card, however its messages come", () => {
  const invitation = stored(1, "", { type: 20001, from: me });
  const end = (id: number, from: string) =>
    stored(id, "", { type: 20018, from, at: 10_000 + id, ext: from === me ? { msg_id: "1" } : {} });
  // The id is that of the later ending, while sender and `ext` are those of the learner's own.
  const card = { msgType: 20018, msgId: "3", sender: me, ext: { msg_id: "1" } };

  const chat = chatWith([invitation]);
  // The endings are pushed one at a time, so the second has to be merged as it is added, without a
  // reload.
  chat.receive([end(2, me)]);
  chat.receive([end(3, partner)]);
  expect(chat.list).toMatchObject([card]);
  reload(chat, [end(3, partner), end(2, me), invitation]);
  expect(chat.list).toMatchObject([card]);
  const [shown] = chat.list;
  // The page ends within the call.
  reload(chat, [stored(4, "4"), end(3, partner)], false);
  // The card is folded anew from the page and the older rows, but an equal one gives way to the
  // card kept in its row.
  expect(chat.list[1]).toBe(shown);
  expect(chat.list).toHaveLength(2);

  const halves = chatWith([end(3, partner), end(2, me)]);
  // The list keeps the single messages beneath the cards, so a call can still be folded once its
  // invitation comes.
  halves.addOlder([invitation]);
  expect(halves.list).toMatchObject([card]);
});
