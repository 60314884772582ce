/*
 * Lays a live question out as a card of option buttons and derives the state of each button from
 * the question and the props. Verdicts, counts and revivals stay hidden until the question says
 * that its answer may be shown. Taps go up through the callback, and nothing is stored here.
 */
import { Box } from "@/toolkit/layout";
import { Text } from "@/toolkit/text";
import { HeroOptionButton } from "@/word/component/hero_option_button";
import { HeroQuestionCard, textGrey } from "@/word/component/hero_question_card";
import type { HeroQuestion } from "@/word/model/hero_question";

interface HeroOptionPanelProps {
  question: HeroQuestion;
  /** "第3题 · 共12题" */
  place: string;
  /** The player only watches. */
  disable: boolean;
  /** What she has just tapped all the same. */
  tappedOption: number | undefined;
  /**
   * Puts the warning in place of the question's number; the height of the head stays the same.
   */
  showWatchTip: boolean;
  onSelect: (option: number) => void;
}

export const warningRed = 0xffff4d6b;

/** A question and its options, as far as they are known. */
export function HeroOptionPanel(props: HeroOptionPanelProps) {
  const { question, place, disable, tappedOption, showWatchTip, onSelect } = props;
  const { text, options, answer, userSelect, showAnswer, heroAnswerStatistics } = question;
  const revivals = heroAnswerStatistics?.revivalCnt ?? 0;
  // With answer 1 and the player's choice 2, option 0 gets undefined, 1 gets true and 2 gets
  // false. Without a known answer there is no verdict at all.
  const verdictOn = (option: number) => {
    if (!showAnswer || answer === undefined) return undefined;
    if (option === answer) return true;
    return option === userSelect ? false : undefined;
  };
  // One choice closes the question, and so does the shown answer. `disable` has no part in it, so
  // a watcher's taps still reach onSelect.
  const isOpen = userSelect === undefined && !showAnswer;
  const head = showWatchTip ? (
    <Text size={14} weight={600} color={warningRed}>
      观战中无法答题
    </Text>
  ) : (
    <Text size={12} color={textGrey}>
      {place}
    </Text>
  );
  return (
    <HeroQuestionCard
      top={160}
      height={457}
      head={
        <Box height={22} align="center">
          {head}
        </Box>
      }
      headHeight={63}
      text={text}
      options={options.map((title, option) => (
        <HeroOptionButton
          key={option}
          title={title}
          titleRight={showAnswer ? question.getPersonNum(option) : undefined}
          isSelected={option === userSelect}
          isCorrect={verdictOn(option)}
          label={verdictOn(option) && revivals > 0 ? `${revivals}人复活` : undefined}
          disable={disable}
          clickWhenDisable={option === tappedOption}
          onTap={isOpen ? () => onSelect(option) : undefined}
        />
      ))}
    />
  );
}
