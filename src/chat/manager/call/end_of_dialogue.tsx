/*
 * Presents the outcome of a dialogue and wires up what the learner can do next. The title and the
 * buttons are both derived from one EndOfDialogue, while the taps act on the live call, whose
 * partner, topic id and star are read only then. A tap either reads the dialogue again, starts a
 * challenge, looks for a person or leaves for another page. The event parameters are handed
 * through, so that showing, tapping and closing are reported with the same ones.
 */
import { MessageType } from "@/channels/service/messages";
import { type Button, EndChatDialog } from "@/chat/component/call/end_chat_dialog";
import type { CallEngine, EventParams } from "@/chat/manager/call_engine";
import { SceneStatus } from "@/chat/model/call_records";
import { hasPartner } from "@/chat/model/video_chat_state";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { onQZEvent } from "@/common/util/applog";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { openPage } from "@/common/util/push_page_route";
import type { ShowOwner } from "@/common/util/show_owner";
import { pages } from "@/pages";
import { wait } from "@/toolkit/timer";

export interface EndOfDialogue {
  /** The topic's star now; none when the dialogue was not completed. */
  star: number | undefined;
  /** Whether the dialogue was read for more than the first star. */
  isChallenge: boolean;
  isMachine: boolean;
  /** The service's own title. */
  tips: string | undefined;
  sceneStatus: SceneStatus;
  eventParams: EventParams;
}

/** Shows the result of a dialogue. Settled once it has closed. */
export async function showEndChatDialog(
  call: CallEngine,
  end: EndOfDialogue,
  owner: ShowOwner,
): Promise<void> {
  const { star, eventParams } = end;
  VideoChatEventUtil.onEndVideoChatDialog("show", eventParams);
  const child = <EndChatDialog title={titleOf(end)} star={star} buttons={buttonsOf(call, end)} />;
  await showCommonDialog({
    context: homeKey.context,
    child,
    barrierColor: 0xff000000,
    barrierDismissible: false,
    owner,
  });
  VideoChatEventUtil.onEndVideoChatDialog("close", eventParams);
}

/**
 * Other stars fall back to the counted title, so 3 gives 恭喜获得3星.
 */
const titles: Record<number, string> = { 2: "恭喜过关", 5: "恭喜掌握对话", 6: "恭喜精通对话" };

export function titleOf({ tips, star }: Pick<EndOfDialogue, "tips" | "star">): string {
  if (tips !== undefined) return tips;
  return star === undefined ? "未完成对话..." : (titles[star] ?? `恭喜获得${star}星`);
}

/** What can follow, the best first. */
export function buttonsOf(call: CallEngine, end: EndOfDialogue): Button[] {
  const { star, isChallenge, isMachine, sceneStatus, eventParams } = end;
  const report = (operation: string) =>
    VideoChatEventUtil.onEndVideoChatDialog(operation, eventParams);

  // The partner may go while the result is looked at.
  const isAlone = () => !hasPartner(call.chatState);
  // A machine restarts at once. Without a partner a new search begins for the same topic and star,
  // and a partner who is still there is sent a retry message instead of being restarted from here.
  const readAgain = () => {
    const { tid, challengeStar: again } = call;
    if (isMachine) call.retry();
    else if (isAlone()) void call.startLookingForChatPartner("video_chat", { tid, star: again });
    else call.sendMessageToPartnerByService(MessageType.retry, { showToast: true });
  };
  const retry = {
    text: "再来一次",
    onTap: () => {
      report("repeat");
      readAgain();
    },
  };
  const withSubtitles = {
    text: "打开字幕聊",
    onTap: () => {
      report("tips");
      // A challenge above 3 drops to 4 and a lower one to 1, so 6 becomes 4 and 3 becomes 1. This
      // has to come before readAgain, which passes the star on to a new search.
      call.challengeStar = call.challengeStar > 3 ? 4 : 1;
      call.openOrCloseSubtitle({ close: false });
      readAgain();
    },
  };
  const sentences = { text: "查看句子", onTap: () => call.gotoDialogueDetailPage({ eventParams }) };
  const chatWithPerson = {
    text: "匹配真人聊",
    onTap: () => {
      report("video_chat");
      // An underage learner gets only the notice and no search, though the tap has been reported
      // by then.
      if (UserAccountManager.instance.isCurUserUnderage) {
        void QZToast.showToast("此功能16以下不开放");
      } else void call.chatWithOther({ tid: call.tid });
    },
  };
  const leaveFor = (text: string, needGotoNextScene: boolean) => ({
    text,
    onTap: () => {
      report("next");
      const leave = () => void openMissions(call, { fromMachine: isMachine, needGotoNextScene });
      // With a machine or nobody there is no one to walk out on, so leaving needs no question.
      // Otherwise leave is handed to the dialog as its callback.
      if (isMachine || isAlone()) leave();
      else
        void call.dialogManager.showChatButtonOperationQueryDialog("正在聊天中，确定离开？", leave);
    },
  });
  const nextLevel = leaveFor("下一关", false);
  const nextScene = leaveFor("下个场景", true);
  // An empty list adds no button when it is spread below, so a scene that is not passed offers no
  // next scene for 2 to 4 stars or for 6.
  const ifPassed = sceneStatus === SceneStatus.not_pass ? [] : [nextScene];

  // Has to return before the challenge is built, as that counts up from a star.
  if (star === undefined) return [...(isChallenge ? [withSubtitles] : []), retry, sentences];
  const challenge = {
    text: `挑战${star + 1}星`,
    onTap: () => void call.startChallenge(star + 1, { eventParams }),
  };
  if (star === 1) return [challenge, retry];
  // With 4 stars in a passed scene this gives 下一关, 挑战5星 and 下个场景.
  if (star >= 2 && star <= 4) return [nextLevel, challenge, ...ifPassed];
  // Unlike the other cases, 5 stars with a person offer the next scene whatever the scene's status
  // is.
  if (star === 5) return [nextLevel, challenge, isMachine ? chatWithPerson : nextScene];
  return [...ifPassed, nextLevel, isMachine ? chatWithPerson : retry];
}

/**
 * Resets the call first and opens the page 200 ms later. The taps do not wait for it.
 */
async function openMissions(
  call: CallEngine,
  options: { fromMachine: boolean; needGotoNextScene: boolean },
): Promise<void> {
  call.resetChatState({ popDialog: false });
  await wait(200);
  onQZEvent("all_theme", { extMap: { enter_from: "video_chat" } });
  void openPage(pages.AllMissionPage({ ...options, showUnlockEffect: true }));
}
