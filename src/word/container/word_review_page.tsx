import type { ReactNode } from "react";
import { onQZEvent } from "@/common/util/applog";
import { Box } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { platform } from "@/toolkit/platform";
import { State, ViewKey } from "@/toolkit/state";
import { elapsedSince } from "@/toolkit/timer";
import type { GreatCounterWidget } from "@/word/component/great_counter_widget";
import { MistakesNotebookButton } from "@/word/component/mistakes_notebook_button";
import { QuestionTypeSelectList } from "@/word/component/question_type_select_list";
import { WordCountBar } from "@/word/component/word_count_bar";
import { WordFeedFrame } from "@/word/component/word_feed_frame";
import { WordFeedList } from "@/word/component/word_feed_list";
import { WordTopShade } from "@/word/component/word_top_shade";
import { WordCounter } from "@/word/manager/word_counter";
import { WordListManager } from "@/word/manager/word_list_manager";
import { WordQuestionType } from "@/word/model/word_question_type";
import { LearnType } from "@/word/util/word_answer_types";

interface WordReviewPageProps {
  /** The book. */
  tag: string;
  enterFrom?: string;
}

/** The review of a book: the words that are due, asked by whichever type of question is chosen. */
export class WordReviewPage extends State<WordReviewPageProps> {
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
    this.own(
      platform.lifecycleChanges.listen((state) => {
        if (state === "resumed") this.reportEnter();
        else this.reportLeave();
      }),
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
    feed.onQuestionTypes = (types) => this.setState(() => (this.types = types));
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
    // Whoever comes back finds the words as they are by then.
    this.feeds = new Map([[index, this.feedOf(index)]]);
    this.setState(() => (this.current = index));
  };

  private readonly selectType = (index: number): void => {
    this.pager.state?.jumpToPage(index);
    this.reportType(index);
  };

  protected override dispose(): void {
    this.reportLeave();
  }

  private reportEnter(): void {
    if (this.enterTime !== undefined) return;
    this.enterTime = performance.now();
    onQZEvent("enter_word_review", { extMap: this.place });
  }

  private reportLeave(): void {
    if (this.enterTime === undefined) return;
    const extMap = { ...this.place, stay_time: elapsedSince(this.enterTime) };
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
    const { feed, types, hasQuestion } = this;
    const { padding } = this.context.screen;
    const round = feed.currentRound > 0 ? `：第 ${feed.currentRound} 轮复习` : "";
    return (
      <WordFeedFrame feed={feed} title={feed.tag + round} greatCounterKey={this.greatCounterKey}>
        <Pager
          viewKey={this.pager}
          itemCount={types.length}
          locked={!feed.pageScrollable}
          itemBuilder={this.buildFeed}
          onRest={this.changeType}
        />
        {hasQuestion && <WordTopShade hasCounts />}
        {hasQuestion && (
          <div className="place-center" style={{ top: padding.top + 62, bottom: "auto" }}>
            <WordCountBar counter={this.wordCounter} textLeft="复习完成 " textRight="  本轮复习 " />
          </div>
        )}
        <Box right={20} bottom={padding.bottom + 85}>
          <MistakesNotebookButton viewKey={this.mistakesButtonKey} />
        </Box>
        {types.length > 1 && (
          <Box left={10} right={0} bottom={padding.bottom + 12}>
            {/* It keeps its place while it is out of sight. */}
            <div
              inert={!hasQuestion || !feed.pageScrollable}
              style={{ visibility: hasQuestion ? "visible" : "hidden" }}
            >
              <QuestionTypeSelectList
                types={types}
                selected={this.current}
                onSelected={this.selectType}
              />
            </div>
          </Box>
        )}
      </WordFeedFrame>
    );
  }
}
