import type { MessageType } from "@/channels/service/messages";
import type { CallPictures } from "@/chat/manager/call/call_pictures";
import type { CallKeys } from "@/chat/manager/call_keys";
import type { VideoChatPageDialogManager } from "@/chat/manager/video_chat_page_dialog_manager";
import type { ChatButton, MatchCondition } from "@/chat/model/call_records";
import type { ChatTopic, Dialogue } from "@/chat/model/chat_topic";
import type { RtcConfig } from "@/chat/model/rtc_config";
import type { VideoChatState } from "@/chat/model/video_chat_state";
import type { LiveCoreParams } from "@/common/plugin/rtc_plugin";
import type { MatchModel, TargetUser } from "@/im/model/call_records_match";
import type { Completer } from "@/toolkit/completer";

/** What analytics are told of a result. */
export type EventParams = Record<string, unknown>;

/** What is to be otherwise in the next round. */
export interface Round {
  tid?: string | undefined;
  star?: number | undefined;
  role?: string | undefined;
  withoutSubtitle?: boolean;
}

/** What a call is like now. Views read it at every build; all of them are built with the page. */
export interface CallFacts {
  readonly chatState: VideoChatState;
  /** From `joiningRoom` to `helping`. */
  readonly isDialogueState: boolean;
  /** Whether a dialogue is over, but not yet its state. */
  readonly isFinishing: boolean;
  /** What brought the learner here, for analytics. */
  enterFrom: string | undefined;
  /** The star, from 1 to 6, that the dialogue is read for. */
  challengeStar: number;
  readonly rtcConfig: RtcConfig | undefined;

  readonly partner: TargetUser | undefined;
  readonly partnerEngLevel: string | undefined;
  /** Whether the partner is the machine. */
  readonly isMachine: boolean;
  readonly isFriend: boolean;
  /** Whom the learner has asked to be her friend: his own request is accepted unasked. */
  askedFriend: string | undefined;
  /** Whether both sides are signed in. */
  readonly isAllLogin: boolean;
  /** The room of the call. */
  readonly liveCoreParams: LiveCoreParams | undefined;
  /** Whether somebody is being called. */
  readonly isCalling: boolean;
  /** Whom the learner calls, or has called in vain. */
  readonly connectingPartner: TargetUser | undefined;
  /** Whether she was in another call. */
  readonly partnerIsChatting: boolean;
  readonly matchCondition: MatchCondition | undefined;

  readonly topic: ChatTopic | undefined;
  /** Of the topic that is wanted: it is there before `topic`. */
  readonly tid: string | undefined;
  /** The topic's star after the dialogue that ended last. */
  readonly topicStar: number | undefined;
  /** The learner's role and the partner's. */
  readonly topicRoles: readonly [string | undefined, string | undefined];
  readonly iSpeakFirst: boolean;
  readonly currentDialogue: Dialogue | undefined;
  readonly sentenceCount: number;
  /** Counts the current line. */
  readonly leftSentenceCount: number;
  /** How often the learner has missed the current line. */
  readonly failTimes: number;
  /** How long help for the line takes, in seconds. It ends by itself. */
  readonly helpTime: number;
  /** Whose turn it is; both sides speak when both are set. */
  readonly meActive: boolean;
  readonly partnerActive: boolean;
  readonly myFinalScore: number;
  readonly partnerFinalScore: number;
  /** How long free chat takes, in seconds. It ends by itself. */
  readonly freeChatTime: number;
  /** Rounded up. */
  readonly freeChatMinute: number;
  /** Settled once the result of the last dialogue has been closed. */
  readonly endGameDialogCompleter: Completer | undefined;

  readonly pictures: CallPictures;
  readonly dialogManager: VideoChatPageDialogManager;
  readonly keys: CallKeys;
}

/** What can be done with a call. */
export interface CallActions {
  // The page.

  /** The app has left the front: what is being read is read again. */
  onInactive(): void;
  /** The app is in the background: the partner is told, and a search ends. */
  onPaused(): void;
  onResumed(): void;
  playLookingForBGMIfNeed(): void;
  stopBGM(): void;
  dispose(): void;

  // Ways into a call.

