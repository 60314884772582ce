import { MessageType } from "@/channels/service/messages";
import { CallAgreements } from "@/chat/manager/call/call_agreements";
import { CallEffects } from "@/chat/manager/call/call_effects";
import { CallHelp } from "@/chat/manager/call/call_help";
import { CallListener } from "@/chat/manager/call/call_listener";
import { CallMessages } from "@/chat/manager/call/call_messages";
import { CallOpening } from "@/chat/manager/call/call_opening";
import { CallPartners } from "@/chat/manager/call/call_partners";
import { CallPictures } from "@/chat/manager/call/call_pictures";
import { CallPoints } from "@/chat/manager/call/call_points";
import { CallResult } from "@/chat/manager/call/call_result";
import { CallRoom } from "@/chat/manager/call/call_room";
import { CallRounds } from "@/chat/manager/call/call_rounds";
import { CallRun } from "@/chat/manager/call/call_run";
import { CallTurns } from "@/chat/manager/call/call_turns";
import { ChatButtons } from "@/chat/manager/call/chat_buttons";
import { DialogueProgress, finalScoreOf } from "@/chat/manager/call/dialogue_progress";
import { FreeChat } from "@/chat/manager/call/free_chat";
import { MatchManager } from "@/chat/manager/call/match_manager";
import type { CallActions, CallEngine, EventParams } from "@/chat/manager/call_engine";
import { CallKeys } from "@/chat/manager/call_keys";
import { ChatDialogManager } from "@/chat/manager/chat_dialog_manager";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import { VideoChatPageDialogManager } from "@/chat/manager/video_chat_page_dialog_manager";
import type { MatchCondition } from "@/chat/model/call_records";
import type { ChatTopic, Dialogue } from "@/chat/model/chat_topic";
import type { RtcConfig } from "@/chat/model/rtc_config";
import { isDialogueState, VideoChatState } from "@/chat/model/video_chat_state";
import { isUnLoginUser } from "@/chat/util/chat_tools";
import { firstMatch, updateFirstMatchValue } from "@/chat/util/video_chat_cache";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { type LiveCoreParams, RtcPlugin } from "@/common/plugin/rtc_plugin";
import { onQZEvent } from "@/common/util/applog";
import { stopPlayAudio } from "@/common/util/audio_player";
import { RecorderPlugin } from "@/course/plugin/recorder_plugin";
import { FriendManager } from "@/im/manager/friend_manager";
import type { TargetUser } from "@/im/model/call_records_match";
import { Alog } from "@/packages/zr_alog/alog";

const tag = "video chat scheduler";
const { lookingFor, noMatch, connecting, notConnected } = VideoChatState;
const statesWithoutPartner = new Set([lookingFor, noMatch, connecting, notConnected]);

const yesOrNo = (value: boolean) => (value ? "yes" : "no");

interface CallOptions {
  chatState?: VideoChatState | undefined;
  enterFrom?: string | undefined;
  challengeStar?: number | undefined;
  /** Builds the page anew. */
  refreshPage: () => void;
  closePage: () => void;
}

/**
 * The call of one call page, in any number of rounds and with any number of partners. Each of its
 * sections keeps its own data; here is what several of them need, and the way to all of them.
 */
export class VideoChatScheduler implements CallEngine {
  readonly keys = new CallKeys();
  readonly dialogManager = new VideoChatPageDialogManager(this);

  chatState: VideoChatState;
  enterFrom: string | undefined;
  challengeStar: number;
  rtcConfig: RtcConfig | undefined;
  isDisposed = false;
  /** Whether the learner has left the app. */
  isAway = false;
  private isMicrophoneOpen = false;

  partner: TargetUser | undefined;
  askedFriend: string | undefined;
  partnerEngLevel: string | undefined;
  liveCoreParams: LiveCoreParams | undefined;
  /** The service's name for the call. */
  uuid: string | undefined;
  myRole: string | undefined;
  partnerRole: string | undefined;

