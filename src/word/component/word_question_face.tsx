/*
 * Lays out the side of a card that holds the question, with options or examples below it and a
 * button at the foot. The card's state decides which parts appear, and the manager adds what is
 * special to mistakes and word record lists. Answers are dealt with in WordOptionPanel; this view
 * handles taking back a known word, through the same WordAnswer. Turning the card is left to the
 * parent, by onLookUp and onReturn.
 */
import type { ReactNode } from "react";
import { onQZEvent } from "@/common/util/applog";
import { Box, Row, Stack } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import {
  bottomOffsetOf,
  WordBottomButton,
  WordReturnButton,
} from "@/word/component/word_bottom_button";
import { WordExamplePanel } from "@/word/component/word_example_panel";
import { optionPanelHeight, WordOptionPanel } from "@/word/component/word_option_panel";
import { isExplained, WordQuestionsWidget } from "@/word/component/word_questions_widget";
import { wordAnswerService } from "@/word/manager/word_answer_service";
import type { WordListManager } from "@/word/manager/word_list_manager";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordItem } from "@/word/model/word_card";
import { WordAnswer } from "@/word/util/word_answer";
import { LearnType } from "@/word/util/word_answer_types";

/** The room for the bars over a card, and for what stands below its answers. */
const [topSpace, bottomSpace] = [92, 119];

interface WordQuestionFaceProps {
  item: VideoFeed;
  card: WordItem;
  manager: WordListManager;
  /** Turns the card to its film, or to its examples where it has none. */
  onLookUp: () => void;
  onReturn: () => void;
}

/** The side of a card that asks for its word, or explains it without a film. */
export class WordQuestionFace extends State<WordQuestionFaceProps> {
  private readonly question = new ViewKey<WordQuestionsWidget>();

  /**
   * Passes the call on through the key, and does nothing while the question is not mounted.
   */
  playAudio(): void {
    this.question.state?.playAudio();
  }

  private readonly recall = (): void => {
    const { card, manager } = this.props;
    // The second argument, false, takes the mark back. The page is updated right after the call
    // and once more from the callback, when the reply is in.
    new WordAnswer(card, manager, wordAnswerService).markAsIKnowOrNot(false, () =>
      manager.updateCurrentPage(),
    );
    manager.updateCurrentPage();
    onQZEvent("revoke", { extMap: { enter_from: manager.learnTypeName } });
  };

  protected build(): ReactNode {
    const { item, card, manager } = this.props;
    const { height, padding } = this.context.screen;
    const answers = optionPanelHeight(height);
    // What is left after bars, insets and options. On a screen 800 high without insets it is 800 -
    // 92 - 119 - 248 = 341.
    const room = height - padding.top - padding.bottom - topSpace - bottomSpace - answers;
    // Over a word record list the question stands 60 higher, and the panel below moves up with it.
    const questionTop = padding.top + topSpace - (manager.wordRecordListManager ? 60 : 0);
    // The question gets 70% of the spare room and the panel starts where it ends: 92 + 238.7 =
    // 330.7 in the example above.
    const panelTop = questionTop + 0.7 * room;
    // Offered for a learnt word that is marked as known. It waits until the answer is done, so it
    // cannot cut across the timer that moves the card on.
    const canRecall =
      card.learned && card.iKnow && !card.answering && !manager.wordRecordListManager;
    // The question and the panel both go by isExplained, so examples do not appear beside an open
    // question.
    return (
      <Stack height="100%">
        <Box left={0} right={0} top={questionTop} height={0.7 * room} align="center">
          <WordQuestionsWidget
            viewKey={this.question}
            wordItem={card}
            manager={manager}
            onResetClick={canRecall ? this.recall : undefined}
          />
        </Box>
        <Box
          left={24}
          right={24}
          top={panelTop}
          height={height - panelTop - bottomSpace - padding.bottom - 36}
        >
          {isExplained(card) ? (
            <WordExamplePanel wordItem={card} />
          ) : (
            <WordOptionPanel item={item} card={card} manager={manager} />
          )}
        </Box>
        <Box left={0} right={0} bottom={bottomOffsetOf(manager, padding.bottom)} align="center">
          {this.buildButton()}
        </Box>
        {manager.learnType === LearnType.mistakes && (
          <Row left={0} right={0} top={questionTop - 20} main="center" gap={16}>
            <Count color={0xffff4a4f}>{`选错 ${card.incorrectTimes}次`}</Count>
            <Count color={0xff00c60d}>{`看视频 ${card.unknownTimes}次`}</Count>
          </Row>
        )}
      </Stack>
    );
  }

  private buildButton(): ReactNode {
    const { item, card, onLookUp, onReturn } = this.props;
    // Tested before learned, so a learnt card that is being looked up keeps its way back.
    if (card.showVideo) return <WordReturnButton card={card} onTap={onReturn} />;
    // Its examples are there already.
    if (card.learned && !item.videoId) return null;
    // A card without a film offers its examples under the same button.
    const aid = item.videoId ? "看视频" : "看例句";
    if (card.learned) return <WordBottomButton text={aid} onTap={onLookUp} />;
    return <WordBottomButton icon="ic_tips" text={`不认识？ ${aid}  `} onTap={onLookUp} />;
  }
}

function Count({ color, children }: { color: number; children: string }) {
  return (
    <Row gap={8}>
      <Box width={6} height={6} radius={3} color={color} />
      <Text size={14} color={0xccffffff}>
        {children}
      </Text>
    </Row>
  );
}
