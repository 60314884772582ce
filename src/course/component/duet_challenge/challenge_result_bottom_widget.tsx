/*
 * Shows the outcome of a challenge above a row of round buttons for what to do next. The service's
 * advice, a hint and an arrow, decides which buttons stand first, which one is highlighted and
 * whether a score panel or a tip is drawn, and the pointer of either is aimed at the highlighted
 * button. Choices go out through onAction, shares through onShare. The share model is requested as
 * soon as the widget is created, so it is often there before the first tap. In review mode the
 * texts on rewards are replaced or left out, and the share buttons depend on the installed apps.
 */
import type { ReactNode } from "react";
import { Strip } from "@/common/component/strip";
import { white, yellow } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import { ShareContentType, ShareManager } from "@/common/manager/share_manager";
import {
  copyItem,
  qqItem,
  qqZoneItem,
  type ShareItem,
  type ShareModel,
  wechatItem,
  wechatTimelineItem,
} from "@/common/model/share_model";
import { SharePlugin } from "@/common/plugin/share_plugin";
import { yuan } from "@/common/util/number_text";
import { oneAtATime } from "@/common/util/one_at_a_time";
import { Bobbing } from "@/course/component/duet_challenge/bobbing";
import { ChallengeTipMask } from "@/course/component/duet_challenge/challenge_tip_mask";
import type { ChallengeResult } from "@/course/model/challenge_result";
import { type ActionType, ChallengeBottomArrow } from "@/course/model/challenge_types";
import { Animated } from "@/toolkit/animated";
import { AnimationController, Curves } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";

interface ChallengeResultBottomWidgetProps {
  lessonId: string;
  challengeResult: ChallengeResult;
  /** Whether English lines were shown. */
  practice: boolean;
  /** Whether there is no class to go back to. */
  isChallengeOnly: boolean;
  onAction: (action: ActionType) => void;
  onShare: (item: ShareItem, model: ShareModel | undefined) => Promise<void>;
}

/**
 * One shape for both the learning steps and the share targets. The title also serves as the React
 * key, so no two options in the row may share one.
 */
interface Option {
  icon: string;
  title: string;
  onTap: () => void;
}

const optionWidth = 45;
/**
 * The distance between the left edges of two neighbours: the width of 45 and a gap of 24. The
 * pointer is computed from it, so the row must use the same numbers.
 */
const optionPitch = 69;
const margin = 15;
/**
 * Counts the tries after the first one, so at most four requests are made in a row.
 */
const shareRetries = 3;
/**
 * Compared word for word with the hint of the service, so it must match the service's text
 * exactly.
 */
const trialHint = "体验课红包没了哟，去挑战正式课吧";

/** What came of a challenge, and what can be done next. */
export class ChallengeResultBottomWidget extends State<ChallengeResultBottomWidgetProps> {
  /**
   * Has to stand above hasWechat and hasQQ, whose first values are computed from it.
   */
  private readonly isReview = SettingManager.instance.reviewModeEnabled;
  private readonly entrance = this.own(new AnimationController({ duration: 330 }));
  /**
   * One guard for all share buttons, so a tap on another target during a running share does not
   * start a second one.
   */
  private readonly once = oneAtATime();
  /**
   * Holds the promise and not its result, so a tap that comes early waits for the request already
   * under way.
   */
  private shareModel = this.fetchShareModel();
  /**
   * Outside review mode both apps are offered without a check. In review mode they start hidden
   * and appear when findApps has found them.
   */
  private hasWechat = !this.isReview;
  private hasQQ = !this.isReview;

  protected override initState(): void {
    void this.entrance.forward();
    if (this.isReview) void this.findApps();
  }

  private async findApps(): Promise<void> {
    const check = (name: "wechat" | "qq") =>
      SharePlugin.instance.checkIfAppInstalled(name).catch(() => false);
    const [hasWechat, hasQQ] = await Promise.all([check("wechat"), check("qq")]);
    this.setState(() => Object.assign(this, { hasWechat, hasQQ }));
  }

  /**
   * An empty answer is a failed try and leads to the next one at once, with no pause between them.
   * After the last it resolves to undefined instead of throwing, and share relies on that.
   */
  private async fetchShareModel(): Promise<ShareModel | undefined> {
    const { lessonId } = this.props;
    const args = { lessonId, shareContentType: ShareContentType.challenge };
    for (let tries = 0; tries <= shareRetries; tries++) {
      const model = await ShareManager.instance.getCourseShareModel(args);
      if (model) return model;
    }
    return undefined;
  }

