import type { ReactNode } from "react";
import { ChatActionDialog } from "@/chat/component/call/chat_action_dialog";
import { showChatMoreDialog } from "@/chat/component/call/chat_more_dialog";
import { showChatPopup } from "@/chat/component/common_chat_dialog";
import { ChatPlanFinishDialog } from "@/chat/component/plan/chat_plan_finish_dialog";
import { showEnglishLevelBadge } from "@/chat/component/topic/english_level_badge";
import { type EndOfDialogue, showEndChatDialog } from "@/chat/manager/call/end_of_dialogue";
import type { CallEngine } from "@/chat/manager/call_engine";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import { hasPartner, VideoChatState } from "@/chat/model/video_chat_state";
import { mayFilm } from "@/chat/util/chat_tools";
import { senderOf } from "@/chat/util/popup_text";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { CommonDialog } from "@/common/component/common_dialog";
import { VideoChatShareDialog } from "@/common/component/share_dialog";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { onQZEvent } from "@/common/util/applog";
import { dialogCompleter, showCommonDialog, showPopup } from "@/common/util/dialog_queue";
import { homeKey } from "@/common/util/home_key";
import { checkUserIsMinorWithDialog } from "@/common/util/login_guards";
import { doAfterLogin, openPage } from "@/common/util/push_page_route";
import { ShowOwner } from "@/common/util/show_owner";
import { showFriendPicker } from "@/im/util/friend_picker";
import { Alog } from "@/packages/zr_alog/alog";
import type { Message } from "@/packages/zr_im/model/im_message";
import { pages } from "@/pages";
import { wait } from "@/toolkit/timer";

interface Question {
  description: string | undefined;
  /** Each with what it does once the dialog has closed. */
  answers: readonly (readonly [string, (() => void)?])[];
  owner?: ShowOwner;
  /** Shows it at once, over whatever is up. */
  forceShow?: boolean;
  /** Whether a tap beside it is an answer, too. */
  barrierDismissible?: boolean;
}

const closingPause = 300;

/** Whatever opens over a call. What answers a promise settles it once the dialog has closed. */
export class VideoChatPageDialogManager {
  /** How many dialogs are open or wait for their turn. */
  dialogCount = 0;
  private owner = new ShowOwner();
  /**
   * Of what a dialogue has brought: it may be looked at when the partner has gone. Another one
   * follows with the next round or partner.
   */
  result = new ShowOwner();
  private readonly search = new ShowOwner();
  private friendQuestion = new ShowOwner();
  private continueQuestion: ShowOwner | undefined;
  private isOpening = false;

  constructor(protected readonly scheduler: CallEngine) {}

  /** Closes what is open now, after a moment, and nothing that opens later. */
  async popDialog({ keepResult = false } = {}): Promise<void> {
    const owners = [this.owner, this.friendQuestion, this.continueQuestion];
    this.owner = new ShowOwner();
    this.friendQuestion = new ShowOwner();
    if (!keepResult) {
      owners.push(this.result);
      this.result = new ShowOwner();
    }
    await wait(closingPause);
    for (const owner of owners) owner?.closeAll();
  }

  /** The partner can be blocked and reported. */
  showMoreDialog(): void {
    this.openOnce(async () => {
      if (await mayFilm()) {
        await doAfterLogin("video_chat_share_button", () => void this.showMore());
      }
    });
  }

  private async showMore(): Promise<void> {
    if (checkUserIsMinorWithDialog()) return;
    const { partner, liveCoreParams, chatState, isMachine } = this.scheduler;
    await this.show("more dialog", (owner) =>
      showChatMoreDialog({
        userId: partner?.userId ?? "0",
        roomId: liveCoreParams?.channelId,
        enterFrom: "video_chat",
        isSelf: !hasPartner(chatState) || isMachine,
        owner,
      }),
    );
    onQZEvent("invite_friend");
  }

  /** Friends to invite into the call. */
  showInviteDialog(): void {
    const invite = () => void this.show("invite dialog", (owner) => showFriendPicker({ owner }));
    this.openOnce(() => doAfterLogin("video_chat", invite));
  }

