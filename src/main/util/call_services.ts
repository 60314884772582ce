import { currentCall } from "@/chat/manager/current_call";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import { acceptVideoChatInvite } from "@/chat/util/accept_invite";
import { hasMatched, startVideoChatByCalling } from "@/chat/util/chat_tools";
import { openPage } from "@/common/util/push_page_route";
import { callFacts, imServices } from "@/im/util/im_services";
import { pages } from "@/pages";

/** Who taps again before the service has answered calls once. */
let invitations = 0;
let moreSheet: Promise<void> | undefined;

/** Offers the messages what they ask of calls and of the people in them. */
export function offerCallServices(): void {
  imServices.startVideoChatByCalling.fill(startVideoChatByCalling);
  imServices.acceptVideoChatInvite.fill(acceptVideoChatInvite);
  imServices.inviteFriend.fill(inviteFriend);
  imServices.openFriendDetail.fill((args) => openPage<boolean>(pages.FriendDetailPage(args)));
  imServices.openPartnerDeck.fill(() => void openPage(pages.AsyncMatchPage({})));
  imServices.showChatMore.fill((args) => {
    moreSheet ??= import("@/chat/component/call/chat_more_dialog")
      .then((sheet) => sheet.showChatMoreDialog(args))
      .finally(() => (moreSheet = undefined));
  });
  callFacts.partner = () => currentCall.value?.partner?.userId;
  callFacts.topic = () => {
    const { topic } = GameProgressManager.instance;
    return topic?.id === undefined ? undefined : { topicId: topic.id, star: topic.star };
  };
}

type Picked = Parameters<typeof imServices.inviteFriend>[0];

async function inviteFriend({ targetUser, enterFrom, closePicker }: Picked): Promise<void> {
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
}

async function mayLeaveCall(): Promise<boolean> {
  let isSure = false;
  await currentCall.value?.dialogManager.showChatButtonOperationQueryDialog(
    "正在聊天中，确定离开？",
    () => (isSure = true),
  );
  return isSure;
}
