/*
 * Checks the helpers that read message fields, find the partner in a conversation, classify it and
 * build previews. Most take the learner's own id as an argument, so one fixed id serves throughout
 * and no login is needed. Tables of odd input show the fallback of each helper. The
 * service-account test is the exception: it loads the module anew for each setting.
 */
import { expect, test, vi } from "vitest";
import type { ExtField } from "@/channels/service/messages";
import { Gender } from "@/common/model/user";
import {
  conversationFunctionType,
  createConversation,
  formatMessageText,
  FunctionType,
  getSenderIdFromConversationId,
  messageExtButtonsValue,
  messageExtGenderValue,
  messageExtStar,
  messageExtValue,
  parseConversationList,
  removeSelfMessages,
} from "@/im/util/im_utils";
import { Conversation } from "@/packages/zr_im/model/im_conversation";
import { Message } from "@/packages/zr_im/model/im_message";

const self = "7";
/**
 * Values go in untyped, so tests can also use keys and texts outside the declared fields.
 */
const withExt = (ext: Record<string, unknown>) => new Message({ ext });

test("a field is also found under the host's prefix, its own name first", () => {
  expect(messageExtValue(withExt({ "a:star": "3" }), "star")).toBe("3");
  // An empty value under the plain name still wins; the prefix is tried only when that name is
  // absent.
  expect(messageExtValue(withExt({ star: "", "a:star": "3" }), "star")).toBe("");
  // An empty field name finds nothing, although both keys it could lead to exist.
  expect(messageExtValue(withExt({ "": "x", "a:": "y" }), "" as ExtField)).toBeUndefined();
  expect(messageExtValue(undefined, "star")).toBeUndefined();
});

test("odd values of a field give its default", () => {
  const stars = [{}, { star: "many" }, { star: "2.5" }, { star: "3" }];
  // Missing, non-numeric and fractional stars all become 1.
  expect(stars.map((ext) => messageExtStar(withExt(ext)))).toEqual([1, 1, 1, 3]);
  // Numbers outside the range take the nearest end: -4 reads as uncertain and 7 as girl, while
  // text reads as uncertain.
  const genders = ["x", "-4", "0", "1", "2", "7"].map((gender) => withExt({ gender }));
  const { uncertain, boy, girl } = Gender;
  expect(genders.map(messageExtGenderValue)).toEqual([
    uncertain,
    uncertain,
    uncertain,
    boy,
    girl,
    girl,
  ]);
  expect(messageExtButtonsValue(withExt({ buttons: "好的,取消" }))).toEqual(["好的", "取消"]);
  expect(messageExtButtonsValue(withExt({}))).toBeUndefined();
});

// The partner is found on either side of the learner's id. Too few parts, a non-numeric id or no
// conversation id give undefined.
test.each([
  ["0:1:7:9", "9"],
  ["0:1:9:7", "9"],
  ["0:1:9", undefined],
  ["0:1:x:7", undefined],
  [undefined, undefined],
])("the partner in the conversation %s is %s", (conversationId, partner) => {
  expect(getSenderIdFromConversationId(conversationId, self)).toBe(partner);
});

test("the service's own accounts decide the kind of a single chat only", () => {
  const kindOf = (partner: string, conversationType = 1) => {
    // The service account stands first here, so the kind can't rest on the partner being the last
    // part.
    const conversationId = `0:1:${partner}:7`;
    return conversationFunctionType(new Conversation({ conversationId, conversationType }), self);
  };
  expect(kindOf("111055423425")).toBe(FunctionType.systemNotice);
  expect(kindOf("1363021547705341")).toBe(FunctionType.friendRequest);
  expect(kindOf("4072220911212782")).toBe(FunctionType.videoChatRequest);
  expect(kindOf("1556548600466384")).toBe(FunctionType.silentNotice);
  expect(kindOf("9")).toBe(FunctionType.chat);
  // The same account that means a friend request in type 1 is an ordinary chat in type 2.
  expect(kindOf("1363021547705341", 2)).toBe(FunctionType.chat);
});

