import { TargetUser } from "@/im/model/call_records_match";
import type { FriendInfo } from "@/im/model/friend_info";

/** A user to call, of whom no more than the id may be known. */
export function targetUserOf(userId: string, info?: FriendInfo): TargetUser {
  const user = new TargetUser();
  user.parseTargetUserId(info?.targetUserId ?? `12:${userId}`);
  user.avatar = info?.avatar;
  return user;
}
