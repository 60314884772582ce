/*
 * Shows a grid of actions for a call and carries out the chosen one. A tap is logged and then goes
 * through one function that first refuses what needs both sides logged in, then branches on the
 * kind of button. Alone or with a machine most actions run directly; with a human partner they
 * become a message or a search for somebody else, and during free chat a question comes first.
 * Each branch decides for itself whether the sheet closes, so a new action must settle that too.
 */
import { MessageType } from "@/channels/service/messages";
import type { CallEngine } from "@/chat/manager/call_engine";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import { type ChatButton, ChatButtonType } from "@/chat/model/call_records";
import { hasPartner, VideoChatState } from "@/chat/model/video_chat_state";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { CustomizedCollectionWidget } from "@/common/component/customized_collection_widget";
import { QZToast } from "@/common/component/toast";
import { dark, grey, pale } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { ActionSheetCloseButton } from "@/common/util/ui_components";
import { Alog } from "@/packages/zr_alog/alog";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { Image } from "@/toolkit/image";
import { Box, Column, Hairline } from "@/toolkit/layout";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { wait } from "@/toolkit/timer";
import { useViewContext } from "@/toolkit/view_context";

interface ChatActionDialogProps {
  scheduler: CallEngine;
  chatButtons: readonly ChatButton[];
}

const { freeChat } = VideoChatState;
/**
 * Gives undefined, so a void function can return it directly and leave early.
 */
const toast = (text: string) => void QZToast.showToast(text);
const report = (action: string) => VideoChatEventUtil.onVideoChatActionEvent(action, "click");

/** What can be done with a call that has ended, or talks freely. */
export function ChatActionDialog({ scheduler, chatButtons }: ChatActionDialogProps) {
  const { route, screen } = useViewContext();
  const tap = ({ type }: ChatButton) => {
    void Alog.info("video chat", `click bottom button, ${ChatButtonType[type]}`);
    // The sheet's own route is passed on as a callback, because the function below is no component
    // and has no view context.
    choose(scheduler, type, () => route?.close());
  };
  return (
    <Column width={screen.width} radius={[12, 12, 0, 0]} color={0xfff7f7f7} clip>
      <Box padding={{ vertical: 20 }}>
        <Text size={16} weight={QZFonts.medium} color={dark}>
          更多操作
        </Text>
      </Box>
      <Box width="100%">
        <CustomizedCollectionWidget
          itemCount={chatButtons.length}
          crossAxisCount={5}
          childAspectRatio={1}
          mainAxisSpacing={24}
          crossAxisSpacing={0}
          contentPadding={{ bottom: 24 }}
          itemBuilder={(index) => {
            // The lookup can give undefined for an index outside the list, and such a cell stays
            // empty.
            const button = chatButtons[index];
            return button && <ActionCell button={button} onTap={() => tap(button)} />;
          }}
        />
      </Box>
      <Hairline width="100%" color={pale} />
      <ActionSheetCloseButton text="取消" textStyle={{ size: 16, color: grey }} />
      <Box width="100%" height={screen.padding.bottom} color={0xffffffff} />
    </Column>
  );
}

/**
 * Without an icon address the picture is looked up by the name of the enum member: retry leads to
 * images/chat/action_retry.png. Renaming a member therefore means renaming its image, and it
 * changes the log text as well.
 */
function ActionCell({ button, onTap }: { button: ChatButton; onTap: () => void }) {
  return (
    <Tap onTap={onTap}>
      <Column gap={6}>
        <Box width={44} height={44} radius={22} color={0x1a939393} align="center">
          {button.icon ? (
            <AdvancedImage url={button.icon} width={24} height={24} fit="contain" />
          ) : (
            <Image
              name={`images/chat/action_${ChatButtonType[button.type]}.png`}
              width={24}
              height={24}
            />
          )}
        </Box>
        <Text size={12} color={grey} align="center" maxLines={1}>
          {button.text}
        </Text>
      </Column>
    </Tap>
  );
}

