import type { EventParams } from "@/chat/manager/call_engine";
import { currentCall } from "@/chat/manager/current_call";
import { onQZEvent } from "@/common/util/applog";
import { elapsedSince } from "@/toolkit/timer";

/** A dialogue, as analytics are told of it. */
interface DialogueOfEvent {
  isMachine: boolean;
  star: number | undefined;
  challengeStar: number;
  /** From 1, the whole text, to 3, none of it. */
  tipsLevel: number;
}

const messageEntries = ["message_person_button", "message_person_card", "message_video_chat"];
const videoChat = "video_chat";
const freeChatTime = 120_000;

/** When each began; unset while it does not run. */
const started: Record<"match" | "dialogue" | "freeChat", number | undefined> = {
  match: undefined,
  dialogue: undefined,
  freeChat: undefined,
};

function report(event: string, extMap: EventParams): void {
  onQZEvent(event, { extMap });
}

const common = (): EventParams => currentCall.value?.commonEventParams() ?? {};

/** Two ways in count as the page's own. */
function renamed({ enter_from, ...rest }: EventParams): EventParams {
  const isOwn = enter_from === "app_launch" || enter_from === "score";
  return { enter_from: isOwn ? videoChat : enter_from, ...rest };
}

const partnerOf = (isMachine: boolean) => ({
  action: isMachine ? "robot" : "video",
  source: isMachine ? currentCall.value?.topic?.teacherName : undefined,
});

export const tipsOf = (level: number) => ["tips", "few_tips", "no_tips"][level - 1];

/** Reports how calls go. */
export const VideoChatEventUtil = {
  enterVideoChat(enterFrom: string | undefined, withMachine: boolean): void {
    const isMessage = messageEntries.includes(enterFrom ?? "");
    const enter_from = isMessage ? "message" : enterFrom;
    report("enter_video_chat", { enter_from, action: withMachine ? "robot" : "video" });
  },

  onStartMatchEvent(enterFrom: string | undefined): void {
    started.match = performance.now();
    report("video_chat_start_search", renamed({ enter_from: enterFrom }));
  },

  /** `timeDeviation` is what has passed since the result was there. */
  onMatchResultEvent(args: {
    enterFrom: string | undefined;
    /** Whether the learner has waited until now. */
    countStayTime: boolean;
    result: "success" | "fail" | "fail_join_room";
    reason?: "cancel" | "stop_call" | "timeout" | "not_in_chat";
    timeDeviation?: number;
  }): void {
    const { enterFrom, countStayTime, result, reason, timeDeviation = 0 } = args;
    const waited = countStayTime ? elapsedSince(started.match) - timeDeviation : 0;
    started.match = undefined;
    const params = {
      enter_from: enterFrom,
      result,
      stay_time: Math.max(waited, 0),
      ...(result === "success" && common()),
      reason,
    };
    report("video_chat_search_result", renamed(params));
  },

  onVideoChatSearchDialog(action: "show" | "keep_theme" | "change_theme"): void {
    report("video_chat_search_dialog", { action });
  },

  onQueryMachinePractice(action: "show" | "robot" | "video"): void {
    report("is_practice_with_robot", { action });
  },

  onQueryMachinePracticeWhenFailed(action: "show" | "robot" | "video"): void {
    report("fail_video_chat_dialog", { action });
  },

  onExitVideoChatDialog(action: "show" | "keep_video_chat" | "leave_video_chat"): void {
    report("exit_video_chat_dialog", { action });
  },

  onStartChatEvent({ isMachine, star, challengeStar, tipsLevel }: DialogueOfEvent): void {
    started.dialogue = performance.now();
    const params = { star, challenge_star: challengeStar, type: tipsOf(tipsLevel) };
    report("start_video_chat", renamed({ ...common(), ...partnerOf(isMachine), ...params }));
  },

  /** A dialogue ends once. */
  onEndChatEvent(args: DialogueOfEvent & { result: string; challengeSucceeded?: boolean }): void {
    if (started.dialogue === undefined) return;
    const { result, isMachine, star, challengeStar, tipsLevel, challengeSucceeded } = args;
    const params = {
      ...common(),
      ...partnerOf(isMachine),
      stay_time: elapsedSince(started.dialogue),
      result,
      type: tipsOf(tipsLevel),
      star,
      challenge_star: challengeStar,
      challenge_result: challengeSucceeded ? "success" : "fail",
    };
    started.dialogue = undefined;
    report("end_video_chat", renamed(params));
  },

  /** `round` counts the free chats of a call. */
  onStartFreeChatEvent(round: number): void {
    started.freeChat = performance.now();
    report("start_free_talk", renamed({ ...common(), type: round }));
  },

  onEndFreeChatEvent(result: string, round: number): void {
    if (started.freeChat === undefined) return;
    const stayTime = elapsedSince(started.freeChat);
    started.freeChat = undefined;
    const time = currentCall.value?.rtcConfig?.freeChatTime ?? freeChatTime;
    const isOver = stayTime >= Math.trunc(time / 1000) * 1000;
    const params = { stay_time: stayTime, result: isOver ? "finish_chat" : result, type: round };
    report("end_free_talk", renamed({ ...common(), ...params }));
  },

  onFreeChatContinue(action: "show" | "continue" | "cancel" | "no_action"): void {
    report("free_talk_continue", { ...common(), enter_from: undefined, action });
  },

  onVideoChatActionEvent(action: string, type: string): void {
    report("video_chat_action", { ...common(), enter_from: "end_chat", action, type });
  },

  onWithoutSubtitleDialog(type: string, action: string): void {
    report("no_tips_dialog", { ...common(), type, action });
  },

  onEndVideoChatDialog(operation: string, params: EventParams): void {
    report("end_video_chat_dialog", { ...params, operation });
  },

  onShareVideoChat(args: {
    enterFrom: "free_talk" | "dialog_detail";
    action: "show" | "click";
    star: number | undefined;
    platform?: string;
  }): void {
    const { enterFrom, ...rest } = args;
    report("share_video_chat", { enter_from: enterFrom, ...rest });
  },

  /** The call page has gone. */
  reset(): void {
    started.match = started.dialogue = started.freeChat = undefined;
  },
};
