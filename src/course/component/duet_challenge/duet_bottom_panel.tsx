import type { ReactNode } from "react";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { dark, white, yellow } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { commonSlideBottom } from "@/common/util/ui_utils";
import { ChallengeTipMask } from "@/course/component/duet_challenge/challenge_tip_mask";
import { DuetRecordEffect } from "@/course/component/duet_challenge/duet_record_effect";
import { ScoreAnimationWidget } from "@/course/component/duet_challenge/score_animation_widget";
import type { ChallengeTip, Mode } from "@/course/model/challenge_types";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";

interface DuetBottomPanelProps {
  /** Undefined until the learner has started. */
  isRunning: boolean | undefined;
  tipsOn: boolean;
  isTipVisible: boolean;
  /** Whether the English lines can be switched. */
  isChallenged: boolean;
  /** Whether there is no class to go to. */
  isChallengeOnly: boolean;
  tip: ChallengeTip | undefined;
  /** Moves the text about the English lines down. */
  tipOffset: number;
  onRoundClick: () => Promise<void>;
  onClassClick: () => void;
  onTipClick: () => void;
}

const stay = 3000;
/** With less a challenge may not fit on the phone. */
const neededSpace = 200 * 1024 * 1024;
const goOn = "继续挑战";

/** The buttons of a challenge, and how the learner's line goes. */
export class DuetBottomPanel extends State<DuetBottomPanelProps> {
  private readonly bar = this.own(new AnimationController({ duration: 300 }));
  private readonly ring = new ViewKey<DuetRecordEffect>();
  private mode: Mode = "none";
  private duration = 0;
  private secondsLeft = 0;
  private score = 0;
  private scoreColor: number | undefined;
  private isVisible = false;
  private hiding: Timer | undefined;
  private isAsking = false;

  protected override initState(): void {
    this.setVisible(true, { dismiss: false });
  }

  /** The bar goes by itself, unless `dismiss` is false. While a line is read it stays away. */
  setVisible(isVisible: boolean, { dismiss = true, forceSet = false } = {}): void {
    const isSame = isVisible === this.isVisible;
    if (isSame && !forceSet) return;
    this.isVisible = isVisible;
    this.hiding?.cancel();
    if (!isVisible) void this.bar.reverse();
    else if (this.mode === "none") void this.bar.forward();
    if (isVisible && dismiss)
      this.hiding = this.own(Timer.once(stay, () => this.setVisible(false)));
  }

  setVisibleReverse(): void {
    this.setVisible(!this.isVisible);
  }

  switch2Mode(
    mode: Mode,
    options: { duration?: number; score?: number; scoreColor?: number | undefined } = {},
  ): void {
    if (mode !== "none") this.setVisible(false);
    const { duration = 0, score = 0, scoreColor } = options;
    this.setState(() => {
      this.mode = mode;
      this.duration = duration;
      this.secondsLeft = Math.round(duration / 1000);
      this.score = score;
      this.scoreColor = scoreColor;
    });
  }

  pauseAll(): void {
    this.ring.state?.pause();
  }

  private async press(): Promise<void> {
    if (this.isAsking) return;
    this.isAsking = true;
    try {
      if (this.props.isRunning !== undefined || (await this.hasSpace())) {
        await this.props.onRoundClick();
      }
    } finally {
      this.isAsking = false;
    }
  }

  private async hasSpace(): Promise<boolean> {
    if ((await DevicePlugin.instance.getFreeDiskSpace()) >= neededSpace) return true;
    const text = "您的手机空间不足，挑战可能会闪退，请先清理空间再来挑战。";
    const child = <CustomizedDialog text={text} left={goOn} right="取消" modal />;
    const answer = await showCommonDialog<string>({
      context: this.context,
      child,
      barrierDismissible: false,
    });
    return answer === goOn;
  }

  private readonly countDown = (share: number): void => {
    const seconds = Math.round((this.duration * share) / 1000);
    if (seconds !== this.secondsLeft) this.setState(() => (this.secondsLeft = seconds));
  };

