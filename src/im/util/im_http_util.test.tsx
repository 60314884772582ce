/*
 * Checks the user, friend and online-status requests against a demo phone that records traffic and
 * can be given replies. Each request function answers parsed data on success and a text on
 * failure, so the tests tell the two apart by type. Replies are set per route just before the call
 * they are meant for.
 */
import { beforeEach, expect, test } from "vitest";
import { UserStatus } from "@/im/model/friend_info";
import { getFriendList, getUserOnlineStatus, getUsersInfo } from "@/im/util/im_http_util";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const usersPath = "/qz_user/v1/users";
let phone: Phone;

// A fresh, reset phone for each test keeps recorded requests and set replies from leaking into the
// next.
beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
});

/**
 * Code 0 is the default because it marks success; a test passes another to have the reply refused.
 */
const answer = (route: string, data: unknown, code: unknown = 0) =>
  phone.respond(route, { body: { code, data } });

test("users are asked for by whole ids, and only by those that can be users", async () => {
  // No id here is usable, so the empty map comes back without a request.
  expect(await getUsersInfo({ userIds: ["0", undefined], encodeUserIds: [""] })).toEqual(new Map());
  expect(phone.requests).toEqual([]);

  // 9007199254740993 is 2^53 + 1, which a JavaScript number can't hold exactly.
  const found = await getUsersInfo({ userIds: ["10001", "0", "9007199254740993"] });
  expect(found).toMatchObject(new Map([["10001", { nickName: "小鹿不迷路" }]]));
  const sent = phone.calls.find((call) => call.channel === "kw_network")?.args as {
    body: BufferSource;
  };
  // The raw text is compared because parsing it would round the long id and hide a loss of digits.
  expect(new TextDecoder().decode(sent.body)).toBe(
    '{"user_ids":[10001,9007199254740993],"encode_user_ids":[],"scene":"user_list"}',
  );
});

test("a damaged card costs only itself, a refused or empty reply is a failure", async () => {
  const profiles = { 7: { user_id: 7 }, 8: { nick_name: "nobody" }, 9: null };
  const ask = () => getUsersInfo({ userIds: ["7", "8"] });
  answer(`POST ${usersPath}`, { profiles });
  // Card 8 has no user_id and card 9 is null, so both are skipped while 7 is kept.
  expect([...((await ask()) as Map<string, unknown>).keys()]).toEqual(["7"]);
  answer(`POST ${usersPath}`, { profiles: null });
  expect(await ask()).toEqual(new Map());
  // The code is compared strictly: the text "0" is not the number 0 and counts as a refusal.
  answer(`POST ${usersPath}`, { profiles }, "0");
  expect(await ask()).toBeTypeOf("string");
  answer(`POST ${usersPath}`, undefined);
  expect(await ask()).toBeTypeOf("string");
});

test("only a service that says so knows nobody", async () => {
  const route = "GET /qz_rtc/v1/friend";
  answer(route, { friends: [{ user_id: 7 }, {}], black_list: null });
  // The card without an id is skipped, and a null black_list means nobody is blocked.
  expect(await getFriendList()).toEqual({ friends: ["7"], blocked: [] });
  answer(route, { friends: null });
  // Null friends are an empty list, but the missing black_list leaves blocked unknown, not empty.
  expect(await getFriendList()).toEqual({ friends: [], blocked: undefined });
  // Missing data, a missing friend list, an object in its place and a list with no readable card
  // all fail.
  for (const data of [undefined, { black_list: [] }, { friends: {} }, { friends: [{}] }]) {
    answer(route, data);
    expect(await getFriendList()).toBeTypeOf("string");
  }
});

test("a state beyond the known ones reads as the nearest one", async () => {
  // State 5 is read as inChat, and a profile without a state as offline.
  answer("POST /qz_user/v1/query_online", { profiles: { 7: { online_status: 5 }, 8: {} } });
  expect(await getUserOnlineStatus({ userIds: ["7", "8"] })).toEqual(
    new Map([
      ["7", UserStatus.inChat],
      ["8", UserStatus.offline],
    ]),
  );
});