  showShareDialogueDialog(): void {
    if (!UserAccountManager.instance.isLogin) {
      const login = { enterFrom: "share_page", fromVideoChat: false };
      void openPage(pages.LoginPage(login), { fromBottom: true });
      return;
    }
    const { id: topicId = "", star = 0 } = GameProgressManager.instance.topic ?? {};
    VideoChatEventUtil.onShareVideoChat({ enterFrom: "free_talk", action: "show", star });
    const builder = () => (
      <VideoChatShareDialog topicId={topicId} star={star} source="video_chat" />
    );
    void this.show("share dialogue", (owner) => showOverPage(builder, owner));
  }

  /** Has the learner choose what the camera shows of her, as long as a friend is there. */
  showCameraPanel(panel: ReactNode): void {
    const popup = { context: homeKey.context, barrierColor: 0x01000000, builder: () => panel };
    void this.show("camera panel", (owner) => showPopup({ ...popup, owner }));
  }

  /** What can be done now, as buttons. */
  showChatActionDialog(): void {
    const { scheduler } = this;
    const builder = () => (
      <ChatActionDialog scheduler={scheduler} chatButtons={scheduler.getChatButtons()} />
    );
    void this.show("chat action dialog", (owner) => showOverPage(builder, owner));
  }

  /** Offers the machine for the rest of a dialogue. */
  showPracticeWithMachineDialog(): void {
    const { scheduler } = this;
    const report = VideoChatEventUtil.onQueryMachinePracticeWhenFailed;
    const practise = () => {
      const { tid } = scheduler;
      scheduler.resetChatState({ gotoMachinePractice: true });
      scheduler.startPracticeWithMachine({ tid });
      report("robot");
    };
    report("show");
    void this.ask({
      description: `差${scheduler.leftSentenceCount}句完成对话，先和机器对话试试？`,
      answers: [
        ["暂时不用", () => report("video")],
        ["机器对练", practise],
      ],
    });
  }

  /** Offers the machine while there is no partner. */
  showQueryMachinePracticeDialog({ tid }: { tid: string | undefined }): void {
    const { scheduler } = this;
    const report = VideoChatEventUtil.onQueryMachinePractice;
    const practise = () => {
      scheduler.cancelMatching({ playSound: false });
      scheduler.startPracticeWithMachine({ tid });
      report("robot");
    };
    report("show");
    void this.ask({
      description: "暂时无人，先和机器对练？",
      answers: [
        ["继续等待", () => report("video")],
        ["机器对练", practise],
      ],
      owner: this.search,
    });
  }

  /** After the free chat of strangers. */
  showAddFriendDialog(): void {
    const add = () => void this.scheduler.requestToAddFriend({ fromFreeChatTimeout: true });
    void this.ask({
      description: "添加好友，自由聊天变更久",
      answers: [["不了"], ["添加好友", add]],
      owner: this.friendQuestion,
    });
  }

  closeAddFriendDialog(): void {
    this.friendQuestion.closeAll();
  }

  /** After the free chat of friends. */
  showContinueFreeChatDialog(): void {
    const { scheduler } = this;
    const owner = (this.continueQuestion = new ShowOwner());
    const report = VideoChatEventUtil.onFreeChatContinue;
    const goOn = () => {
      report("continue");
      scheduler.startFreeChat({ fromContinueFreeChatDialog: true });
    };
    report("show");
    const asked = this.ask({
      description: `自由聊天已结束，再续${scheduler.freeChatMinute}分钟？`,
      answers: [
        ["不了", () => report("cancel")],
        ["继续聊", goOn],
      ],
      owner,
    });
    void asked.then(() => {
      if (this.continueQuestion === owner) this.continueQuestion = undefined;
    });
  }

  closeContinueFreeChatDialog(): void {
    if (!this.continueQuestion) return;
    VideoChatEventUtil.onFreeChatContinue("no_action");
    this.continueQuestion.closeAll();
    this.continueQuestion = undefined;
  }

  /** Asks whether the next partner is to have the chosen topic, over whatever is open. */
  showConfirmMatchWithTopicDialog(
    description: string | undefined,
    buttonsText: readonly string[] = [],
  ): void {
    const answer = (keep: boolean) => {
      this.scheduler.confirmMatchWithTopic(keep);
      VideoChatEventUtil.onVideoChatSearchDialog(keep ? "keep_theme" : "change_theme");
    };
    const [keep = "知道了", change] = buttonsText.filter((text) => text !== "");
    const answers: Question["answers"] = [
      [keep, () => answer(true)],
      ...(change === undefined ? [] : [[change, () => answer(false)] as const]),
    ];
    void this.ask({ description, answers, owner: this.search, forceShow: true });
  }