test("the service writes from its own accounts, and from those named when the app is built", async () => {
  const writesFrom = async (accounts: string) => {
    // The setting must be in place before the import below, and the module registry emptied, or
    // the second call would get the module already loaded with the first setting.
    vi.stubEnv("VITE_IM_SERVICE_ACCOUNTS", accounts);
    vi.resetModules();
    const { isFromService } = await import("@/im/util/im_utils");
    // Restored before any message is checked, so the accounts have to be read while the module
    // loads.
    vi.unstubAllEnvs();
    return ["111055423425", "98", "99", "0", "", undefined].filter((sender) =>
      isFromService(new Message({ sender, msgType: 20020 })),
    );
  };
  expect(await writesFrom("")).toEqual(["111055423425"]);
  // Spaces around an id are dropped. The entries 0 and empty admit neither the sender "0" nor an
  // empty or missing one.
  expect(await writesFrom("98, 99,0,,9x")).toEqual(["111055423425", "98", "99"]);
});

// A chat_time is in milliseconds, cut to whole seconds: 125000 gives 125 s, or 02:05, and 3725999
// gives 62:05, as minutes run past 59. A value that overflows to Infinity or is negative gives
// 00:00. Long text is cut to 200 characters. A msgId of "0" reads as a failed send unless
// msgStatus is 0 or the check code is 3003.
test.each([
  [{ msgType: 20001, sender: "7" }, "邀请对方闪聊"],
  [{ msgType: 20001, sender: "9" }, "邀请你闪聊"],
  [{ msgType: 20004 }, "想加你为好友"],
  [{ msgType: 20014 }, "已和你相互喜欢"],
  [{ msgType: 20018, ext: { chat_time: "125000" } }, "闪聊时长 02:05"],
  [{ msgType: 20018, ext: { chat_time: "3725999" } }, "闪聊时长 62:05"],
  [{ msgType: 20018, ext: { chat_time: "9".repeat(400) } }, "闪聊时长 00:00"],
  [{ msgType: 20018, ext: { chat_time: "-1000" } }, "闪聊时长 00:00"],
  [{ msgType: 30004, sender: "7" }, "已添加为好友"],
  [{ msgType: 30004, sender: "9" }, "已添加你为好友"],
  [{ msgType: 10001, content: '{"text":"hi"}' }, "hi"],
  [{ msgType: 10001, content: `{"text":"${"x".repeat(60_000)}"}` }, "x".repeat(200)],
  [{ msgType: 10001, content: '{"picture":1}' }, "..."],
  [{ msgType: 10001, content: "hi" }, "hi"],
  [{ msgType: 20004, msgId: "0" }, "消息发送失败"],
  [{ msgType: 20004, msgId: "0", msgStatus: 0 }, "想加你为好友"],
  [{ msgType: 20004, msgId: "0", localExt: { "s:send_response_check_code": "1" } }, "消息发送失败"],
  [
    { msgType: 20004, msgId: "0", localExt: { "s:send_response_check_code": "3003" } },
    "想加你为好友",
  ],
])("the message %j previews as %s", (fields, preview) => {
  expect(formatMessageText(new Message(fields), self)).toBe(preview);
});

test("what is no list of conversations holds none", () => {
  // An empty object is still an entry; only the outer shape decides whether there is a list.
  expect(parseConversationList('[{"unreadCount":1},{}]')).toHaveLength(2);
  // Missing, empty, malformed and non-array input all give an empty array instead of an exception.
  for (const text of [undefined, "", "no json", "{}"]) {
    expect(parseConversationList(text)).toEqual([]);
  }
});

test("a new conversation counts a message of the partner as unread, not one's own", () => {
  const own = new Message({ sender: "7", createdAt: 5 });
  const other = new Message({ sender: "9", createdAt: 6 });
  expect(createConversation(own, self).unreadCount).toBe(0);
  expect(createConversation(other, self)).toMatchObject({ unreadCount: 1, updatedTime: 6 });
  expect(removeSelfMessages([own, other], self)).toEqual([other]);
  // Sender and own id are both undefined here, yet that doesn't count as a match, so the message
  // stays.
  expect(removeSelfMessages([new Message()], undefined)).toHaveLength(1);
});
