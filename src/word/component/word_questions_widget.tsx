/*
 * Draws the question of a card in one of four forms and plays its sound. The form follows from
 * exerciseType, but an explained card shows its plain word whatever was asked. playAudio serves
 * taps in this view as well as callers that hold its key, and it starts and stops the speaker and
 * the ripple along with the sound. Sizes are fitted to the width of the screen before a word or
 * sentence is drawn.
 */
import type { ReactNode } from "react";
import { AnimationImage } from "@/common/component/animation_image";
import { AutoSizeText, countFitTextSize } from "@/common/component/auto_size_text";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { playAudioById } from "@/common/util/audio_player";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { Lottie } from "@/toolkit/lottie";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import { WordRecallButton } from "@/word/component/word_recall_button";
import { canFindKeyword, getHighlightSpans } from "@/word/component/word_subtitle_bar";
import type { WordListManager } from "@/word/manager/word_list_manager";
import type { WordItem } from "@/word/model/word_card";

const voiceFrames = ["images/ic_voice1.png", "images/ic_voice2.png"];
const rippleSize = 82;

/**
 * The values are compared with exerciseType, so listening is 3 and sentence 4 by counting on from
 * 2. Any other number is asked as a plain word.
 */
enum Exercise {
  translation = 2,
  listening,
  sentence,
}

interface WordQuestionsWidgetProps {
  wordItem: WordItem;
  manager: WordListManager;
  /** Takes back that the learner knows the word; without it there is nothing to take back. */
  onResetClick?: (() => void) | undefined;
}

/** A card that is not asking: its word is learnt, or the learner looks it up. */
export function isExplained({ learned, answering, showVideo }: WordItem): boolean {
  // A word may count as learnt while its answer is still being handled. Testing answering keeps
  // the question and its options in place until the lock is off.
  return showVideo || (learned && !answering);
}

/** What a card asks: the word, its meaning, its sound or a sentence with it. */
export class WordQuestionsWidget extends State<WordQuestionsWidgetProps> {
  /**
   * Shared by the speaker beside a word and the one in the ripple; buildQuestion draws at most one
   * of them at a time.
   */
  private readonly speaker = new ViewKey<AnimationImage>();
  private readonly fade = this.own(new AnimationController({ duration: 500 }));
  /**
   * The 1000 holds until the animation has loaded and onLoaded puts its real length here.
   */
  private readonly ripple = this.own(new AnimationController({ duration: 1000 }));

  /** Undefined where the word is explained, whatever was asked. */
  private get exercise(): number | undefined {
    const { wordItem } = this.props;
    return isExplained(wordItem) ? undefined : wordItem.exerciseType;
  }

  readonly playAudio = (): void => {
    const { manager, wordItem } = this.props;
    // A card in a list that is not shown stays silent, and so does one whose answer is being
    // handled.
    if (!manager.listShown || wordItem.answering) return;
    // The sound would give the answer away.
    if (this.exercise === Exercise.translation) return;
    // A translation card gets here once it is explained, since exercise is undefined by then. The
    // calls on the speaker are optional because a sentence draws none.
    playAudioById(wordItem, {
      onStart: () => {
        this.speaker.state?.startAnimation();
        // Starts from 0, so a replay runs the whole ripple again.
        void this.ripple.forward({ from: 0 });
      },
      onComplete: () => {
        this.speaker.state?.stopAnimation();
        this.ripple.stop();
      },
    });
  };

  protected build(): ReactNode {
    const { onResetClick } = this.props;
    return (
      <Column gap={2} width="100%">
        {this.buildQuestion()}
        {onResetClick && <WordRecallButton onResetClick={onResetClick} />}
      </Column>
    );
  }

  private buildQuestion(): ReactNode {
    const { exerciseTitle, vocabulary } = this.props.wordItem;
    // A sentence in which the word cannot be found leaves the switch without returning and is
    // asked as a plain word, like explained cards and unlisted types.
    switch (this.exercise) {
      case Exercise.translation:
        return this.buildMeaning();
      case Exercise.listening:
        return this.buildListening();
      case Exercise.sentence:
        if (canFindKeyword(exerciseTitle, vocabulary)) return this.buildSentence();
    }
    return this.buildWord();
  }

