import type { ArgsOf, PathOf } from "@/channels/service/route";
import { askFor, post } from "@/common/util/http_util";

/** Whether the service lets somebody who is not signed in into a video chat; false on failure. */
export async function canChatIfUnlogin(): Promise<boolean> {
  return (await askFor(post, "/qz_rtc/v1/can_match", ({ can }) => can === true)) === true;
}

// Each of these answers null, or a text that says why it failed.

export const addFriend = (userId: string) =>
  change("/qz_rtc/v1/friend", { target_user_id: userId });

export const acceptFriend = (userId: string) =>
  change("/qz_rtc/v1/friend_invite", { inviter: userId });

export const addIntoBlacklist = (userId: string) =>
  change("/qz_rtc/v1/black_list", { target_user_id: userId });

export const deleteBlackList = (userIds: readonly string[]) =>
  change("/qz_rtc/v1/del_black_list", { uid_list: userIds.join(",") });

const change = <P extends PathOf<"POST">>(path: P, params: ArgsOf<"POST", P>) =>
  askFor(post, path, () => null, params);

/** What the service tells the learner's friends. */
export enum ChatStatus {
  online,
  offline,
  inChat,
  outChat,
  launch,
}

export const sendOnlineStatus = (status: ChatStatus) =>
  askFor(post, "/qz_rtc/v1/online_status", () => null, { status });

export const postOnlineStatus = (status: ChatStatus): void => void sendOnlineStatus(status);
