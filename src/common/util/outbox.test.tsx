import { beforeEach, expect, test } from "vitest";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { ask, post } from "@/common/util/http_util";
import { learnerStore } from "@/common/util/learner";
import { Outbox } from "@/common/util/outbox";
import type { JsonMap } from "@/toolkit/json";
import type { ScriptedReply } from "../../../demo/phone/http";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const path = "/done";
const account = UserAccountManager.instance;
const late: [JsonMap, string][] = [];
const outbox = new Outbox<string>({
  name: "test",
  send: (word, headers) => ask(post, path, { word }, { headers }),
  onLateReply: (reply, word) => late.push([reply, word]),
});

let phone: Phone;
let replies: ScriptedReply[];
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  account.initUserAccount();
  await account.loginStatusReady.promise;
  await account.loginWithAuthCode("+86", "13800138000", "1234", "test");
  late.length = 0;
  replies = [];
  phone.respond(`POST ${path}`, () => replies.shift() ?? { body: { code: 0, data: "taken" } });
});

const sent = () => phone.requests.filter((request) => request.path === path);
const kept = async () => (await learnerStore()).keys().filter((key) => key.startsWith("outbox/"));

test("what was done is sent until there is an answer, each time under the same id", async () => {
  replies = [{ status: 504 }, { body: { code: 5001 } }];
  const answer = outbox.post("cat");
  await expect.poll(sent).toHaveLength(1);
  expect(await kept()).toHaveLength(1);
  phone.network("mobile");
  await expect.poll(sent).toHaveLength(2);
  expect(await answer).toEqual({ code: 0, data: "taken" });
  expect(new Set(sent().map(({ headers }) => headers["x-request-id"])).size).toBe(1);
  expect(await kept()).toEqual([]);
  expect(late).toEqual([]);
});

test("what a learner did before she left is sent when she is back, and as nobody else's", async () => {
  phone.network("none");
  const answer = outbox.post("dog");
  await expect.poll(sent).toHaveLength(1);
  await account.logout();
  phone.network("wifi");
  expect(await answer).toBeUndefined();
  expect(await kept()).toEqual([]);
  expect(sent()).toHaveLength(1);

  await account.loginWithAuthCode("+86", "13800138000", "1234", "test");
  await expect.poll(() => late).toEqual([[{ code: 0, data: "taken" }, "dog"]]);
  expect(await kept()).toEqual([]);
});

test("a session that has run out refuses nothing that was done", async () => {
  replies = [{ body: { code: 1001, msg: "请先登录" } }];
  phone.answer("com.qz.mirelo/account_plugin_method", "isLogin", false);
  expect(await outbox.post("sun")).toBeUndefined();
  expect(account.isLogin).toBe(false);
  phone.answer("com.qz.mirelo/account_plugin_method", "isLogin", true);
  await account.loginWithAuthCode("+86", "13800138000", "1234", "test");
  await expect.poll(() => late).toEqual([[{ code: 0, data: "taken" }, "sun"]]);
});
