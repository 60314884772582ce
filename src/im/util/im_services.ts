import { slot } from "@/common/util/slot";
import type { TargetUser } from "@/im/model/call_records_match";
import type { FriendInfo } from "@/im/model/friend_info";
import type { Message } from "@/packages/zr_im/model/im_message";

interface Invitation {
  enterFrom: string;
  roomId: string | undefined;
  /** Without one the partner is known by `encryptUserId`. */
  targetUser?: TargetUser | undefined;
  encryptUserId?: string | undefined;
  scene?: number | undefined;
  topicId?: string | undefined;
  /** The invitation itself, or its id, is marked as read. */
  message?: Message | undefined;
  msgId?: string | undefined;
  fromDialog?: boolean;
}

/** What the messages ask of calls and partner pages. */
export const imServices = {
  startVideoChatByCalling:
    slot<(args: { enterFrom: string; targetUser: TargetUser | undefined }) => Promise<void>>(
      "startVideoChatByCalling",
    ),

  acceptVideoChatInvite: slot<(args: Invitation) => Promise<void>>("acceptVideoChatInvite"),

  /**
   * Calls a friend from the friend picker, which `closePicker` closes once it is certain. It answers
   * false when the learner has closed it before, and with it the matter.
   */
  inviteFriend:
    slot<
      (args: {
        targetUser: TargetUser;
        enterFrom: string;
        closePicker: () => boolean;
      }) => Promise<void>
    >("inviteFriend"),

  /** Answers false when the friend has been blocked there. */
  openFriendDetail:
    slot<
      (args: {
        friendInfo: FriendInfo;
        enterFrom: string;
        videoChatTap?: (() => void) | undefined;
      }) => Promise<boolean | undefined>
    >("openFriendDetail"),

  showChatMore:
    slot<(args: { userId: string; enterFrom: string; afterBlockFriend: () => void }) => void>(
      "showChatMore",
    ),

  /** Where partners are found. */
  openPartnerDeck: slot<() => void>("openPartnerDeck"),
};

/** What they must know of the running call, which tells it once there can be one. */
export const callFacts = {
  /** The id of the user to whom the learner talks. */
  partner: (): string | undefined => undefined,
  /** What the learner practises, and the star that she has in it. */
  topic: (): { topicId: string; star: number } | undefined => undefined,
};