  topic: ChatTopic | undefined;
  tid: string | undefined;
  progress = new DialogueProgress();
  meActive = false;
  partnerActive = false;
  /** Counts since the last dialogue. */
  freeChatCount = 0;

  run = new CallRun(this);
  readonly messages = new CallMessages(this);
  readonly match = new MatchManager(this);
  readonly room = new CallRoom(this);
  readonly partners = new CallPartners(this);
  readonly effects = new CallEffects(this);
  readonly pictures = new CallPictures(this, this.effects);
  readonly opening = new CallOpening(this);
  readonly turns = new CallTurns(this);
  readonly help = new CallHelp(this);
  readonly rounds = new CallRounds(this);
  readonly agreements = new CallAgreements(this);
  readonly points = new CallPoints(this);
  readonly result = new CallResult(this);
  readonly freeChat = new FreeChat(this);
  private readonly buttons = new ChatButtons(this);
  private readonly listener = new CallListener(this);

  constructor(private readonly options: CallOptions) {
    this.chatState = options.chatState ?? VideoChatState.init;
    this.enterFrom = options.enterFrom;
    this.challengeStar = options.challengeStar ?? 1;
    void RTCConfigManager.instance.getRtcConfig().then((config) => (this.rtcConfig = config));
    void updateFirstMatchValue();
  }

  // What views read.

  get isDialogueState(): boolean {
    return isDialogueState(this.chatState);
  }

  get isFinishing(): boolean {
    return this.result.isFinishing;
  }

  get isMachine(): boolean {
    return this.partner?.isMachine === true;
  }

  get isFriend(): boolean {
    const { partner } = this;
    if (!partner?.id?.startsWith("12")) return false;
    return FriendManager.instance.isFriend(partner.userId);
  }

  get isAllLogin(): boolean {
    return UserAccountManager.instance.isLogin && !isUnLoginUser(this.partner);
  }

  get isCalling(): boolean {
    return this.partners.isCalling;
  }

  get connectingPartner(): TargetUser | undefined {
    return this.partners.connectingPartner;
  }

  get partnerIsChatting(): boolean {
    return this.partners.partnerIsChatting;
  }

  get matchCondition(): MatchCondition | undefined {
    return this.match.condition;
  }

  get topicRoles() {
    return [this.myRole, this.partnerRole] as const;
  }

  private get lines(): Dialogue[] {
    return this.topic?.dialogue ?? [];
  }

  get iSpeakFirst(): boolean {
    return this.lines.length > 0 && this.lines[0]?.role === this.myRole;
  }

  get currentDialogue(): Dialogue | undefined {
    return this.lines[this.progress.sentenceIndex];
  }

  get sentenceCount(): number {
    return this.lines.length;
  }

  get leftSentenceCount(): number {
    return this.sentenceCount - this.progress.sentenceIndex;
  }

  get failTimes(): number {
    return this.progress.failTimes;
  }

  get helpTime(): number {
    return this.help.time;
  }

  get myFinalScore(): number {
    return finalScoreOf(this.progress.myScores);
  }

  get partnerFinalScore(): number {
    return finalScoreOf(this.progress.partnerScores);
  }

  get topicStar(): number | undefined {
    return this.result.topicStar;
  }

  get endGameDialogCompleter() {
    return this.result.endGameDialogCompleter;
  }

  get freeChatTime(): number {
    const { freeChatTime = 120_000, friendFreeChatTime = 300_000 } = this.rtcConfig ?? {};
    return Math.trunc((this.isFriend ? friendFreeChatTime : freeChatTime) / 1000);
  }

  get freeChatMinute(): number {
    return Math.ceil(this.freeChatTime / 60);
  }

  get isShowingChatTopicList(): boolean {
    return this.keys.switchTopicPanelKey.state?.isShowingChatTopicList ?? false;
  }

  /** As analytics are told of it. */
  get dialogueOfEvent() {
    const { isMachine, topic, challengeStar, progress } = this;
    return { isMachine, star: topic?.star, challengeStar, tipsLevel: progress.tipsType };
  }