  private buildWord(): ReactNode {
    const { dailyWord, learned, word, vocabulary, audioId, phonetic } = this.props.wordItem;
    // A daily word shows its word field until it is learnt, then its vocabulary like other cards.
    // A missing text becomes an empty one.
    const shown = (dailyWord && !learned ? word : vocabulary) ?? "";
    const family = QZFonts.Avenir_Heavy;
    // Measured with 110 of the screen's width kept free, so a word has 280 on a screen 390 wide.
    const size = countFitTextSize(shown, {
      fontFamily: family,
      maxFontSize: 38,
      minFontSize: 20,
      widgetWidth: this.context.screen.width - 110,
    });
    // The left padding of 46 matches the speaker on the right, 30 wide with 8 on either side, so
    // the word itself stays centred. Without an audioId both fall away.
    return (
      <Tap feedback={false} label={`播放 ${shown}`} onTap={this.playAudio}>
        <Column>
          <Row main="center" padding={{ left: audioId ? 46 : 0 }}>
            <Box height={50} align="center">
              <Text size={size} family={family} color={white}>
                {shown}
              </Text>
            </Box>
            {audioId && <Box margin={{ top: 2 }}>{this.buildSpeaker()}</Box>}
          </Row>
          {phonetic && (
            <Text size={17} color={0xccffffff}>
              /{phonetic}/
            </Text>
          )}
        </Column>
      </Tap>
    );
  }

  private buildSpeaker(): ReactNode {
    return (
      <Tap padding={8} label="播放发音" onTap={this.playAudio}>
        <AnimationImage
          viewKey={this.speaker}
          imagesPath={voiceFrames}
          staticImagePath="images/ic_voice.png"
          interval={250}
          width={30}
          height={30}
        />
      </Tap>
    );
  }

  private buildMeaning(): ReactNode {
    const { exerciseTitle, answer } = this.props.wordItem;
    // The answer's text steps in for an empty title as well as a missing one, which ?? would not
    // do.
    return (
      <Box width="100%" padding={{ horizontal: 24 }}>
        <AutoSizeText
          maxFontSize={22}
          minFontSize={18}
          textAlign="center"
          style={{ color: white, weight: QZFonts.medium }}
        >
          {exerciseTitle || (answer?.text ?? "")}
        </AutoSizeText>
      </Box>
    );
  }

  private buildListening(): ReactNode {
    // The speaker lies in the middle, over the ripple. It sits outside the fade, so it can be seen
    // and tapped before the animation has loaded.
    return (
      <Stack width={rippleSize} height={rippleSize}>
        <Animated by={this.fade} className="fill" style={(opacity) => ({ opacity })}>
          <Lottie
            name="assets/lottie/voice_ripple.json"
            controller={this.ripple}
            width={rippleSize}
            height={rippleSize}
            onLoaded={(duration) => {
              this.ripple.duration = duration;
              // The ripple fades in a little after loading. own ties the timer to this view, as it
              // does the two controllers.
              this.own(Timer.once(300, () => void this.fade.forward()));
            }}
          />
        </Animated>
        <div className="place-center">{this.buildSpeaker()}</div>
      </Stack>
    );
  }

  private buildSentence(): ReactNode {
    const { exerciseTitle: sentence = "", vocabulary } = this.props.wordItem;
    const family = QZFonts.Avenir_Medium;
    // The 48 is the padding of 24 on either side, so the size is measured for the width the text
    // gets: 342 on a screen 390 wide.
    const size = countFitTextSize(sentence, {
      fontFamily: family,
      maxFontSize: 20,
      minFontSize: 18,
      widgetWidth: this.context.screen.width - 48,
    });
    // buildQuestion has made sure that the word occurs in the sentence, so there is something to
    // highlight.
    return (
      <Tap feedback={false} padding={{ horizontal: 24 }} onTap={this.playAudio}>
        <Text size={size} family={family} color={white} align="center" maxLines={3}>
          {getHighlightSpans(sentence, vocabulary)}
        </Text>
      </Tap>
    );
  }
}
