import type { ReactNode } from "react";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { TitleBarWidget } from "@/common/component/title_bar_widget";
import { Stack } from "@/toolkit/layout";
import type { ViewKey } from "@/toolkit/state";
import { GreatCounterWidget } from "@/word/component/great_counter_widget";
import { WordBackground } from "@/word/component/word_background";
import type { WordListManager } from "@/word/manager/word_list_manager";

interface WordFeedFrameProps {
  /** What is on screen. */
  feed: WordListManager;
  /** Makes way for a film, as the button beside it; without a title that stays. */
  title?: string;
  greatCounterKey?: ViewKey<GreatCounterWidget>;
  children: ReactNode;
}

/** A page around a word feed, which hears from it whether it is on screen. */
export class WordFeedFrame extends ObserveVisibilityState<WordFeedFrameProps> {
  protected override didUpdateWidget({ feed }: WordFeedFrameProps): void {
    if (feed !== this.props.feed) this.props.feed.doOnListShowEvent(this.isVisible);
  }

  protected override onVisibilityChange(visible: boolean): void {
    this.props.feed.doOnListShowEvent(visible);
  }

  didPop(): void {
    this.props.feed.doOnListShowEvent(false);
  }

  protected build(): ReactNode {
    const { feed, title, greatCounterKey, children } = this.props;
    const { padding, height } = this.context.screen;
    const belowCounts = padding.top + 94 + (height - 550) / 20;
    return (
      <Stack height="100%" color={0xff000000} clip>
        <WordBackground />
        {children}
        {(title === undefined || !feed.isVideoShow) && (
          <div className="fill" style={{ bottom: "auto" }}>
            <TitleBarWidget
              title={title}
              topPadding={12}
              onBackPressed={() => this.context.route?.close()}
            />
          </div>
        )}
        {greatCounterKey && (
          <div className="place-center" style={{ top: belowCounts, bottom: "auto" }}>
            <GreatCounterWidget viewKey={greatCounterKey} />
          </div>
        )}
      </Stack>
    );
  }
}