  /** What the service advises; its reviewers see no word of red packets. */
  private get advice(): { hint: string; arrow: ChallengeBottomArrow } {
    const { resultHint = "", bottomArrow, isPlayback } = this.props.challengeResult;
    if (!this.isReview) return { hint: resultHint, arrow: bottomArrow };
    // In review mode the trial hint is swapped for a neutral one and its arrow for nextLesson, so
    // the highlighted button agrees with the new words. A playback has its own hint, which wins
    // over both, but the arrow is still chosen by the original hint.
    const isTrial = resultHint === trialHint;
    const hint = isTrial ? "厉害！继续挑战下一节课！" : resultHint;
    return {
      hint: isPlayback ? "再接再厉，争取得到90分以上吧" : hint,
      arrow: isTrial ? ChallengeBottomArrow.nextLesson : bottomArrow,
    };
  }

  private get challengeOption(): Option {
    const { challengeResult, onAction } = this.props;
    const { challengeImmediately, challengeForHighScore, shareToWeChatTimeline } =
      ChallengeBottomArrow;
    const { arrow, hint } = this.advice;
    const now = "images/ic_challenge_now.png";
    // With a hint the button reads "立即挑战". The same arrow without a hint falls through to the next
    // case and reads "重新挑战"; the action is the same in both.
    if (arrow === challengeImmediately && hint) {
      const onTap = () => onAction("reChallenge");
      return { title: "立即挑战", icon: now, onTap };
    }
    const isPassed =
      arrow === shareToWeChatTimeline ||
      arrow === challengeImmediately ||
      challengeResult.highScoreFinished;
    // The arrow challengeForHighScore outweighs a finished high score, so the service can still
    // send the learner on to "高分挑战".
    if (isPassed && arrow !== challengeForHighScore) {
      const onTap = () => onAction("reChallenge");
      return { title: "重新挑战", icon: "images/ic_retry.png", onTap };
    }
    const onTap = () => onAction("challengeForHighScore");
    return { title: "高分挑战", icon: now, onTap };
  }

  private get options(): { all: Option[]; highlighted: number } {
    const { isChallengeOnly, onAction } = this.props;
    const { none, nextLesson, shareToWeChatTimeline } = ChallengeBottomArrow;
    const { arrow } = this.advice;
    // The getter builds a new object on each call, and the highlighted option is looked up by
    // identity below. So it is read once, and this same object goes both into the list and into
    // the lookup.
    const challenge = this.challengeOption;
    const back: Option = {
      title: "回去上课",
      icon: "images/ic_class.png",
      onTap: () => onAction("goBackClass"),
    };
    const next: Option = {
      title: "继续学习",
      icon: "images/ic_class_next.png",
      onTap: () => onAction("continueLearn"),
    };
    // The link to copy is always offered, so this list is never empty and the first share exists
    // even with no app installed.
    const shares = [
      ...(this.hasWechat ? [wechatTimelineItem, wechatItem] : []),
      ...(this.hasQQ ? [qqZoneItem, qqItem] : []),
      copyItem,
    ].map((item) => this.shareOption(item));

    // No advice at all is treated like the advice to go on to the next lesson.
    const isForNext = arrow === none || arrow === nextLesson;
    const isForShare = arrow === shareToWeChatTimeline;
    // The option to take is never the first one.
    const own = !isChallengeOnly
      ? [back, challenge, next]
      : isForNext || isForShare
        ? [challenge, next]
        : [next, challenge];
    const all = [...own, ...shares];
    // With a class to go back to, the challenge stands at 1, next at 2 and the first share at 3.
    // With a challenge only, the advised option lands at 1, or at 2 for a share.
    const wanted = isForShare ? shares[0] : isForNext ? next : challenge;
    return { all, highlighted: wanted ? all.indexOf(wanted) : 0 };
  }

  private shareOption(item: ShareItem): Option {
    const onTap = () => void this.once(() => this.share(item));
    return { title: item.name, icon: item.img, onTap };
  }

  /**
   * When the model is missing, a new request is stored for the next tap, but this tap does not
   * wait for it: onShare is called with undefined and has to cope with that.
   */
  private async share(item: ShareItem): Promise<void> {
    const model = await this.shareModel;
    // The next tap may find a network.
    if (!model) this.shareModel = this.fetchShareModel();
    // The wait above may outlast the widget, and nothing should be shared after it has gone.
    if (this.mounted) await this.props.onShare(item, model);
  }

