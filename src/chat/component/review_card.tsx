/*
 * Shows a sheet in which the learner pages through words or sentences, hears them and reads them
 * aloud. The deck knows which item is in front, the scheduler plays the sound, reports scores and
 * asks for redraws, and the pager shows the pages. Buttons and the scheduler move the pager
 * through go, and once it has stopped, rest hands the new index to the deck. Scores take a way of
 * their own, from the scheduler through checkScore to the list of items.
 */
import type { ReactNode } from "react";
import { CardSubTitle } from "@/chat/component/card_subtitle";
import { FollowButtonPanel } from "@/chat/component/follow_button_panel";
import { FollowHideSubtitleTip } from "@/chat/component/follow_hide_subtitle_tip";
import { WordDetailCell } from "@/chat/component/word_detail_cell";
import { FollowButtonPanelScheduler } from "@/chat/manager/follow_button_panel_scheduler";
import { learningValueConfig } from "@/chat/manager/learning_value_config_manager";
import { ReviewDeck } from "@/chat/manager/review_deck";
import type { ReviewItems } from "@/chat/manager/review_items";
import { FollowMode, FollowPanelEventUtil } from "@/chat/util/follow_panel_event_util";
import { showWordPracticePanel } from "@/chat/util/learning_value_util";
import { showCommonModalBottomSheet } from "@/common/component/common_bottom_sheet";
import { CentredProgress } from "@/common/component/customized_progress_indicator";
import { SafeState } from "@/common/component/safe_state";
import { dark, grey, pale, white } from "@/common/constant/colors";
import { Box, Column, Hairline, Row, Stack } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import type { ViewContext } from "@/toolkit/view_context";
import type { WordSentence } from "@/word/model/review_item";

interface ReviewCardProps {
  items: ReviewItems;
  /** Words in place of sentences. */
  isWords: boolean;
  /** The place of the first card. */
  initialIndex: number;
}

const turnTime = 300;
const textHeight = 210;

/** Opens the review of what the learner has to improve; settled once it has closed. */
export async function showReview(
  context: ViewContext,
  {
    items,
    isWords,
    initialIndex = 0,
  }: Omit<ReviewCardProps, "initialIndex"> & {
    initialIndex?: number | undefined;
  },
): Promise<void> {
  // With nothing to review no sheet opens, and the promise settles at once.
  if (items.total === 0) return;
  await showCommonModalBottomSheet({
    context,
    name: isWords ? "WordPracticeCard" : "ChatWordCard",
    borderRadius: 16,
    isScrollControlled: true,
    builder: () => <ReviewCard items={items} isWords={isWords} initialIndex={initialIndex} />,
  });
  // Pairs with the open that the card calls on the items when it is created, so it has to wait for
  // the sheet to close.
  items.close();
}

/** Cards to hear, to read after and to turn. */
class ReviewCard extends SafeState<ReviewCardProps> {
  private readonly pager = new ViewKey<Pager>();
  /**
   * Stands before the deck, whose initializer reads it: fields are set up in the order in which
   * they are written.
   */
  private readonly scheduler = new FollowButtonPanelScheduler(
    this.props.isWords ? FollowMode.word : FollowMode.sentenceBoard,
  );
  private readonly deck = new ReviewDeck(this.props.items.open(), this.props.items, this.scheduler);
  /** Where the pager is bound for by a button. */
  private target: number | undefined;

  protected override initState(): void {
    super.initState();
    const { deck, scheduler } = this;
    const { items, isWords, initialIndex } = this.props;
    if (!isWords) FollowPanelEventUtil.source = "improve_page";
    // The callbacks are set before the deck opens, so that whatever the opening brings about can
    // reach the card.
    scheduler.globalUpdate = this.updateUI;
    scheduler.onGoNext = () => this.go(1);
    scheduler.onScore = (item, score) => void this.checkScore(item, score);
    items.onFilled = () => deck.noteFilled();
    deck.open(initialIndex);
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Waits for the mount, by which time initState has opened the deck at its first card.
    this.scheduler.playStandardSound();
  }