  /** The search has ended. */
  closeSearchQuestions(): void {
    this.search.closeAll();
  }

  /** Somebody wants to talk to the learner, and waits. While she searches, nothing hides that. */
  showMatchDialog(message: Message, onAccept: () => void): void {
    this.openOnce(async () => {
      const { owner: current } = this;
      const sender = await senderOf(message);
      // Meanwhile she may have met somebody else, or gone.
      if (current !== this.owner) return;
      const answers = { buttonsText: ["立即闪聊"], onButtonsClick: [onAccept] };
      const popup = { ...sender, info: "邀你聊英文", ...answers, message };
      // Only over what is open: what follows is to wait behind it.
      const isSearching = this.scheduler.chatState === VideoChatState.lookingFor;
      const forceShow = isSearching && dialogCompleter !== undefined;
      await this.show("match", (owner) => showChatPopup(popup, { owner, forceShow }));
    });
  }

  /** Asks before something ends the call. */
  showChatButtonOperationQueryDialog(
    description: string,
    onConfirm: () => void,
    { onCancel }: { onCancel?: () => void } = {},
  ): Promise<void> {
    return this.ask({
      description,
      answers: [
        ["算了", onCancel],
        ["确定", onConfirm],
      ],
    });
  }

  /** Celebrates a new English level; does nothing without one. */
  showLevelBadge(level: number | undefined): Promise<void> {
    const open = (owner: ShowOwner) =>
      showEnglishLevelBadge({ context: homeKey.context, level, owner });
    return this.show("level badge", open, this.result);
  }

  /** The day's plan has been kept. */
  showChatPlanFinishDialog(): Promise<void> {
    const { instance: plan } = ChatPlanManager;
    const builder = () => <ChatPlanFinishDialog plan={plan} afterChat />;
    const open = (owner: ShowOwner) => showOverPage(builder, owner);
    return this.show("chat plan finish dialog", open, this.result);
  }

  /** The result of a dialogue, and what can follow. */
  showEndChatDialog(end: EndOfDialogue): Promise<void> {
    const open = (owner: ShowOwner) => showEndChatDialog(this.scheduler, end, owner);
    return this.show("end chat dialog", open, this.result);
  }

  /** Asks whether the learner really wants to go. */
  showLeaveDialog(description: string, yes: string, onYes: () => void): Promise<void> {
    const answers = [[yes, onYes] as const, ["留下"] as const];
    return this.ask({ description, answers, barrierDismissible: true });
  }

  private ask(question: Question): Promise<void> {
    const { description, answers, owner, forceShow, barrierDismissible = false } = question;
    const child = (
      <CommonDialog
        description={description}
        buttonsText={answers.map(([text]) => text)}
        onButtonsClick={answers.map(([, action]) => action)}
        barrierDismissible={barrierDismissible}
      />
    );
    const dialog = { context: homeKey.context, child, forceShow, barrierDismissible };
    const open = (closer: ShowOwner) => showCommonDialog({ ...dialog, owner: closer });
    return this.show(description ?? "", open, owner);
  }

  private async show(
    name: string,
    open: (owner: ShowOwner) => Promise<unknown>,
    owner = this.owner,
  ): Promise<void> {
    this.dialogCount++;
    this.log(`show ${name}`);
    try {
      await open(owner);
    } finally {
      this.dialogCount--;
      this.log(`pop ${name}`);
    }
  }

  /** The learner may be asked to sign in first: further taps are to wait for that. */
  private openOnce(open: () => Promise<void>): void {
    if (this.isOpening) return;
    this.isOpening = true;
    void open().finally(() => (this.isOpening = false));
  }

  private log(text: string): void {
    void Alog.info("video_chat_page_dialog", `${text}, dialog count:${this.dialogCount}`);
  }
}

const showOverPage = (builder: () => ReactNode, owner: ShowOwner) =>
  showPopup({ context: homeKey.context, barrier: false, builder, owner });
