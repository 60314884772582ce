/*
 * Checks how requests leave, which text a learner gets for a failure, and when a request is sent
 * again. Before each test a fresh demo phone answers the made-up path with a bare success, and the
 * tests put their own replies over that. What was sent is then read from phone.requests, and what
 * was logged from the recorded calls of the log channel.
 */
import { beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { ask, askFor, get, isRefusal, post } from "@/common/util/http_util";
import type { JsonMap } from "@/toolkit/json";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const path = "/words" as never;

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  phone.respond(`GET ${path}`, { body: { code: 0 } });
  phone.respond(`POST ${path}`, { body: { code: 0 } });
});

/**
 * Wraps the word in a list because askFor takes a bare string for a failure text. Without a word
 * it gives undefined, which askFor turns into the text for bad data.
 */
const readWord = ({ word }: JsonMap) => (word ? [word] : undefined);

const logged = () =>
  phone.calls
    .filter(({ method }) => method === "alog_error")
    .map(({ args }) => (args as { message: string }).message);

// The null is dropped, the map travels as JSON text, and signs such as & and + survive because key
// and value are encoded. When nothing is left to send, the address must not end in a bare question
// mark, hence the look at the raw url.
test("query values arrive as they were given, and those without a value are left out", async () => {
  await ask(get, path, { word: "a&b=c +#猫", none: null, filter: { level: 2 } } as never);
  expect(phone.requests.at(-1)?.query).toEqual({ word: "a&b=c +#猫", filter: '{"level":2}' });
  await ask(get, path, { none: undefined } as never);
  expect(phone.calls.findLast(({ method }) => method === "send")?.args).toMatchObject({
    url: "https://api.mirelo.example/words",
  });
});

test("a POST sends a form, or JSON where the headers say so", async () => {
  await ask(post, path, { word: "cat", none: null } as never);
  expect(phone.requests.at(-1)?.body).toEqual({ word: "cat" });
  const headers = { "Content-Type": "application/json" };
  await ask(post, path, { ids: [1, 2] } as never, { headers });
  expect(phone.requests.at(-1)?.body).toEqual({ ids: [1, 2] });
});

// The first digit of the code decides, also when the code comes as a string: 40001 and "500" lose
// the service's own words, while 0, 1001 and -1 keep them.
test.each([
  [0, "好", "好"],
  [1001, "好", "好"],
  [-1, "好", "好"],
  [40001, "no such column", "出现错误，请重试"],
  ["500", "stack trace", "网络异常，请重试"],
])("the text of code %s is fit for learners", async (code, msg, shown) => {
  phone.respond(`GET ${path}`, { body: { code, msg } });
  expect(await ask(get, path)).toEqual({ code, msg: shown });
});

// The 404 fails although its body says code 0, since the status is looked at first. A list is
// valid JSON but no map, so it fails like a page of HTML, and each case leaves one line in the
// log.
test.each([
  ["another status than 200", { status: 404, body: { code: 0 } }],
  ["a list", { body: [] }],
  ["no JSON", { body: "<html>" }],
])("%s is a failed request", async (_, reply) => {
  phone.respond(`GET ${path}`, reply);
  expect(await ask(get, path)).toBe("网络请求错误");
  expect(logged()).toHaveLength(1);
});

// A POST is not repeatable by default, so the failure comes back after a single try. The name
// holds a comma on purpose: masking must not stop there and leave the rest of it in the log.
test("without a network the request fails once, and the log holds no secret", async () => {
  phone.network("none");
  const params = { phone_num: "13812345678", real_name: "Li, Ming", page: 2 };
  expect(await ask(post, "/login" as never, params as never)).toBe("网络请求错误");
  const [line] = logged();
  expect(line).toContain("/login, params: {phone_num: ***, real_name: ***, page: 2}");
  expect(line).toContain("statusCode: 600, logId: null, reasonPhrase: No network");
});

