/*
 * Shows the learner's liked videos as a grid of covers, three to a row, and loads more as the end
 * comes near. The shared UpvoteVideoManager holds the videos, their count and whether more exist;
 * the page adds the loading state and the pace of requests. The first load decides between
 * progress, error and grid, while later loads only append and report failure by a toast. A tap
 * opens the playing page, which works on the same manager, so the grid is redrawn when it comes to
 * the front again.
 */
import type { ReactNode } from "react";
import { CustomizedAppBar } from "@/common/component/customized_app_bar";
import { LoadMoreWidget } from "@/common/component/load_more_widget";
import { StatusView } from "@/common/component/loaded_view";
import { SafeState } from "@/common/component/safe_state";
import { QZToast } from "@/common/component/toast";
import { grey, pale, white } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import { onQZEvent } from "@/common/util/applog";
import type { PageStatus } from "@/common/util/page_status";
import { openPage } from "@/common/util/push_page_route";
import { UpvoteVideoManager } from "@/mine/manager/upvote_video_manager";
import { Alog } from "@/packages/zr_alog/alog";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { pages } from "@/pages";
import { Image } from "@/toolkit/image";
import { Box, Column, Row, Stack } from "@/toolkit/layout";
import { ListRows } from "@/toolkit/list_view";
import { ScrollView } from "@/toolkit/scroll_view";
import { ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { wait } from "@/toolkit/timer";
import type { VideoFeed } from "@/word/model/video_feed";

const tag = "upvoteVideoPage";
/**
 * Milliseconds that loadMore keeps between the start of the previous list request and its own.
 */
const requestInterval = 1000;
/**
 * How close to the end, in scroll offset, the next load begins.
 */
const loadDistance = 50;
const columns = 3;
const gap = 1.5;

/** The covers of the videos that the learner likes. */
export class UpvoteVideoPage extends SafeState {
  private readonly manager = UpvoteVideoManager.instance;
  /**
   * Gives followScroll access to the scroll view's state, from which it reads the greatest offset.
   */
  private readonly list = new ViewKey<ScrollView>();
  private status: PageStatus = "loading";
  private isLoadingMore = false;
  /**
   * On the clock of performance.now(), which counts from the page's start and is not a date.
   */
  private lastRequestTime = 0;
  private lastOffset = 0;

  protected override initState(): void {
    super.initState();
    void this.load();
  }

  /**
   * The manager is shared and lives on, so the page releases the data that it loaded into it.
   */
  protected override dispose(): void {
    this.manager.releaseData();
    super.dispose();
  }

  protected override frontChanged(isFront: boolean): void {
    // Videos may have lost their like in the page above.
    if (isFront) this.updateUI();
  }

  /**
   * Also runs when StatusView asks for another try, so it sets the status back to "loading" first.
   * The count is refreshed alongside and not awaited; the grid doesn't depend on it.
   */
  private async load(): Promise<void> {
    void Alog.info(tag, "load upvote video first time");
    this.lastRequestTime = performance.now();
    this.setState(() => (this.status = "loading"));
    void this.manager.count.refresh();
    const hasLoaded = await this.manager.getVideoList();
    this.setState(() => (this.status = hasLoaded ? "success" : "error"));
  }

  private async loadMore(): Promise<void> {
    void Alog.info(tag, "load more upvote video");
    // Set before the pause below, so that scrolling during the pause doesn't start a second load.
    this.setState(() => (this.isLoadingMore = true));
    // Who is at the end already will not scroll again.
    await wait(this.lastRequestTime + requestInterval - performance.now());
    // The learner may have left during the pause; a request now would fill a manager whose data
    // was just released.
    if (!this.mounted) return;
    this.lastRequestTime = performance.now();
    const hasLoaded = await this.manager.getVideoList();
    this.setState(() => (this.isLoadingMore = false));
    // The covers already loaded stay in place, as the status is left untouched.
    if (!hasLoaded && this.mounted) QZToast.showNetworkErrorToast();
  }

  /**
   * Loads only on the way down. With a greatest offset of 1000 the zone begins above 950: moving
   * from 940 to 960 loads, moving back from 980 to 960 does not. A running load or an exhausted
   * list also prevents it.
   */
  private readonly followScroll = (offset: number): void => {
    // Has to be compared before lastOffset takes the new value, or the direction would be lost.
    const isOnTheWay = offset > this.lastOffset;
    this.lastOffset = offset;
    const { maxOffset = 0 } = this.list.state ?? {};
    const isNearEnd = offset > maxOffset - loadDistance;
    const mayLoad = !this.isLoadingMore && this.manager.hasMore;
    if (isNearEnd && isOnTheWay && mayLoad) void this.loadMore();
  };

  private open(item: VideoFeed): void {
    onQZEvent("click_review_video", { extMap: { gid: item.gid } });
    void openPage(pages.UpvoteVideoListPage({ item }));
  }

  /**
   * Until the count is known the title shows no number.
   */
  protected build(): ReactNode {
    return (
      <Column height="100%" cross="stretch" color={white}>
        <CustomizedAppBar context={this.context} title={`点赞 ${this.manager.count.value ?? ""}`} />
        <StatusView
          status={this.status}
          load={() => void this.load()}
          build={() => this.buildGrid()}
        />
      </Column>
    );
  }

  /**
   * Cuts the flat list into rows: 7 videos give ceil(7 / 3) = 3 rows of 3, 3 and 1. A row is known
   * by the key of its first video, so appended videos leave the keys of earlier rows as they were.
   */
  private buildGrid(): ReactNode {
    const { upvoted, hasMore } = this.manager;
    const rows = Array.from({ length: Math.ceil(upvoted.length / columns) }, (_, index) =>
      upvoted.slice(index * columns, (index + 1) * columns),
    );
    return (
      <ScrollView viewKey={this.list} height="100%" onScroll={this.followScroll}>
        <ListRows
          items={rows}
          keyOf={([first], index) => first?.key ?? index}
          itemBuilder={this.buildRow}
        />
        <Box padding={{ bottom: this.padding.bottom }}>
          {hasMore ? (
            <LoadMoreWidget isLoading={this.isLoadingMore} loadMore={() => void this.loadMore()} />
          ) : (
            <Box padding={{ vertical: 15 }} align="center">
              <Text size={12} color={grey}>
                没有更多啦～
              </Text>
            </Box>
          )}
        </Box>
      </ScrollView>
    );
  }

  /**
   * The gaps lie only between the covers, so two of them are taken off the width. A screen 375
   * wide gives (375 - 2 × 1.5) / 3 = 124 for each cover, and a height of 124 × 4 / 3, about 165. A
   * shorter last row keeps the same cover size.
   */
  private readonly buildRow = (row: VideoFeed[]): ReactNode => {
    const width = (this.context.screen.width - (columns - 1) * gap) / columns;
    const height = (width * 4) / 3;
    return (
      <Row gap={gap} margin={{ bottom: gap }}>
        {row.map((item) => (
          <Tap
            key={item.key}
            width={width}
            height={height}
            label={item.title ?? item.authorName}
            onTap={() => this.open(item)}
          >
            <Stack height="100%" color={pale} clip>
              <AdvancedImage
                url={item.coverUrl}
                width={width}
                height={height}
                fit="cover"
                useNativeDecode={SettingManager.instance.useNativeImageDecoder}
              />
              <Box
                left={0}
                right={0}
                top={0}
                bottom={0}
                background="linear-gradient(transparent 50%, #00000060)"
              />
              <Row left={6} bottom={7} gap={3}>
                <Image name="images/white_heart_small.png" width={13} height={12} />
                <Text size={12} color={white}>
                  {item.getCountShowText()}
                </Text>
              </Row>
            </Stack>
          </Tap>
        ))}
      </Row>
    );
  };
}
