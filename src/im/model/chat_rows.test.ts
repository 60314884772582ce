/*
 * Pushes messages with chosen times into a chat and checks how its rows are grouped, which of them
 * show the time, and which objects survive a change.
 */
import { expect, test } from "vitest";
import { ChatMessages } from "@/im/model/chat_messages";
import { ChatRows } from "@/im/model/chat_rows";
import { Message } from "@/packages/zr_im/model/im_message";

const conversationId = "0:1:7:9";

const message = (id: number, sender: string, createdAt: number) =>
  new Message({ conversationId, uuid: `${id}`, msgId: `${id}`, msgType: 10001, sender, createdAt });

test("messages of one sender within a minute stand together, and a long pause shows the time", () => {
  const chat = new ChatMessages(conversationId);
  // The gaps are 59,999, 60,000, 600,000, 600,001 and 1 ms. Only the first is under a minute and
  // only the fourth over ten; the last joins two senders, so it groups nothing.
  const times = [0, 59_999, 119_999, 719_999, 1_320_000, 1_320_001];
  chat.receive(times.map((time, id) => message(id + 1, id === 5 ? "9" : "7", time)));
  const rows = new ChatRows();
  const shown = rows.of(chat);
  const facts = shown.map((row) => [row.nearPreMessage, row.nearNextMessage, row.needShowTime]);
  expect(facts).toEqual([
    [false, true, true],
    [true, false, false],
    [false, false, false],
    [false, false, false],
    [false, false, true],
    [false, false, false],
  ]);

  // Only the rows that look different now are new ones.
  chat.receive([message(7, "9", 1_320_002)]);
  const kept = rows.of(chat).map((row, index) => row === shown[index]);
  // The sixth row now has a near neighbour below it, so it is rebuilt; the seventh is new.
  expect(kept).toEqual([true, true, true, true, true, false, false]);
});
