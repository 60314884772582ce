import type { ReactNode } from "react";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { TitleBarWidget } from "@/common/component/title_bar_widget";
import { VolumeWidget } from "@/common/component/volume_widget";
import { Stack } from "@/toolkit/layout";
import { ViewKey } from "@/toolkit/state";
import { GreatCounterWidget } from "@/word/component/great_counter_widget";
import { WordBackground } from "@/word/component/word_background";
import { WordFeedList } from "@/word/component/word_feed_list";
import { WordTopShade } from "@/word/component/word_top_shade";
import { WordCounter } from "@/word/manager/word_counter";
import { WordListManager } from "@/word/manager/word_list_manager";
import { LearnType } from "@/word/util/word_answer_services";

interface MistakesReviewPageProps {
  /** The book. */
  tag: string;
  /** The word to begin with. */
  wrongWord?: string | undefined;
}

/** The words that the learner got wrong, as cards. */
export class MistakesReviewPage extends ObserveVisibilityState<MistakesReviewPageProps> {
  private readonly greatCounterKey = new ViewKey<GreatCounterWidget>();
  private readonly wordListManager = new WordListManager(this.props.tag, {
    learnType: LearnType.mistakes,
    wordCounter: new WordCounter(),
    greatCounterKey: this.greatCounterKey,
    ...(this.props.wrongWord && { wrongWord: this.props.wrongWord }),
  });

  protected override initState(): void {
    super.initState();
    this.wordListManager.onLayoutChanged = this.updateUI;
  }

  protected override onVisibilityChange(visible: boolean): void {
    this.wordListManager.doOnListShowEvent(visible);
  }

  didPop(): void {
    this.wordListManager.doOnListShowEvent(false);
  }

  protected build(): ReactNode {
    const { padding, height } = this.context.screen;
    const { isVideoShow } = this.wordListManager;
    const belowTitle = padding.top + 42;
    return (
      <Stack height="100%" color={0xff000000} clip>
        <WordBackground />
        <WordFeedList manager={this.wordListManager} />
        {!isVideoShow && <WordTopShade hasCounts={false} />}
        {!isVideoShow && (
          <div className="fill" style={{ bottom: "auto" }}>
            <TitleBarWidget
              title={`${this.props.tag}：复习错题`}
              topPadding={12}
              onBackPressed={() => this.context.route?.close()}
            />
          </div>
        )}
        <div className="place-center" style={{ top: belowTitle, bottom: "auto", height: 20 }}>
          <VolumeWidget />
        </div>
        <div
          className="place-center"
          style={{ top: belowTitle + 52 + (height - 550) / 20, bottom: "auto" }}
        >
          <GreatCounterWidget viewKey={this.greatCounterKey} />
        </div>
      </Stack>
    );
  }
}
