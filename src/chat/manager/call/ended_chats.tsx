import { AllMissionManager } from "@/chat/manager/all_mission_manager";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { currentCall } from "@/chat/manager/current_call";
import { getUserEnglishLevel, topicStarChanges } from "@/chat/manager/game_progress_manager";
import type { ChatPlanFinishRedPacket } from "@/chat/model/chat_plan_finish_red_packet";
import {
  endChat,
  endGame,
  type EndOfChatReply,
  getTopicInfo,
  readEarned,
} from "@/chat/util/call_api";
import { onFinishVideoChatPlan } from "@/chat/util/chat_plan_event_util";
import { inTime } from "@/chat/util/chat_request";
import { BonusWidget } from "@/common/component/bonus_widget";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { dialogCompleter, showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { watchLearner } from "@/common/util/learner";
import { NotificationCenter } from "@/common/util/notification_center";
import { Outbox } from "@/common/util/outbox";
import { LocalSemaphore } from "@/common/util/semaphore";
import { wait } from "@/toolkit/timer";

const pause = 500;

interface EndedGame {
  id: string;
  topicId: string | undefined;
  /** How often it was sent. */
  tries: number;
}

/** Dialogues that were read for a star. */
export const endedGames = new Outbox<EndedGame, unknown>({
  name: "game_end",
  send: (game, headers) => inTime(endGame(game.id, headers), game.tries++),
  onLateReply: (_, { topicId }) => {
    void getUserEnglishLevel();
    void AllMissionManager.instance.getRecentTopics();
    if (!topicId) return;
    void starOf(topicId).then((star) => star > 0 && topicStarChanges.add({ topicId, star }));
  },
});

/** What the service knows now; 0 when it does not say it. */
export function starOf(topicId: string): Promise<number> {
  const isHere = watchLearner();
  return new Promise((resolve) => {
    const tell = (star = 0) => isHere() && resolve(star);
    getTopicInfo(topicId, ({ star }) => tell(star), { mayGoOn: isHere, onFailure: () => tell() });
  });
}

export const endedChats = new Outbox({
  name: "end_chat",
  send: endChat,
  onLateReply: takeLateEnd,
});

/** A late reply knows old figures. */
export function takeLateEnd(reply: EndOfChatReply): void {
  const earned = readEarned(reply);
  if (typeof earned === "string") return;
  NotificationCenter.instance.postNotificationWithName("endVideoChat");
  void ChatPlanManager.instance.getStudyPlan();
  void UserAccountManager.instance.getUserProfile();
  void showRedPackets(earned.redPackets);
}

const turns = new LocalSemaphore(1);

/** Shows what a finished plan has earned, as soon as the learner has time for it. */
export async function showRedPackets(redPackets: ChatPlanFinishRedPacket[]): Promise<void> {
  if (redPackets.length === 0) return;
  const isHere = watchLearner();
  let isOpened = false;
  const open = () => (isOpened = true);
  const child = <BonusWidget redPackets={redPackets} inDialog onClickRedPacket={open} />;
  await turns.run(async () => {
    do {
      if (!(await screenFree(isHere))) return;
      await showCommonDialog({ context: homeKey.context, child });
      await wait(pause);
      // The next dialogue, or a page, closes what lies over it.
    } while (!isOpened && isBusy());
    if (!(await screenFree(isHere))) return;
    void onFinishVideoChatPlan(ChatPlanManager.instance);
    await currentCall.value?.dialogManager.showChatPlanFinishDialog();
  });
}

/** Settled once the learner has seen what has waited. */
export const redPacketsSeen = (): Promise<void> => turns.run(async () => {});

/** Whether a dialogue or a lesson would be disturbed. */
function isBusy(): boolean {
  const { value: call } = currentCall;
  if (call) return call.isDialogueState && !call.isFinishing;
  return homeKey.context?.navigator.canPop ?? false;
}

/** Answers whether she is still here then. A result that is up may lead to the next dialogue. */
async function screenFree(isHere: () => boolean): Promise<boolean> {
  while (isHere() && (isBusy() || dialogCompleter)) await wait(pause);
  return isHere();
}
