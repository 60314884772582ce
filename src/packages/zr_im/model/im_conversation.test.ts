import { expect, test } from "vitest";
import { Conversation } from "@/packages/zr_im/model/im_conversation";
import { Message } from "@/packages/zr_im/model/im_message";
import { parseJson } from "@/toolkit/json";

test("a conversation written as text and read again is the same, long ids included", () => {
  const text = `{
    "conversationId": "0:1:7:9", "conversationShortId": 6912345678901234567, "isMember": true,
    "unreadCount": 2, "memberIds": [7, null, 9], "localExt": {"any": [1]},
    "lastMessage": {"msgId": 6912345678901234568, "sender": 9,
      "attachments": [null, {}, {"length": 5, "ext": {"a": "b"}}]},
    "coreInfo": {"name": "小米"}, "settingInfo": {"mute": 1}
  }`;
  const conversation = Conversation.fromJson(parseJson(text));
  expect(conversation.conversationShortId).toBe("6912345678901234567");
  expect(conversation.memberIds).toEqual(["7", undefined, "9"]);
  expect(conversation.lastMessage?.msgId).toBe("6912345678901234568");
  expect(conversation.lastMessage?.attachments?.[0]).toBeUndefined();
  expect(conversation.lastMessage?.attachments?.[2]?.ext).toEqual({ a: "b" });

  const restored = Conversation.fromJson(parseJson(JSON.stringify(conversation.toJson())));
  expect(restored).toEqual(conversation);
});

test("a value of the wrong kind fails the whole record", () => {
  const damaged = [
    { msgId: 12.5 },
    { msgId: "twelve" },
    { msgType: "10001" },
    { content: 1 },
    { ext: [] },
    { attachments: {} },
    { attachments: [{ ext: { size: 1 } }] },
  ];
  for (const json of damaged) expect(() => Message.fromJson(json)).toThrow(TypeError);
  expect(() => Conversation.fromJson({ isMember: 1 })).toThrow("isMember");
  expect(() => Conversation.fromJson({ lastMessage: "hi" })).toThrow("lastMessage");
});

test("a message is written with all its fields, the absent ones as null", () => {
  const values = Object.values(new Message({ msgType: 10001 }).toJson());
  expect(values).toHaveLength(20);
  expect(values.filter((value) => value === null)).toHaveLength(19);
});

test.each([
  [undefined, undefined],
  ["hello", "hello"],
  ['{"text":"hello"}', "hello"],
  ['{"other":1}', undefined],
  ['{"text":5}', '{"text":5}'],
  ["{broken", "{broken"],
])("the content %s shows as %s", (content, shown) => {
  expect(new Message({ content }).contentStr).toBe(shown);
});

test("a copied conversation shares its lists and keeps its own numbers", () => {
  const conversation = new Conversation({ memberIds: ["7"], unreadCount: 3 });
  const copy = conversation.copy();
  copy.unreadCount = 0;
  copy.memberIds?.push("9");
  expect(conversation).toEqual(new Conversation({ memberIds: ["7", "9"], unreadCount: 3 }));
});
