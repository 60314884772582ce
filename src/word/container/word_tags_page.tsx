/*
 * Shows one feed per word book in a pager with bars laid over it, and passes on to one
 * WordTagsManager what happens around the page: network, memory warnings, passing time, a change
 * of learner, visibility and app state. The manager holds the state: build reads it, and the
 * pager's callbacks write back to it. Until there are tags, a loading or retry view takes the
 * pager's place. The bars are a State of their own that listens to the manager's layout.
 */
import type { ReactNode } from "react";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { NotificationCenter } from "@/common/util/notification_center";
import { fixOffsetIfNeeded } from "@/common/util/ui_utils";
import { afterFrame } from "@/toolkit/frame";
import { Box, Stack } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { platform } from "@/toolkit/platform";
import type { LifecycleState } from "@/toolkit/platform_channel";
import { State } from "@/toolkit/state";
import { Timer } from "@/toolkit/timer";
import { GreatCounterWidget } from "@/word/component/great_counter_widget";
import { LoadRetryView } from "@/word/component/load_retry_view";
import { MistakesNotebookButton } from "@/word/component/mistakes_notebook_button";
import { VideoFeedList } from "@/word/component/video_feed_list";
import { VideoLoadingPage } from "@/word/component/video_loading_page";
import { WordBackground } from "@/word/component/word_background";
import { WordCountBar } from "@/word/component/word_count_bar";
import { WordFeedList } from "@/word/component/word_feed_list";
import { WordTagsBar } from "@/word/component/word_tags_bar";
import { WordTopShade } from "@/word/component/word_top_shade";
import { wordTab } from "@/word/manager/word_tab";
import { WordTagsManager } from "@/word/manager/word_tags_manager";
import { videoTag } from "@/word/util/word_books";

const minute = 60_000;

/** The tab of the word books: their feeds side by side, with their names and counts above. */
export class WordTagsPage extends ObserveVisibilityState {
  private readonly manager = new WordTagsManager();

  protected override initState(): void {
    super.initState();
    const { manager } = this;
    // The shared slot is filled before start runs, so whatever reads wordTab during the start
    // finds this manager.
    wordTab.current = manager;
    manager.start();
    this.whenNetworkConnected(() => manager.resumeLoading());
    this.own(platform.memoryWarnings.listen(() => manager.clearVideoCacheExceptCurrent()));
    this.own(Timer.periodic(minute, () => manager.lookAtDay()));
    this.observeLearner(() => void manager.changeLearner());
    NotificationCenter.instance.addObserverWithName(
      this,
      "appReturned",
      () => void manager.updateWordCounter(),
    );
  }

  protected override dispose(): void {
    // Another page may have put its own manager into the slot before this one goes; clearing it
    // without the comparison would take that one away.
    if (wordTab.current === this.manager) wordTab.current = undefined;
    super.dispose();
  }

  protected override frontChanged(isFront: boolean): void {
    this.showFeed();
    // The minute timer may still be almost a minute from its next run, so a page that comes to the
    // front looks at the day at once.
    if (isFront) this.manager.lookAtDay();
  }

  protected override onVisibilityChange(): void {
    this.showFeed();
  }

  private showFeed(): void {
    // The two conditions change apart from each other, so both hooks come here: a page in front
    // that is not visible gives false.
    this.manager.doOnListShowEvent(this.isFront && this.isVisible);
  }

  override didPushNext(): void {
    super.didPushNext();
    this.manager.clearVideoCacheExceptCurrent();
  }

  override didChangeAppLifecycleState(state: LifecycleState): void {
    super.didChangeAppLifecycleState(state);
    if (state === "inactive") this.manager.save();
  }

