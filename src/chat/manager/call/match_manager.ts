import { checkGender, checkLearner } from "@/chat/manager/call/learner_checks";
import type { CallActions } from "@/chat/manager/call_engine";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import type { MatchCondition } from "@/chat/model/call_records";
import { hasPartner, VideoChatState } from "@/chat/model/video_chat_state";
import { cancelMatch, queryMatch, randomMatch } from "@/chat/util/call_api";
import { mayFilm } from "@/chat/util/chat_tools";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { QZToast } from "@/common/component/toast";
import { SettingManager } from "@/common/manager/setting_manager";
import { isNetworkNotAvailable } from "@/common/plugin/reachability_plugin";
import { onQZEvent } from "@/common/util/applog";
import { playSpecificSoundEffect, playSpecificSoundEffectLoop } from "@/common/util/audio_player";
import { learnerStore } from "@/common/util/learner";
import { checkVideoChatIsBlocked } from "@/common/util/login_guards";
import { IMManager } from "@/im/manager/im_manager";
import type { MatchModel } from "@/im/model/call_records_match";
import { platform } from "@/toolkit/platform";
import type { SoundPlayer } from "@/toolkit/sound";
import { Timer, wait } from "@/toolkit/timer";

const { lookingFor, noMatch, joiningRoom } = VideoChatState;
const defaultQueryCycle = 5000;
const defaultTimeouts = [9000, 9000, 9000, 9000, 9000];
const answerPause = 500;
const replyPatience = 20_000;

/** Looks for somebody who also wants to talk. */
export class MatchManager {
  condition: MatchCondition | undefined;
  /** Of the topic that the partner is to have as well. */
  topicId: string | undefined;
  private polling: Timer | undefined;
  private resending: Timer | undefined;
  private offering: Timer | undefined;
  private music: SoundPlayer | undefined;

  constructor(private readonly engine: VideoChatScheduler) {}

  /** Answers whether the search has begun. */
  async start(
    enterFrom: string | undefined,
    { tid, star }: { tid?: string | undefined; star?: number | undefined } = {},
  ): Promise<boolean> {
    const { engine } = this;
    const { chatState } = engine;
    if (engine.isDialogueState) return false;
    if (isNetworkNotAvailable()) {
      QZToast.showToast("网络不给力");
      return false;
    }
    // The checks take their time: what the learner has begun meanwhile counts.
    const isWanted = () => !engine.isDisposed && engine.chatState === chatState;
    if (star !== undefined) engine.challengeStar = star;
    engine.log("start looking for");
    const { isPassed, pageShown } = await checkLearner(enterFrom);
    if (!isPassed || !isWanted()) return false;
    if (pageShown) await wait(platform.isIOS ? 1200 : 600);
    if (!isWanted() || checkVideoChatIsBlocked()) return false;
    if (!(await mayFilm()) || !isWanted()) return false;
    if (tid !== undefined) {
      this.topicId = tid;
      engine.switchTopic(tid);
    }
    void engine.pictures.camera.start();
    const isGenderKnown = await checkGender();
    if (!isWanted()) return false;
    if (!isGenderKnown) {
      QZToast.showToast("选择性别后才可继续匹配");
      return false;
    }
    this.begin(enterFrom, tid);
    return true;
  }

  private begin(enterFrom: string | undefined, tid: string | undefined): void {
    const { engine } = this;
    this.stop();
    this.search();
    const patience = SettingManager.instance.queryMachinePracticeTime;
    engine.log(`queryPracticeWithMachineInterval:${patience}`);
    if (patience > 0) {
      const offer = () => engine.dialogManager.showQueryMachinePracticeDialog({ tid });
      this.offering = Timer.once(1000 * patience, offer);
    }
    VideoChatEventUtil.onStartMatchEvent(enterFrom);
    engine.changeChatState(lookingFor);
    this.playLookingForBGMIfNeed();
    engine.enterFrom = enterFrom;
  }

  private search(): void {
    const { condition, topicId } = this;
    this.poll();
    void this.askUntilHeard({ condition: condition?.field, tid: topicId, reconfirm: !!topicId });
  }

  /** Until the service has heard it, it looks for nobody. */
  private async askUntilHeard(wanted: Parameters<typeof randomMatch>[0]): Promise<void> {
    const { polling } = this;
    const isWanted = () => polling !== undefined && polling === this.polling;
    const giveUp = (reason: string) => {
      if (!isWanted()) return;
      QZToast.showToast(reason);
      this.end({ reason: "timeout" });
    };
    // Of a partner who is found without the messenger nothing would be heard.
    if (!(await IMManager.instance.waitForLogin())) return giveUp("网络不给力");
    if (isWanted()) randomMatch(wanted, { mayGoOn: isWanted, onFailure: giveUp });
  }

  private poll(): void {
    this.polling?.cancel();
    const cycle = this.engine.rtcConfig?.queryCycle ?? defaultQueryCycle;
    const polling = Timer.periodic(cycle, () => {
      // A lost reply may have named a partner: the service looks for nobody else then.
      const searchAgain = () => polling === this.polling && !this.resending && this.search();
      const lost = Timer.once(replyPatience, searchAgain);
      const onMatch = (match: MatchModel) => {
        lost.cancel();
        // The search that has asked may be over by now.
        const take = () => polling === this.polling && this.matchSuccess(match);
        Timer.once(answerPause, take);
      };
      queryMatch(onMatch, () => lost.cancel());
    });
    this.polling = polling;
  }

