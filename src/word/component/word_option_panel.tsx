/*
 * Shows a question's options and a button for words already known, and moves the card on after
 * either is used. A tap locks the card through card.answering and hands over to WordAnswer, whose
 * callback starts a timer. When that ends, the manager shows the film, updates the last page or
 * scrolls to the next card. The lock lives on the shared card, so other views can see it, and a
 * panel that goes away while answering resets the card.
 */
import type { ReactNode } from "react";
import { AutoSizeText } from "@/common/component/auto_size_text";
import { CustomizedDialog } from "@/common/component/customized_dialog";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { onQZEvent } from "@/common/util/applog";
import { showCommonDialog } from "@/common/util/dialog_queue";
import { learnerStore } from "@/common/util/learner";
import { Image } from "@/toolkit/image";
import { Box, Column, Row } from "@/toolkit/layout";
import { State } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import { OptionButtonEffect } from "@/word/component/option_button_effect";
import { wordAnswerService } from "@/word/manager/word_answer_service";
import type { WordListManager } from "@/word/manager/word_list_manager";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordItem } from "@/word/model/word_card";
import type { WordOption } from "@/word/model/word_card_option";
import { resetAfterAnswer, WordAnswer } from "@/word/util/word_answer";

const green = 0xff00c884;
const red = 0xfffd5262;
const clear = 0x00ffffff;
const soft = 0xccffffff;
const explainedKey = "has_shown_explain_dialog";
/**
 * Both the button's label and the answer that isSure looks for, so the two cannot drift apart.
 */
const yes = "我已掌握";
/**
 * The exerciseType that word_questions_widget.tsx lists as Exercise.translation; the two must stay
 * equal.
 */
const translation = 2;
/** How long the learner sees what came of an answer. */
const pause = 50;
/** Where the page that follows ends a plan or a round. */
const longPause = 1000;

const sizesOn = (screenHeight: number) =>
  screenHeight < 667 ? { height: 50, gap: 6 } : { height: 56, gap: 8 };

/** The room that a panel takes. */
export function optionPanelHeight(screenHeight: number): number {
  // Room for four rows and the three gaps between them: 4 * 56 + 3 * 8 = 248 on a screen 800 high,
  // 4 * 50 + 3 * 6 = 218 on one 600 high.
  const { height, gap } = sizesOn(screenHeight);
  return 4 * height + 3 * gap;
}

interface WordOptionPanelProps {
  item: VideoFeed;
  card: WordItem;
  manager: WordListManager;
}

/** The options of a card's question, and the button of those who know the word. */
export class WordOptionPanel extends State<WordOptionPanelProps> {
  /** One that is tapped here stays, and turns green. */
  private readonly hasKnownButton = !this.props.card.iKnow;
  /**
   * True from a tap on the known button until the store and the dialog have replied, so a second
   * tap cannot open a second dialog.
   */
  private isAsking = false;

  protected override dispose(): void {
    const { card } = this.props;
    // Nobody else would let the learner go on.
    if (card.answering) resetAfterAnswer(card);
  }

  private get place() {
    return { extMap: { type: this.props.manager.learnTypeName } };
  }

  /**
   * Built anew at each use, from the card and manager that the props hold at that moment.
   */
  private get answer(): WordAnswer {
    const { card, manager } = this.props;
    return new WordAnswer(card, manager, wordAnswerService);
  }

  /**
   * The lock comes first, so no other option can be tapped while the answer is handled. A finished
   * round or plan then waits 1000 before going on, other answers 50.
   */
  private select(option: WordOption): void {
    const { item, card, manager } = this.props;
    this.lock();
    this.answer.select(option, (isFinished, isPlanFinished) =>
      this.goOnAfter(isFinished ? longPause : pause, isPlanFinished),
    );
    // Its film follows, and should be there by then.
    if (!card.answerRight) manager.films.playerOf(item);
  }

  /**
   * While answering is set, neither the options nor the known button take taps. The manager
   * redraws its own views and setState redraws this panel.
   */
  private lock(): void {
    const { card, manager } = this.props;
    card.answering = true;
    manager.redraw();
    this.setState();
  }

  /** The service may reply once more, when the card has been left already. */
  private goOnAfter(delay: number, isPlanFinished = false): void {
    // Shows the verdict at once; moving on is left to the timer.
    this.setState();
    const goOn = () => {
      const { item, card, manager } = this.props;
      // The card has been left if its lock is off or another item is current. Without this check a
      // repeated reply could move the learner on twice.
      if (!card.answering || item !== manager.currentItem) return;
      // After the known button there is no selected option, so the card goes the way of a right
      // answer.
      const isWrong = card.selectedOption && !card.answerRight;
      if (isWrong) {
        resetAfterAnswer(card);
        manager.showVideo();
        manager.slideDirection = "wrong_answer";
      } else if (manager.isAtLastPage) {
        // There is no further card to scroll to, so this one is unlocked and its page updated in
        // place.
        resetAfterAnswer(card);
        manager.updateCurrentPage();
      } else {
        manager.scrollToNext();
      }
      // A finished plan skips this redraw; the other outcomes end with it.
      if (!isPlanFinished) manager.redraw();
    };
    this.own(Timer.once(delay, goOn));
  }