  protected build(): ReactNode {
    const { challengeResult } = this.props;
    const { all, highlighted } = this.options;
    // The centre of the highlighted button, measured from the left edge of the widget. For index 2
    // it is 15 + 22.5 + 138 = 175.5.
    const middle = margin + optionWidth / 2 + optionPitch * highlighted;
    const { hint } = this.advice;
    // The panel is shown for a finished high score, or when a score came without a hint. Otherwise
    // a hint is shown as a tip, and with neither only the buttons remain.
    const { score, highScoreFinished } = challengeResult;
    // What the service advises may have got lost.
    const hasPanel = highScoreFinished || (!hint && score !== undefined);
    // At 0 the whole part is pushed down by its own height, and at 1 it is in place. The
    // percentage makes this work for any height of the content.
    const rise = (value: number) => ({
      transform: `translateY(${(1 - Curves.ease(value)) * 100}%)`,
    });
    return (
      <Animated by={this.entrance} style={rise}>
        <Column cross="stretch" gap={15} padding={{ bottom: 15 }}>
          {hasPanel
            ? this.buildScore(hint, middle)
            : hint && (
                <ChallengeTipMask isSuccess score={score ?? 0} text={hint} arrowOffset={middle} />
              )}
          <Strip height={76}>
            <Row gap={optionPitch - optionWidth} padding={{ horizontal: margin }} cross="start">
              {all.map((option, index) => (
                <OptionWidget key={option.title} {...option} animate={index === highlighted} />
              ))}
            </Row>
          </Strip>
        </Column>
      </Animated>
    );
  }

  private buildScore(hint: string, pointer: number): ReactNode {
    const { challengeResult, practice, onAction } = this.props;
    // A missing scholarship counts as 0 and is then left out, as it is in review mode. The hint is
    // also dropped in review mode, so the panel shows the score alone.
    const { score = 0, scholarship = 0 } = challengeResult;
    // The pointer is measured from the widget's edge, but the panel is set in by margin. For a
    // middle of 106.5 this gives 91.5, and the triangle, 30 wide, starts 15 further left at 76.5
    // so that its tip is on the spot.
    const left = pointer - margin;
    return (
      <Bobbing way={[0, 7.5]} unit="px">
        <Box margin={{ horizontal: margin }} padding={{ bottom: 11 }}>
          <Column color={0xf2151515}>
            <Row height={96} main="center" gap={60}>
              <Figure title={practice ? "有英文提示挑战得分" : "挑战得分"} unit="分">
                {score}
              </Figure>
              {!this.isReview && scholarship > 0 && (
                <Tap onTap={() => onAction("gotoBonusDetail")}>
                  <Figure title="奖学金" unit="元" hasMore>
                    {yuan(scholarship)}
                  </Figure>
                </Tap>
              )}
            </Row>
            {!this.isReview && hint && (
              <Box height={35}>
                <Text size={13} color={white} align="center" maxLines={1}>
                  {hint}
                </Text>
              </Box>
            )}
          </Column>
          <svg width={30} height={11} style={{ position: "absolute", left: left - 15, bottom: 0 }}>
            <path d="M0 0h30L15 11z" fill="#151515" fillOpacity={0.95} />
          </svg>
        </Box>
      </Bobbing>
    );
  }
}

/**
 * hasMore adds an arrow as the sign that a tap leads further; it does not make the figure
 * tappable, which is up to the caller.
 */
interface FigureProps {
  title: string;
  unit: string;
  hasMore?: boolean;
  children: ReactNode;
}

function Figure({ title, unit, hasMore, children }: FigureProps) {
  return (
    <Column>
      <Text size={13} color={white}>
        {title}
      </Text>
      <Row cross="baseline" gap={4}>
        <Text size={40} weight={700} color={yellow} family="DINAlternate" lineHeight={1.2}>
          {children}
        </Text>
        <Text size={15} color={yellow}>
          {unit}
        </Text>
        {hasMore && <Image name="images/ic_arrow_next.png" width={7} height={11} tint={yellow} />}
      </Row>
    </Column>
  );
}

interface OptionWidgetProps extends Option {
  animate: boolean;
}

/** A round button; the one to take breathes. */
class OptionWidget extends State<OptionWidgetProps> {
  private readonly breath = this.own(new AnimationController({ duration: 667 }));

  protected override initState(): void {
    // Without animate the breath never starts, and the button stays at the full size that value 0
    // gives.
    if (this.props.animate) void this.breath.repeat({ reverse: true });
  }

  protected build(): ReactNode {
    const { icon, title, onTap } = this.props;
    // The scale goes from 1 at value 0 through 0.94 at 0.5 to 0.88 at 1. The cosine is flat at
    // both ends, so the turn from shrinking to growing has no jolt.
    const scale = (value: number) => ({
      transform: `scale(${1 - 0.06 * (1 - Math.cos(Math.PI * value))})`,
    });
    return (
      <Tap width={optionWidth} onTap={onTap}>
        <Column gap={8}>
          <Animated by={this.breath} style={scale}>
            <Image name={icon} width={optionWidth} height={optionWidth} radius={optionWidth / 2} />
          </Animated>
          <div style={{ whiteSpace: "nowrap" }}>
            <Text size={11} color={white}>
              {title}
            </Text>
          </div>
        </Column>
      </Tap>
    );
  }
}
