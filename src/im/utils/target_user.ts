import { TargetUser } from "@/im/model/call_records_match";

/** A user to call, of whom no more than the id may be known. */
export function targetUserOf(userId: string, avatar?: string): TargetUser {
  const user = new TargetUser();
  user.parseTargetUserId(`12:${userId}`);
  user.avatar = avatar;
  return user;
}