/** Some actions leave the sheet open: they only ask the partner. */
function choose(call: CallEngine, type: ChatButtonType, close: () => void): void {
  const { chatState, isMachine, isAllLogin, dialogManager } = call;
  // Decides between acting alone and involving a partner, here and in several cases below.
  const isTogether = hasPartner(chatState);
  // Stands before the login check, so sharing works even when somebody is not logged in.
  if (type === ChatButtonType.share) return dialogManager.showShareDialogueDialog();
  // Refuses an action that involves a human partner while one of the two is not logged in.
  // Practice with the machine is exempt, as it needs no account on the other side.
  if (type !== ChatButtonType.machinePractice && !isAllLogin && !isMachine && isTogether) {
    // One of the two is missing a login here. If this learner has one, it must be the partner who
    // lacks it, and the text says so.
    const { isLogin } = UserAccountManager.instance;
    return toast(isLogin ? "对方还没有登录" : "登录之后才能使用此功能");
  }
  const games = GameProgressManager.instance;
  // Carries the current topic and card into the next call. Cards count from 0 and stars from 1, so
  // cardIndex 0 becomes star 1; without a topic, tid is undefined.
  const next = { tid: games.topic?.id, star: games.cardIndex + 1 };
  switch (type) {
    case ChatButtonType.addFriend:
      return void call.requestToAddFriend();
    case ChatButtonType.retry:
      // A machine needs no consent, so the call restarts at once; a human partner gets a message
      // instead.
      if (isMachine) return call.retry();
      return askPartner(call, MessageType.retry, "retry", "正在自由聊天，确定重来一次？");
    case ChatButtonType.exchangeRole:
      if (isMachine) return call.exchangeRoles();
      return askPartner(
        call,
        MessageType.exchangeRoles,
        "change_role",
        "正在自由聊天，确定互换角色？",
      );
    case ChatButtonType.switchTheme:
      return void switchTheme(call, close);
    case ChatButtonType.match:
      // With somebody on the line the sheet stays open, since a question may follow. Otherwise it
      // closes before the search begins.
      if (isTogether || isMachine) return chatWithOther(call);
      close();
      return void call.startLookingForChatPartner("video_chat", next);
    case ChatButtonType.practiceWithAI:
      return void dialogManager.showChatButtonOperationQueryDialog("确定现在匹配AI教练？", () => {
        // The call page goes, and would leave the sheet behind.
        close();
        call.practiceWithAITeacher();
        report("AI");
      });
    case ChatButtonType.machinePractice:
      // A call with a partner gets a dialog first and keeps the sheet; without one the practice
      // starts straight away.
      if (isTogether) return dialogManager.showPracticeWithMachineDialog();
      close();
      return call.startPracticeWithMachine(next);
    case ChatButtonType.dialogueDetail:
      return call.gotoDialogueDetailPage({ needPop: true });
    case ChatButtonType.preGame:
      close();
      return void games.gotoPreTopic();
    default:
  }
}

/** Who talks freely is asked first. */
function askFirst(call: CallEngine, question: string, action: () => void): void {
  // Outside free chat the action runs immediately. During free chat it is handed to the dialog, so
  // whatever belongs to a confirmed choice, including the event, has to be inside the action.
  if (call.chatState !== freeChat) action();
  else void call.dialogManager.showChatButtonOperationQueryDialog(question, action);
}

function askPartner(call: CallEngine, type: MessageType, action: string, question: string): void {
  askFirst(call, question, () => {
    call.sendMessageToPartnerByService(type, { showToast: true });
    report(action);
  });
}

function chatWithOther(call: CallEngine): void {
  // Read at the tap, so the new search uses the topic of that moment even if the question stays
  // open for a while.
  const { tid, isMachine } = call;
  if (isMachine) {
    if (UserAccountManager.instance.isCurUserUnderage) toast("此功能16以下不开放");
    else void call.chatWithOther({ tid });
    return;
  }
  askFirst(call, "正在自由聊天，确定重新匹配？", () => {
    void call.chatWithOther({ tid });
    report("change_person");
  });
}

async function switchTheme(call: CallEngine, close: () => void): Promise<void> {
  // The sheet goes first and the list follows 150 ms later, so the two do not open over each other
  // at once. The panel is looked up after the wait: if it has been unmounted meanwhile, no list
  // opens, yet the event is still reported.
  close();
  await wait(150);
  void call.keys.switchTopicPanelKey.state?.showChatTopicList();
  report("change_theme");
}
