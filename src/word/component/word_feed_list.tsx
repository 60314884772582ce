import type { Key, ReactNode } from "react";
import { Curves } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Stack } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { State, ViewKey } from "@/toolkit/state";
import { LearnFinishedPage } from "@/word/component/learn_finished_page";
import { LoadRetryView } from "@/word/component/load_retry_view";
import { MistakesReviewFinishPage } from "@/word/component/mistakes_review_finish_page";
import { NoReviewWordPage } from "@/word/component/no_review_word_page";
import { PlanCard } from "@/word/component/plan_card";
import { PlanFinishPage } from "@/word/component/plan_finish_page";
import { SpringWidget } from "@/word/component/spring_widget";
import { VideoLoadingPage } from "@/word/component/video_loading_page";
import { WordFeedCell } from "@/word/component/word_feed_cell";
import type { FeedPager, WordListManager } from "@/word/manager/word_list_manager";
import { MistakesReviewFinishData } from "@/word/model/mistakes_review_finish_data";
import { PlanFinishData } from "@/word/model/plan_finish_data";
import type { VideoFeed } from "@/word/model/video_feed";
import { LearnType } from "@/word/util/word_answer_types";

const turnTime = 300;

interface WordFeedListProps {
  manager: WordListManager;
}

/** The pages of a word feed, one below the other. */
export class WordFeedList extends State<WordFeedListProps> {
  private readonly pager = new ViewKey<Pager>();
  /** A page that is there already is not built again with the list. */
  private readonly pages = new WeakMap<VideoFeed, ReactNode>();

  protected override initState(): void {
    const { manager } = this.props;
    const pager: FeedPager = {
      redraw: (toFirstPage) => {
        if (toFirstPage) this.pager.state?.jumpToPage(0);
        this.setState();
      },
      turnTo: (index) => {
        const options = { duration: turnTime, curve: Curves.ease };
        void this.pager.state?.animateToPage(index, options);
      },
    };
    manager.pager = pager;
    this.own(() => {
      if (manager.pager === pager) manager.pager = undefined;
    });
  }

  /** The last page is another one with every status. */
  private readonly keyOf = (index: number): Key => {
    const { data, pageStatus } = this.props.manager;
    return data[index]?.key ?? pageStatus;
  };

  private readonly buildPage = (index: number): ReactNode => {
    const item = this.props.manager.data[index];
    if (!item) return this.buildStatus();
    const page = this.pages.get(item) ?? this.buildItem(item);
    this.pages.set(item, page);
    return page;
  };

  private buildItem(item: VideoFeed): ReactNode {
    const { manager } = this.props;
    if (item.isStudyPlan) return <PlanCard manager={manager} />;
    if (item instanceof MistakesReviewFinishData) {
      return (
        <MistakesReviewFinishPage
          wrongWordsReview={item.wrongWordsReview}
          onReviewButtonTap={() => manager.scrollToNext()}
        />
      );
    }
    if (item instanceof PlanFinishData) {
      return <PlanFinishPage planFinishData={item} wordListManager={manager} />;
    }
    return <WordFeedCell item={item} manager={manager} />;
  }

  private buildStatus(): ReactNode {
    const { manager } = this.props;
    if (manager.pageStatus === "error") {
      return <LoadRetryView retries={manager.retries} onTap={() => manager.reload()} />;
    }
    if (manager.pageStatus !== "emptyData") return <VideoLoadingPage />;
    if (manager.learnType !== LearnType.learning) return <NoReviewWordPage />;
    return <LearnFinishedPage manager={manager} />;
  }

  private readonly changePage = (index: number): void => {
    this.props.manager.doOnListIndexChanged(index);
    // Another page may be swiped where the last one could not.
    this.setState();
  };

  /** A card that was answered or paused is met again as it is by now. */
  private readonly redrawCards = (): void => {
    for (const cell of this.props.manager.cells.values()) cell.updateUI();
  };

  protected build(): ReactNode {
    const { manager } = this.props;
    return (
      <Stack height="100%" clip>
        <Pager
          viewKey={this.pager}
          axis="y"
          initialPage={manager.currentIndex}
          itemCount={manager.pageCount}
          locked={!manager.pageScrollable}
          keyOf={this.keyOf}
          keep={1}
          itemBuilder={this.buildPage}
          onPageChanged={this.changePage}
          onRest={this.redrawCards}
        />
        <div className="place-center" style={{ pointerEvents: "none" }}>
          <SpringWidget viewKey={manager.springKey} reverseWhenDone>
            <Image name="images/red_heart_large.png" width={102} height={95} />
          </SpringWidget>
        </div>
      </Stack>
    );
  }
}
