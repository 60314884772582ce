/*
 * Plays the liked videos full screen, beginning with the one handed in. UpvoteVideoManager holds
 * the feed and is the same instance that the grid of covers uses; this page tells it where to
 * start, whether the page is visible and when it ends, and the pager draws from it.
 */
import type { ReactNode } from "react";
import { ObserveVisibilityState } from "@/common/component/observe_visibility_state";
import { TitleBarWidget } from "@/common/component/title_bar_widget";
import { UpvoteVideoManager } from "@/mine/manager/upvote_video_manager";
import { Box, Stack } from "@/toolkit/layout";
import { VideoFeedPager } from "@/word/component/video_feed_pager";
import { VideoLoadingPage } from "@/word/component/video_loading_page";
import { WordTopShade } from "@/word/component/word_top_shade";
import type { VideoFeed } from "@/word/model/video_feed";

/**
 * Defined outside the class, so the pager receives the same function at every build.
 */
const buildEmpty = () => <VideoLoadingPage />;

/** The liked videos, playing, from one of them on. */
export class UpvoteVideoListPage extends ObserveVisibilityState<{ item: VideoFeed }> {
  private readonly manager = UpvoteVideoManager.instance;

  protected override initState(): void {
    super.initState();
    this.manager.open(this.props.item);
  }

  protected override onVisibilityChange(visible: boolean): void {
    this.manager.doOnListShowEvent(visible);
  }

  /**
   * The manager outlives the page, so it is told that the list is hidden before its own clean-up
   * runs.
   */
  protected override dispose(): void {
    this.manager.doOnListShowEvent(false);
    this.manager.doOnDispose();
    super.dispose();
  }

  protected build(): ReactNode {
    return (
      <Stack height="100%" color={0xff000000}>
        <VideoFeedPager manager={this.manager} buildEmpty={buildEmpty} />
        <WordTopShade hasCounts={false} />
        <Box left={0} right={0} top={0}>
          <TitleBarWidget onBackPressed={() => this.context.route?.close()} />
        </Box>
      </Stack>
    );
  }
}
