import type { ReactNode } from "react";
import { EmptyDataSetWidget } from "@/common/component/empty_data_set_widget";
import { white } from "@/common/constant/colors";
import { SettingManager } from "@/common/manager/setting_manager";
import { fixOffsetIfNeeded } from "@/common/util/ui_utils";
import type { Subtitle } from "@/course/model/subtitle";
import { videoFitStrategy } from "@/course/util/video_fit";
import { AdvancedImage } from "@/packages/zr_image/advanced_image";
import { VideoPlayer } from "@/packages/zr_video_player_qz/video_player";
import { tapOrDoubleTap } from "@/toolkit/double_tap";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { CourseButtons } from "@/word/component/course_buttons";
import { SpringWidget } from "@/word/component/spring_widget";
import { WordInfoPanel } from "@/word/component/word_info_panel";
import { WordSubTitleBar } from "@/word/component/word_subtitle_bar";
import type { BaseVideoListManager, VideoCell } from "@/word/manager/base_video_list_manager";
import type { VideoFeed } from "@/word/model/video_feed";
import { videoTextFilter } from "@/word/util/video_text_filter";

interface VideoFeedCellProps {
  item: VideoFeed;
  manager: BaseVideoListManager;
}

const heartSpring = { mass: 1, stiffness: 260, damping: 18 };
const heart = "images/red_heart_small.png";
const footSpace = 25;

/** A short video that fills the screen, with what is said of it. */
export class VideoFeedCell extends State<VideoFeedCellProps> implements VideoCell {
  private readonly heartKey = new ViewKey<SpringWidget>();
  private subtitle: Subtitle | undefined;
  /** The white heart, which goes while the red one pops in. */
  private outlineHeartVisible = true;

  protected override initState(): void {
    const { item, manager } = this.props;
    manager.cells.set(item, this);
    this.own(() => {
      if (manager.cells.get(item) === this) manager.cells.delete(item);
    });
  }

  updateUI(): void {
    this.setState();
  }

  updateSubtitle(line?: Subtitle): void {
    if (line !== this.subtitle) this.setState(() => (this.subtitle = line));
  }

  refreshHeart(): void {
    this.heartKey.state?.refreshRedHeartVisible(this.props.item.liked);
  }

  private readonly tap = tapOrDoubleTap(
    () => {
      const { item, manager } = this.props;
      // The learner may have swiped on by now.
      if (item.videoId && item === manager.currentVideo) manager.togglePlayState();
    },
    () => {
      void this.props.manager.bigHeartKey.state?.startAnimation();
      if (!this.props.item.liked) this.toggleLike();
    },
  );

  private readonly toggleLike = (): void => {
    const { item, manager } = this.props;
    if (item.liked) {
      this.heartKey.state?.reverse();
    } else {
      this.outlineHeartVisible = false;
      void this.heartKey.state?.startAnimation();
    }
    manager.doOnFavoriteClick();
  };

  private readonly endHeart = (): void => {
    if (!this.outlineHeartVisible) this.setState(() => (this.outlineHeartVisible = true));
  };

  protected build(): ReactNode {
    const { item } = this.props;
    const { padding, height } = this.context.screen;
    if (item.wordItem) item.wordItem.showVideo = true;
    return (
      <Tap height="100%" feedback={false} label="播放或暂停" onTap={this.tap}>
        <Stack height="100%" color={0xff000000} clip>
          {this.buildVideo()}
          <Box
            left={0}
            right={0}
            bottom={0}
            height={(height - padding.bottom - 50) / 2}
            background="linear-gradient(transparent 50%, #00000080 98.5%)"
          />
          {this.buildWord()}
          <Box left={0} right={0} bottom={this.foot} padding={{ bottom: footSpace }}>
            <Stack>
              {this.buildInfo()}
              {this.buildActions()}
            </Stack>
            <CourseButtons feed={item} />
          </Box>
          {this.buildSubtitle()}
        </Stack>
      </Tap>
    );
  }

