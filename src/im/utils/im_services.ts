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

export interface ImServices {
  startVideoChatByCalling(args: {
    enterFrom: string;
    targetUser: TargetUser | undefined;
  }): Promise<void>;

  acceptVideoChatInvite(args: Invitation): Promise<void>;

  /**
   * Calls a friend from the friend picker, which `closePicker` closes once it is certain. It answers
   * false when the learner has closed it before, and with it the matter.
   */
  inviteFriend(args: {
    targetUser: TargetUser;
    enterFrom: string;
    closePicker: () => boolean;
  }): Promise<void>;

  /** The id of the user to whom the learner talks. */
  callPartner(): string | undefined;

  /** What the learner practises, and the star that she has in it. */
  currentTopic(): { topicId: string; star: number } | undefined;

  /** Answers false when the friend has been blocked there. */
  openFriendDetail(args: {
    friendInfo: FriendInfo;
    enterFrom: string;
    videoChatTap?: (() => void) | undefined;
  }): Promise<boolean | undefined>;

  showChatMore(args: { userId: string; enterFrom: string; afterBlockFriend: () => void }): void;

  /** Where partners are found. */
  openPartnerDeck(): void;
}

/** What the messages ask of calls and partner pages, which fill it at the start: no call is earlier. */
export const imServices = { callPartner: () => undefined } as Partial<ImServices> as ImServices;
