import type { ReactNode } from "react";
import { CallScreen } from "@/chat/component/call/call_screen";
import { currentCall } from "@/chat/manager/current_call";
import { LearningValueDataCenter } from "@/chat/manager/learning_value_data_center";
import { VideoChatScheduler } from "@/chat/manager/video_chat_scheduler";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { VideoChatEventUtil } from "@/chat/util/video_chat_event_util";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { ChatStatus, postOnlineStatus } from "@/common/util/chat_http_util";
import { forOrientation } from "@/common/util/orientation_util";
import { DuetEffectManager } from "@/course/manager/duet_effect_manager";
import type { TargetUser } from "@/im/model/call_records_match";
import { afterFrame } from "@/toolkit/frame";
import type { LifecycleState } from "@/toolkit/platform_channel";
import { Timer } from "@/toolkit/timer";

interface VideoChatPageProps {
  enterFrom?: string | undefined;
  initialChatState?: VideoChatState;
  /** Who is being called. */
  targetUser?: TargetUser | undefined;
  /** Whether the page was opened to accept an invitation. */
  fromAcceptInvite?: boolean;
  /** Whether another page still has the camera. */
  delayInitVideoView?: boolean;
  startLookingFor?: boolean;
  practiceWithMachine?: boolean;
  topicId?: string | undefined;
  star?: number | undefined;
}

const cameraPause = 500;

/** A call: the page makes it, and it ends with the page. `chat_tools` opens the only one. */
export class VideoChatPage extends ObserveVisibilityState<VideoChatPageProps> {
  private scheduler!: VideoChatScheduler;
  private hasTiles = true;

  protected override initState(): void {
    super.initState();
    const { enterFrom, initialChatState, star, delayInitVideoView = false } = this.props;
    forOrientation("portraitUp");
    this.scheduler = new VideoChatScheduler({
      chatState: initialChatState,
      enterFrom,
      challengeStar: star,
      refreshPage: this.updateUI,
      closePage: () => this.context.route?.close(),
    });
    currentCall.value = this.scheduler;
    const effects = DuetEffectManager.instance;
    effects.isRtcMode = true;
    void effects.loadData().then(this.updateUI);
    this.hasTiles = !delayInitVideoView;
    if (delayInitVideoView) {
      this.own(Timer.once(cameraPause, () => this.setState(() => (this.hasTiles = true))));
    }
    this.start();
    postOnlineStatus(ChatStatus.inChat);
    this.observeLoginStatusChange((isLogin) => {
      postOnlineStatus(isLogin ? ChatStatus.inChat : ChatStatus.outChat);
    });
    VideoChatEventUtil.enterVideoChat(enterFrom, this.props.practiceWithMachine ?? false);
  }

  private start(): void {
    const { scheduler } = this;
    const { initialChatState, targetUser, enterFrom, topicId: tid, star } = this.props;
    const { startLookingFor, practiceWithMachine } = this.props;
    if (initialChatState === VideoChatState.connecting) {
      void scheduler.directionalCall(targetUser, { asyncMatchCall: true });
    }
    // The call drives views that the first frame brings.
    afterFrame(() => {
      if (!this.mounted) return;
      if (startLookingFor) void scheduler.startLookingForChatPartner(enterFrom, { tid, star });
      if (practiceWithMachine) scheduler.startPracticeWithMachine({ tid, star });
    });
  }

  override didChangeAppLifecycleState(state: LifecycleState): void {
    if (state === "inactive") this.scheduler.onInactive();
    if (state === "paused") this.scheduler.onPaused();
    if (state === "resumed") this.scheduler.onResumed();
    super.didChangeAppLifecycleState(state);
  }

  protected override onVisibilityChangeOnlyObservePage(isVisible: boolean): void {
    if (!isVisible) return this.scheduler.stopBGM();
    this.updateUI();
    this.scheduler.playLookingForBGMIfNeed();
    postOnlineStatus(ChatStatus.inChat);
  }

  override didPopNext(): void {
    void LearningValueDataCenter.instance.updateToBeImprovedCount();
    super.didPopNext();
  }

  protected override dispose(): void {
    currentCall.value = undefined;
    DuetEffectManager.instance.isRtcMode = false;
    this.scheduler.dispose();
    postOnlineStatus(ChatStatus.outChat);
    super.dispose();
  }

  protected build(): ReactNode {
    const { fromAcceptInvite = false } = this.props;
    return (
      <CallScreen
        scheduler={this.scheduler}
        hasTiles={this.hasTiles}
        fromAcceptInvite={fromAcceptInvite}
      />
    );
  }
}
