import { CallScreen } from "@/chat/component/call/call_screen";
import { CallEffects } from "@/chat/manager/call/call_effects";
import { CallPictures } from "@/chat/manager/call/call_pictures";
import type { CallActions, CallEngine, CallFacts } from "@/chat/manager/call_engine";
import { CallKeys } from "@/chat/manager/call_keys";
import { VideoChatPageDialogManager } from "@/chat/manager/video_chat_page_dialog_manager";
import { ChatTopic } from "@/chat/model/chat_topic";
import { hasPartner, isDialogueState, VideoChatState } from "@/chat/model/video_chat_state";
import { UserType } from "@/common/model/user";
import { homeKey } from "@/common/util/home_key";
import { TargetUser } from "@/im/model/call_records_match";
import { PageRoute } from "@/toolkit/route";

const lines = [
  ["Hi! What can I get you?", "你好！想喝点什么？"],
  ["A latte, please.", "请给我一杯拿铁。"],
  ["Hot or iced?", "热的还是冰的？"],
  ["Hot, please. And do you have anything sweet to go with it?", "热的。有什么甜点可以搭配吗？"],
];

const topic = () =>
  ChatTopic.fromJson({
    TId: "1101",
    NameCh: "点一杯咖啡",
    CId: "11",
    Star: 1,
    Dialogue: lines.map(([English, Chinese], index) => ({
      English,
      Chinese,
      Role: index % 2 ? "B" : "A",
      Vid: `line-1101-${index + 1}`,
      Duration: 6000,
      ExcludeWordsIdx: [1],
    })),
  });

function somebody(isMachine: boolean): TargetUser {
  const user = new TargetUser();
  user.parseTargetUserId("12:10001");
  const avatar = "https://www.mirelo.example/avatar/10001.svg";
  const userType = isMachine ? UserType.fake : UserType.normal;
  return Object.assign(user, { nickname: "小鹿不迷路", avatar, userType });
}

interface StandIn {
  isMachine?: boolean;
  /** Whatever is to be otherwise. */
  facts?: Partial<CallFacts>;
  /** Told of everything that a view asks the call to do. */
  onAction?: (name: string, ...args: unknown[]) => void;
}

/** Stands in for a call, in any of its states: views can be built and tested without one. */
export function standInCall(
  chatState: VideoChatState,
  { isMachine = false, facts = {}, onAction }: StandIn = {},
): CallEngine {
  const isThere = hasPartner(chatState);
  const isReading = chatState === VideoChatState.chatting || chatState === VideoChatState.helping;
  const isCalling = chatState === VideoChatState.connecting;
  const isInVain = chatState === VideoChatState.notConnected;
  const current = topic();
  const all: Omit<CallFacts, "dialogManager" | "pictures"> & Partial<CallActions> = {
    chatState,
    isDialogueState: isDialogueState(chatState),
    isFinishing: false,
    enterFrom: "video_chat",
    challengeStar: 1,
    rtcConfig: undefined,
    partner: isThere ? somebody(isMachine) : undefined,
    partnerEngLevel: isThere && !isMachine ? "3" : undefined,
    isMachine: isThere && isMachine,
    isFriend: false,
    askedFriend: undefined,
    isAllLogin: isThere && !isMachine,
    liveCoreParams: undefined,
    isCalling,
    connectingPartner: isCalling || isInVain ? somebody(false) : undefined,
    partnerIsChatting: isInVain,
    matchCondition: undefined,
    topic: isThere ? current : undefined,
    tid: isThere ? current?.id : undefined,
    topicStar: chatState === VideoChatState.success ? 1 : undefined,
    topicRoles: ["B", "A"],
    iSpeakFirst: false,
    currentDialogue: isReading ? current?.dialogue?.[1] : undefined,
    sentenceCount: isThere ? lines.length : 0,
    leftSentenceCount: isReading ? lines.length - 1 : lines.length + 1,
    failTimes: chatState === VideoChatState.helping ? 2 : 0,
    helpTime: 12,
    meActive: isReading || chatState === VideoChatState.freeChat,
    partnerActive: chatState === VideoChatState.helping || chatState === VideoChatState.freeChat,
    myFinalScore: 86,
    partnerFinalScore: 91,
    freeChatTime: 120,
    freeChatMinute: 2,
    endGameDialogCompleter: undefined,
    keys: new CallKeys(),
    isShowingChatTopicList: false,
    needChallengeRole: () => ["B"],
    getChatButtons: () => [],
    commonEventParams: () => ({}),
    ...facts,
  };
  const call = new Proxy(all, {
    get: (known, name) =>
      name in known
        ? known[name as keyof typeof known]
        : (...args: unknown[]) => onAction?.(String(name), ...args),
  }) as CallEngine;
  const pictures = new CallPictures(call, new CallEffects(call));
  return Object.assign(call, { pictures, dialogManager: new VideoChatPageDialogManager(call) });
}

/** Shows what the call's own work would put on the screen: its lines, its ring, its count. */
function poseViews({ chatState, keys, currentDialogue: line }: CallEngine): void {
  if (chatState === VideoChatState.countingDown) void keys.countdownKey.state?.startCountDown();
  if (!line) return;
  keys.progressBarKey.state?.setCurSentence(1);
  keys.subtitleMaskKey.state?.setText(line.english, line.chinese, true);
  if (chatState === VideoChatState.chatting) {
    keys.audioRecordKey.state?.showRecordCountdownEffect({ second: 6 });
  }
}

/**
 * Opens the call screen in a state over the app. In the console of `npm start`:
 * `(await import("/src/chat/testing_call.tsx")).showCall("helping")`.
 */
export function showCall(state: keyof typeof VideoChatState, options?: StandIn): void {
  const call = standInCall(VideoChatState[state], options);
  const route = new PageRoute({ builder: () => <CallScreen scheduler={call} /> });
  void homeKey.context?.navigator.push(route);
  setTimeout(() => poseViews(call), 500);
}