  // What the sections do.

  readonly sendMessageToPartnerByService = this.messages.send;
  readonly partnerSpeakingResult = this.turns.partnerSpeakingResult;
  readonly openOrCloseSubtitle = this.turns.openOrCloseSubtitle;
  readonly onSentenceAudioPlay = this.help.onSentenceAudioPlay;
  readonly finishHelp = this.help.finish;
  readonly retry = this.rounds.retry;
  readonly exchangeRoles = this.rounds.exchangeRoles;
  readonly agree = this.agreements.agree;
  readonly startChallenge = this.rounds.startChallenge;
  readonly needChallengeRole = this.rounds.needChallengeRole;
  readonly switchTopic = this.rounds.switchTopic;
  readonly agreeSwitchChatTopic = this.rounds.agreeSwitchChatTopic;

  readonly cancelMatching = this.match.cancelMatching;
  readonly selectMatchCondition = this.match.selectMatchCondition;
  readonly confirmMatchWithTopic = this.match.confirmMatchWithTopic;
  readonly matchSuccess = this.match.matchSuccess;
  readonly matchFail = this.match.matchFail;
  readonly playLookingForBGMIfNeed = this.match.playLookingForBGMIfNeed;
  readonly stopBGM = this.match.stopBGM;
  readonly partnerLeave = this.room.partnerLeave;
  readonly partnerNotInChatPage = this.room.partnerNotInChatPage;
  readonly startPracticeWithMachine = this.partners.startPracticeWithMachine;
  readonly awaitInviter = this.partners.awaitInviter;
  readonly acceptInvite = this.partners.acceptInvite;
  readonly directionalCall = this.partners.directionalCall;
  readonly watchCalling = this.partners.watchCalling;
  readonly changeToNotConnectedState = this.partners.changeToNotConnectedState;
  readonly stopCalling = this.partners.stopCalling;
  readonly chatWithOther = this.partners.chatWithOther;
  readonly practiceWithAITeacher = this.partners.practiceWithAITeacher;
  readonly startFreeChat = this.freeChat.start;
  readonly requestToAddFriend = this.freeChat.requestToAddFriend;
  readonly startFreeChatAfterAddingFriend = this.freeChat.startAfterAddingFriend;
  readonly refreshFriendStatus = this.freeChat.refreshFriendStatus;
  readonly getChatButtons = this.buttons.get;
  readonly gotoDialogueDetailPage = this.buttons.gotoDialogueDetailPage;

  readonly startLookingForChatPartner: CallActions["startLookingForChatPartner"] = async (
    ...args
  ) => void (await this.match.start(...args));

  // The frame.

  /** The one way to change the state. */
  changeChatState(state: VideoChatState): void {
    this.log(`聊天状态改变:${VideoChatState[this.chatState]} to ${VideoChatState[state]}`);
    if (this.isDialogueState && statesWithoutPartner.has(state)) return;
    if (state === VideoChatState.freeChatLeft) QZToast.showToast("对方已离开");
    if (state !== lookingFor) this.stopBGM();
    this.chatState = state;
    this.refreshPage();
  }

  readonly setMicrophone: CallActions["setMicrophone"] = (isOpen) => {
    this.isMicrophoneOpen = isOpen;
    void RtcPlugin.instance.muteLocalAudio(!isOpen || this.isAway);
  };

  /** Says whose turn it is. The bigger picture is that of the one who speaks. */
  setActive({ me, partner }: { me: boolean; partner: boolean }): void {
    this.meActive = me;
    this.partnerActive = partner;
    this.refreshPage();
  }

