import { get, type Params, post } from "@/common/util/http_util";
import { FriendInfo, UserStatus, userStatusOf } from "@/im/model/friend_info";
import { Alog } from "@/packages/zr_alog/alog";
import { Completer } from "@/toolkit/completer";
import { isMap, type JsonMap } from "@/toolkit/json";
import { textOf } from "@/toolkit/text_of";

const tag = "im_http_utils";

/** Users by their ids, or by the encoded ids that the service hands out in their place. */
interface Users {
  userIds?: readonly (string | undefined)[];
  encodeUserIds?: readonly (string | undefined)[];
  scene?: string;
}

// All answer null for a failure, which is in the log then.

/** By the id that was asked for. */
export function getUsersInfo(users: Users): Promise<Map<string, FriendInfo> | null> {
  return askAbout("/qz_user/v1/users", users, FriendInfo.fromJson);
}

/** By the id that was asked for. */
export function getUserOnlineStatus(users: Users): Promise<Map<string, UserStatus> | null> {
  return askAbout("/qz_user/v1/query_online", users, userStatusOf);
}

/** Answers "friends" and "black_list", both lists of user cards; without `needInfo` mere ids. */
export function getFriendList({ needInfo = false } = {}): Promise<JsonMap | null> {
  return ask(get, "/qz_rtc/v1/friend", { params: { need_info: needInfo ? 1 : 0 } });
}

/** What the service puts beside the app's icon when it sends a notification. */
export async function commitUnreadCount(count: number): Promise<void> {
  await ask(post, "/qz_rtc/v1/commit_unread", { params: { count } });
}

async function askAbout<T>(
  path: string,
  { userIds = [], encodeUserIds = [], scene = "user_list" }: Users,
  fromJson: (json: unknown) => T | undefined,
): Promise<Map<string, T> | null> {
  // Some ids are too long for a number.
  const ids = userIds.flatMap((id) => (id && /^[1-9]\d*$/.test(id) ? [BigInt(id)] : []));
  const encodedIds = encodeUserIds.filter((id) => !!id);
  if (ids.length + encodedIds.length === 0) return new Map();
  const params = { user_ids: ids, encode_user_ids: encodedIds, scene };
  const data = await ask(post, path, { params, headers: { "Content-Type": "application/json" } });
  const profiles = data?.profiles ?? {};
  if (!data || !isMap(profiles)) return null;
  const found = new Map<string, T>();
  for (const [id, json] of Object.entries(profiles)) {
    const user = fromJson(json);
    if (user === undefined) void Alog.error(tag, `${path} a damaged user card is left out`);
    else found.set(id, user);
  }
  return found;
}

function ask(
  send: typeof get,
  path: string,
  options: { params: Params; headers?: Record<string, string> },
): Promise<JsonMap | null> {
  const answer = new Completer<JsonMap | null>();
  const fail = (reason: string) => {
    void Alog.error(tag, `${path} ${reason}`);
    answer.complete(null);
  };
  const take = (envelope: JsonMap) => {
    const { code, data } = envelope;
    if (code !== 0) return fail(`errCode:${textOf(code)}, ${textOf(envelope)}`);
    if (data != null && !isMap(data)) throw new TypeError("data is no object");
    answer.complete(data ?? {});
  };
  void send(path, take, { ...options, errorCallback: fail });
  return answer.promise;
}
