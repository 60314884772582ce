/*
 * Checks how `im_http_util` asks the service and reads its replies, with the demo phone as network
 * and log. Replies are set for each path, and the phone's recorded calls show what was sent and
 * which failures were logged.
 */
import { beforeEach, expect, test } from "vitest";
import { UserStatus } from "@/im/model/friend_info";
import { getFriendList, getUserOnlineStatus, getUsersInfo } from "@/im/utils/im_http_util";
import { type Phone, startPhone } from "../../../demo/phone/phone";

const usersPath = "/qz_user/v1/users";
let phone: Phone;

beforeEach(async () => {
  phone = await startPhone({ frame: false });
  await phone.reset();
});

const errorLines = () => JSON.stringify(phone.calls.filter((call) => call.method === "alog_error"));

test("users are asked for by whole ids, and only by those that can be users", async () => {
  // Without a usable id the answer is an empty map, and no request goes out.
  expect(await getUsersInfo({ userIds: ["0", undefined], encodeUserIds: [""] })).toEqual(new Map());
  expect(phone.requests).toEqual([]);

  // The last id is 2^53 + 1, which a number would round to 9007199254740992. The sent bytes are
  // therefore compared as text.
  const found = await getUsersInfo({ userIds: ["10001", "0", "9007199254740993"] });
  expect([...(found ?? [])].map(([id, info]) => [id, info.nickName])).toEqual([
    ["10001", "小鹿不迷路"],
  ]);
  const sent = phone.calls.find((call) => call.channel === "kw_network")?.args as {
    body: BufferSource;
  };
  expect(new TextDecoder().decode(sent.body)).toBe(
    '{"user_ids":[10001,9007199254740993],"encode_user_ids":[],"scene":"user_list"}',
  );
});

test("a damaged card costs only itself, a refused request is a failure", async () => {
  // User 8 lacks an id and 9 is null, so both cards are left out while 7 remains.
  const profiles = { 7: { user_id: 7 }, 8: { nick_name: "nobody" }, 9: null };
  phone.respond(`POST ${usersPath}`, { body: { code: 0, data: { profiles } } });
  expect([...((await getUsersInfo({ userIds: ["7", "8"] })) ?? new Map()).keys()]).toEqual(["7"]);

  // The code is compared strictly: the text "0" is not the number 0 and counts as a refusal.
  phone.respond(`POST ${usersPath}`, { body: { code: "0", data: { profiles } } });
  expect(await getUsersInfo({ userIds: ["7"] })).toBeNull();
  expect(errorLines()).toContain(`${usersPath} errCode:0, {code: 0`);
  // Without a network the answer is null as well, and the log names the path.
  phone.network("none");
  expect(await getFriendList()).toBeNull();
  expect(errorLines()).toContain("/qz_rtc/v1/friend 网络请求错误");
});

test("a reply without data has no answers", async () => {
  phone.respond("GET /qz_rtc/v1/friend", { body: { code: 0 } });
  expect(await getFriendList()).toEqual({});
  // A card without a status is not damaged but means offline.
  const profiles = { 7: { online_status: 5 }, 8: {} };
  phone.respond("POST /qz_user/v1/query_online", { body: { code: 0, data: { profiles } } });
  expect(await getUserOnlineStatus({ userIds: ["7", "8"] })).toEqual(
    new Map([
      ["7", UserStatus.inChat],
      ["8", UserStatus.offline],
    ]),
  );
});
