/*
 * Draws the bar above a call and guards the ways out of it. One animation controller slides the
 * bar up and back; when it has gone, an entry to the learner's points can take its place, if the
 * loaded configuration allows it. The close button and the system's back both pass through one
 * question, whose answer decides between leaving the page and only resetting the chat. The
 * engine's chatState is compared by order as well as by equality, so the order of those states
 * matters here.
 */
import type { ReactNode } from "react";
import { CameraOperationBar } from "@/chat/component/call/camera_operation_bar";
import { CreditAmountWidget } from "@/chat/component/call/credit_amount_widget";
import { TitleBarButton } from "@/chat/component/call/title_bar_button";
import type { CallEngine } from "@/chat/manager/call_engine";
import { RTCConfigManager } from "@/chat/manager/rtc_config_manager";
import type { RtcConfig } from "@/chat/model/rtc_config";
import { VideoChatState } from "@/chat/model/video_chat_state";
import { ArrowBubble } from "@/common/component/arrow_bubble";
import { SafeState } from "@/common/component/safe_state";
import { dark, yellow } from "@/common/constant/colors";
import { asset, Images } from "@/common/constant/images";
import { UserAccountManager } from "@/common/manager/user_account_manager";
import { onQZEvent } from "@/common/util/applog";
import { openPageAfterLogin } from "@/common/util/push_page_route";
import { Alog } from "@/packages/zr_alog/alog";
import { pages } from "@/pages";
import { Animated } from "@/toolkit/animated";
import { type Animation, AnimationController, curved, Curves } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Row, Stack } from "@/toolkit/layout";
import { PopScope } from "@/toolkit/route_view";
import { Tap } from "@/toolkit/tap";
import { wait } from "@/toolkit/timer";

const { lookingFor, joiningRoom, match, freeChat } = VideoChatState;
const tipTime = 5000;
const iconSize = { width: 24, height: 24 };

/**
 * The percentage refers to the bar's own height: 0 leaves it in place, 0.5 lifts it by 150% and 1
 * by three times its height.
 */
const slideUp = (value: number) => ({ transform: `translateY(${-300 * value}%)` });

/** Leads out of the call, and to what belongs to it. */
export class VideoChatTitleBar extends SafeState<{ scheduler: CallEngine }> {
  private isVisible = true;
  private onlyCloseAndMoreVisible = false;
  /** Whether it has left the screen: then the learner's points are in its place. */
  private isAway = false;
  private isTipShown = false;
  /**
   * Undefined until the manager's promise settles; until then the entry to the points stays
   * hidden.
   */
  private config: RtcConfig | undefined;
  private slide!: AnimationController;
  private position!: Animation;

  protected override initState(): void {
    super.initState();
    // own ties the controller to this state object; position below is the same movement with a
    // curve laid over it, so only the controller is ever driven.
    this.slide = this.own(new AnimationController({ duration: 300 }));
    this.position = curved(this.slide, Curves.fastOutSlowIn);
    void RTCConfigManager.instance
      .getRtcConfig()
      .then((config) => this.setState(() => (this.config = config)));
  }

  /** `onlyCloseAndMoreVisible` leaves out what is of no use in a dialogue. */
  setVisible(isVisible: boolean, { onlyCloseAndMoreVisible = false } = {}): void {
    // Both values must match for an early return: a bar that stays visible but changes its set of
    // buttons still has to be redrawn.
    const isSame = onlyCloseAndMoreVisible === this.onlyCloseAndMoreVisible;
    if (isVisible === this.isVisible && isSame) return;
    this.isVisible = isVisible;
    this.onlyCloseAndMoreVisible = onlyCloseAndMoreVisible;
    // What leaves the screen keeps its buttons until it is away.
    if (isVisible) this.updateUI();
    void this.move(isVisible);
  }

  private async move(isVisible: boolean): Promise<void> {
    // Hiding starts from 0, the shown position; showing runs back from wherever the controller
    // stands.
    await (isVisible ? this.slide.reverse() : this.slide.forward({ from: 0 }));
    // Set only after the movement has ended, so the points come in once the bar is gone and remain
    // until it is back.
    this.setState(() => (this.isAway = !isVisible));
  }

  /** Shows or hides the bar during a dialogue. */
  onTap(): void {
    // The option is true in both directions, so a bar brought back by a tap has only the close and
    // report buttons, without camera controls and invitation.
    this.setVisible(!this.isVisible, { onlyCloseAndMoreVisible: true });
  }

