/*
 * Checks FeedbackManager against the demo phone: reading the conversation, noticing new replies
 * and sending messages. Replies are noticed by comparing the newest entry's id with the one stored
 * for the learner, so the order of the calls within a test matters. Some tests set the service's
 * list by hand, and others let the demo service keep the conversation.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { learnerStore, setLearner } from "@/common/util/learner";
import { FeedbackManager } from "@/mine/manager/feedback_manager";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const listPath = "/feedback/2/list/";
const learner = 0;
const service = 1;

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  setLearner("anna");
  // The store is the current learner's, so she has to be set first. An id left from another test
  // would change what counts as new.
  (await learnerStore()).clear();
});

afterEach(() => vi.useRealTimers());

const entry = (id: number, type: number) => ({
  id,
  type,
  pub_date: "1583370307",
  content: `${id}`,
});

/** The service lists its newest entry first. */
function list(data: unknown[], greeting?: unknown): void {
  phone.respond(`GET ${listPath}`, {
    body: { message: "success", data, default_item: greeting },
  });
}

test("a reply is told once, and only to those who have seen the conversation", async () => {
  list([entry(7, service)]);
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(false);
  // Without a stored id the check answers false before it asks the service.
  expect(phone.requests).toEqual([]);

  list([entry(7, service), entry(6, learner)], entry(1, learner));
  // The greeting is added after the newest-first entries 7 and 6, and the reversal gives 1, 6, 7.
  // It counts as the service's although it was sent with the learner's type.
  expect(await FeedbackManager.fetchFeedbackList()).toMatchObject([
    { content: "1", type: service },
    { content: "6", type: learner },
    { content: "7", type: service },
  ]);
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(false);

  // The id is new but the entry is her own, so it is stored without being told as a reply.
  list([entry(8, learner)]);
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(false);
  list([entry(9, service)], entry(1, service));
  setLearner("bella");
  // Bella has no stored id. Anna's is still 8, so entry 9 is news to her, once.
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(false);
  setLearner("anna");
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(true);
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(false);
  expect(phone.requests.at(-1)?.query.count).toBe("1");
});

test("the service answers a message", async () => {
  // Just the date is faked, so that timers keep running and requests can finish.
  vi.useFakeTimers({ toFake: ["Date"] });
  expect(await FeedbackManager.postFeedbackMessage("很好用", "", [])).toBeNull();
  const entries = await FeedbackManager.fetchFeedbackList();
  expect(entries.at(-1)).toMatchObject({ content: "很好用" });
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(false);
  // The demo service's answer appears with time, so the clock moves on by a minute.
  vi.setSystemTime(Date.now() + 60_000);
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(true);
});

test("a message whose answer was lost stands there once, however often it is sent", async () => {
  const contents = async () => {
    const entries = await FeedbackManager.fetchFeedbackList();
    return typeof entries === "string" ? entries : entries.map(({ content }) => content).slice(1);
  };
  const recover = phone.respond("POST /feedback/1/post_message/", async (_, real) => {
    // The demo service takes the message, and only its answer is replaced by a failure.
    await real();
    return { status: 504 };
  });
  const send = (text: string) => FeedbackManager.postFeedbackMessage(text, "", []);
  expect(await send("很好用")).toBe("反馈出现错误，请重试");
  expect(await send("很好用")).toBe("反馈出现错误，请重试");
  recover();
  // All three tries carry the same request id, by which the service knows the repeats.
  expect(await send("很好用")).toBeNull();
  expect(await contents()).toEqual(["很好用"]);
  // The answer has removed that id, so the same text now counts as a second message.
  expect(await send("很好用")).toBeNull();
  expect(await contents()).toEqual(["很好用", "很好用"]);
});

test("one damaged entry hides no other, and an answer that is no list is no empty one", async () => {
  list([{ ...entry(7, service), pub_date: "soon" }, null, entry(6, learner)]);
  expect(await FeedbackManager.fetchFeedbackList()).toMatchObject([
    { content: "6" },
    { content: "7", timeText: "" },
  ]);
  // An empty list under a message other than "success" must be told as an error, not as an empty
  // conversation.
  phone.respond(`GET ${listPath}`, { body: { message: "error", data: [] } });
  expect(await FeedbackManager.fetchFeedbackList()).toBe("返回数据异常");
});