  protected build(): ReactNode {
    const { tip, tipsOn, isTipVisible, tipOffset } = this.props;
    return (
      <>
        {isTipVisible && (
          <Box right={10} top={tipOffset + 94}>
            <div style={{ textShadow: "0 1px 3px rgb(0 0 0 / 50%)", pointerEvents: "none" }}>
              <Text size={15} weight={500} color={white}>
                {tipsOn ? "英文提示已开启" : "英文提示已关闭"}
              </Text>
            </div>
          </Box>
        )}
        {this.buildEffect()}
        <Box left={0} right={0} bottom={0}>
          <Animated by={this.bar} style={commonSlideBottom}>
            {this.buildBar()}
          </Animated>
        </Box>
        {tip && (
          <Box left={0} bottom={118}>
            <ChallengeTipMask isSuccess={false} {...tip} arrowOffset={this.placeOf(tip.arrow)} />
          </Box>
        )}
      </>
    );
  }

  /** The middle of the button with this number. */
  private placeOf(button: number): number {
    const { width } = this.context.screen;
    const first = ((width - 55) / 2 - 32) / 2 + 16;
    return [first, width / 2, width - first - 8][button] ?? 0;
  }

  private buildEffect(): ReactNode {
    const { mode, duration, score, scoreColor } = this;
    if (mode === "none") return null;
    return (
      <Column left={0} right={0} bottom={18} gap={10}>
        {mode === "scoreEffect" ? (
          <Box margin={{ bottom: 28 }}>
            <ScoreAnimationWidget
              score={score}
              scoreColor={scoreColor}
              onAnimationDone={() => this.setState(() => (this.mode = "none"))}
            />
          </Box>
        ) : (
          <>
            <DuetRecordEffect
              viewKey={this.ring}
              duration={duration}
              progressCallback={this.countDown}
            />
            <Text size={12} color={white} lineHeight={1.5}>
              {`${this.secondsLeft}s`}
            </Text>
          </>
        )}
      </Column>
    );
  }

  private buildBar(): ReactNode {
    const { isRunning, isChallenged, isChallengeOnly, tipsOn } = this.props;
    return (
      <Row main="center" cross="end" gap={40} padding={{ bottom: 15 }}>
        <Box width={60}>
          {!isChallengeOnly && (
            <SideButton
              icon="images/ic_bottom_bar_class.png"
              title="上课"
              onTap={this.props.onClassClick}
            />
          )}
        </Box>
        <Column gap={4} minWidth={82}>
          <Tap
            width={62}
            height={62}
            radius={31}
            color={yellow}
            label={this.caption}
            onTap={() => void this.press()}
          >
            <Box height="100%" align="center">
              {isRunning ? (
                <Box width={20} height={20} color={dark} />
              ) : (
                <Image name="images/chat/ic_mic.png" width={32} height={32} />
              )}
            </Box>
          </Tap>
          <Text size={16} color={white} maxLines={1}>
            {this.caption}
          </Text>
        </Column>
        <Box width={60}>
          {isRunning === undefined && isChallenged && (
            <SideButton
              icon={tipsOn ? "images/ic_tips_off.png" : "images/ic_tips_on.png"}
              title={tipsOn ? "关闭提示" : "英文提示"}
              onTap={this.props.onTipClick}
            />
          )}
        </Box>
      </Row>
    );
  }

  private get caption(): string {
    const { isRunning } = this.props;
    if (isRunning !== undefined) return isRunning ? "暂停" : "继续";
    return SettingManager.instance.reviewModeEnabled ? "挑战" : "挑战赢红包";
  }
}

interface SideButtonProps {
  icon: string;
  title: string;
  onTap: () => void;
}

function SideButton({ icon, title, onTap }: SideButtonProps) {
  return (
    <Tap onTap={onTap}>
      <Column gap={13}>
        <Image name={icon} width={28} height={28} />
        <Text size={14} color={white}>
          {title}
        </Text>
      </Column>
    </Tap>
  );
}
