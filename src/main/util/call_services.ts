import { currentCall } from "@/chat/manager/current_call";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import { acceptVideoChatInvite } from "@/chat/util/accept_invite";
import { hasMatched, startVideoChatByCalling } from "@/chat/util/chat_tools";
import { openPage } from "@/common/util/push_page_route";
import { type ImServices, imServices } from "@/im/utils/im_services";
import { pages } from "@/pages";

/** Who taps again before the service has answered calls once. */
let invitations = 0;
let moreSheet: Promise<void> | undefined;

/** What calls and the people in them offer to the messages. */
const callServices: ImServices = {
  startVideoChatByCalling,
  acceptVideoChatInvite,

  async inviteFriend({ targetUser, enterFrom, closePicker }) {
    if (hasMatched() && !(await mayLeaveCall())) return;
    const games = GameProgressManager.instance;
    const invitation = ++invitations;
    void games.executeWhenPartnerTopicUnlock(targetUser.userId, () => {
      if (invitation !== invitations || !closePicker()) return;
      if (hasMatched()) currentCall.value?.resetChatState({ popDialog: false });
      const { topic, cardIndex } = games;
      const chosen = { topicId: topic?.id, star: topic && cardIndex + 1 };
      void startVideoChatByCalling({ targetUser, enterFrom, ...chosen });
    });
  },

  callPartner: () => currentCall.value?.partner?.userId,

  currentTopic() {
    const { topic } = GameProgressManager.instance;
    return topic?.id === undefined ? undefined : { topicId: topic.id, star: topic.star };
  },

  openFriendDetail: (args) => openPage<boolean>(pages.FriendDetailPage(args)),

  showChatMore(args) {
    moreSheet ??= import("@/chat/component/call/chat_more_dialog")
      .then((sheet) => sheet.showChatMoreDialog(args))
      .finally(() => (moreSheet = undefined));
  },

  openPartnerDeck: () => void openPage(pages.AsyncMatchPage({})),
};

async function mayLeaveCall(): Promise<boolean> {
  let isSure = false;
  await currentCall.value?.dialogManager.showChatButtonOperationQueryDialog(
    "正在聊天中，确定离开？",
    () => (isSure = true),
  );
  return isSure;
}

Object.assign(imServices, callServices);
