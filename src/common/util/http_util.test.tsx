import { beforeEach, expect, test } from "vitest";
import {
  advancedGet,
  advancedGetWithDetail,
  ask,
  askFor,
  get,
  isRefusal,
  post,
} from "@/common/util/http_util";
import { asText, type JsonMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const path = "/words";

let phone: Phone;
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  phone.respond(`GET ${path}`, { body: { code: 0 } });
  phone.respond(`POST ${path}`, { body: { code: 0 } });
});

const logged = () =>
  phone.calls
    .filter(({ method }) => method === "alog_error")
    .map(({ args }) => (args as { message: string }).message);

/** What the callbacks of a plain request heard. */
async function outcome(reply: { status?: number; body?: unknown }): Promise<unknown[]> {
  phone.respond(`GET ${path}`, reply);
  const heard: unknown[] = [];
  await get(path, (envelope) => heard.push(envelope), {
    errorCallback: (message) => heard.push(message),
  });
  return heard;
}

test("query values arrive as they were given, and those without a value are left out", async () => {
  const params = { word: "a&b=c +#猫", none: null, filter: { level: 2 } };
  await get(path, undefined, { params });
  expect(phone.requests.at(-1)?.query).toEqual({ word: "a&b=c +#猫", filter: '{"level":2}' });
  expect(params).not.toHaveProperty("none");
  await get(path, undefined, { params: { none: undefined } });
  expect(phone.calls.findLast(({ method }) => method === "send")?.args).toMatchObject({
    url: "https://api.mirelo.example/words",
  });
});

test("a POST sends a form, or JSON where the headers say so", async () => {
  const params = { word: "cat", none: null };
  await post(path, undefined, { params });
  expect(phone.requests.at(-1)?.body).toEqual({ word: "cat" });
  await post(path, undefined, {
    params: { ids: [1, 2] },
    headers: { "Content-Type": "application/json" },
  });
  expect(phone.requests.at(-1)?.body).toEqual({ ids: [1, 2] });
});

test.each([
  [0, "好", "好"],
  [1001, "好", "好"],
  [-1, "好", "好"],
  [40001, "no such column", "出现错误，请重试"],
  ["500", "stack trace", "网络异常，请重试"],
])("the text of code %s is fit for learners", async (code, msg, shown) => {
  expect(await outcome({ body: { code, msg } })).toEqual([{ code, msg: shown }]);
});

test.each([
  ["another status than 200", { status: 404, body: { code: 0 } }],
  ["a list", { body: [] }],
  ["no JSON", { body: "<html>" }],
])("%s is a failed request", async (_, reply) => {
  expect(await outcome(reply)).toEqual(["网络请求错误"]);
  expect(logged()).toHaveLength(1);
});

test("without a network the request fails once, and the log holds no secret", async () => {
  phone.network("none");
  const failures: string[] = [];
  await post("/login", undefined, {
    params: { phone_num: "13812345678", auth_code: "4711", page: 2 },
    errorCallback: (message) => failures.push(message),
  });
  expect(failures).toEqual(["网络请求错误"]);
  const [line] = logged();
  expect(line).toContain("/login, params: {phone_num: ***, auth_code: ***, page: 2}");
  expect(line).toContain("statusCode: 600, logId: null, reasonPhrase: No network");
});

test("a callback that fails is followed by the error callback", async () => {
  const failures: string[] = [];
  const callback = () => {
    throw new Error("unexpected word");
  };
  await get(path, callback, { errorCallback: (message) => failures.push(message) });
  expect(failures).toEqual(["网络请求错误"]);
  expect(logged()[0]).toContain('exception: Error: unexpected word, response: {"code":0}');
});

const word = (data: JsonMap) => asText(data.word);

test.each([
  [{ code: 0, data: { word: "cat" } }, "built cat"],
  [{ code: 0, msg: "fine", data: {} }, "failed 返回数据异常"],
  [{ code: 1001, msg: "没有了" }, "failed 没有了"],
  [{ code: 1001 }, "failed 返回数据异常"],
  [{ code: "0", data: { word: "cat" } }, "failed 网络请求错误"],
  [{ code: 0, data: ["cat"] }, "failed 网络请求错误"],
])("the envelope %j ends as: %s", async (body, end) => {
  phone.respond(`GET ${path}`, { body });
  const heard: string[] = [];
  await advancedGet(path, word, (data) => heard.push(`built ${data}`), {
    onFailure: (message) => heard.push(`failed ${message}`),
  });
  expect(heard).toEqual([end]);
});

test("who tolerates an empty reply gets null; who wants the details gets every code", async () => {
  const heard: unknown[] = [];
  phone.respond(`GET ${path}`, { body: { code: 0, data: {} } });
  await advancedGet(path, word, (data) => heard.push(data), { nullResultTolerance: true });
  phone.respond(`GET ${path}`, { body: { code: 1001, msg: "没有了" } });
  await advancedGetWithDetail(path, word, (result) => heard.push(result));
  expect(heard).toEqual([null, { code: 1001, msg: "没有了", data: null }]);
});

test.each([
  [{ code: 0, data: { word: "cat" } }, "cat!", false],
  [{ code: 0, data: {} }, "返回数据异常", false],
  [{ code: 0, data: ["cat"] }, "返回数据异常", false],
  [{ data: { word: "cat" } }, "返回数据异常", false],
  [{ code: 1001, msg: "没有了" }, "没有了", true],
  [{ code: 1001, msg: "success" }, "返回数据异常", true],
  [{ code: 40001, msg: "no such column" }, "出现错误，请重试", true],
  [{ code: 5000, msg: "busy" }, "网络异常，请重试", false],
  ["<html>", "网络请求错误", false],
])("the reply %j answers %s; whether the service has refused: %s", async (body, answer, isNo) => {
  phone.respond(`GET ${path}`, { body });
  expect(await askFor(get, path, (data) => (data.word ? `${textOf(data.word)}!` : undefined))).toBe(
    answer,
  );
  expect(isRefusal(await ask(get, path))).toBe(isNo);
});
