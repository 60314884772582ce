/*
 * Steps through the questions of a past event by itself, driven by count-downs and timers instead
 * of a player. Every change of stage goes through one method, which redraws the view and sets the
 * music. The stage and the question's index decide together what is drawn: a count-down, a running
 * question, its answer or the prize. Taps on options change nothing in this course and merely
 * bring up a short tip. When the prize has been shown for a while, the owner is told through its
 * callback.
 */
import type { ReactNode } from "react";
import { AutoSizeText } from "@/common/component/auto_size_text";
import { BreathAnimation, CountdownCircleWidget } from "@/common/component/countdown_circle";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Box, Stack } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import { HeroWatchBattleIndicator } from "@/word/component/hero_answer_indicator";
import { type HeroCardSize, HeroOngoingBg } from "@/word/component/hero_ongoing_bg";
import { HeroOptionButton } from "@/word/component/hero_option_button";
import { warningRed } from "@/word/component/hero_option_panel";
import { HeroPercentBar } from "@/word/component/hero_percent_bar";
import { textGrey } from "@/word/component/hero_question_card";
import { HeroReplayCountdown } from "@/word/component/hero_replay_countdown";
import { HeroReplayReward } from "@/word/component/hero_replay_reward";
import { HeroSounds } from "@/word/manager/hero_sounds";
import type { HistoryEvent } from "@/word/model/hero_event";
import type { HeroQuestion } from "@/word/model/hero_question";

interface HeroHistoryReplayProps extends HeroCardSize {
  historyEvent: HistoryEvent;
  onReplayComplete: () => void;
}

/**
 * With two questions the order is opening, question, answer, question, closing, answer, reward.
 * The closing count-down comes before the last answer alone.
 */
type Part = "opening" | "question" | "closing" | "answer" | "reward";

const tune = "hero_bgm.mp3";
const tipTime = 2000;

/** Plays a past event again, at its own pace. All of it rests together under another page. */
export class HeroHistoryReplay extends ObserveVisibilityState<HeroHistoryReplayProps> {
  private readonly sounds = new HeroSounds();
  private readonly optionFade = this.own(new AnimationController({ duration: 400 }));
  private part: Part = "opening";
  /**
   * Raised in goOn alone, and it stays on the last question while the prize shows.
   */
  private index = 0;
  /**
   * Holds the option while its tip is up. It serves as a lock too, because tapOption ignores
   * further taps until it is undefined again.
   */
  private tappedOption: number | undefined;
  /**
   * Until the first answer the bar shows the online count of the first question, or 1 without
   * statistics. Later it keeps the numbers of the latest answer while the next question runs.
   */
  private heroes = this.props.historyEvent.questions[0]?.heroAnswerStatistics?.onlineCnt ?? 1;
  private fails = 0;

  protected override dispose(): void {
    this.sounds.music(null);
    super.dispose();
  }

  protected override onVisibilityChange(isVisible: boolean): void {
    this.sounds.show(isVisible);
  }

  /**
   * The timer is handed to own, like the fade controller, so that its life is tied to this view.
   */
  private after(time: number, run: () => void): void {
    this.own(Timer.once(time, run));
  }

  /**
   * Closing is the one stage that silences the tune, and the next stage asks for it again.
   */
  private enter(part: Part): void {
    this.setState(() => (this.part = part));
    this.sounds.music(part === "closing" ? null : tune);
  }

  /**
   * An arrow field, because it is passed on as a callback and must keep its `this`. The options
   * are hidden by the reset, wait 600 and then take 400 to fade in, so they stand fully visible
   * about 1000 after the question appears.
   */
  private readonly showQuestion = (): void => {
    this.enter("question");
    this.optionFade.reset();
    this.after(600, () => void this.optionFade.forward());
  };

  /**
   * Runs when the circle of a question is finished. With three questions, index 2 gives 2 + 1 = 3
   * and leads to the closing count-down; index 0 and 1 go straight to the answer.
   */
  private endTime(): void {
    const isLast = this.index + 1 === this.props.historyEvent.questions.length;
    if (isLast) this.enter("closing");
    else this.showAnswer();
  }

  private readonly showAnswer = (): void => {
    const { questions, extraTime } = this.props.historyEvent;
    const { heroCnt = 0, failCnt = 0 } = questions[this.index]?.heroAnswerStatistics ?? {};
    // Both numbers are set before enter, whose setState then redraws the bar with them. Missing
    // statistics count as 0.
    this.heroes = heroCnt;
    this.fails = failCnt;
    this.enter("answer");
    this.sounds.sound("learn_qa_correct.mp3", 0.7);
    this.after(extraTime, () => this.goOn());
  };

  private goOn(): void {
    const { historyEvent, onReplayComplete } = this.props;
    if (this.index + 1 < historyEvent.questions.length) {
      // Raised before showQuestion, so that the redraw there already finds the new question.
      this.index++;
      this.showQuestion();
      return;
    }
    // The index is not raised here: build draws nothing without a question, and that would hide
    // the prize too.
    this.enter("reward");
    this.sounds.sound("plan_complete.mp3");
    this.after(historyEvent.extraTime, onReplayComplete);
  }

  private tapOption(option: number): void {
    // Since a second tap is dropped while a tip is up, no two tip timers overlap and none can
    // clear a later tip too early.
    if (this.part !== "question" || this.tappedOption !== undefined) return;
    this.setState(() => (this.tappedOption = option));
    this.sounds.sound("learn_qa_error.mp3", 0.7);
    this.after(tipTime, () => this.setState(() => (this.tappedOption = undefined)));
  }