  resetChatState({ gotoMachinePractice = false, popDialog = true } = {}): void {
    this.log("重置状态");
    this.newRun();
    this.cancelMatching({ playSound: false });
    const result = "drop_out_oneself";
    const { chatState } = this;
    if (chatState === VideoChatState.chatting || chatState === VideoChatState.helping) {
      VideoChatEventUtil.onEndChatEvent({ ...this.dialogueOfEvent, result });
    } else if (chatState === VideoChatState.freeChat) {
      VideoChatEventUtil.onEndFreeChatEvent(result, this.freeChatCount);
    }
    if (!this.isMachine) {
      this.room.leaveChannel(gotoMachinePractice ? "goto_machine_practice" : result);
    }
    this.changeChatState(VideoChatState.init);
    this.resetData({ popDialog });
  }

  /** Makes ready for another round. With `keepResult` the last one's stays on the screen. */
  resetData({ popDialog = true, keepResult = false } = {}): void {
    const { keys } = this;
    this.log("重置数据");
    this.newRun();
    stopPlayAudio();
    RecorderPlugin.instance.cancelRecording();
    keys.countdownKey.state?.stop();
    this.progress = new DialogueProgress();
    this.turns.reset();
    this.help.reset();
    this.opening.countdownTime = undefined;
    this.result.reset();
    this.messages.forgetScores();
    void updateFirstMatchValue();
    this.turns.showEnglish(true);
    keys.titleBarKey.state?.setVisible(true);
    this.turns.hideSubtitle();
    keys.audioRecordKey.state?.hide();
    void ChatDialogManager.instance.removeChattingStateDialog();
    if (popDialog) this.closeDialogs({ keepResult });
    this.setActive({ me: false, partner: false });
  }

  closeDialogs({ keepResult = false } = {}): void {
    void this.dialogManager.popDialog({ keepResult });
    this.keys.switchTopicPanelKey.state?.closeTopicList();
  }

  /** What was begun before does nothing any more. */
  private newRun(): void {
    this.run.end();
    this.run = new CallRun(this);
  }

  readonly refreshPage = (): void => {
    if (!this.isDisposed) this.options.refreshPage();
  };

  readonly closePage = (): void => this.options.closePage();

  onInactive(): void {
    this.setAway(true);
    this.turns.onInactive();
  }

  onPaused(): void {
    this.onInactive();
    if (this.chatState >= VideoChatState.match) {
      void this.messages.deliver(MessageType.partnerPaused, {}, () => this.isAway);
    }
    this.cancelMatching({ playSound: false });
  }

  onResumed(): void {
    this.setAway(false);
    this.turns.onResumed();
    this.help.onResumed();
  }

  private setAway(isAway: boolean): void {
    this.isAway = isAway;
    if (this.isMicrophoneOpen) this.setMicrophone(true);
  }

  dispose(): void {
    this.run.end();
    this.isDisposed = true;
    this.effects.end();
    this.listener.dispose();
    void ChatDialogManager.instance.removeChattingStateDialog();
    void this.dialogManager.popDialog();
    this.cancelMatching({ playSound: false });
    this.match.stop();
    stopPlayAudio();
    this.turns.reset();
    RecorderPlugin.instance.cancelRecording();
    this.keys.countdownKey.state?.stop();
    this.room.leaveChannel("dispose");
    this.stopBGM();
    RtcPlugin.instance.dispose();
    VideoChatEventUtil.reset();
    void UserAccountManager.instance.getUserBalance();
    onQZEvent("leave_video_chat");
  }

  commonEventParams(): EventParams {
    const { partner, topic } = this;
    return {
      enter_from: this.enterFrom,
      is_friend: yesOrNo(this.isFriend),
      theme: topic?.name,
      sort: topic?.topCategoryName,
      degree: topic?.levelString(this.rtcConfig?.levelMap),
      user_type: partner?.userTypeStr,
      is_first_match: yesOrNo(firstMatch.ever),
      is_first_match_today: yesOrNo(firstMatch.today),
      partner_uid: partner?.uid,
      partner_did: partner?.did,
      partner_username: partner?.nickname,
    };
  }

  log(text: string): void {
    void Alog.info(tag, text);
  }

  logError(text: string): void {
    void Alog.error(tag, text);
  }
}
