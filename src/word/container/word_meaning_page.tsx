import type { ReactNode } from "react";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { TitleBarWidget } from "@/common/component/title_bar_widget";
import { VolumeWidget } from "@/common/component/volume_widget";
import { Stack } from "@/toolkit/layout";
import { WordBackground } from "@/word/component/word_background";
import { WordFeedList } from "@/word/component/word_feed_list";
import type { WordListManager } from "@/word/manager/word_list_manager";

interface WordMeaningPageProps {
  wordListManager: WordListManager;
  /** The word to begin with. */
  feedIndex: number;
}

/** The words of a list as cards. */
export class WordMeaningPage extends ObserveVisibilityState<WordMeaningPageProps> {
  protected override initState(): void {
    super.initState();
    const { wordListManager, feedIndex } = this.props;
    wordListManager.currentIndex = feedIndex;
  }

  protected override onVisibilityChange(visible: boolean): void {
    this.props.wordListManager.doOnListShowEvent(visible);
  }

  didPop(): void {
    this.props.wordListManager.doOnListShowEvent(false);
  }

  protected build(): ReactNode {
    return (
      <Stack height="100%" color={0xff000000} clip>
        <WordBackground />
        <WordFeedList manager={this.props.wordListManager} />
        <div className="fill" style={{ bottom: "auto" }}>
          <TitleBarWidget onBackPressed={() => this.context.route?.close()} />
        </div>
        <div className="place-center" style={{ top: 60, bottom: "auto" }}>
          <VolumeWidget />
        </div>
      </Stack>
    );
  }
}