  private buildVideo(): ReactNode {
    const { item, manager } = this.props;
    const fit = videoFitStrategy(this.context.screen, item.ratio);
    const player = manager.playerOf(item);
    if (!player) return <div className="fill">{EmptyDataSetWidget.emptyVideo()}</div>;
    const isPaused = manager.paused && manager.listShown && item === manager.currentVideo;
    return (
      <div className="fill">
        <VideoPlayer controller={player} fit={fit} />
        {!manager.isPlaying(item) && (
          <div className="fill">
            <AdvancedImage
              url={item.coverUrl}
              width="100%"
              height="100%"
              fit={fit === "cover" ? "cover" : "contain"}
              useFadeAnimation={false}
              useNativeDecode={SettingManager.instance.useNativeImageDecoder}
            />
          </div>
        )}
        {isPaused && (
          <div className="place-center">
            <Image name="images/challenge_playback_pause.png" width={80} height={80} />
          </div>
        )}
      </div>
    );
  }

  /** How far the texts stand above the foot of the page: a tab bar may lie over that. */
  private get foot(): number {
    const { route, screen } = this.context;
    return route?.isFirst ? fixOffsetIfNeeded(0) : screen.padding.bottom;
  }

  private get hasWord(): boolean {
    const { videoId, wordItem } = this.props.item;
    return !!videoId && !!wordItem?.vocabulary;
  }

  private buildWord(): ReactNode {
    if (!this.hasWord) return null;
    return (
      <Box left={0} bottom={0}>
        <WordInfoPanel videoFeed={this.props.item} paddingBottom={this.foot + footSpace} />
      </Box>
    );
  }

  private buildInfo(): ReactNode {
    const { videoId, authorName, title } = this.props.item;
    if (!videoId || this.hasWord) return null;
    return (
      <Column cross="start" gap={6} padding={{ left: 15, right: 75, bottom: 2.5 }}>
        {authorName && (
          <Text size={17} weight={500} color={white}>
            @{authorName}
          </Text>
        )}
        <Text size={15} weight={500} color={white}>
          {videoTextFilter(title)}
        </Text>
      </Column>
    );
  }

  private buildActions(): ReactNode {
    const { item } = this.props;
    return (
      <Column right={15} bottom={0}>
        {item.avatarUrl && (
          <Box width={40} height={40} radius={20} clip border={{ width: 1, color: white }}>
            <AdvancedImage url={item.avatarUrl} width="100%" height="100%" fit="cover" />
          </Box>
        )}
        <Tap
          label={item.liked ? "取消点赞" : "点赞"}
          margin={{ top: 14 }}
          padding={5}
          onTap={this.toggleLike}
        >
          <Stack width={35} height={32.5}>
            {this.outlineHeartVisible && (
              <Image name={heart} width={35} height={32.5} tint={white} />
            )}
            <div className="place-center">
              <SpringWidget
                viewKey={this.heartKey}
                spring={heartSpring}
                visibleWhenBuilt={item.liked}
                onAnimationEnd={this.endHeart}
              >
                <Image name={heart} width={35} height={32.5} />
              </SpringWidget>
            </div>
          </Stack>
        </Tap>
        <Text size={11} weight={500} color={white}>
          {item.getCountShowText()}
        </Text>
      </Column>
    );
  }

  private buildSubtitle(): ReactNode {
    const { width, height, wordItem } = this.props.item;
    if (!wordItem || !width || !height) return null;
    const belowFilm = (this.context.screen.width * height) / width / 2 + 20;
    // Below an upright film there is no room; the texts at the foot need so much.
    const place = height > width ? { bottom: 210 } : { top: `calc(50% + ${belowFilm}px)` };
    return (
      <Box left={10} right={10} {...place}>
        <WordSubTitleBar
          subtitleEnglish={this.subtitle?.english ?? ""}
          subtitleChinese={this.subtitle?.chinese ?? ""}
          keyword={wordItem.vocabulary}
        />
      </Box>
    );
  }
}
