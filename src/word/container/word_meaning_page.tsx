import type { ReactNode } from "react";
import { State } from "@/toolkit/state";
import { WordFeedFrame } from "@/word/component/word_feed_frame";
import { WordFeedList } from "@/word/component/word_feed_list";
import type { WordListManager } from "@/word/manager/word_list_manager";

interface WordMeaningPageProps {
  wordListManager: WordListManager;
  /** The word to begin with. */
  feedIndex: number;
}

/** The words of a list as cards. */
export class WordMeaningPage extends State<WordMeaningPageProps> {
  protected override initState(): void {
    const { wordListManager, feedIndex } = this.props;
    wordListManager.currentIndex = feedIndex;
  }

  protected build(): ReactNode {
    const { wordListManager: feed } = this.props;
    return (
      <WordFeedFrame feed={feed}>
        <WordFeedList manager={feed} />
      </WordFeedFrame>
    );
  }
}
