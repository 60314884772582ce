import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { FeedbackManager } from "@/mine/manager/feedback_manager";
import { Preferences } from "@/toolkit/preferences";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const listPath = "/feedback/2/list/";
const learner = 0;
const service = 1;

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
  await (await Preferences.instance()).remove("last_feedback_id");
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
  expect(phone.requests).toEqual([]);

  list([entry(7, service), entry(6, learner)], entry(1, learner));
  const items = await FeedbackManager.fetchFeedbackList();
  expect(items.map(({ content }) => content)).toEqual(["1", "6", "7"]);
  expect(items.map(({ type }) => type)).toEqual([service, learner, service]);
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(false);

  list([entry(8, learner)]);
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(false);
  list([entry(9, service)], entry(1, service));
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(true);
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(false);
  expect(phone.requests.at(-1)?.query.count).toBe("1");
});

test("the service answers a message", async () => {
  vi.useFakeTimers({ toFake: ["Date"] });
  expect(await FeedbackManager.postFeedbackMessage("很好用", "", [])).toBe(true);
  expect((await FeedbackManager.fetchFeedbackList()).at(-1)?.content).toBe("很好用");
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(false);
  vi.setSystemTime(Date.now() + 60_000);
  expect(await FeedbackManager.checkHasFeedbackReply()).toBe(true);
});

test.each([
  { name: "no success", body: { message: "error", data: [] } },
  { name: "an entry without a date", body: { message: "success", data: [{ id: 1 }] } },
])("a list with $name fails", async ({ body }) => {
  phone.respond(`GET ${listPath}`, { body });
  await expect(FeedbackManager.fetchFeedbackList()).rejects.toThrow("返回数据异常");
});
