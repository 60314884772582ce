import type { ReactNode } from "react";
import { Curves } from "@/toolkit/animation";
import { Image } from "@/toolkit/image";
import { Box, Stack } from "@/toolkit/layout";
import { Pager } from "@/toolkit/pager";
import { State, ViewKey } from "@/toolkit/state";
import { SpringWidget } from "@/word/component/spring_widget";
import { VideoFeedCell } from "@/word/component/video_feed_cell";
import { VideoRefreshBar } from "@/word/component/video_refresh_bar";
import type { BaseVideoListManager } from "@/word/manager/base_video_list_manager";

const turnTime = 300;

interface VideoFeedPagerProps {
  manager: BaseVideoListManager;
  /** Builds what stands there while the feed has no videos. */
  buildEmpty: () => ReactNode;
}

/** The videos of a feed, one a page, with what lies over them. */
export class VideoFeedPager extends State<VideoFeedPagerProps> {
  private readonly pager = new ViewKey<Pager>();

  protected override initState(): void {
    const { manager } = this.props;
    const pager = {
      redraw: () => this.setState(),
      turnTo: (index: number) => {
        const options = { duration: turnTime, curve: Curves.ease };
        void this.pager.state?.animateToPage(index, options);
      },
    };
    manager.pager = pager;
    this.own(() => {
      if (manager.pager === pager) manager.pager = undefined;
    });
  }

  private readonly buildItem = (index: number): ReactNode => {
    const { manager } = this.props;
    const item = manager.data[index];
    return item && <VideoFeedCell item={item} manager={manager} />;
  };

  protected build(): ReactNode {
    const { manager, buildEmpty } = this.props;
    if (manager.data.length === 0) return buildEmpty();
    return (
      <Stack height="100%" color={0xff000000} clip>
        <Pager
          viewKey={this.pager}
          axis="y"
          initialPage={manager.currentIndex}
          itemCount={manager.data.length}
          keyOf={(index) => manager.data[index]?.key ?? index}
          keep={1}
          itemBuilder={this.buildItem}
          onPageChanged={(index) => manager.doOnListIndexChanged(index)}
        />
        <div className="place-center">
          <SpringWidget viewKey={manager.bigHeartKey} reverseWhenDone>
            <Image name="images/red_heart_large.png" width={102} height={95} />
          </SpringWidget>
        </div>
        <Box left={0} right={0} bottom={0}>
          <VideoRefreshBar viewKey={manager.bottomRefreshKey} />
        </Box>
      </Stack>
    );
  }
}