  /** Looks for a partner, once the learner may and can have one. */
  startLookingForChatPartner(
    enterFrom: string | undefined,
    options?: { tid?: string | undefined; star?: number | undefined },
  ): Promise<void>;
  /** Without `tid` the service chooses the topic. Refused while there is a partner. */
  startPracticeWithMachine(options?: {
    enterFrom?: string | undefined;
    tid?: string | undefined;
    star?: number | undefined;
  }): void;
  /**
   * Takes note of a call that the service has placed; `asyncMatchCall` if the page opened for it.
   * Settled when nobody is waited for any more.
   */
  directionalCall(
    user: TargetUser | undefined,
    options?: { asyncMatchCall?: boolean },
  ): Promise<void>;
  /** Answers whether who is being called now still is when it is asked. */
  watchCalling(): () => boolean;
  /** Nobody answered; `isChatting` if she is in another call, as is assumed. */
  changeToNotConnectedState(options: {
    targetUser: TargetUser | undefined;
    isChatting?: boolean;
  }): void;
  /**
   * Gives up calling. Closes the call page if it was opened for that; `popConnectingPage` says that
   * a page over it does so itself.
   */
  stopCalling(options?: { popConnectingPage?: boolean }): void;
  /** Waits for who has invited the learner. Answers whether that still holds when it is asked. */
  awaitInviter(): () => boolean;
  /** Meets her in her room. */
  acceptInvite(invitation: {
    partner: TargetUser;
    room: LiveCoreParams;
    scene: number | undefined;
    msgId: string | undefined;
    tid: string | undefined;
    versionCode: number | undefined;
  }): void;

  // The search.

  cancelMatching(options?: { playSound?: boolean }): void;
  selectMatchCondition(condition: MatchCondition): void;
  /** Whether the next partner is to have the chosen topic. */
  confirmMatchWithTopic(keep: boolean): void;
  matchSuccess(match: MatchModel): Promise<void>;
  matchFail(): void;

  // The partner and the room.

  /** Whether the partner is to hear the learner. As long as she is away from the app, he does not. */
  setMicrophone(isOpen: boolean): void;
  partnerLeave(): void;
  partnerNotInChatPage(): void;
  /** Leaves the partner and looks for another one. */
  chatWithOther(options?: { tid?: string | undefined }): Promise<void>;
  /** Opens the lesson of the topic in place of the page. */
  practiceWithAITeacher(): void;
  /** Ends whatever is under way. */
  resetChatState(options?: { gotoMachinePractice?: boolean; popDialog?: boolean }): void;
  /** Tells the partner something, unless it is the machine. */
  sendMessageToPartnerByService(
    type: number,
    options?: { ext?: Record<string, string>; showToast?: boolean },
  ): void;

  // The dialogue.

  /** How the partner has read her line. */
  partnerSpeakingResult(
    score: number,
    isPassed: boolean,
    options?: { needHelp?: boolean; failed?: boolean },
  ): void;
  /** Without them the dialogue counts for the third star at least. */
  openOrCloseSubtitle(options?: { close?: boolean }): void;
  /** The sentence that helps is being played, or no longer. */
  onSentenceAudioPlay(isPlaying: boolean): void;
  finishHelp(): void;

  // Another round.

  /** Begins the round that the partner has asked for by `request`; `ext` tells her more of it. */
  agree(request: MessageType, round?: Round, ext?: Record<string, string>): void;

  /** Reads the dialogue again. */
  retry(options?: { withoutSubtitle?: boolean }): void;
  /** Reads it again with the roles swapped. */
  exchangeRoles(options?: { withoutSubtitle?: boolean }): void;
  /** Reads the dialogue for a star, or asks the partner to; with `topic` perhaps another one. */
  startChallenge(
    star: number,
    options?: { topic?: ChatTopic | undefined; eventParams?: EventParams | undefined },
  ): Promise<void>;
  /** The roles in which the learner can earn a star. */
  needChallengeRole(star: number): (string | undefined)[];
  /** Fetches another topic. */
  switchTopic(
    tid: string | undefined,
    options?: {
      isMachine?: boolean;
      notifyPartner?: boolean;
      /** Whether the dialogue is to be read for the topic's next star. */
      setChallengeStar?: boolean;
      star?: number | undefined;
    },
  ): void;
  /** Goes on with another topic. */
  agreeSwitchChatTopic(options: { topicId: string | undefined; setChallengeStar?: boolean }): void;
  readonly isShowingChatTopicList: boolean;

  // After the dialogue.

  startFreeChat(options?: { fromContinueFreeChatDialog?: boolean }): void;
  requestToAddFriend(options?: { fromFreeChatTimeout?: boolean }): Promise<void>;
  startFreeChatAfterAddingFriend(userId: string | undefined): void;
  /** The partner may have become a friend. */
  refreshFriendStatus(): void;
  /** What the learner can do now, for the sheet of actions. */
  getChatButtons(): ChatButton[];
  /** Leaves the call for the sentences of a topic; asks before it leaves a person. */
  gotoDialogueDetailPage(options?: {
    topic?: ChatTopic | undefined;
    /** Closes what is open over the call. */
    needPop?: boolean;
    eventParams?: EventParams | undefined;
  }): void;
  /** What all analytics events of a call tell. */
  commonEventParams(): EventParams;
}

/** A call, as views, dialogs and topics know it. */
export interface CallEngine extends CallFacts, CallActions {}