  /** Says that friends may choose their masks. */
  showTip(): void {
    this.setState(() => (this.isTipShown = true));
    void wait(tipTime).then(() => this.setState(() => (this.isTipShown = false)));
  }

  /** Ends the call or leaves the page, if the learner wants to. Answers whether the page may go. */
  private async close(): Promise<boolean> {
    const { scheduler } = this.props;
    // Taken before the dialog opens, so that the question, the button text and the outcome rest on
    // the same answer.
    const isInCall = scheduler.chatState >= match;
    // Stays false unless leave runs, so a dialog that is dismissed keeps the page.
    let mayGo = false;
    const leave = () => {
      const { isMachine, isDialogueState } = scheduler;
      // With a machine the page may go outside the dialogue states; with a person only if no call
      // had begun. In a call with a person this gives false: the chat is reset and the page stays.
      // Before a call it gives true and nothing is reset.
      mayGo = isMachine ? !isDialogueState : !isInCall;
      if (mayGo) return;
      scheduler.resetChatState();
      onQZEvent("reset_chat_state", { extMap: { action: "close" } });
    };
    const question = isInCall ? "确定结束当前对话？" : "确定离开？";
    // mayGo is returned right after this await, so leave must have run by the time the promise
    // settles.
    await scheduler.dialogManager.showLeaveDialog(question, isInCall ? "结束" : "离开", leave);
    return mayGo;
  }

  private async closePage(): Promise<void> {
    // Only the close button needs this method, since it has to close the route itself. A back
    // gesture hands the answer of close to PopScope instead.
    if (!(await this.close())) return;
    void Alog.info("chat title bar", "pop");
    this.context.route?.close();
  }

  private readonly showPoints = (): void => {
    const { scheduler } = this.props;
    const question = scheduler.chatState === freeChat ? "正在自由聊天，确定离开？" : "确定离开？";
    void scheduler.dialogManager.showLeaveDialog(question, "离开", () => {
      // Unlike close, this resets the chat in every state before the points page is opened.
      scheduler.resetChatState({ popDialog: false });
      void openPageAfterLogin(pages.CreditInfoPage({ enterFrom: "video_chat" }), "withdraw");
    });
  };

  private buildBar(): ReactNode {
    const { scheduler } = this.props;
    const { chatState, dialogManager } = scheduler;
    const isComplete = !this.onlyCloseAndMoreVisible;
    // The first comparison goes by the order of the states, so the place given to a new state
    // decides whether friends can be invited in it.
    const canInvite = isComplete && chatState < joiningRoom && chatState !== lookingFor;
    return (
      <Row main="between" cross="start">
        <Tap width={30} height={30} padding={9} label="关闭" onTap={() => void this.closePage()}>
          {asset(Images.closeIcon)}
        </Tap>
        <Row cross="start" gap={23}>
          {isComplete && <CameraOperationBar scheduler={scheduler} />}
          {canInvite && (
            <TitleBarButton
              icon={<Image name="images/ic_invite_friend.png" {...iconSize} />}
              text="好友"
              onTap={() => dialogManager.showInviteDialog()}
            />
          )}
          <TitleBarButton
            icon={<Image name="images/ic_titlebar_more.png" {...iconSize} />}
            text="举报"
            onTap={() => dialogManager.showMoreDialog()}
          />
        </Row>
      </Row>
    );
  }

  protected build(): ReactNode {
    const hasPoints = this.isAway && this.config?.creditConfig.creditEntranceOn;
    // Without a signed-in user the points read 0.
    const credit = UserAccountManager.instance.user?.creditPoint ?? 0;
    return (
      <PopScope onPop={() => this.close()}>
        <Stack>
          <Animated by={this.position} style={slideUp}>
            {this.buildBar()}
          </Animated>
          {hasPoints && (
            <Box left={0} top={8}>
              <CreditAmountWidget credit={credit} onTap={this.showPoints} />
            </Box>
          )}
          {this.isTipShown && (
            <Box right={0} top={48}>
              <ArrowBubble
                bubbleWidth={240}
                bubbleHeight={40}
                bubbleRadius={16}
                arrowWidth={20}
                arrowHeight={10}
                arrowOffset={171}
                arrowDown={false}
                color={yellow}
                text="你们是好友，可以用个性面具~"
                textStyle={{ size: 14, color: dark }}
              />
            </Box>
          )}
        </Stack>
      </PopScope>
    );
  }
}