  protected build(): ReactNode {
    const { historyEvent, width, height } = this.props;
    const { questions, eventName: title } = historyEvent;
    const { part, index } = this;
    const question = questions[index];
    // An event without questions draws nothing, and its opening count-down does not begin either.
    if (!question) return null;
    const size = { width, height };
    // Opening and closing share this panel and differ in the subtitle and in what follows. The
    // opening stands alone, while the closing lies over the question.
    const countDown = (subtitle: string, onCompleted: () => void) => (
      <HeroReplayCountdown {...size} title={title} subtitle={subtitle} onCompleted={onCompleted} />
    );
    if (part === "opening")
      return <Stack {...size}>{countDown("vuva即将开始", this.showQuestion)}</Stack>;
    const isTipShown = this.tappedOption !== undefined;
    return (
      <Stack {...size}>
        <HeroOngoingBg isWhite {...size} />
        <Box left={0} right={0} top={4} align="top">
          {this.buildMark(question)}
        </Box>
        <Box left={0} right={0} top={56}>
          <Text size={12} color={isTipShown ? warningRed : textGrey} align="center">
            {isTipShown ? "回放中无法答题" : `第${index + 1}题 · 共${questions.length}题`}
          </Text>
        </Box>
        {part === "reward" ? (
          <Box left={0} right={0} top={76} bottom={0}>
            <HeroReplayReward historyEvent={historyEvent} />
          </Box>
        ) : (
          this.buildQuestion(question)
        )}
        {part === "closing" && countDown("vuva即将揭晓", this.showAnswer)}
      </Stack>
    );
  }

  private buildMark(question: HeroQuestion): ReactNode {
    const isTipShown = this.tappedOption !== undefined;
    const mark = (
      <HeroWatchBattleIndicator text="回放" size={48} fontSize={15} isRed={isTipShown} />
    );
    if (this.part === "answer" || this.part === "reward") {
      return <BreathAnimation>{mark}</BreathAnimation>;
    }
    // During a tip the circle is made transparent but stays in place, because removing it would
    // lose its count and with it the call of endTime. Its key is the index, so each question gets
    // a fresh circle.
    return (
      <Stack width={48} height={48}>
        <div style={{ scale: 0.75, translate: "2px 2px", opacity: isTipShown ? 0 : 1 }}>
          <CountdownCircleWidget
            key={this.index}
            radius={22}
            milliseconds={question.duration}
            autoCountdown
            enableScaleAnimation
            onCompleted={() => this.endTime()}
          />
        </div>
        {isTipShown && (
          <Box left={0} top={0}>
            {mark}
          </Box>
        )}
      </Stack>
    );
  }

  /** What the smallest form leaves free is shared out among its parts. */
  private buildQuestion(question: HeroQuestion): ReactNode {
    const { width, height, historyEvent } = this.props;
    const room = height - 76;
    // Subtracts the smallest form from the room: bar 24, text 48, three options of 51.19 each and
    // footer 21. At a height of 400 the room is 324 and about 77.4 is spare, which gives options
    // of 49.7, a bar of 27.1 and a footer of 33.4.
    const spare = Math.max(room - 24 - 48 - 3 * HeroOptionButton.getTotalHeight(42) - 21, 0);
    const optionHeight = 42 + 0.1 * spare;
    const barHeight = 24 + 0.04 * spare;
    const footerHeight = 21 + 0.16 * spare;
    const options = 3 * HeroOptionButton.getTotalHeight(optionHeight);
    // The text takes what remains, about 81.6 in that example, which is above 72 and allows three
    // lines. It never gets less than 48; on a lower card the content grows beyond the room and
    // scrolls.
    const textHeight = Math.max(room - barHeight - options - footerHeight, 48);
    // Lifts the bar in proportion to its height, by 19 at most: a bar of 27.1 moves up by about
    // 15.6, one of 33 or more by the full 19.
    const barTop = 76 - (19 * Math.min(barHeight, 33)) / 33;
    return (
      <>
        <Box left={32} top={barTop}>
          <HeroPercentBar
            heroCount={this.heroes}
            failCount={this.fails}
            barHeight={barHeight}
            barWidth={width - 64}
          />
        </Box>
        <Box left={0} right={0} top={76 + barHeight} bottom={0}>
          <ScrollView height="100%">
            <Box height={textHeight} padding={{ horizontal: 16 }} align="center">
              <AutoSizeText
                minFontSize={15}
                maxFontSize={17}
                maxLines={textHeight > 72 ? 3 : 2}
                textAlign="center"
                style={{ weight: 600, color: textGrey }}
              >
                {question.text}
              </AutoSizeText>
            </Box>
            <Animated by={this.optionFade} style={(opacity) => ({ opacity })}>
              {question.options.map((_, option) =>
                this.buildOption(question, option, optionHeight),
              )}
            </Animated>
            <Box height={footerHeight} align="center">
              <Text size={11} color={0x99343545}>
                回放：{historyEvent.eventName}
              </Text>
            </Box>
          </ScrollView>
        </Box>
      </>
    );
  }

  private buildOption(question: HeroQuestion, option: number, height: number): ReactNode {
    const { options, answer, heroAnswerStatistics } = question;
    // Until the answer stage no option has a verdict. Even then false is turned into undefined
    // below, because false would paint the other options as wrong.
    const isRight = this.part === "answer" && option === answer;
    const revivals = heroAnswerStatistics?.revivalCnt ?? 0;
    return (
      <HeroOptionButton
        key={option}
        title={options[option]?.trim() ?? ""}
        titleRight={question.getPersonNum(option)}
        isCorrect={isRight || undefined}
        label={isRight && revivals > 0 ? `${revivals}人复活` : undefined}
        clickWhenDisable={option === this.tappedOption}
        height={height}
        onTap={() => this.tapOption(option)}
      />
    );
  }
}