  private readonly sayKnown = async (): Promise<void> => {
    if (this.isAsking) return;
    this.isAsking = true;
    try {
      const store = await learnerStore();
      // Read before it is set, and set before the dialog opens. The question therefore comes once:
      // even after a refusal, the next tap marks the word directly.
      const isExplained = store.getBool(explainedKey);
      void store.setBool(explainedKey, true);
      if (isExplained || (await this.isSure())) this.markKnown();
    } finally {
      // Runs after a refusal or an error too; otherwise the button would stay dead.
      this.isAsking = false;
    }
  };

  private async isSure(): Promise<boolean> {
    onQZEvent("known_windows_show", this.place);
    const answer = await showCommonDialog<string>({
      context: this.context,
      child: (
        <CustomizedDialog
          subtext={'选"已掌握，不再出现"后\n此单词不再出现'}
          left="我手滑了"
          right={yes}
        />
      ),
    });
    onQZEvent(answer === yes ? "known_windows_comfirm" : "known_windows_cancle", this.place);
    // Any result but the yes label counts as a refusal, such as none at all.
    return answer === yes;
  }

  private markKnown(): void {
    // During the waits in sayKnown the panel may have gone or an option been tapped; the word is
    // then left as it is.
    if (!this.mounted || this.props.card.answering) return;
    this.lock();
    this.answer.markAsIKnowOrNot(true, () => this.goOnAfter(pause));
  }

  protected build(): ReactNode {
    const { card } = this.props;
    const { gap } = sizesOn(this.context.screen.height);
    // The selected option alone receives answerRight. The others get undefined, which is neither
    // right nor wrong.
    return (
      <Column cross="stretch" gap={gap}>
        {card.options.map((option) => (
          <OptionButtonEffect
            key={option.index}
            isRight={option === card.selectedOption ? card.answerRight : undefined}
          >
            {this.buildOption(option)}
          </OptionButtonEffect>
        ))}
        {this.hasKnownButton && this.buildKnownButton()}
      </Column>
    );
  }

  private buildOption(option: WordOption): ReactNode {
    const { card } = this.props;
    // Compared by identity, so selectedOption has to be one of the objects in card.options.
    const isChosen = option === card.selectedOption;
    const isTranslation = card.exerciseType === translation;
    // Before a choice all options are white; afterwards the chosen one stays white and the others
    // fade.
    const color = isChosen || !card.selectedOption ? white : soft;
    const verdict = card.answerRight ? green : red;
    // The chosen row shows a picture in place of its label. The margin of -7.5 lets its 25 take up
    // 10 of the row, so the text hardly moves. A rate of 0 still appears as 0%.
    return (
      <Tap
        height={sizesOn(this.context.screen.height).height}
        radius={4}
        color={isChosen ? verdict : 0x19ffffff}
        padding={{ horizontal: 16 }}
        onTap={card.answering ? undefined : () => this.select(option)}
      >
        <Row height="100%">
          {isChosen ? (
            <Image
              name={`images/ic_${card.answerRight ? "right" : "error"}.png`}
              width={25}
              height={25}
              margin={-7.5}
            />
          ) : (
            <Text size={16} weight={QZFonts.medium} color={color}>
              {option.label}
            </Text>
          )}
          <Box flex={1} margin={{ left: 15 }}>
            <AutoSizeText
              minFontSize={15}
              maxFontSize={isTranslation ? 18 : 16}
              style={{
                color,
                weight: isChosen ? QZFonts.medium : 400,
                letterSpacing: isTranslation ? 0.5 : 0,
              }}
            >
              {option.text?.trim() ?? ""}
            </AutoSizeText>
          </Box>
          <Box width={32} align="right">
            <Text size={12} color={isChosen ? white : 0x99ffffff}>
              {option.rate !== undefined && `${option.rate}%`}
            </Text>
          </Box>
        </Row>
      </Tap>
    );
  }

  private buildKnownButton(): ReactNode {
    // Being known is not enough for the green fill: it shows while the tap is being handled and
    // goes with the lock.
    const { answering, iKnow } = this.props.card;
    return (
      <Tap
        height={sizesOn(this.context.screen.height).height}
        radius={4}
        border={{ width: 1, color: 0x66ffffff }}
        color={answering && iKnow ? green : clear}
        onTap={answering ? undefined : () => void this.sayKnown()}
      >
        <Box height="100%" align="center">
          <Text size={16} color={iKnow ? white : soft}>
            已掌握，不再出现
          </Text>
        </Box>
      </Tap>
    );
  }
}
