import { beforeEach, expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { signIn } from "@/common/testing_learner";
import { ask, post } from "@/common/util/http_util";
import { learnerStore } from "@/common/util/learner";
import { Outbox } from "@/common/util/outbox";
import { serviceClock } from "@/common/util/service_clock";
import { Completer } from "@/toolkit/completer";
import type { JsonMap } from "@/toolkit/json";
import type { ScriptedReply } from "../../../demo/phone/http";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const path = "/done" as never;
const account = UserAccountManager.instance;
const late: [JsonMap, string][] = [];
const outbox = new Outbox<string, unknown>({
  name: "test",
  send: (word, headers) => ask(post, path, { word } as never, { headers }),
  onLateReply: (reply, word) => late.push([reply, word]),
});

let phone: Phone;
let replies: ScriptedReply[];
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await signIn();
  late.length = 0;
  replies = [];
  phone.respond(`POST ${path}`, () => replies.shift() ?? { body: { code: 0, data: "taken" } });
});

const sent = () => phone.requests.filter((request) => request.path === path);
const kept = async () => (await learnerStore()).keys().filter((key) => key.startsWith("outbox/"));

test("what was done is sent until there is an answer, each time under the same id", async () => {
  replies = [{ status: 504 }, { body: { code: 5001 } }];
  const answer = outbox.post("cat");
  await expect.poll(sent).not.toEqual([]);
  expect(await kept()).toHaveLength(1);
  phone.network("mobile");
  expect(await answer).toEqual({ code: 0, data: "taken" });
  expect(sent()).toHaveLength(3);
  expect(new Set(sent().map(({ headers }) => headers["x-request-id"])).size).toBe(1);
  expect(await kept()).toEqual([]);
  expect(late).toEqual([]);
});

test("what a learner did before she left is sent when she is back, and as nobody else's", async () => {
  phone.network("none");
  const answer = outbox.post("dog");
  await expect.poll(sent).not.toEqual([]);
  await account.logout();
  const { length } = sent();
  phone.network("wifi");
  expect(await answer).toBeUndefined();
  expect(await kept()).toEqual([]);
  expect(sent()).toHaveLength(length);

  await signIn();
  await expect.poll(() => late).toEqual([[{ code: 0, data: "taken" }, "dog"]]);
  expect(await kept()).toEqual([]);
});

test("a session that has run out refuses nothing that was done", async () => {
  replies = [{ body: { code: 1001, msg: "请先登录" } }];
  phone.answer("com.qz.mirelo/account_plugin_method", "isLogin", false);
  expect(await outbox.post("sun")).toBeUndefined();
  expect(account.isLogin).toBe(false);
  phone.answer("com.qz.mirelo/account_plugin_method", "isLogin", true);
  await signIn();
  await expect.poll(() => late).toEqual([[{ code: 0, data: "taken" }, "sun"]]);
});

test("an answer that comes when she has gone is hers once she is back", async () => {
  const held = new Completer();
  phone.respond(`POST ${path}`, async () => {
    await held.promise;
    return { body: { code: 0, data: "taken" } };
  });
  const answer = outbox.post("fox");
  await expect.poll(sent).toHaveLength(1);
  await account.logout();
  held.complete();
  expect(await answer).toBeUndefined();
  await signIn();
  await expect.poll(() => late).toEqual([[{ code: 0, data: "taken" }, "fox"]]);
  expect(new Set(sent().map(({ headers }) => headers["x-request-id"])).size).toBe(1);
  expect(await kept()).toEqual([]);
});

test("a refusal counts although the host does not say whether she is still signed in", async () => {
  const refusal = { code: 1013, msg: "对话已结束" };
  replies = [{ body: refusal }];
  phone.answer("com.qz.mirelo/account_plugin_method", "isLogin", () => new Promise(() => {}));
  expect(await outbox.post("hen")).toEqual(refusal);
});

test("only what the service's clock calls old is given up, and what cannot be read is no burden", async () => {
  const month = 31 * 24 * 3_600_000;
  const letter = { id: "1", item: "owl", time: Date.now() - month };
  const store = await learnerStore();
  await store.setString("outbox/test/0", '{"id"');
  await store.setString("outbox/test/1", JSON.stringify(letter));
  replies = [{ status: 500 }, { status: 500 }, { status: 500 }];
  await account.logout();
  await signIn();
  await expect.poll(sent).not.toEqual([]);
  phone.network("mobile");
  await expect.poll(() => sent().length).toBeGreaterThan(1);
  expect(await kept()).toEqual(["outbox/test/1"]);
  serviceClock.learn(Date.now(), { sentAt: performance.now(), precision: 1 });
  phone.network("wifi");
  await expect.poll(kept).toEqual([]);
  expect(late).toEqual([]);
});