// A success without readable data and a reply without a code both give the text for bad data and
// are no refusal. Code 1001 is a refusal even where its msg is the useless "success", because
// isRefusal goes by the code and not by the text.
test.each([
  [{ code: 0, data: { word: "cat" } }, ["cat"], false],
  [{ code: 0, data: {} }, "返回数据异常", false],
  [{ code: 0, data: ["cat"] }, "返回数据异常", false],
  [{ data: { word: "cat" } }, "返回数据异常", false],
  [{ code: 1001, msg: "没有了" }, "没有了", true],
  [{ code: 1001, msg: "success" }, "返回数据异常", true],
  [{ code: 40001, msg: "no such column" }, "出现错误，请重试", false],
  [{ code: 5000, msg: "busy" }, "网络异常，请重试", false],
  ["<html>", "网络请求错误", false],
])("the reply %j answers %s; whether the service has refused: %s", async (body, answer, isNo) => {
  phone.respond(`GET ${path}`, { body });
  expect(await askFor(get, path, readWord)).toEqual(answer);
  expect(isRefusal(await ask(get, path))).toBe(isNo);
});

// A 504 and the code 5001 both count as no answer, so the third reply is the one that is read.
// Afterwards the list is empty and 1001 comes: a refusal ends the loop at once, although mayGoOn
// still says yes.
test("what a page shows is asked for again until there is an answer, or nobody looks", async () => {
  const replies = [
    { status: 504 },
    { body: { code: 5001 } },
    { body: { code: 0, data: { word: 1 } } },
  ];
  phone.respond(`GET ${path}`, () => replies.shift() ?? { body: { code: 1001, msg: "没有了" } });
  let isOpen = true;
  const load = () => askFor(get, path, readWord, undefined, { mayGoOn: () => isOpen });
  const loaded = load();
  await expect.poll(() => replies.length).toBe(2);
  phone.network("mobile");
  expect(await loaded).toEqual([1]);
  expect(await load()).toBe("没有了");

  phone.respond(`GET ${path}`, { status: 504 });
  const unseen = load();
  // Set before the reply has come, so askFor finds nobody looking after its first try and returns
  // the failure instead of waiting for another.
  isOpen = false;
  expect(await unseen).toBe("网络请求错误");
});

// The service stays away for 180 seconds of faked time. The 60 seconds after that equal the
// longest pause askFor hands to Retries, so one more try has to fall into them.
test("what a page shows comes also after a service that was away for some minutes", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  const answer = phone.respond(`GET ${path}`, { status: 504 });
  const loaded = askFor(get, path, readWord, undefined, { mayGoOn: () => true });
  await vi.advanceTimersByTimeAsync(180_000);
  answer();
  phone.respond(`GET ${path}`, { body: { code: 0, data: { word: 1 } } });
  await vi.advanceTimersByTimeAsync(60_000);
  expect(await loaded).toEqual([1]);
});

test("what is only asked for comes although a reply got lost, but nothing is posted twice", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "performance"] });
  onTestFinished(() => void vi.useRealTimers());
  // A promise that never settles plays the lost reply: no error comes, so only a second request
  // beside the first can bring an answer.
  const lost = new Promise<never>(() => {});
  const replies = [lost, { body: { code: 0 } }];
  phone.respond(`GET ${path}`, () => replies.shift() ?? lost);
  phone.respond(`POST ${path}`, () => lost);
  const questions = [lost, { body: { code: 0 } }];
  phone.respond("POST /question", () => questions.shift() ?? lost);
  const question = ask(post, "/question" as never, undefined, { isRepeatable: true });
  const [asked, posted] = [ask(get, path), ask(post, path)];
  // Passes the first of the lossPauses, 5000 ms, but not the second one of 8000 ms after it. The
  // GET and the repeatable POST have been sent twice by now and got their second reply.
  await vi.advanceTimersByTimeAsync(6000);
  expect([await asked, await question]).toEqual([{ code: 0 }, { code: 0 }]);
  await vi.advanceTimersByTimeAsync(31_000);
  expect(await posted).toBe("网络请求错误");
  const posts = phone.requests.filter(({ method }) => method === "POST");
  // The plain POST stands there once, between the two tries of the question, although its reply
  // never came.
  expect(posts.map((request) => request.path)).toEqual(["/question", path, "/question"]);
});
