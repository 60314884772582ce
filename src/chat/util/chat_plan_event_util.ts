/*
 * Reports how the learner sets, keeps and shares a plan for calls, reading the plan and never
 * changing it. Events with a reminder time go through formatTime, which may wait for the push
 * permission, so they are sent some time after the call; the others are sent before their function
 * returns.
 */
import type { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { hasPushPermission } from "@/common/manager/push_config_manager";
import { onQZEvent } from "@/common/util/applog";

// What the learner does with her plan for calls.

const noReminder = "9999";
/**
 * Reads the plan as it is at the moment of the call: a first plan counts as "create" only while
 * chatCount is still 0.
 */
const kindOfSetting = ({ chatCount }: ChatPlanManager) => (chatCount > 0 ? "modify" : "create");

/** "0905" for 9:5. */
async function formatTime(plan: ChatPlanManager, time: string | undefined): Promise<string> {
  // The permission is asked for last, and only when there is a time and push is not disabled. A
  // check that fails counts as no permission, so a report is not lost over it.
  const isOff = !time || plan.disablePush || !(await hasPushPermission().catch(() => false));
  if (isOff) return noReminder;
  // Seconds are cut off by the slice below: "20:15:30" becomes "201530" and then "2015".
  const digits = time.split(":").map((part) => part.padStart(2, "0"));
  return digits.join("").slice(0, 4);
}

export function onClickVideoChatPlan(plan: ChatPlanManager, enterFrom: string): void {
  const type = plan.hasAcquiredRedPacket ? "finish" : "unfinished";
  onQZEvent("my_video_chat_plan", { extMap: { enter_from: enterFrom, type } });
}

export function onVideoChatPlanDialogShow(plan: ChatPlanManager, enterFrom: string): void {
  const extMap = { type: kindOfSetting(plan), enter_from: enterFrom };
  onQZEvent("video_chat_plan_dialog_show", { extMap });
}

/**
 * The count and the time are those passed by the caller, not the plan's own, so they may differ
 * from what the plan holds, also when the action is "cancel".
 */
export async function onVideoChatPlanDialogClose(
  plan: ChatPlanManager,
  enterFrom: string,
  { isSaved, count, time }: { isSaved: boolean; count: number; time: string | undefined },
): Promise<void> {
  const type = kindOfSetting(plan);
  const extMap = {
    type,
    action: isSaved ? "save_plan" : "cancel",
    video_chat_num: count,
    remind_time: await formatTime(plan, time),
    enter_from: enterFrom,
  };
  onQZEvent("video_chat_plan_dialog_close", { extMap });
}

export async function onVideoChatPlanProgress(plan: ChatPlanManager): Promise<void> {
  // Both are read before the wait in formatTime, so that they belong to the same moment even if
  // the plan changes meanwhile.
  const { chatCount, pushTime } = plan;
  const extMap = {
    is_make_plan: chatCount > 0 ? "yes" : "no",
    video_chat_num: chatCount,
    remind_time: await formatTime(plan, pushTime),
  };
  onQZEvent("video_chat_plan_progress", { extMap });
}

/** Reports that the day's plan has been kept. */
export async function onFinishVideoChatPlan(plan: ChatPlanManager): Promise<void> {
  const { chatCount, pushTime, totalDays } = plan;
  const extMap = {
    video_chat_num: chatCount,
    remind_time: await formatTime(plan, pushTime),
    learning_time: totalDays,
  };
  onQZEvent("finish_video_chat_plan", { extMap });
}

/** The row of a share was shown, or one of its targets was tapped. */
export function onShareVideoChatPlan(enterFrom: string, platform?: string): void {
  const action = platform === undefined ? "show" : "click";
  // Without a platform the spread gets false and adds nothing, so the key is absent from a "show"
  // event rather than undefined.
  const extMap = { action, enter_from: enterFrom, ...(platform !== undefined && { platform }) };
  onQZEvent("share_video_chat_plan", { extMap });
}

export function onShareLearningRecord(platform?: string): void {
  const action = platform === undefined ? "show" : "click";
  const extMap = { action, ...(platform !== undefined && { platform }) };
  onQZEvent("share_learning_record", { extMap });
}
