/*
 * Reads the events as they reach the host's channel, with the parameters as JSON text, and checks
 * what onQZEvent adds to them: paid state, sign-in state and, only when signed in, the learner.
 */
import { beforeEach, expect, test } from "vitest";
import { applogChannel } from "@/channels/applog";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { User } from "@/common/model/user";
import { onQZEvent } from "@/common/util/applog";
import { type Phone, startPhone } from "../../../demo/phone/phone";

let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
});

/**
 * Gives the raw text, because JSON.parse would round a long id and hide the very digits under
 * test.
 */
function lastJson(): { event: string; extJsonStr: string } {
  const call = phone.calls.findLast(({ channel }) => channel === applogChannel.name);
  return call?.args as { event: string; extJsonStr: string };
}

function lastEvent(): unknown {
  const { event, extJsonStr } = lastJson();
  return [event, JSON.parse(extJsonStr)];
}

test("an event says whether somebody is signed in, and who", async () => {
  const account = UserAccountManager.instance;
  // Null is taken out, an empty string stays, and the caller's own `login` is overwritten.
  onQZEvent("tap", { extMap: { from: "", gone: null, login: "mine" } });
  expect(lastEvent()).toEqual(["tap", { from: "", paidUser: "false", login: "false" }]);

  // Signed in without a user yet: the id falls back to 0 and the name to an empty string.
  account.isLogin = true;
  onQZEvent("tap");
  const nobody = { user_id: 0, username: "", account_type: "" };
  expect(lastEvent()).toEqual(["tap", { paidUser: "false", login: "true", ...nobody }]);

  await account.oneKeyLogin();
  onQZEvent("tap");
  const user = { user_id: 12000001, username: "小米粒", account_type: "normal" };
  expect(lastEvent()).toEqual(["tap", { paidUser: "true", login: "true", ...user }]);
});

test("an id too long for a number is reported digit for digit", async () => {
  const account = UserAccountManager.instance;
  account.isLogin = true;
  await account.updateUser(new User({ userId: "7312345678901234567" }), { store: false });
  onQZEvent("tap");
  // Above 2^53 the id travels as a bigint. A digit right after the colon shows that it is a number
  // and not a quoted string.
  expect(lastJson().extJsonStr).toContain('"user_id":7312345678901234567,');
});

test("parameters that are no JSON do not hold back the event", () => {
  const extMap: Record<string, unknown> = {};
  // A map that contains itself cannot be written as JSON; the event must still go out, with null
  // for its parameters.
  extMap.self = extMap;
  onQZEvent("tap", { extMap });
  expect(lastEvent()).toEqual(["tap", null]);
});