  protected build(): ReactNode {
    const { manager } = this;
    const tags = manager.tags.value;
    if (tags.length === 0) {
      // A failure counts only while there are no tags; with tags at hand the pager stays, whatever
      // the status says.
      const hasFailed = manager.status.value === "error";
      return hasFailed ? (
        <LoadRetryView retries={manager.retries} onTap={() => void manager.loadTags()} />
      ) : (
        <VideoLoadingPage />
      );
    }
    const tagAt = (index: number) => tags[index] ?? "";
    // The pager's key is the list of names: "a" and "b" give "a,b", and a book put in front gives
    // "c,a,b". React then mounts a new pager, which takes its first page from the manager's
    // pageIndex of that moment. A page change only marks the tag, while turnTo waits until the
    // pager rests.
    return (
      <Stack height="100%" color={0xff000000} clip>
        <WordBackground />
        <Pager
          // Other books may have come in before the one on screen.
          key={String(tags)}
          viewKey={manager.pager}
          initialPage={manager.pageIndex}
          itemCount={tags.length}
          keyOf={tagAt}
          keep={1}
          itemBuilder={(index) => this.buildFeed(tagAt(index))}
          onPageChanged={(index) => (manager.selectedTag.value = tagAt(index))}
          onRest={(index) => manager.turnTo(tagAt(index))}
        />
        <WordTabBars manager={manager} />
      </Stack>
    );
  }

  private buildFeed(tag: string): ReactNode {
    if (tag === videoTag) return <VideoFeedList />;
    const feed = this.manager.getWordManagerByBook(tag);
    return feed && <WordFeedList manager={feed} />;
  }
}

/** What lies over the feeds, and changes with the card on screen. */
class WordTabBars extends State<{ manager: WordTagsManager }> {
  protected override initState(): void {
    this.own(this.props.manager.layout.listen(() => this.update()));
    // The button mounts with the first build, so its visibility is set after that frame; update
    // passes over a button that is not there yet.
    afterFrame(() => this.update());
  }

  private update(): void {
    const { mistakesButton, showsQuestion } = this.props.manager;
    mistakesButton?.setVisibility(showsQuestion);
    this.setState();
  }

  protected build(): ReactNode {
    const { manager } = this.props;
    const { padding, height } = this.context.screen;
    // With a top padding of 44 the counts start at 104. The great counter lies 32 lower, plus a
    // twentieth of the height above 550: at 151 on a screen 850 high, at 136 on one of 550 or
    // less.
    const belowTags = padding.top + 60;
    return (
      <>
        <WordTopShade hasCounts={manager.showsQuestion} />
        <Stack left={0} right={0} top={padding.top}>
          <WordTagsBar
            tags={manager.tags.value}
            selected={manager.selectedTag}
            onSelect={(tag) => manager.turnTo(tag)}
          />
        </Stack>
        <div className="place-center" style={{ top: belowTags, bottom: "auto" }}>
          {manager.showsQuestion && this.buildCounts()}
        </div>
        <div
          className="place-center"
          style={{ top: belowTags + 32 + Math.max(0, (height - 550) / 20), bottom: "auto" }}
        >
          <GreatCounterWidget viewKey={manager.greatCounterKey} />
        </div>
        <Box right={20} bottom={fixOffsetIfNeeded(36)}>
          <MistakesNotebookButton viewKey={manager.mistakesButtonKey} />
        </Box>
      </>
    );
  }

  private buildCounts(): ReactNode {
    const { manager } = this.props;
    const { learningRecord, wordCounter } = manager.currentWordManager;
    const { inReview } = learningRecord.studyReview;
    // Reaches the screen only when inReview is false: a dailyCount of 0 then gives 待复习, a higher
    // one 计划学习.
    const planned = learningRecord.dailyCount > 0 ? "  计划学习 " : "  待复习 ";
    return (
      <WordCountBar
        counter={wordCounter}
        textLeft={inReview ? "复习完成 " : "今日完成 "}
        textRight={inReview ? "  计划复习 " : planned}
        reviewText="集中复习"
        onReview={() => manager.gotoReviewPage()}
      />
    );
  }
}
