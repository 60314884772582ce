/*
 * Turns what becomes of a popup into analytics events. Each handler offers the message type to
 * both tables, and a type without an entry in a table is skipped there, so callers need not know
 * whether theirs is a notice or a request. Notices go out as "dialog", requests under one event
 * name when shown and another when answered.
 */
import { MessageType } from "@/channels/service/messages";
import { currentCall } from "@/chat/manager/current_call";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { onQZEvent } from "@/common/util/applog";

type PopupType = number | undefined;

/** Popups that are about somebody, with what their buttons do. */
const notices: Record<number, { type: string; buttons: readonly [string, string?] }> = {
  [MessageType.chatInvitation]: { type: "video_chat", buttons: ["click_video_chat"] },
  [MessageType.mutualLike]: { type: "match", buttons: ["click_send_message", "click_video_chat"] },
};

/** Popups in which the partner of a call asks for something. */
const requests: Record<number, string> = {
  [MessageType.friendRequest]: "add_friend",
  [MessageType.challengeOnTopic]: "change_theme",
  [MessageType.exchangeRoles]: "change_role",
  [MessageType.retry]: "retry",
};

const withoutSubtitle = new Set<PopupType>([
  MessageType.retryWithoutSubtitle,
  MessageType.exchangeRolesWithoutSubtitle,
]);

/**
 * Sends nothing when the type has no entry or the button has no action. A second click on a
 * chatInvitation ends here, because its tuple holds one action and buttons[1] is undefined.
 */
function reportNotice(msgType: PopupType, action: string | undefined, reason?: string): void {
  const type = notices[msgType ?? 0]?.type;
  if (!type || !action) return;
  const extMap = reason === undefined ? { type, action } : { type, action, reason };
  onQZEvent("dialog", { extMap });
}

function reportRequest(msgType: PopupType, answer: { type: string } | { result: string }): void {
  const action = requests[msgType ?? 0];
  if (!action) return;
  // The key of the answer picks the event: { type: "show" } goes out as "video_chat_action", {
  // result: "refuse" } as "video_chat_action_result".
  const event = "type" in answer ? "video_chat_action" : "video_chat_action_result";
  // Without a current call the event still goes out, just without the common parameters. They are
  // spread first, so the fields named here win over common ones of the same name.
  const common = currentCall.value?.commonEventParams() ?? {};
  onQZEvent(event, { extMap: { ...common, enter_from: "end_chat", action, ...answer } });
}

/** Reports what becomes of the popups that come by message. */
export const ChatDialogEventUtils = {
  onShow(msgType: PopupType): void {
    reportNotice(msgType, "show");
    reportRequest(msgType, { type: "show" });
    if (withoutSubtitle.has(msgType)) {
      VideoChatEventUtil.onWithoutSubtitleDialog("no_tips_invite", "show");
    }
  },

  // The first button refuses a request, but for a notice it is the action listed first, such as
  // "click_video_chat" for an invitation.
  onFirstButtonClick(msgType: PopupType): void {
    reportNotice(msgType, notices[msgType ?? 0]?.buttons[0]);
    reportRequest(msgType, { result: "refuse" });
  },

  /** Any but the first. */
  onSecondButtonClick(msgType: PopupType): void {
    reportNotice(msgType, notices[msgType ?? 0]?.buttons[1]);
    reportRequest(msgType, { result: "accept" });
  },

  onClose(msgType: PopupType): void {
    reportNotice(msgType, "close");
    reportRequest(msgType, { result: "close" });
  },

  /** Only invitations are counted. */
  filterDialog(msgType: PopupType, reason: string): void {
    if (msgType === MessageType.chatInvitation) reportNotice(msgType, "filtered", reason);
  },
};