  stop(): void {
    for (const timer of [this.polling, this.resending, this.offering]) timer?.cancel();
    this.polling = this.resending = this.offering = undefined;
    this.engine.dialogManager.closeSearchQuestions();
  }

  readonly matchFail: CallActions["matchFail"] = () => {
    // Who has been found meanwhile is still being asked for the camera.
    if (this.polling && !this.resending) this.insist(0);
    this.engine.refreshPage();
  };

  /** The service has found nobody: it is asked some more times. */
  private insist(sequence: number): void {
    const { engine, condition, topicId: tid } = this;
    if (engine.chatState !== lookingFor) return;
    randomMatch({ scene: 1, sequence, condition: condition?.field, tid });
    const pause = (engine.rtcConfig?.offlineMatchTimeouts ?? defaultTimeouts)[sequence];
    if (pause !== undefined) {
      this.resending = Timer.once(pause, () => this.insist(sequence + 1));
      return;
    }
    engine.log("匹配超时");
    this.end({ reason: "timeout" });
  }

  readonly cancelMatching: CallActions["cancelMatching"] = ({ playSound = true } = {}) => {
    if (this.engine.chatState !== lookingFor) return;
    this.engine.log("取消匹配");
    cancelMatch();
    this.end({ reason: "cancel", playSound });
  };

  private end({ reason, playSound = true }: { reason: "cancel" | "timeout"; playSound?: boolean }) {
    const { engine } = this;
    const { enterFrom, isCalling } = engine;
    this.stop();
    const countStayTime = reason === "cancel" || isCalling;
    VideoChatEventUtil.onMatchResultEvent({ enterFrom, countStayTime, result: "fail", reason });
    engine.changeChatState(noMatch);
    if (playSound) playSpecificSoundEffect("match_fail.mp3");
  }

  readonly selectMatchCondition: CallActions["selectMatchCondition"] = (condition) => {
    this.engine.log(`选择匹配条件:${condition.name}`);
    this.condition = condition;
    this.stop();
    this.poll();
    void this.askUntilHeard({ condition: condition.field });
  };

  readonly confirmMatchWithTopic: CallActions["confirmMatchWithTopic"] = (keep) => {
    if (!keep) this.topicId = undefined;
    void this.askUntilHeard({ tid: this.topicId, relay: true });
  };

  readonly matchSuccess: CallActions["matchSuccess"] = async (match) => {
    const { engine } = this;
    const { chatState } = engine;
    this.stop();
    void countMatch();
    const isAllowed = await mayFilm();
    // While she was asked, the learner may have cancelled.
    if (engine.isDisposed || engine.chatState !== chatState) return;
    if (isAllowed) this.meet(match);
    else this.cancelMatching();
  };

  private meet(match: MatchModel): void {
    const { engine } = this;
    void engine.pictures.camera.start();
    if (hasPartner(engine.chatState)) return;
    engine.changeChatState(joiningRoom);
    engine.closeDialogs();
    this.takePartner(match);
    const { targetUser, liveCoreParams, tid, matchToastText } = match;
    const { isAllLogin, isCalling } = engine;
    onQZEvent("match_success", { extMap: { partner_uid: targetUser.uid, isAllLogin, tid } });
    if (liveCoreParams) {
      engine.switchTopic(tid, { notifyPartner: false });
      engine.partners.onAnswered();
    }
    engine.log("match mode: message");
    engine.room.enter(liveCoreParams, isCalling ? undefined : matchToastText);
  }

  private takePartner({ uuid, userRole, targetUserRole, engLevel, targetUser }: MatchModel): void {
    const { engine } = this;
    engine.uuid = uuid;
    engine.myRole = userRole;
    engine.partnerRole = targetUserRole;
    engine.partnerEngLevel = engLevel;
    engine.partner = targetUser;
    engine.log(`匹配成功, partner:${targetUser.id}`);
    engine.log(`我的角色: ${userRole}，对方：${targetUserRole}`);
  }

  // The music of the search.

  readonly playLookingForBGMIfNeed: CallActions["playLookingForBGMIfNeed"] = () => {
    const { engine } = this;
    engine.log(`play bgm, ${!!this.music}`);
    if (this.music || engine.chatState !== lookingFor) return;
    const onError = (message: string) => engine.log(`play bgm error, ${message}`);
    this.music = playSpecificSoundEffectLoop("looking_for_bgm.mp3", { onError }) ?? undefined;
  };

  readonly stopBGM: CallActions["stopBGM"] = () => {
    this.engine.log(`stop bgm, ${!!this.music}`);
    this.music?.stop();
    this.music = undefined;
  };
}

/** False after the first match, true after the second: then the profile must say more. */
async function countMatch(): Promise<void> {
  const store = await learnerStore();
  const key = "has_video_chat";
  void store.setBool(key, store.getBool(key) !== undefined);
}
