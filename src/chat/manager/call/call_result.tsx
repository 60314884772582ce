import { AllMissionManager } from "@/chat/manager/all_mission_manager";
import {
  endedChats,
  endedGames,
  redPacketsSeen,
  showRedPackets,
  starOf,
  takeLateEnd,
} from "@/chat/manager/call/ended_chats";
import { ChatPlanManager } from "@/chat/manager/chat_plan_manager";
import { topicStarChanges } from "@/chat/manager/game_progress_manager";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { EndGameResponse } from "@/chat/model/call_records";
import { VideoChatState } from "@/chat/model/video_chat_state";
import {
  ChatCategory,
  type EarnedByChat,
  getTopicInfo,
  paramsOfEnd,
  readEarned,
  readEndOfGame,
} from "@/chat/util/call_api";
import { tipsOf, VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { QZToast } from "@/common/component/toast";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { playSpecificSoundEffect } from "@/common/util/audio_player";
import { NotificationCenter } from "@/common/util/notification_center";
import { Completer } from "@/toolkit/completer";
import { Timer, wait } from "@/toolkit/timer";

/** How long the next step waits for the service. */
const patience = 3000;
const weakNetwork = "网络不给力";
const finishPause = 1000;
const profilePause = 2000;
const freeChatTime = 120_000;
const { chatting, helping, freeChat, left, freeChatLeft, success, failed } = VideoChatState;

/** Ends dialogues and calls, and shows what they have brought. */
export class CallResult {
  topicStar: number | undefined;
  endGameDialogCompleter: Completer | undefined;
  /** Whether a dialogue is over, but not yet its state. */
  isFinishing = false;

  constructor(private readonly engine: VideoChatScheduler) {}

  reset(): void {
    this.topicStar = undefined;
    this.isFinishing = false;
  }

  /** The last line has been read. */
  chatComplete(): void {
    const { engine } = this;
    engine.log("对话完成");
    engine.setActive({ me: true, partner: true });
    playSpecificSoundEffect("plan_complete.mp3");
    engine.freeChatCount = 0;
    engine.keys.titleBarKey.state?.setVisible(true);
    this.endDialogue({ isCompleted: true });
    if (engine.isFriend) this.reportFreeChatLater();
  }

  endDialogue({ isCompleted }: { isCompleted: boolean }): void {
    const { run } = this.engine;
    this.isFinishing = true;
    const game = this.endGame();
    const earned = this.endChat(ChatCategory.dialogue, { completeDialogue: isCompleted });
    const finish = () => this.finishChat(isCompleted);
    run.later(patience, finish);
    void game.then(() => run.later(finishPause, finish));
    void this.showResult(isCompleted, game, earned);
  }

  /** Friends talk on when the time of strangers would be over. */
  private reportFreeChatLater(): void {
    const { run, rtcConfig } = this.engine;
    const report = () => void this.endChat(ChatCategory.freeChat, { completeDialogue: true });
    run.later(rtcConfig?.freeChatTime ?? freeChatTime, report, freeChat);
  }

  /** Answers nothing when the service has not scored the dialogue. */
  private async endGame(): Promise<EndGameResponse | undefined> {
    const { engine } = this;
    const { gameId: id } = engine.progress;
    const topicId = engine.topic?.id;
    const fail = (reason: string) => {
      engine.logError(`end game error:${reason}`);
      QZToast.showToast(reason);
    };
    if (id === undefined) return void fail(weakNetwork);
    const game = { id, topicId, tries: 0 };
    // Without a word she would read it again.
    const excuse = engine.run.later(patience, () => QZToast.showToast(weakNetwork));
    const reply = await endedGames.post(game);
    excuse.cancel();
    // Another learner has stars of her own.
    if (!reply) return undefined;
    const end = readEndOfGame(reply);
    if (typeof end !== "string") return end;
    // Another try may have been scored, and its reply lost.
    const star = topicId && game.tries > 1 ? await starOf(topicId) : 0;
    return star > 0 ? EndGameResponse.fromJson({ topic_star: star }) : void fail(end);
  }

  private finishChat(isCompleted: boolean): void {
    const { engine } = this;
    if (!this.isFinishing) return;
    this.isFinishing = false;
    if (engine.chatState !== chatting && engine.chatState !== helping) return;
    if (!isCompleted) engine.changeChatState(failed);
    else if (engine.isMachine) engine.changeChatState(success);
    else engine.startFreeChat();
    engine.messages.stopResending();
  }

  private async showResult(
    isCompleted: boolean,
    game: Promise<EndGameResponse | undefined>,
    earned: Promise<void>,
  ): Promise<void> {
    const { engine } = this;
    const { dialogManager, isMachine, challengeStar, dialogueOfEvent, topic } = engine;
    const takeStar = this.starTaker();
    const canShow = this.watchPartner();
    const reply = await game;
    if (!reply) return;
    const closed = takeStar(reply.topicStar);
    const isPassed = (reply.star ?? 0) >= challengeStar;
    if (isCompleted) {
      const result = { result: "finish_chat", challengeSucceeded: isPassed };
      VideoChatEventUtil.onEndChatEvent({ ...dialogueOfEvent, star: topic?.star, ...result });
    }
    await earned;
    await redPacketsSeen();
    if (canShow()) await dialogManager.showLevelBadge(reply.upgradeLevel);
    if (canShow()) {
      await dialogManager.showEndChatDialog({
        star: isCompleted ? (reply.topicStar ?? 1) : undefined,
        isChallenge: challengeStar > 1,
        isMachine,
        tips: reply.tips,
        sceneStatus: reply.sceneStatus,
        eventParams: {
          challenge_star: challengeStar,
          challenge_result: isPassed ? "success" : "fail",
          type: tipsOf(dialogueOfEvent.tipsLevel),
          action: isMachine ? "robot" : "video",
          result: isCompleted ? "success" : "fail",
        },
      });
    }
    closed?.complete();
  }

  /** A partner who leaves early does not take the result away, but the next one does. */
  private watchPartner(): () => boolean {
    const { engine } = this;
    const { run, dialogManager } = engine;
    const { result } = dialogManager;
    return () => {
      const { chatState, isDisposed } = engine;
      if (isDisposed || dialogManager.result !== result) return false;
      return !run.isOver || chatState === left || chatState === freeChatLeft;
    };
  }

  /** The star counts for the topic that has been read, whatever comes after it. */
  private starTaker(): (topicStar: number | undefined) => Completer | undefined {
    const { engine } = this;
    const { run, topic } = engine;
    return (topicStar) => {
      if (!topic?.id) return undefined;
      getTopicInfo(topic.id, ({ roleOf3star }) => (topic.roleOf3star = roleOf3star));
      void AllMissionManager.instance.getRecentTopics();
      if (topicStar === undefined) return undefined;
      const closed = new Completer();
      this.endGameDialogCompleter = closed;
      if (!run.isOver) this.topicStar = topicStar;
      // A late reply may know an older star.
      if (topic.star < topicStar) {
        const { id: topicId, name } = topic;
        engine.log(`star changed: star = ${topicStar}, topicId = ${topicId}, topicName = ${name}`);
        topicStarChanges.add({ topicId, star: topicStar });
        topic.star = topicStar;
      }
      return closed;
    };
  }

  /** Settled once the learner has seen what the chat has earned, or when that takes too long. */
  async endChat(
    category: ChatCategory,
    options: { completeDialogue?: boolean; initiative?: boolean } = {},
  ): Promise<void> {
    const { engine } = this;
    const { completeDialogue = false, initiative } = options;
    const { progress } = engine;
    const { canAcquireBonusPoint } = progress;
    let shownPoints = 0;
    if (category !== ChatCategory.freeChat) {
      ({ shownPoints } = progress);
      progress.shownPoints = 0;
    }
    const params = paramsOfEnd({
      roomId: engine.liveCoreParams?.channelId,
      scene: engine.room.inviteScene,
      category,
      topic: category === ChatCategory.call ? undefined : engine.topic,
      uuid: engine.uuid,
      totalSentence: progress.myScores.length - progress.sentenceWithoutSubtitle,
      sentenceWithoutSubtitle: progress.sentenceWithoutSubtitle,
      score: completeDialogue ? engine.myFinalScore : undefined,
      withoutSubtitle: !progress.withSubtitle,
      role: engine.myRole,
      canAcquireBonusPoint,
      initiative,
    });
    const ended = endedChats.post(params);
    const reply = await Promise.race([ended, wait(patience)]);
    if (!reply) return void ended.then((late) => late && takeLateEnd(late));
    engine.log(`end chat, ${category}`);
    const earned = readEarned(reply);
    if (typeof earned === "string") return void engine.points.refresh();
    await this.take(earned, { category, shownPoints, canAcquireBonusPoint });
  }

  private async take(
    { plan, bonusPoint, redPackets }: EarnedByChat,
    end: {
      category: ChatCategory;
      shownPoints: number;
      canAcquireBonusPoint: boolean | undefined;
    },
  ): Promise<void> {
    const { points } = this.engine;
    NotificationCenter.instance.postNotificationWithName("endVideoChat");
    if (plan) await takePlan(plan);
    if (end.category === ChatCategory.dialogue) countDialogue();
    if (bonusPoint !== undefined) await points.add(bonusPoint - end.shownPoints);
    else if (end.canAcquireBonusPoint) void points.refresh();
    await showRedPackets(redPackets);
  }
}

async function takePlan(plan: NonNullable<EarnedByChat["plan"]>): Promise<void> {
  const { planCount, todayCount, totalDays, scholarship, bonusPoint: creditPoint } = plan;
  const { instance: chatPlan } = ChatPlanManager;
  Object.assign(chatPlan, { chatCount: planCount, todayCount, totalDays });
  // The reply does not say whether today's reward has been taken.
  void chatPlan.getStudyPlan();
  const account = UserAccountManager.instance;
  if (account.user) await account.updateUser(account.user.copyWith({ scholarship, creditPoint }));
}

/** The service judges the learner's level after some dialogues. */
function countDialogue(): void {
  const account = UserAccountManager.instance;
  if (!account.user) return;
  account.user.remainCntToJudge = (account.user.remainCntToJudge ?? 0) - 1;
  Timer.once(profilePause, () => void account.getUserProfile());
}
