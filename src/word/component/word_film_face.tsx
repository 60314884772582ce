import type { ReactNode } from "react";
import { CustomizedProgressIndicator } from "@/common/component/customized_progress_indicator";
import { QZToast } from "@/common/component/toast";
import { white } from "@/common/constant/colors";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import type { Subtitle } from "@/course/model/subtitle";
import { videoFitStrategy } from "@/course/util/video_fit";
import { VideoPlayer } from "@/packages/zr_video_player_qz/video_player";
import { Animated } from "@/toolkit/animated";
import { AnimationController } from "@/toolkit/animation";
import { tapOrDoubleTap } from "@/toolkit/double_tap";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { Timer } from "@/toolkit/timer";
import { CustomVideoPlaceHolder } from "@/word/component/custom_video_place_holder";
import { FavoriteShareWidget } from "@/word/component/favorite_share_widget";
import { bottomOffsetOf, WordReturnButton } from "@/word/component/word_bottom_button";
import { WordInfoPanel } from "@/word/component/word_info_panel";
import { WordSubTitleBar } from "@/word/component/word_subtitle_bar";
import type { WordListManager } from "@/word/manager/word_list_manager";
import type { VideoFeed } from "@/word/model/video_feed";
import type { WordItem } from "@/word/model/word_card";
import { postUnfitWordVideo } from "@/word/util/word_http_utils";

/** The film is watched for so long before there is a way back. */
const returnDelay = 2000;

interface WordFilmFaceProps {
  item: VideoFeed;
  card: WordItem;
  manager: WordListManager;
  /** The learner goes back to the question. */
  onReturn: () => void;
  /** The card turns back by itself. */
  onEnd: () => void;
}

/** The side of a card with its film. */
export class WordFilmFace extends State<WordFilmFaceProps> {
  private readonly buttons = new ViewKey<FavoriteShareWidget>();
  private readonly fade = this.own(new AnimationController({ duration: 500 }));
  private readonly returnFade = this.own(new AnimationController({ duration: 1000 }));
  private canReturn = false;
  private subtitle: Subtitle | undefined;
  private isReporting = false;

  protected override initState(): void {
    this.own(Timer.once(returnDelay, () => this.showReturn()));
  }

  private showReturn(): void {
    this.setState(() => (this.canReturn = true));
    void this.returnFade.forward();
    this.props.manager.films.reportReturnWord("show");
  }

  protected override frontChanged(): void {
    // Whoever comes back finds the film.
    this.fade.reset();
  }

  async fadeOut(): Promise<void> {
    await this.fade.forward();
    this.props.onEnd();
  }

  updateSubtitle(line?: Subtitle): void {
    if (line !== this.subtitle) this.setState(() => (this.subtitle = line));
  }

  private readonly tap = tapOrDoubleTap(
    () => {
      // The learner may have swiped on by now.
      if (this.isCurrent) this.props.manager.togglePlayState();
    },
    () => {
      const { item, manager } = this.props;
      void manager.springKey.state?.startAnimation();
      if (!item.liked) this.buttons.state?.doOnFavoriteClick();
    },
  );

  private readonly goBack = (): void => {
    if (this.returnFade.value === 1) this.props.onReturn();
  };

  private readonly reportMissing = async (): Promise<void> => {
    if (this.isReporting) return;
    this.isReporting = true;
    const { item, card, manager, onEnd } = this.props;
    const film = { bookId: manager.bookId, gid: item.gid, word: card.vocabulary };
    const isPosted = await postUnfitWordVideo(film);
    this.isReporting = false;
    QZToast.showToast(isPosted ? "反馈成功" : "反馈失败，请重试");
    if (isPosted) this.own(Timer.once(1000, onEnd));
  };

  protected build(): ReactNode {
    const { item, card, manager } = this.props;
    const { padding } = this.context.screen;
    const bottom = bottomOffsetOf(manager, padding.bottom);
    return (
      <Animated by={this.fade} className="fill" style={(gone) => ({ opacity: 1 - gone })}>
        <Tap height="100%" feedback={false} label="播放或暂停" onTap={this.tap}>
          <Stack height="100%" color={0xff000000} clip>
            {this.buildFilm()}
            <Box left={0} bottom={0}>
              <WordInfoPanel videoFeed={item} paddingBottom={bottom + 52} />
            </Box>
            {this.buildSubtitle()}
            <Box right={15} bottom={bottom + 52}>
              <FavoriteShareWidget viewKey={this.buttons} feed={item} bookId={manager.bookId} />
            </Box>
            {this.canReturn && (
              <Box left={0} right={0} bottom={bottom} align="center">
                <Animated by={this.returnFade} style={(opacity) => ({ opacity })}>
                  <WordReturnButton card={card} onTap={this.goBack} />
                </Animated>
              </Box>
            )}
            {this.isFailed && this.buildMissing()}
          </Stack>
        </Tap>
      </Animated>
    );
  }

  private get isCurrent(): boolean {
    return this.props.item === this.props.manager.currentVideo;
  }

  private get isFailed(): boolean {
    return this.isCurrent && this.props.manager.films.isFailed;
  }

  private get filmHeight(): number {
    return this.context.screen.width * this.props.item.ratio;
  }

  private get filmTop(): number {
    const { padding, height } = this.context.screen;
    return padding.top + 50 + Math.max(0, height - 667) / 4;
  }

  /** Whether the film fills the page. */
  private get isFull(): boolean {
    const { source } = this.props.card;
    return source === 2 || source === 3;
  }

  private buildFilm(): ReactNode {
    const { item, manager } = this.props;
    const { screen } = this.context;
    const player = this.isFailed ? undefined : manager.films.playerOf(item);
    const { films, paused, listShown } = manager;
    return (
      <Stack height={this.isFull ? "100%" : this.filmHeight + 2 * this.filmTop}>
        {player && (
          <VideoPlayer
            controller={player}
            fit={videoFitStrategy(screen, item.ratio)}
            placeHolderChild={<CustomVideoPlaceHolder />}
          />
        )}
        {player && this.isCurrent && (
          <div className="place-center">
            {paused && listShown ? (
              <Image name="images/challenge_playback_pause.png" width={80} height={80} />
            ) : (
              films.isBuffering && (
                <CustomizedProgressIndicator progressColor={white} strokeWidth={4} />
              )
            )}
          </div>
        )}
      </Stack>
    );
  }

  /** Below the film, but always above the texts and buttons at the foot. */
  private buildSubtitle(): ReactNode {
    const { subtitle, filmHeight, filmTop, isFull } = this;
    if (!subtitle) return null;
    const { card, manager } = this.props;
    const foot = bottomOffsetOf(manager, this.context.screen.padding.bottom) + 52;
    // Testers have one more button, which is beside it.
    const side = DevicePlugin.instance.isLocalTest ? 62 : 10;
    return (
      <Column left={side} right={side} top={0} bottom={foot + (isFull ? 200 : 152)}>
        <div style={{ flex: `0 1 ${filmHeight + filmTop + 16}px` }} />
        <WordSubTitleBar
          subtitleEnglish={subtitle.english ?? ""}
          subtitleChinese={subtitle.chinese ?? ""}
          keyword={card.vocabulary}
        />
      </Column>
    );
  }

  private buildMissing(): ReactNode {
    return (
      <div className="place-center">
        <Tap
          width={240}
          height={40}
          radius={20}
          border={{ width: 1, color: white }}
          onTap={() => void this.reportMissing()}
        >
          <Box height="100%" align="center">
            <Text size={18} color={white}>
              视频不见了，反馈一下
            </Text>
          </Box>
        </Tap>
      </div>
    );
  }
}
