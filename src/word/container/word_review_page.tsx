import type { ReactNode } from "react";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { TitleBarWidget } from "@/common/component/title_bar_widget";
import { VolumeWidget } from "@/common/component/volume_widget";
import { onQZEvent } from "@/common/util/applog";
import { NotificationCenter } from "@/common/util/notification_center";
import { Box, Stack } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import type { LifecycleState } from "@/toolkit/platform_channel";
import { ViewKey } from "@/toolkit/state";
import { GreatCounterWidget } from "@/word/component/great_counter_widget";
import { MistakesNotebookButton } from "@/word/component/mistakes_notebook_button";
import { QuestionTypeSelectList } from "@/word/component/question_type_select_list";
import { WordBackground } from "@/word/component/word_background";
import { WordCountBar } from "@/word/component/word_count_bar";
import { WordFeedList } from "@/word/component/word_feed_list";
import { WordTopShade } from "@/word/component/word_top_shade";
import { WordCounter } from "@/word/manager/word_counter";
import { WordListManager } from "@/word/manager/word_list_manager";
import { WordQuestionType } from "@/word/model/word_question_type";
import { LearnType } from "@/word/util/word_answer_services";

interface WordReviewPageProps {
  /** The book. */
  tag: string;
  enterFrom?: string;
}

/** The review of a book: the words that are due, asked by whichever type of question is chosen. */
export class WordReviewPage extends ObserveVisibilityState<WordReviewPageProps> {
  private readonly wordCounter = new WordCounter();
  private readonly greatCounterKey = new ViewKey<GreatCounterWidget>();
  private readonly mistakesButtonKey = new ViewKey<MistakesNotebookButton>();
  private readonly pager = new ViewKey<Pager>();
  private types: readonly WordQuestionType[] = [new WordQuestionType()];
  /** The type on screen. */
  private current = 0;
  /** One for each type that is in sight. */
  private feeds = new Map<number, WordListManager>();
  private enterTime: number | undefined;

  protected override initState(): void {
    super.initState();
    NotificationCenter.instance.addObserverWithName(this, "getQuestionTypeList", ({ data }) =>
      this.setState(() => (this.types = data as WordQuestionType[])),
    );
    this.reportEnter();
    this.reportType(0);
  }

  private get feed(): WordListManager {
    return this.feedOf(this.current);
  }

  /** The feed of another type goes on where the one on screen is. */
  private feedOf(index: number): WordListManager {
    const known = this.feeds.get(index);
    if (known) return known;
    const { wordCounter, greatCounterKey, mistakesButtonKey } = this;
    const { type } = this.types[index] ?? new WordQuestionType();
    const feed = new WordListManager(this.props.tag, {
      learnType: LearnType.review,
      wordCounter,
      greatCounterKey,
      mistakesNotebookButtonKey: mistakesButtonKey,
      questionType: type,
    });
    const shown = this.feeds.get(this.current);
    if (shown) feed.syncReviewData(shown);
    feed.onLayoutChanged = () => this.updateBars();
    this.feeds.set(index, feed);
    return feed;
  }

  private get hasQuestion(): boolean {
    return this.feed.currentWord !== undefined && !this.feed.isVideoShow;
  }

  private updateBars(): void {
    this.mistakesButtonKey.state?.setVisibility(this.hasQuestion);
    this.setState();
  }

  private readonly changeType = (index: number): void => {
    const former = this.feed;
    const feed = this.feedOf(index);
    // Whoever comes back finds the words as they are by then.
    this.feeds = new Map([[index, feed]]);
    if (feed === former) return;
    former.doOnListShowEvent(false);
    former.hideVideo();
    this.setState(() => (this.current = index));
    feed.doOnListShowEvent(this.isVisible);
  };

  private readonly selectType = (index: number): void => {
    this.pager.state?.jumpToPage(index);
    this.reportType(index);
  };

  protected override onVisibilityChange(visible: boolean): void {
    this.feed.doOnListShowEvent(visible);
  }

  didPop(): void {
    this.feed.doOnListShowEvent(false);
  }

  override didChangeAppLifecycleState(state: LifecycleState): void {
    super.didChangeAppLifecycleState(state);
    if (state === "resumed") this.reportEnter();
    else this.reportLeave();
  }

  protected override dispose(): void {
    this.reportLeave();
    super.dispose();
  }

  private reportEnter(): void {
    if (this.enterTime !== undefined) return;
    this.enterTime = Date.now();
    onQZEvent("enter_word_review", { extMap: this.place });
  }

  private reportLeave(): void {
    if (this.enterTime === undefined) return;
    const extMap = { ...this.place, stay_time: Date.now() - this.enterTime };
    this.enterTime = undefined;
    onQZEvent("leave_word_review", { extMap });
  }

  private get place() {
    const { enterFrom = "mine" } = this.props;
    return { enter_from: enterFrom, channel_name: this.feed.tagEnglish };
  }

  private reportType(index: number): void {
    const extMap = { question_type: this.types[index]?.eventName, book: this.feed.tagEnglish };
    onQZEvent("review_question_type", { extMap });
  }

  private readonly buildFeed = (index: number): ReactNode => (
    <WordFeedList manager={this.feedOf(index)} />
  );

  protected build(): ReactNode {
    const { feed, types, padding, hasQuestion } = this;
    return (
      <Stack height="100%" color={0xff000000} clip>
        <WordBackground />
        <Pager
          viewKey={this.pager}
          itemCount={types.length}
          locked={!feed.pageScrollable}
          itemBuilder={this.buildFeed}
          onRest={this.changeType}
        />
        {hasQuestion && <WordTopShade hasCounts />}
        {this.buildBars()}
        <Box right={20} bottom={padding.bottom + 85}>
          <MistakesNotebookButton viewKey={this.mistakesButtonKey} />
        </Box>
        {hasQuestion && types.length > 1 && (
          <Box left={10} right={0} bottom={padding.bottom + 12}>
            <div inert={!feed.pageScrollable}>
              <QuestionTypeSelectList
                types={types}
                selected={this.current}
                onSelected={this.selectType}
              />
            </div>
          </Box>
        )}
      </Stack>
    );
  }

  private buildBars(): ReactNode {
    const { feed, hasQuestion } = this;
    const { padding, height } = this.context.screen;
    const belowTitle = padding.top + 42;
    return (
      <>
        {!feed.isVideoShow && (
          <div className="fill" style={{ bottom: "auto" }}>
            <TitleBarWidget
              title={`${feed.tag}：第 ${feed.currentRound} 轮复习`}
              topPadding={12}
              onBackPressed={() => this.context.route?.close()}
            />
          </div>
        )}
        <div className="place-center" style={{ top: belowTitle, bottom: "auto", height: 20 }}>
          <VolumeWidget />
        </div>
        <div className="place-center" style={{ top: belowTitle + 20, bottom: "auto" }}>
          {hasQuestion && (
            <WordCountBar counter={this.wordCounter} textLeft="复习完成 " textRight="  本轮复习 " />
          )}
        </div>
        <div
          className="place-center"
          style={{ top: belowTitle + 52 + (height - 550) / 20, bottom: "auto" }}
        >
          <GreatCounterWidget viewKey={this.greatCounterKey} />
        </div>
      </>
    );
  }
}
