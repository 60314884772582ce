/*
 * Fills the wait before an event with a turning stack of cards, each showing a past question with
 * its right option marked. A periodic timer asks the rotating effect for the next card, and the
 * effect calls back with a running index to have that card built. The count-down panel replaces
 * the cards as soon as the owner says so, and a loading view stands in while there are no
 * questions.
 */
import type { ReactNode } from "react";
import { white } from "@/common/constant/colors";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import { HeroLoading } from "@/word/component/hero_common_widgets";
import { HeroCountdownPanel } from "@/word/component/hero_countdown_panel";
import { HeroOptionButton } from "@/word/component/hero_option_button";
import { HeroQuestionCard, textGrey } from "@/word/component/hero_question_card";
import { HeroRotateEffect } from "@/word/component/hero_rotate_effect";
import type { HistoryWrongQuestions } from "@/word/model/hero_question";
import { heroPicture } from "@/word/util/hero_picture";

interface WordHeroMistakeReviewProps {
  historyWrongQuestions: HistoryWrongQuestions;
  /** The event starts in three seconds. */
  isCountingDown: boolean;
}

const title = "本场答题即将开始";

/** Shows what was hard in past events, until the first question comes. */
export class WordHeroMistakeReview extends State<WordHeroMistakeReviewProps> {
  /**
   * Gives the timer access to the effect's state. There is none while the count-down or the
   * loading view is shown, hence the optional call.
   */
  private readonly cards = new ViewKey<HeroRotateEffect>();

  protected override initState(): void {
    // Read once at the start, so a different time in later props does not change the pace.
    const { perQuestionTime } = this.props.historyWrongQuestions;
    this.own(Timer.periodic(perQuestionTime, () => this.cards.state?.startRotate()));
  }

  protected build(): ReactNode {
    const { historyWrongQuestions, isCountingDown } = this.props;
    // Comes first, so the count-down shows even if no questions have arrived.
    if (isCountingDown) return <HeroCountdownPanel title={title} />;
    // Keeps buildCard away from an empty list, where index % 0 would be NaN and no question would
    // be found.
    if (historyWrongQuestions.questions.length === 0) return <HeroLoading />;
    const { top } = this.context.screen.padding;
    return (
      <Column cross="stretch" padding={{ top }}>
        <Box height={120} padding={{ top: 40 }} align="center">
          <Text size={24} weight={600} color={white}>
            {title}
          </Text>
        </Box>
        <HeroRotateEffect viewKey={this.cards} builder={this.buildCard} />
      </Column>
    );
  }

  /** After the last question the first one comes again. */
  private readonly buildCard = (index: number): ReactNode => {
    const { questions } = this.props.historyWrongQuestions;
    // The index keeps growing while the list repeats: with three questions, index 3 shows the
    // first one and index 4 the second.
    const question = questions[index % questions.length];
    // Options other than the right one get undefined instead of false, so they look neutral and
    // not wrong.
    return (
      <HeroQuestionCard
        top={120}
        height={455}
        head={
          <Row gap={6}>
            <Image name={heroPicture("review_arrow")} width={32} height={4} />
            <Text size={12} color={textGrey}>
              往期错题回顾
            </Text>
            <div style={{ rotate: "180deg" }}>
              <Image name={heroPicture("review_arrow")} width={32} height={4} />
            </div>
          </Row>
        }
        headHeight={37}
        text={question?.text}
        options={(question?.options ?? []).map((option, place) => (
          <Stack key={place}>
            <HeroOptionButton
              title={option}
              titleRight={question?.getPersonRate(place)}
              isCorrect={place === question?.answer ? true : undefined}
            />
            {place === question?.answer && (
              <Image name={heroPicture("review_right")} left={34} top={34} width={24} height={24} />
            )}
          </Stack>
        ))}
      />
    );
  };
}
