/*
 * Shows the wrongly answered words of one book as a feed of cards, optionally beginning with a
 * given word. The page creates the feed manager and hands it to both the frame and the list, so
 * these share one state. When the manager reports a changed layout the page rebuilds, which also
 * decides whether the shade at the top is shown.
 */
import type { ReactNode } from "react";
import { State, ViewKey } from "@/toolkit/state";
import type { GreatCounterWidget } from "@/word/component/great_counter_widget";
import { WordFeedFrame } from "@/word/component/word_feed_frame";
import { WordFeedList } from "@/word/component/word_feed_list";
import { WordTopShade } from "@/word/component/word_top_shade";
import { WordCounter } from "@/word/manager/word_counter";
import { WordListManager } from "@/word/manager/word_list_manager";
import { LearnType } from "@/word/util/word_answer_types";

interface MistakesReviewPageProps {
  /** The book. */
  tag: string;
  /** The word to begin with. */
  wrongWord?: string | undefined;
}

/** The words that the learner got wrong, as cards. */
export class MistakesReviewPage extends State<MistakesReviewPageProps> {
  /**
   * Shared by the manager and the frame; it must be declared before `feed`, whose initialiser
   * reads it.
   */
  private readonly greatCounterKey = new ViewKey<GreatCounterWidget>();
  /**
   * Made once from the first props, so a later change of `tag` or `wrongWord` does not reach it.
   */
  private readonly feed = new WordListManager(this.props.tag, {
    learnType: LearnType.mistakes,
    wordCounter: new WordCounter(),
    greatCounterKey: this.greatCounterKey,
    wrongWord: this.props.wrongWord,
  });

  protected override initState(): void {
    this.feed.onLayoutChanged = () => this.setState();
  }

  protected build(): ReactNode {
    const { feed } = this;
    return (
      <WordFeedFrame
        feed={feed}
        title={`${feed.tag}：复习错题`}
        greatCounterKey={this.greatCounterKey}
      >
        <WordFeedList manager={feed} />
        {!feed.isVideoShow && <WordTopShade hasCounts={false} />}
      </WordFeedFrame>
    );
  }
}
