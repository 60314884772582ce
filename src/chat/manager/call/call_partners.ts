import type { CallRun } from "@/chat/manager/call/call_run";
import { checkLearner } from "@/chat/manager/call/learner_checks";
import type { CallActions } from "@/chat/manager/call_engine";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { hasPartner, VideoChatState } from "@/chat/model/video_chat_state";
import { awaitAnswer } from "@/chat/util/awaited_answers";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { QZToast } from "@/common/component/toast";
import { hosts } from "@/common/constant/hosts";
import { UserType } from "@/common/model/user";
import { playSpecificSoundEffect } from "@/common/util/audio_player";
import { checkVideoChatIsBlocked } from "@/common/util/login_guards";
import { gotoChallengePageById } from "@/common/util/upper_services";
import { TargetUser } from "@/im/model/call_records_match";
import { Completer } from "@/toolkit/completer";

const { init, joiningRoom, match, notConnected, lookingFor, freeChat, success } = VideoChatState;

function machinePartner(): TargetUser {
  const machine = new TargetUser();
  const avatar = `${hosts.web}/avatar/tovin.svg`;
  const userType = UserType.fake;
  return Object.assign(machine, { isMachine: true, userType, nickname: "Tovin", avatar });
}

/** All ways to a partner but the search for one, and from one to the next. */
export class CallPartners {
  /** The run in which somebody is being called: the calling ends with it. */
  private calling: CallRun | undefined;
  /** The learner has given up calling. */
  private stopped = new Completer();
  connectingPartner: TargetUser | undefined;
  partnerIsChatting = false;
  /** Whether the page was opened to call somebody. */
  private isPageForCall = false;

  constructor(private readonly engine: VideoChatScheduler) {}

  get isCalling(): boolean {
    return this.calling?.isOver === false;
  }

  readonly startPracticeWithMachine: CallActions["startPracticeWithMachine"] = ({
    enterFrom,
    tid,
    star,
  } = {}) => {
    const { engine } = this;
    if (hasPartner(engine.chatState)) {
      QZToast.showToast("已经匹配上了");
      engine.log("已匹配，无法机器对练");
      return;
    }
    this.stopOthers();
    engine.changeChatState(match);
    engine.log(`和机器对练，tid:${tid}, randomTopic:${tid === undefined}, star:${star}`);
    if (star !== undefined) engine.challengeStar = star;
    engine.switchTopic(tid, { isMachine: true, star: engine.challengeStar });
    engine.partner = machinePartner();
    if (enterFrom !== undefined) engine.enterFrom = enterFrom;
    engine.run.later(500, () => void engine.opening.startCountdown(), match);
  };

  readonly awaitInviter: CallActions["awaitInviter"] = () => {
    const { engine } = this;
    this.stopOthers();
    engine.closeDialogs();
    engine.partner = undefined;
    void engine.pictures.camera.start();
    engine.changeChatState(joiningRoom);
    const { run } = engine;
    return () => !run.isOver;
  };

  readonly acceptInvite: CallActions["acceptInvite"] = (invitation) => {
    const { engine } = this;
    const { partner, room, scene, msgId, tid, versionCode } = invitation;
    partner.updateVersionCode = versionCode;
    engine.partner = partner;
    engine.myRole = engine.partnerRole = undefined;
    engine.room.inviteScene = scene;
    engine.room.msgId = msgId;
    engine.switchTopic(tid, { notifyPartner: false, setChallengeStar: true });
    engine.log(`match mode: invite, scene:${scene}`);
    engine.room.enter(room);
  };

  private stopOthers(): void {
    this.engine.cancelMatching({ playSound: false });
    this.endCalling();
  }

  private endCalling(): void {
    this.calling = undefined;
    this.isPageForCall = false;
  }

  // Calls to somebody.

  readonly directionalCall: CallActions["directionalCall"] = (
    user,
    { asyncMatchCall = false } = {},
  ) => {
    const { enterFrom, run } = this.engine;
    this.connectingPartner = user;
    awaitAnswer(user?.userId);
    this.isPageForCall = asyncMatchCall;
    this.calling = run;
    this.stopped = new Completer();
    VideoChatEventUtil.onStartMatchEvent(enterFrom);
    return Promise.race([run.ended, this.stopped.promise]);
  };

  /** The same person may be called again. */
  readonly watchCalling: CallActions["watchCalling"] = () => {
    const { stopped } = this;
    return () => this.isCalling && this.stopped === stopped;
  };

  readonly changeToNotConnectedState: CallActions["changeToNotConnectedState"] = ({
    targetUser,
    isChatting = true,
  }) => {
    const { engine } = this;
    if (hasPartner(engine.chatState)) return;
    this.endCalling();
    this.connectingPartner = targetUser;
    this.partnerIsChatting = isChatting;
    engine.changeChatState(notConnected);
  };

  /** Who was called is there. */
  onAnswered(): void {
    if (!this.isCalling) return;
    this.engine.log("连线成功");
    this.endCalling();
  }

  readonly stopCalling: CallActions["stopCalling"] = ({ popConnectingPage = false } = {}) => {
    const { engine } = this;
    engine.log("停止连线");
    VideoChatEventUtil.onMatchResultEvent({
      enterFrom: engine.enterFrom,
      countStayTime: engine.chatState === lookingFor || this.isCalling,
      result: "fail",
      reason: "stop_call",
    });
    this.calling = undefined;
    this.stopped.complete();
    this.partnerIsChatting = false;
    // She has answered, but is not there yet.
    if (engine.chatState === joiningRoom) return engine.resetChatState();
    if (this.isPageForCall) {
      this.isPageForCall = false;
      engine.closePage();
    } else if (!popConnectingPage) {
      engine.changeChatState(notConnected);
      playSpecificSoundEffect("match_fail.mp3");
    }
  };

  // Away from the partner.

  readonly chatWithOther: CallActions["chatWithOther"] = async ({ tid } = {}) => {
    const { engine } = this;
    engine.log("换新人聊");
    const { isPassed } = await checkLearner(engine.enterFrom);
    if (!isPassed || engine.isDisposed || checkVideoChatIsBlocked()) return;
    if (engine.chatState === freeChat) {
      VideoChatEventUtil.onEndFreeChatEvent("drop_out_oneself", engine.freeChatCount);
    }
    // Out of a dialogue no search begins, and nothing would end this one any more.
    if (engine.result.isFinishing) engine.changeChatState(success);
    engine.room.leaveChannel("chat_with_other");
    engine.resetData();
    const { run, chatState } = engine;
    const isSearching = await engine.match.start("video_chat", { tid });
    if (isSearching || run.isOver || engine.chatState !== chatState) return;
    engine.changeChatState(init);
  };

  readonly practiceWithAITeacher: CallActions["practiceWithAITeacher"] = () => {
    const { engine } = this;
    const lessonId = engine.topic?.lessonId;
    engine.log(`和AI老师练习，lessonid:${lessonId}`);
    if (!lessonId) return;
    engine.closePage();
    void gotoChallengePageById(lessonId, { enterFrom: "video_chat", intentChallenge: false });
  };
}
