import type { DataFrom } from "@/channels/service/route";
import { askFor, get, post } from "@/common/util/http_util";
import { FriendInfo, type UserStatus, userStatusOf } from "@/im/model/friend_info";
import { isMap } from "@/toolkit/json";

/** Users by their ids, or by the encoded ids that the service hands out in their place. */
interface Users {
  userIds?: readonly (string | undefined)[];
  encodeUserIds?: readonly (string | undefined)[];
  scene?: string;
}

/** By ids. */
interface FriendLists {
  friends: string[];
  /** Missing where the service has not said who is blocked. */
  blocked: string[] | undefined;
}

// All answer a text when they fail.

/** By the id that was asked for. */
export function getUsersInfo(users: Users): Promise<Map<string, FriendInfo> | string> {
  return askAbout("/qz_user/v1/users", users, FriendInfo.fromJson);
}

/** By the id that was asked for. */
export function getUserOnlineStatus(users: Users): Promise<Map<string, UserStatus> | string> {
  return askAbout("/qz_user/v1/query_online", users, userStatusOf);
}

export function getFriendList(): Promise<FriendLists | string> {
  return askFor(get, "/qz_rtc/v1/friend", readFriendLists, { need_info: 0 });
}

/** What the service puts beside the app's icon when it sends a notification. */
export function commitUnreadCount(count: number): Promise<null | string> {
  return askFor(post, "/qz_rtc/v1/commit_unread", () => null, { count });
}

function askAbout<T>(
  path: "/qz_user/v1/users" | "/qz_user/v1/query_online",
  { userIds = [], encodeUserIds = [], scene = "user_list" }: Users,
  fromJson: (json: unknown) => T | undefined,
): Promise<Map<string, T> | string> {
  // Some ids are too long for a number.
  const ids = userIds.flatMap((id) => (id && /^[1-9]\d*$/.test(id) ? [BigInt(id)] : []));
  const encodedIds = encodeUserIds.flatMap((id) => id || []);
  if (ids.length + encodedIds.length === 0) return Promise.resolve(new Map());
  const read = ({ profiles }: DataFrom<`POST ${typeof path}`>) => {
    if (profiles !== null && !isMap(profiles)) return undefined;
    const users = Object.entries(profiles ?? {}).map(([id, json]) => [id, fromJson(json)] as const);
    return new Map(users.filter((user): user is [string, T] => user[1] !== undefined));
  };
  const params = { user_ids: ids, encode_user_ids: encodedIds, scene };
  const headers = { "Content-Type": "application/json" };
  return askFor(post, path, read, params, { headers, isRepeatable: true });
}

function readFriendLists({
  friends,
  black_list,
}: DataFrom<"GET /qz_rtc/v1/friend">): FriendLists | undefined {
  const ids = idsOf(friends);
  return ids && { friends: ids, blocked: idsOf(black_list) };
}

/** Null stands for nobody, but a list in which nobody can be read says nothing. */
function idsOf(list: unknown): string[] | undefined {
  if (list === null) return [];
  if (!Array.isArray(list)) return undefined;
  const ids = list.flatMap((card) => FriendInfo.fromJson(card)?.userId ?? []);
  return ids.length > 0 || list.length === 0 ? ids : undefined;
}
