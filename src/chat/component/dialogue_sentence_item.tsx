/*
 * Draws one line of a dialogue, and adds the controls for reading after it while `follow` is set.
 * The item creates one scheduler and shares it with the button panel and the word practice panel,
 * and links it to the subtitle through `subtitleKey`. The scheduler calls back to redraw the item,
 * and `build` then reads from it whether the waiting tip covers the line. A parent can ask
 * `isReading` and start the standard sound without knowing the scheduler.
 */
import type { ReactNode } from "react";
import { CardSubTitle } from "@/chat/component/card_subtitle";
import { FollowButtonPanel } from "@/chat/component/follow_button_panel";
import { FollowHideSubtitleTip } from "@/chat/component/follow_hide_subtitle_tip";
import { FollowButtonPanelScheduler } from "@/chat/manager/follow_button_panel_scheduler";
import { FollowMode } from "@/chat/util/follow_panel_event_util";
import { showWordPracticePanel } from "@/chat/util/learning_value_util";
import { QZCircleAvatar } from "@/common/component/qz_circle_avatar";
import { SafeState } from "@/common/component/safe_state";
import { grey, white } from "@/common/constant/colors";
import { defaultAvatarUrl } from "@/common/model/user";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { ViewKey } from "@/toolkit/state";
import { Text } from "@/toolkit/text";
import type { WordSentence } from "@/word/model/review_item";

interface DialogueSentenceItemProps {
  sentence: WordSentence;
  /** How many lines the dialogue has. */
  count: number;
  /** The learner practises this line. */
  follow: boolean;
}

/** A line of a dialogue, on the side of its role. */
export class DialogueSentenceItem extends SafeState<DialogueSentenceItemProps> {
  /**
   * Made once from the first props. A later sentence reaches it only through `switchSentence` in
   * `didUpdateWidget`.
   */
  private readonly scheduler = new FollowButtonPanelScheduler(
    FollowMode.singleSentence,
    this.props.sentence,
  );
  private readonly subtitleKey = new ViewKey<CardSubTitle>();

  protected override initState(): void {
    super.initState();
    this.scheduler.subtitleKey = this.subtitleKey;
    // Redraws the whole item, which the tip over it needs; the panel registers its own, smaller
    // update with `attach`.
    this.scheduler.globalUpdate = this.updateUI;
  }

  protected override didUpdateWidget({ sentence }: DialogueSentenceItemProps): void {
    // The parameter holds the old props and `this.props` the new ones. The comparison is by
    // identity, so an equal copy of the sentence also counts as a switch.
    if (sentence !== this.props.sentence) this.scheduler.switchSentence(this.props.sentence);
  }

  /** From the signal to the score. */
  get isReading(): boolean {
    // Also true in mode `none`, when the panel shows no button.
    return this.scheduler.currentMode !== "roundButton";
  }

  playStandardSound(): void {
    this.scheduler.playStandardSound();
  }

  private readonly tapWord = (word: string): void => {
    void showWordPracticePanel(word, this.scheduler);
  };

  protected build(): ReactNode {
    const { sentence, count, follow } = this.props;
    // Any role other than "A" stands on the right and gets the letter B.
    const isLeft = sentence.role === "A";
    const avatar = <Avatar isLeft={isLeft} isCurrent={follow} />;
    // While the line is followed its words can be tapped and its score is left out of the
    // subtitle, as the panel shows it. The index counts from 0, so index 2 of 8 reads 第 3 句/共 8 句,
    // and a missing index reads as the first. The white tip comes last and spans all four edges,
    // so it hides the text and the buttons.
    return (
      <Stack opacity={follow ? 1 : 0.6}>
        <Column padding={{ left: 16, top: 16, right: 16, bottom: follow ? 36 : 24 }}>
          <Row width="100%" cross="start" main={isLeft ? "start" : "end"}>
            {isLeft && avatar}
            <Box flex={1} padding={{ horizontal: 12 }}>
              <CardSubTitle
                viewKey={this.subtitleKey}
                sentence={sentence}
                englishFontSize={17}
                chineseFontSize={14}
                textAlignLeft={isLeft}
                withScore={!follow}
                paddingBetweenEngAndCh={8}
                onWordTap={follow ? this.tapWord : undefined}
              />
            </Box>
            {!isLeft && avatar}
          </Row>
          {follow && (
            <>
              <Box height={16} />
              <FollowButtonPanel scheduler={this.scheduler} />
              <Box height={24} />
              <Text size={14} color={grey}>
                第 {(sentence.sentenceIndex ?? 0) + 1} 句/共 {count} 句
              </Text>
            </>
          )}
        </Column>
        {this.scheduler.isWaiting && (
          <Box left={0} right={0} top={0} bottom={0} color={white} align="center">
            <FollowHideSubtitleTip score={sentence.score} />
          </Box>
        )}
      </Stack>
    );
  }
}

function Avatar({ isLeft, isCurrent }: { isLeft: boolean; isCurrent: boolean }) {
  // The followed line has the default picture whichever role it belongs to.
  if (isCurrent) return <QZCircleAvatar radius={14} avatarUrl={defaultAvatarUrl} />;
  return (
    <Box
      width={28}
      height={28}
      radius={14}
      background="linear-gradient(#d0d0d0, #9a9a9a)"
      align="center"
    >
      <Text size={15} weight={700} color={white}>
        {isLeft ? "A" : "B"}
      </Text>
    </Box>
  );
}
