import { Box, Column } from "@/toolkit/layout";
import { ScrollView } from "@/toolkit/scroll_view";
import { Text } from "@/toolkit/text";
import { HeroOptionButton } from "@/word/component/hero_option_button";
import type { HeroQuestion } from "@/word/model/hero_question";

interface HeroOptionPanelProps {
  question: HeroQuestion;
  /** "第3题 · 共12题" */
  place: string;
  /** The player only watches. */
  disable: boolean;
  /** What she has just tapped all the same. */
  tappedOption: number | undefined;
  showWatchTip: boolean;
  extraHeight: number;
  onSelect: (option: number) => void;
}

export const textGrey = 0xff343545;
export const warningRed = 0xffff4d6b;

/** A question and its options, as far as they are known. */
export function HeroOptionPanel(props: HeroOptionPanelProps) {
  const { question, place, disable, tappedOption, showWatchTip, extraHeight, onSelect } = props;
  const { text, options, answer, userSelect, showAnswer, heroAnswerStatistics } = question;
  const revivals = heroAnswerStatistics?.revivalCnt ?? 0;
  const verdictOn = (option: number) => {
    if (!showAnswer || answer === undefined) return undefined;
    if (option === answer) return true;
    return option === userSelect ? false : undefined;
  };
  const isOpen = userSelect === undefined && !showAnswer;
  return (
    <ScrollView height="100%">
      <Box height={22} align="center">
        {showWatchTip ? (
          <Text size={14} weight={600} color={warningRed}>
            观战中无法答题
          </Text>
        ) : (
          <Text size={12} color={textGrey}>
            {place}
          </Text>
        )}
      </Box>
      <Box height={126 + extraHeight} align="center" padding={{ horizontal: 16, bottom: 10 }}>
        <Text size={19} weight={700} color={textGrey} align="center" maxLines={3}>
          {text}
        </Text>
      </Box>
      <Column cross="stretch" padding={{ bottom: 32 }}>
        {options.map((title, option) => (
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
      </Column>
    </ScrollView>
  );
}
