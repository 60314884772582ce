import { UserAccountManager } from "@/common/manager/user_account_manager";
import type { User } from "@/common/model/user";
import { currentSceneName } from "@/common/util/common_page_observer";
import { learnerStore } from "@/common/util/learner";
import {
  needSupplement,
  type ProfileSupplementConfig,
  supplementConfigs as configs,
} from "@/mine/model/profile_supplement_config";

export interface SupplementOccasion {
  /** The way by which the learner comes. */
  enterFrom: string;
  fromVideoChat: boolean;
  fromLogin: boolean;
}

const videoChatEntries = new Map<string, ProfileSupplementConfig>([
  ["video_chat_invite_link", configs.videoChatInviteLink],
  ["video_chat", configs.videoChatPage],
  ["message", configs.normal],
  ["dialog_video_chat", configs.videoChatMatch],
  ["dialog_match", configs.videoChatMatch],
  ["message_video_chat", configs.videoChatMatch],
  ["detail_page", configs.videoChatMatch],
  ["notification", configs.videoChatMatch],
  ["message_person_card", configs.videoChatMatch],
  ["message_person_button", configs.videoChatMatch],
  ["spoken_English", configs.videoChatLikeDislike],
  ["video_chat_entrance_button", configs.videoChatBirthday],
  ["video_chat_share_button", configs.videoChatBirthday],
]);

const freeEntries = ["redeem_windows", "report", "OneKeyLoginPage"];

export async function supplementConfigFactory(
  occasion: SupplementOccasion,
): Promise<ProfileSupplementConfig> {
  const { enterFrom, fromVideoChat, fromLogin } = occasion;
  if (fromVideoChat) return configOfMatches();
  if (fromLogin && enterFrom !== "spoken_English") return configs.none;
  if (freeEntries.includes(enterFrom)) return configs.none;
  return videoChatEntries.get(enterFrom) ?? configs.normal;
}

/** The more often the learner has been matched, the more is asked for. */
async function configOfMatches(): Promise<ProfileSupplementConfig> {
  const matchedAgain = (await learnerStore()).getBool("has_video_chat");
  if (matchedAgain === undefined) return configs.none;
  return matchedAgain ? configs.videoChatMatch : configs.secondTimeVideoChat;
}

/** Whether the learner must complete the profile before going on. */
export async function checkNeedSupplement(occasion: SupplementOccasion): Promise<boolean> {
  const { user } = UserAccountManager.instance;
  if (!user || currentSceneName() === "ProfileSupplementPage") return false;
  const isForVideoChat = videoChatEntries.has(occasion.enterFrom);
  if (!user.needExtraInfo && !(isForVideoChat && !user.birthday)) return false;
  if (isForVideoChat && isKnownMinor(user)) return false;
  return needSupplement(await supplementConfigFactory(occasion), user);
}

/** Without a birthday nobody knows. */
function isKnownMinor(user: User): boolean {
  return (user.underage ?? user.birthday !== undefined) && user.isUnderage;
}
