import type { ReactNode } from "react";
import { BottomReviewPanel } from "@/chat/component/bottom_review_panel";
import { showReview } from "@/chat/component/review_card";
import { ReviewItems } from "@/chat/manager/review_items";
import { onEnterImproveWordPage, onReview } from "@/chat/util/learning_value_event_util";
import { getToBeImprovedWordRecord } from "@/chat/util/study_api";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { LoadMoreWidget } from "@/common/component/load_more_widget";
import { StatusView } from "@/common/component/loaded_view";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { white, yellow } from "@/common/constant/colors";
import { Column } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { WordCell } from "@/word/component/word_cell";
import type { WordSentence } from "@/word/model/review_item";
import { WordItemAdapter } from "@/word/model/word_card";

const pageSize = 20;

/** The words that the learner read badly, all of them. */
export class ToBeImprovedWordsPage extends ObserveVisibilityState<{ wordsCount: number }> {
  private readonly list = new ViewKey<ScrollView>();
  private readonly words = new ReviewItems({ size: pageSize, fetch: getToBeImprovedWordRecord });
  private isLoadingMore = false;

  protected override initState(): void {
    super.initState();
    onEnterImproveWordPage(this.props.wordsCount);
    void this.load();
  }

  private async load({ reload = false, more = false } = {}): Promise<void> {
    const load = this.words.load({ reload });
    this.setState(() => (this.isLoadingMore ||= more));
    await load;
    this.setState(() => (this.isLoadingMore = false));
  }

  override didPopNext(): void {
    void this.load({ reload: true });
    super.didPopNext();
  }

  private readonly loadMore = (): void => {
    if (this.words.hasMore && !this.isLoadingMore) void this.load({ more: true });
  };

  private readonly followScroll = (offset: number): void => {
    const { maxOffset = 0 } = this.list.state ?? {};
    if (offset > maxOffset - this.context.screen.height) this.loadMore();
  };

  private review(initialIndex?: number): void {
    const fromButton = initialIndex === undefined;
    onReview({ enterFrom: "improve_word", fromButton, isWords: true });
    const review = { items: this.words, isWords: true, initialIndex };
    // What she knows by now has left the list.
    void showReview(this.context, review).then(this.updateUI);
  }

  private readonly buildRow = (word: WordSentence): ReactNode => (
    <WordCell
      word={new WordItemAdapter(word)}
      onTap={() => this.review(this.words.head.indexOf(word))}
    />
  );

  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={white}>
        <CustomizedAppBar context={this.context} title="待改进单词" />
        <StatusView
          status={this.words.status}
          load={() => void this.load()}
          progressColor={yellow}
          build={() => this.buildWords()}
        />
        {this.words.status === "success" && (
          <BottomReviewPanel onReviewWords={() => this.review()} />
        )}
      </Column>
    );
  }

  private buildWords(): ReactNode {
    const { head, hasMore } = this.words;
    return (
      <ScrollView viewKey={this.list} height="100%" onScroll={this.followScroll}>
        <ListRows items={head} keyOf={(_, index) => index} itemBuilder={this.buildRow} />
        {hasMore && <LoadMoreWidget isLoading={this.isLoadingMore} loadMore={this.loadMore} />}
      </ScrollView>
    );
  }
}
