/*
 * Stacks the buttons beside a film: like, share and, on local test devices, a report that the film
 * doesn't fit. A like changes the shared `feed` object and the screen at once, and the request
 * goes out afterwards without being awaited. The red heart belongs to a `SpringWidget` driven
 * through the `heart` key, while this state decides whether the white one lies beneath it. A
 * report, in contrast, marks the card after the post has succeeded.
 */
import type { ReactNode } from "react";
import { WordShareDialog } from "@/common/component/share_dialog";
import { white } from "@/common/constant/colors";
import { QZFonts } from "@/common/constant/fonts";
import { DevicePlugin } from "@/common/plugin/device_plugin";
import { onQZEvent } from "@/common/util/applog";
import { showPopup } from "@/common/util/dialog_queue";
import { Image } from "@/toolkit/image";
import { Box, Column, Stack } from "@/toolkit/layout";
import { State, ViewKey } from "@/toolkit/state";
import { Tap } from "@/toolkit/tap";
import { Text } from "@/toolkit/text";
import { SpringWidget } from "@/word/component/spring_widget";
import { wordTab } from "@/word/manager/word_tab";
import type { VideoFeed } from "@/word/model/video_feed";
import { OsprelReporter } from "@/word/util/osprel_reporter";
import { favoriteClick } from "@/word/util/video_http_utils";
import { getTagId } from "@/word/util/word_books";
import { postUnfitWordVideo } from "@/word/util/word_http_utils";

/**
 * Both hearts share this size, so the red one covers the white one exactly.
 */
const side = 40;
const heartSpring = { mass: 1, stiffness: 260, damping: 18 };

interface FavoriteShareWidgetProps {
  feed: VideoFeed;
  /** The book whose feed shows the film. */
  bookId: number;
}

/** The buttons beside a word's film. */
export class FavoriteShareWidget extends State<FavoriteShareWidgetProps> {
  /**
   * Its `state` may be missing while the `SpringWidget` isn't mounted, hence the optional calls.
   */
  private readonly heart = new ViewKey<SpringWidget>();
  /** Gone while the red one pops in. */
  private whiteHeartVisible = true;
  private isReporting = false;

  protected override didUpdateWidget(): void {
    // `visibleWhenBuilt` sets the red heart for the first build; after that, a new feed or a like
    // changed elsewhere has to be passed on here.
    this.heart.state?.refreshRedHeartVisible(this.props.feed.liked);
  }

  /**
   * The heart is started before `liked` flips, so the branch goes by the old state: a liked film
   * loses its red heart, another gains it.
   */
  readonly doOnFavoriteClick = (): void => {
    const { feed } = this.props;
    const { gid, videoId, diggCount, wordItem: card } = feed;
    if (feed.liked) {
      this.heart.state?.reverse();
    } else {
      this.whiteHeartVisible = false;
      void this.heart.state?.startAnimation();
    }
    // From here on `feed.liked` is the new state, which the count, the request and the event rely
    // on.
    feed.liked = !feed.liked;
    // Computed from the count before the tap: 5 becomes 4 when the like is taken back and 6 when
    // it is given. An unknown count becomes 1, and the result never falls below 0.
    const count = diggCount === undefined ? 1 : Math.max(diggCount + (feed.liked ? 1 : -1), 0);
    feed.diggCount = videoId ? count : 0;
    this.setState();
    void favoriteClick(feed);
    if (card) OsprelReporter.instance.reportClick(gid);
    // Applies when the card isn't a daily word, as that is tested first below. A film without a
    // card falls under the last case.
    const origin = card?.source === 2 || card?.source === 3 ? "Tivvo" : "ED";
    const extMap = {
      enter_from: "word",
      video_from: card?.dailyWord ? "daily_word" : origin,
      type: feed.liked ? "like" : "cancle_like",
      gid,
    };
    onQZEvent("like", { extMap });
  };

  private readonly share = (): void => {
    const { gid, coverUrl, wordItem: card } = this.props.feed;
    if (card) OsprelReporter.instance.reportClick(gid);
    // The book comes from the current tag of the word tab, not from the `bookId` prop. Missing
    // card values become empty strings, whereas a missing cover leaves `imageUrl` out altogether.
    const word = {
      gid: card?.gid ?? "",
      bookId: String(getTagId(wordTab.current?.currentTag ?? "")),
      word: card?.vocabulary ?? "",
      ...(coverUrl !== undefined && { imageUrl: coverUrl }),
    };
    void showPopup({ context: this.context, builder: () => <WordShareDialog {...word} /> });
  };

  private readonly markVideoUnfit = async (): Promise<void> => {
    const { feed, bookId } = this.props;
    const { wordItem: card } = feed;
    // Needs a card that isn't marked yet. `isReporting` stops a second tap from posting again
    // while the first post is under way.
    if (!card || card.markedUnfit || this.isReporting) return;
    this.isReporting = true;
    const isPosted = await postUnfitWordVideo({ bookId, gid: card.gid, word: card.vocabulary });
    this.isReporting = false;
    // The mark is kept on the card, not in this state, so it outlasts the widget. After an
    // unsuccessful post the card stays unmarked and can be reported again.
    if (isPosted) this.setState(() => (card.markedUnfit = true));
  };

  /**
   * Causes no rebuild, as the red heart covers this place by now. The white one returns with the
   * next build, such as the one that follows taking the like back.
   */
  private readonly endHeart = (): void => {
    this.whiteHeartVisible = true;
  };

  protected build(): ReactNode {
    const { feed } = this.props;
    const isUnfit = feed.wordItem?.markedUnfit;
    return (
      <Column gap={32}>
        {DevicePlugin.instance.isLocalTest && (
          <IconButton
            icon={isUnfit ? "ic_video_fit" : "ic_video_unfit"}
            text={isUnfit ? "已上报" : "不合适"}
            onTap={() => void this.markVideoUnfit()}
          />
        )}
        <Column gap={5}>
          <Tap label={feed.liked ? "取消点赞" : "点赞"} onTap={this.doOnFavoriteClick}>
            <Stack width={side} height={side}>
              {this.whiteHeartVisible && (
                <Image name="images/white_heart_small.png" width={side} height={side} />
              )}
              <Box left={0} top={0}>
                <SpringWidget
                  viewKey={this.heart}
                  spring={heartSpring}
                  visibleWhenBuilt={feed.liked}
                  onAnimationEnd={this.endHeart}
                >
                  <Image name="images/red_heart_small.png" width={side} height={side} />
                </SpringWidget>
              </Box>
            </Stack>
          </Tap>
          <Label>{feed.getCountShowText()}</Label>
        </Column>
        <IconButton icon="ic_word_video_share" text="分享" onTap={this.share} />
      </Column>
    );
  }
}

/**
 * `icon` is a bare file name in the `word_feed` folder, without its ending.
 */
function IconButton({ icon, text, onTap }: { icon: string; text: string; onTap: () => void }) {
  return (
    <Tap onTap={onTap}>
      <Column gap={5}>
        <Image name={`images/word_feed/${icon}.png`} width={side} height={side} />
        <Label>{text}</Label>
      </Column>
    </Tap>
  );
}

function Label({ children }: { children: string }) {
  return (
    <Text size={12} weight={QZFonts.medium} color={white}>
      {children}
    </Text>
  );
}