  protected override dispose(): void {
    this.deck.close();
    super.dispose();
  }

  /**
   * Reports an item as offline once its score reaches the threshold for words or for sentences; a
   * score equal to the threshold is enough. The item comes along with the score and is not read
   * from the deck, as the learner may have turned to another card since.
   */
  private async checkScore(item: WordSentence, score: number): Promise<void> {
    const config = await learningValueConfig.get();
    // The sheet may have closed during the wait, and without a config there is no threshold to
    // compare with.
    if (!config || !this.mounted) return;
    const { wordOfflineScoreThreshold, sentenceOfflineScoreThreshold } = config;
    const enough = this.props.isWords ? wordOfflineScoreThreshold : sentenceOfflineScoreThreshold;
    if (score >= enough) this.props.items.onOffline(item);
  }

  private go(step: number): void {
    // Counts from the page already aimed for, so that quick taps add up: with the deck at 4, two
    // taps on next aim for 5 and then for 6. The index is not kept within the list. A step back
    // from 0 aims for -1, and placeOf turns such an index into a place.
    this.target = (this.target ?? this.deck.index) + step;
    void this.pager.state?.animateToPage(this.target, { duration: turnTime });
  }

  private readonly rest = (index: number): void => {
    // Has to be compared before the target is cleared. Stopping at the target counts as a click,
    // while a swipe on its own finds no target. Once it is cleared, the next go counts from the
    // deck again.
    const isClick = index === this.target;
    this.target = undefined;
    // A swipe that falls back to the page it came from turns nothing and draws nothing.
    if (index !== this.deck.index) this.setState(() => this.deck.turnTo(index, { isClick }));
  };

  private readonly tapWord = (word: string): void => {
    void showWordPracticePanel(word, this.scheduler);
  };

  private readonly buildItem = (index: number): ReactNode => {
    const item = this.deck.itemAt(index);
    // A page can come into view before its item has been loaded.
    if (!item) return <CentredProgress />;
    if (this.props.isWords) return <WordDetailCell word={item} />;
    return (
      <Column height="100%" main="center" cross="start" padding={{ horizontal: 20 }}>
        <CardSubTitle
          // Another sentence begins with its whole text.
          key={item.eng}
          viewKey={this.deck.subtitleKeyOf(index)}
          sentence={item}
          maxLines={4}
          onWordTap={this.tapWord}
        />
      </Column>
    );
  };

  protected build(): ReactNode {
    // While the scheduler is waiting, a white layer covers the pager and the follow panel. The two
    // buttons for turning lie outside that Stack and stay within reach.
    const { deck, scheduler } = this;
    const unit = this.props.isWords ? "个" : "句";
    return (
      <Column cross="stretch" color={white}>
        <Box height={36} align="bottom">
          <Text size={12} color={grey}>
            第 {deck.placeOf(deck.index) + 1} {unit}/共 {deck.slots.length} {unit}
          </Text>
        </Box>
        <Stack>
          <Box height={textHeight}>
            <Pager
              viewKey={this.pager}
              initialPage={deck.index}
              itemBuilder={this.buildItem}
              onRest={this.rest}
            />
          </Box>
          <Box height={112}>
            <FollowButtonPanel scheduler={scheduler} />
          </Box>
          {scheduler.isWaiting && (
            <Box left={0} right={0} top={0} bottom={0} color={white} align="center">
              <FollowHideSubtitleTip score={scheduler.sentence?.score} />
            </Box>
          )}
        </Stack>
        <Hairline color={pale} />
        <Row height={67} margin={{ bottom: this.padding.bottom }}>
          {this.buildButton(`上一${unit}`, -1)}
          <Hairline height={16} color={pale} />
          {this.buildButton(`下一${unit}`, 1)}
        </Row>
      </Column>
    );
  }

  private buildButton(text: string, step: number): ReactNode {
    return (
      <Tap flex={1} height="100%" onTap={() => this.go(step)}>
        <Box height="100%" align="center">
          <Text size={16} color={dark}>
            {text}
          </Text>
        </Box>
      </Tap>
    );
  }
}
