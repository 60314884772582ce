import { MessageType } from "@/channels/service/messages";
import { checkLearner } from "@/chat/manager/call/learner_checks";
import type { CallActions } from "@/chat/manager/call_engine";
import { GameProgressManager } from "@/chat/manager/game_progress_manager";
import type { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import type { ChatTopic } from "@/chat/model/chat_topic";
import { hasPartner, VideoChatState } from "@/chat/model/video_chat_state";
import { getDialogue, getTopicInfo } from "@/chat/util/call_api";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { QZToast } from "@/common/component/toast";
import { isNetworkNotAvailable, ReachabilityPlugin } from "@/common/plugin/reachability_plugin";
import { preloadByVideoId } from "@/common/util/video_preload";
import { Completer } from "@/toolkit/completer";
import { Timer } from "@/toolkit/timer";

const { chatting, helping } = VideoChatState;
const mostRetries = 3;
/** Each further one is twice as long. */
const firstRetryPause = 500;
/** The phone may be wrong about its network. */
const offlinePause = 5000;
const preloadSize = 51_200;
const highestStar = 6;

/** Another topic, another star, other roles: what the next round is about. */
export class CallRounds {
  private failures = 0;
  /** While a topic is on its way. */
  private loading: Completer | undefined;

  constructor(private readonly engine: VideoChatScheduler) {}

  /** Until the topic that is wanted last is there, or cannot be had. */
  async topicLoaded(): Promise<void> {
    while (this.loading) await this.loading.promise;
  }

  // The roles.

  /** Up to three stars are earned in one role, the others in the other. */
  private needsExchange(star: number): boolean {
    const { topic, myRole } = this.engine;
    const role = topic?.roleOf3star;
    const isFirstHalf = star <= 3;
    return !!role && isFirstHalf !== (myRole === role);
  }

  readonly needChallengeRole: CallActions["needChallengeRole"] = (star) => {
    const { topic, myRole, partnerRole } = this.engine;
    if (!topic?.roleOf3star) return [myRole, partnerRole];
    return [this.needsExchange(star) ? partnerRole : myRole];
  };

  // The same topic again.

  readonly retry: CallActions["retry"] = ({ withoutSubtitle = false } = {}) => {
    if (!this.canRestart) return;
    this.endRound();
    this.beginRound({ withoutSubtitle });
  };

  readonly exchangeRoles: CallActions["exchangeRoles"] = ({ withoutSubtitle = false } = {}) => {
    const { engine } = this;
    if (!this.canRestart) return;
    this.endRound();
    [engine.myRole, engine.partnerRole] = [engine.partnerRole, engine.myRole];
    this.beginRound({ withoutSubtitle });
  };

  readonly startChallenge: CallActions["startChallenge"] = async (
    star,
    { topic, eventParams } = {},
  ) => {
    const { engine } = this;
    if (eventParams) VideoChatEventUtil.onEndVideoChatDialog("challenge_star", eventParams);
    engine.challengeStar = star;
    const otherTopic = topic && topic.id !== engine.topic?.id ? topic : undefined;
    if (engine.isMachine) {
      if (otherTopic) {
        engine.resetData();
        this.switchTopic(otherTopic.id);
        void engine.opening.startCountdown();
      } else if (this.needsExchange(star)) this.exchangeRoles();
      else this.retry();
      return;
    }

    const { isPassed } = await checkLearner();
    if (!isPassed || engine.isDisposed) return;
    if (!hasPartner(engine.chatState)) {
      const { id: tid } = topic ?? engine.topic ?? {};
      await engine.startLookingForChatPartner(engine.enterFrom, { tid, star });
    } else if (otherTopic) {
      const { id: topicId } = otherTopic;
      const ask = () => {
        const ext = { tid: topicId ?? "", star: String(star) };
        engine.messages.send(MessageType.challengeOnTopic, { ext, showToast: true });
      };
      const partnerId = engine.partner?.userId;
      void GameProgressManager.instance.executeWhenPartnerTopicUnlock(partnerId, ask, { topicId });
    } else {
      const role = this.needsExchange(star) ? engine.partnerRole : engine.myRole;
      const ext = { star: String(star), role: role ?? "" };
      engine.messages.send(MessageType.challenge, { ext, showToast: true });
    }
  };

  /** Not while the partner's picture is missing. */
  get canRestart(): boolean {
    return this.engine.isMachine || !!this.engine.pictures.remote.value;
  }

  private endRound(): void {
    const { engine } = this;
    if (engine.chatState === VideoChatState.freeChat) {
      VideoChatEventUtil.onEndFreeChatEvent("end_chat_action", engine.freeChatCount);
    }
    engine.resetData();
  }

  private beginRound({ withoutSubtitle = false } = {}): void {
    const { engine } = this;
    engine.enterFrom = "end_chat";
    if (withoutSubtitle) engine.openOrCloseSubtitle();
    void engine.opening.startCountdown();
  }

  // Another topic.

  readonly agreeSwitchChatTopic: CallActions["agreeSwitchChatTopic"] = ({
    topicId,
    setChallengeStar = true,
  }) => {
    if (!this.canRestart) return;
    this.endRound();
    this.switchTopic(topicId, { notifyPartner: false, setChallengeStar });
    this.beginRound();
  };

  readonly switchTopic: CallActions["switchTopic"] = (tid, options = {}) => {
    const { isMachine = false, notifyPartner = true, setChallengeStar = false, star } = options;
    const { engine } = this;
    const { topic, keys } = engine;
    // Each partner begins without roles, also when the topic is still there.
    const hasRoles = () => engine.myRole !== undefined && engine.partnerRole !== undefined;
    engine.log(`换主题, tid: ${tid}, pre: ${engine.tid}`);
    const isThere = tid === engine.tid && tid === topic?.id && topic?.dialogue?.length;
    if (isThere && hasRoles() && !isMachine) {
      keys.switchTopicPanelKey.state?.updateTopic(topic);
      return;
    }
    engine.tid = tid;
    if (notifyPartner) this.tellTopic();
    this.loading ??= new Completer();
    const tryAgain = () => {
      if (engine.tid === tid && !engine.isDisposed) this.switchTopic(tid, options);
    };
    const wanted = { tid, targetUser: engine.partner, isMachine, star };
    getDialogue(wanted, {
      tries: this.failures,
      onSuccess: ({ topic: loaded, roles }) => {
        // Another topic has been chosen meanwhile.
        if (engine.tid !== tid) return;
        if (roles && (isMachine || !hasRoles())) {
          engine.log("更新角色");
          [engine.myRole, engine.partnerRole] = roles;
        }
        const { name, categoryId, id } = loaded;
        engine.log(`成功切换主题${name}, cid: ${categoryId}, tid: ${id}`);
        this.failures = 0;
        engine.tid = id;
        this.showTopic(loaded, { setChallengeStar });
        if (isMachine) {
          for (const { vid } of loaded.dialogue ?? []) preloadByVideoId(vid, { preloadSize });
        }
        this.endLoading();
      },
      onFailure: () => {
        if (engine.tid !== tid) return;
        // The partner reads it already: with another one the two would never come to an end.
        if (isNetworkNotAvailable() && engine.partner && !engine.isMachine) {
          this.failures = 0;
          QZToast.showToast("网络不给力");
          void ReachabilityPlugin.instance.nextConnection(offlinePause).then(tryAgain);
          return;
        }
        if (this.failures < mostRetries) {
          engine.logError("拉主题重试");
          Timer.once(firstRetryPause * 2 ** this.failures++, tryAgain);
          return;
        }
        this.failures = 0;
        engine.tid = engine.topic?.id;
        QZToast.showToast("主题获取失败");
        if (notifyPartner) this.tellTopic();
        this.endLoading();
      },
    });
  };

  private tellTopic(): void {
    const { messages, tid = "" } = this.engine;
    messages.send(MessageType.topicSwitched, { ext: { tid } });
  }

  private showTopic(topic: ChatTopic, { setChallengeStar }: { setChallengeStar: boolean }): void {
    const { engine } = this;
    engine.topic = topic;
    engine.refreshPage();
    engine.keys.switchTopicPanelKey.state?.updateTopic(topic);
    getTopicInfo(topic.id ?? "", ({ star = 0, topCategoryName, roleOf3star }) => {
      Object.assign(topic, { star, topCategoryName, roleOf3star });
      if (engine.topic !== topic) return;
      // Who reads already goes on for the star that she has begun with.
      const isReading = engine.chatState === chatting || engine.chatState === helping;
      if (setChallengeStar && !isReading) engine.challengeStar = Math.min(star + 1, highestStar);
      engine.refreshPage();
    });
  }

  private endLoading(): void {
    this.loading?.complete();
    this.loading = undefined;
  }
}
