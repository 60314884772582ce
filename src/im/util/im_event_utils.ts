/*
 * Builds the analytics events for the message list, chat pages, pushes and new friends, and sends
 * each through onQZEvent. Events about a list entry share one description, made from the
 * conversation and the current IM user; the others take their facts from the caller. User types
 * come from the user manager's in-memory lookup or a passed FriendInfo, and stay undefined when
 * nobody is found. Nothing here keeps state, so the counts of a visit must be gathered by the chat
 * page.
 */
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { onQZEvent } from "@/common/util/applog";
import { UserInfoManager } from "@/im/manager/user_info_manager";
import type { FriendInfo } from "@/im/model/friend_info";
import {
  conversationFunctionType,
  FunctionType,
  getSenderIdFromConversation,
} from "@/im/util/im_utils";
import { IMClient } from "@/packages/zr_im/im_client";
import type { Conversation } from "@/packages/zr_im/model/im_conversation";

/** What a chat page knows of the visit to it. */
interface ChatVisit {
  enterFrom: string;
  userInfo: FriendInfo | undefined;
  /**
   * The three counts are totals for one visit, reported together when the page is left.
   */
  sendTextCount: number;
  sendVideoChatCardCount: number;
  sendVideoChatButtonCount: number;
}

/**
 * Partial on purpose of the fallback: a kind without an entry, such as an ordinary chat or a
 * silent notice, is reported as message_person.
 */
const conversationTypes: Partial<Record<FunctionType, string>> = {
  [FunctionType.friendRequest]: "message_new_friend",
  [FunctionType.videoChatRequest]: "message_video_chat",
  [FunctionType.systemNotice]: "message_system",
};

function eventConversationType(conversation: Conversation): string {
  // The kind depends on who the partner is, which can be told only by knowing the learner's own
  // id.
  const kind = conversationFunctionType(conversation, IMClient.userId);
  return conversationTypes[kind] ?? "message_person";
}

/** Reports how the messages are used. What has no value is left out. */
export const IMEventUtils = {
  onDeleteMessageItem(args: { conversation: Conversation; action: "click" | "delete" }): void {
    const { conversation, action } = args;
    // The action is added after the shared fields, so the event has the same type, badge and
    // user_type as an entry event.
    onQZEvent("delete_message_item", { extMap: { ...describe(conversation), action } });
  },

  onEnterMessageItem({ conversation }: { conversation: Conversation }): void {
    onQZEvent("enter_message_item", { extMap: describe(conversation) });
  },

  onClickPushEvent({ msgType, fromApp = false }: { msgType: string; fromApp?: boolean }): void {
    // Without fromApp a push counts as sent by the server.
    const source = fromApp ? "APP" : "server";
    onQZEvent("click_push", { extMap: { type: msgType, source } });
  },

  onNewFriendEvent(args: {
    source: string;
    isAcceptor?: boolean;
    /** One of the two says who it is. */
    userId?: string | undefined;
    userInfo?: FriendInfo | undefined;
  }): void {
    const { source, isAcceptor = false, userId } = args;
    // A passed userInfo wins; the id is looked up only without one. If neither leads to a friend,
    // friend_type is undefined and the event is still sent.
    const friend = args.userInfo ?? UserInfoManager.instance.userInfo(userId);
    onQZEvent("new_friend", {
      extMap: {
        source,
        type: isAcceptor ? "accept" : "add",
        user_type: UserAccountManager.instance.curUserTypeString,
        friend_type: friend?.userType,
      },
    });
  },

  onMoreActionEvent(args: {
    /**
     * The action tells the step taken, the type which entry of the menu it concerns.
     */
    action: "click" | "delete";
    enterFrom: string;
    type: "tip_off" | "black";
  }): void {
    const { action, enterFrom, type } = args;
    onQZEvent("more_action", { extMap: { enter_from: enterFrom, type, action } });
  },

  onTextMessageEvent(action: "click" | "send"): void {
    onQZEvent("text_message", { extMap: { action } });
  },

  // Takes just the two facts known on arrival; the counts follow in onLeaveMessagePerson.
  onEnterMessagePerson({ enterFrom, userInfo }: Pick<ChatVisit, "enterFrom" | "userInfo">): void {
    const extMap = { enter_from: enterFrom, user_type: userInfo?.userType };
    onQZEvent("enter_message_person", { extMap });
  },

  onLeaveMessagePerson(visit: ChatVisit): void {
    onQZEvent("leave_message_person", {
      extMap: {
        enter_from: visit.enterFrom,
        user_type: visit.userInfo?.userType,
        send_text: visit.sendTextCount,
        send_video_chat_card: visit.sendVideoChatCardCount,
        send_video_chat_button: visit.sendVideoChatButtonCount,
      },
    });
  },
};

/** "badge" is the host's count. */
function describe(conversation: Conversation) {
  // The partner is whichever side of the conversation is not the current IM user. Someone the
  // manager doesn't hold leaves user_type undefined, while type and badge are still reported.
  const partner = getSenderIdFromConversation(conversation, IMClient.userId);
  return {
    type: eventConversationType(conversation),
    badge: conversation.unreadCount,
    user_type: UserInfoManager.instance.userInfo(partner)?.userType,
  };
}
