/*
 * Decides which buttons a call offers, and takes the learner from a call to a dialogue's page.
 * Both parts read the engine at the moment they are called, so the answer follows its current
 * state and no copy is kept here. The button list is filtered by type, and with a machine partner
 * the match button then moves to the front under another text. Leaving for the page asks for
 * consent first when a person is on the other side.
 */
import type { CallActions } from "@/chat/manager/call_engine";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { ChatButton, ChatButtonType } from "@/chat/model/call_records";
import { defaultFinishButtons } from "@/chat/model/rtc_config";
import { hasPartner, VideoChatState } from "@/chat/model/video_chat_state";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { openPage } from "@/common/util/push_page_route";
import { pages } from "@/pages";

const { addFriend, retry, exchangeRole, match, practiceWithAI, share, machinePractice } =
  ChatButtonType;

/** What the learner can do beside a dialogue and after it. */
export class ChatButtons {
  constructor(private readonly engine: VideoChatScheduler) {}

  readonly get: CallActions["getChatButtons"] = () => {
    const { isMachine, rtcConfig } = this.engine;
    // The filter makes a new array, so the splice below takes nothing out of the configured or
    // default list.
    const buttons = (rtcConfig?.finishButtonsGame ?? defaultFinishButtons).filter(({ type }) =>
      this.isOffered(type),
    );
    const place = buttons.findIndex(({ type }) => type === match);
    if (!isMachine || place < 0) return buttons;
    const [button] = buttons.splice(place, 1);
    // The new text goes on a fresh ChatButton, which leaves the shared one as it was. With a
    // machine, [retry, match, share] becomes [match, retry, share].
    return [Object.assign(new ChatButton(), button, { text: "真人闪聊" }), ...buttons];
  };

  private isOffered(type: ChatButtonType): boolean {
    const { topic, isMachine, isFriend, chatState } = this.engine;
    const isThere = hasPartner(chatState);
    const isFailed = chatState === VideoChatState.failed;
    switch (type) {
      case practiceWithAI:
        return !!topic && topic.lessonId !== "0" && !topic.needPurchased && !isMachine;
      case addFriend:
        return isThere && !isFriend && !isMachine && UserAccountManager.instance.isLogin;
      case share:
        return !isFailed;
      case machinePractice:
        // Without a partner this is offered in whatever state; with one, only after a failure and
        // not when it is a machine already.
        return !isThere || (isFailed && !isMachine);
      case exchangeRole:
      case retry:
        return isThere || isMachine;
      default:
        return true;
    }
  }

  readonly gotoDialogueDetailPage: CallActions["gotoDialogueDetailPage"] = ({
    topic,
    needPop = false,
    eventParams,
  } = {}) => {
    const { engine } = this;
    const { dialogManager } = engine;
    if (eventParams) VideoChatEventUtil.onEndVideoChatDialog("dialog_detail", eventParams);
    const leave = () => {
      // Picked before the reset below; the caller's topic goes before the one in the progress
      // manager.
      const chatTopic = topic ?? GameProgressManager.instance.topic;
      if (needPop) void dialogManager.popDialog();
      engine.resetChatState({ popDialog: false });
      if (chatTopic) {
        void openPage(pages.DialogueDetailPage({ chatTopic, enterFrom: "video_chat" }));
      }
    };
    if (engine.isMachine || !hasPartner(engine.chatState)) leave();
    else void dialogManager.showChatButtonOperationQueryDialog("正在聊天中，确定离开？", leave);
  };
}
